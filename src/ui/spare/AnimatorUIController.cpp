/*
 * Finds the animator on its own object at the start and plays the named waiting state on request;
 * without an animator nothing happens.
 */
#include "ui/spare/AnimatorUIController.h"

#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(AnimatorUIController, Component, (waitingAnimationStateName), (PlayWaitingState))

void AnimatorUIController::OnStart() { Animator = Object().GetComponent<vorlan::Animator>(); }

void AnimatorUIController::PlayWaitingState() {
    if (Animator) Animator->Play(waitingAnimationStateName);
}

}  // namespace vorlan
