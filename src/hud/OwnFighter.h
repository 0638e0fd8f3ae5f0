#pragma once

#include "match/view/CharacterPreviewController.h"

namespace vorlan {

// The player's own fighter after a match: he cheers, or he sulks.
class OwnFighter : public Component {
public:
    Ref<CharacterPreviewController> stage;

private:
    void OnEnable() override;
};

}  // namespace vorlan
