#pragma once

#include "engine/drawing/Animation.h"

namespace vorlan {

// On an animated model in a menu that rests in one state until something happens to it.
class AnimatorUIController : public Component {
public:
    std::string waitingAnimationStateName = "Waiting";
    Ref<vorlan::Animator> Animator;

    void PlayWaitingState();

protected:
    void OnStart() override;
};

}  // namespace vorlan
