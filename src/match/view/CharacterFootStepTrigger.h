#pragma once

#include "engine/drawing/ModelRenderer.h"
#include "match/view/CharacterEffectsController.h"

#include <array>

namespace vorlan {

// Lets steps be heard whenever a foot of the model above comes down to the ground.
class CharacterFootStepTrigger : public Component {
public:
    Ref<CharacterEffectsController> effectsController;

private:
    void OnLateFrame() override;

    std::array<bool, 2> isUp{};  // left and right
};

}  // namespace vorlan
