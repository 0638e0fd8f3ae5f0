/*
 * Entering the state fills a list of things to spawn, and each late frame takes out and creates
 * those whose time in the clip has come.
 */
#include "match/view/spare/AnimationStateSpawn.h"

#include "engine/objects/AuthoredType.h"
#include "match/view/CharacterEffectsController.h"

#include <utility>

namespace vorlan {

VORLAN_COMPONENT(AnimationStateSpawn, Component, (state, objectsToSpawn), ())

void AnimationStateSpawn::OnCreate() {
    animator = Object().GetComponent<Animator>();
    if (!animator) return;
    entered = animator->StateEntered.Add([this](const AnimatorState& begun) {
        // Entering any other state drops what has not appeared yet, and entering the same one
        // starts over with a full list.
        objectsLeftToSpawn.clear();
        if (begun.name == state) objectsLeftToSpawn = objectsToSpawn;
    });
}

void AnimationStateSpawn::OnLateFrame() {
    if (!animator || objectsLeftToSpawn.empty()) return;
    const auto* effects = Object().GetComponentInParents<CharacterEffectsController>();
    // Things hang on the active effects if the character has some, otherwise on this object.
    SceneObject* parent = effects && effects->activeEffects ? effects->activeEffects.Get() : &Object();
    const float time = animator->NormalisedTime();
    std::erase_if(objectsLeftToSpawn, [&](const AnimationStateSpawnObject& each) {
        if (each.AnimatorTime > time) return false;
        if (each.ToSpawn) Instantiate(*each.ToSpawn->object, parent);
        return true;
    });
}

}  // namespace vorlan
