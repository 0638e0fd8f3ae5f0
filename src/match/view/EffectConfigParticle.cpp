/*
 * Starts and stops the particles and weapon trails of an effect. Particles come either from an
 * object built into the fighter's view, found by its path, or from a template of the effect. Spawn
 * makes the copies for both and decides whether they stay under the fighter or are let go into the
 * world. ResetParticle works on the built-in object alone and leaves copies as they are.
 */
#include "base/Log.h"
#include "match/view/CharacterEffectsController.h"
#include "match/view/EffectConfigAsset.h"
#include "match/view/ParticleSystemAutoDestroy.h"
#include "match/view/Pools.h"
#include "match/view/SimToView.h"
#include "ui/DelayActivate.h"

#include <algorithm>

// What an effect lets fly.
namespace vorlan {

// The object built into the fighter's view. Names in its path are parted by "-".
static SceneObject* GetParticleSceneObject(const CharacterEffectsController& controller, const std::string& path) {
    if (path.empty()) return nullptr;
    SceneObject* object = controller.particlesHolder.Get();
    // Goes one level down per name. "Hand-Spark" gives "Hand" from 0 to 4, then "Spark" from 5 to
    // 10, and begin = 11 ends the loop. A missing child makes object null, which ends it early.
    for (size_t begin = 0; object && begin <= path.size();) {
        const size_t end = std::min(path.find('-', begin), path.size());
        const std::string name = path.substr(begin, end - begin);
        object = object->Find(name);
        if (!object) LogError("Unable to find child: {0}", name);
        begin = end + 1;
    }
    if (!object) LogWarning("Unable to find the ParticleEffect SceneObject: {0}", path);
    return object;
}

static void Spawn(const CharacterEffectsController& controller, const EffectConfigParticle& particle,
    const SceneObject& original, glm::vec3 place) {
    SceneObject& copy = TakeCopy(original, controller.activeEffects.Get());
    // A copy that follows the fighter stays under activeEffects, and place is not used for it.
    if (!particle.instatiateGlobally) return;
    if (const SceneObject* limb = controller.GetLimbPosition(particle.limbPosition)) place = limb->transform.Position();
    const sim::Character* character = controller.Character();
    // Moves the place by the distance between the simulated fighter and his view. With the limb at
    // x = 5.2, the view at 5.0 and the simulation at 5.5, the copy goes to 5.7.
    if (character && particle.interpolation == YesNo::No)
        place += PositionOf(character->Transform2D) - controller.Object().transform.Position();
    // Has to come before the local rotation and scale: without a parent these are also the ones in
    // the world.
    copy.SetParent(nullptr);
    copy.transform.SetPosition(place);
    copy.transform.SetLocalRotation(original.transform.Rotation());
    copy.transform.SetLocalScale(controller.Facing(original.transform.LocalScale()));
}

void EffectConfigParticle::ProcessParticle(CharacterEffectsController& controller) const {
    SceneObject* built = GetParticleSceneObject(controller, particleEffect);
    if (!built) return;
    controller.ColourAsTeam(*built);
    // A global effect shows only its copy and returns below without touching the built-in object.
    // One with a PoolElement that isn't global gets a copy, and the built-in object is activated
    // as well.
    if (instatiateGlobally || built->GetComponent<PoolElement>())
        Spawn(controller, *this, *built, built->transform.Position());
    if (instatiateGlobally) return;
    // Read before SetActive, which would hide whether the systems were already active and so need
    // an explicit Play.
    const bool wasActive = built->IsActive();  // others begin by themselves
    built->SetActive(true);
    if (wasActive)
        for (auto* system : built->GetComponentsInChildren<ParticleSystem>()) system->Play();
    if (auto* later = built->GetComponent<DelayActivate>()) later->WaitAndActivate();
}

void EffectConfigParticle::ProcessParticleSceneObject(CharacterEffectsController& controller) const {
    if (!particleEffectGO) return;
    const SceneObject& original = *particleEffectGO->object;
    Spawn(controller, *this, original, controller.Object().transform.Position() + original.transform.LocalPosition());
}

void EffectConfigParticle::ProcessParticleSceneObject(glm::vec3 position) const {
    if (!particleEffectGO) return;
    TakeCopy(*particleEffectGO->object, nullptr).transform.SetPosition(position);
}

void EffectConfigParticle::ProcessWeaponTrail(CharacterEffectsController& controller, bool active) const {
    if (trailBodyPart == BodyPart::None) return;
    // Only the first entry for the body part is used; a fighter without one is passed over
    // silently.
    auto trail = std::ranges::find(controller.weaponTrails, trailBodyPart, &CharacterWeaponTrail::bodyPart);
    if (trail == controller.weaponTrails.end()) return;
    for (const Ref<WeaponTrail>& each : trail->weaponTrails)
        if (each && active) each->Activate();
        else if (each) each->StopSmoothly(0);
}

void EffectConfigParticle::ResetParticle(CharacterEffectsController& controller) const {
    SceneObject* built = GetParticleSceneObject(controller, particleEffect);
    if (!built || !built->IsActive()) return;
    for (auto* system : built->GetComponentsInChildren<ParticleSystem>()) system->StopEmitting();
    auto* end = built->GetComponent<ParticleSystemAutoDestroy>();
    if (end && onlyStopOnReset) end->forceStop = true;  // an inactive one would end as soon as it plays again
    // With onlyStopOnReset the object stays active, so particles already in the air can live out
    // their time. Otherwise it is hidden at once, along with them.
    built->SetActive(onlyStopOnReset);
}

}  // namespace vorlan
