#pragma once

#include "engine/canvas/Label.h"
#include "sim/records/EntityRef.h"

namespace vorlan {

// Tells whoever has lost a life who struck him last, and when he returns.
class ReturnNotice : public Component {
public:
    Ref<Label> back;
    Ref<Label> felledBy;

private:
    void OnFrame() override;

    sim::EntityRefCharacter lastStriker = sim::EntityRefCharacter::None();  // before he was lost
};

}  // namespace vorlan
