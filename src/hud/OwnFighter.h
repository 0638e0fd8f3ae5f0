#pragma once

#include "match/view/CharacterPreviewController.h"

namespace vorlan {

// The player's own fighter: when all is decided he cheers or sulks, and he sulks while others fight on without him.
class OwnFighter : public Component {
public:
    Ref<CharacterPreviewController> stage;

private:
    void OnEnable() override;
};

}  // namespace vorlan
