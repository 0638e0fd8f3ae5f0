/*
 * Lets an object that is disabled or destroyed put an active copy of itself in the same place. The
 * copy is marked as moved, so its own end leaves no further one.
 */
#include "match/view/MoveToGlobal.h"

#include "engine/drawing/Particles.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

namespace vorlan {

VORLAN_COMPONENT(MoveToGlobal, Component, (moveOnDisable, moveOnDestroy, playEffects), (MoveObject))

void MoveToGlobal::OnDisable() {
    if (moveOnDisable) MoveObject();
}

void MoveToGlobal::OnDestroy() {
    if (moveOnDestroy) MoveObject();
}

void MoveToGlobal::MoveObject() {
    // When the root is inactive, everything below it goes together, and no copy may stay behind.
    const bool isSceneLeaving = !Object().Root().IsActiveInHierarchy() || Engine::Current().IsQuitting();
    if (moved || hasLeftCopy || isSceneLeaving) return;
    // Stays set until the next enabling, so that disabling and then destroying leaves one copy,
    // not two.
    hasLeftCopy = true;
    SceneObject& copy = Instantiate(Object(), Object().transform.Position(), Object().transform.Rotation());
    copy.GetComponent<MoveToGlobal>()->moved = true;
    for (const auto& component : copy.Components()) component->SetEnabled(true);
    copy.SetActive(true);
    if (!playEffects) return;
    for (auto* system : copy.GetComponentsInChildren<ParticleSystem>()) system->Play();
}

}  // namespace vorlan
