/*
 * Scales what is drawn to the size the simulation strikes with. A fighter's size follows his
 * charge and is eased into his weapon joint and the weapons he wears, while an attack takes its
 * size at once from its present shape, measured against the authored one.
 */
#include "match/view/Growth.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "sim/frame/Entities.h"
#include "sim/tuning/AttackData.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(WeaponGrowth, Component, (), ())
VORLAN_COMPONENT(AttackGrowth, Component, (grown), ())

static float WeaponSizeOf(const sim::Character& character) {
    const sim::CharacterState& state = character.CharacterState;
    // A whole factor here, whereas the multiplier below is a percentage added for each second.
    if (state.ActiveCharge) return state.ChargeMultipliers.sizeMultiplier.ToFloat();
    const sim::CharacterChargeData& charge = character.CharacterInfo.Charge;
    if (!charge.ActiveCharge) return 1;
    const float seconds =
        std::min(float(character.CharacterInfo.FramesCharging) / 60, float(charge.MaxSecondsCharging));
    // Charging for 90 frames with a multiplier of 20 gives 1 + 1.5 * 20 / 100 = 1.3.
    return 1 + seconds * charge.Multipliers.sizeMultiplier.ToFloat() / 100;
}

void WeaponGrowth::OnCreate() {
    handler = Object().GetComponent<CharacterEventHandler>();
    body = Object().GetComponentInChildren<ModelRenderer>(true);
}

void WeaponGrowth::OnFrame() {
    constexpr float ShareEachSecond = 12;
    const sim::Character* character = handler ? handler->Character() : nullptr;
    if (!character || !body) return;
    body->grownJoint = handler->weaponJoint;
    // Closes a fifth of the gap in a 60th of a second; the cap at 1 keeps a long frame from
    // overshooting.
    body->growth += (WeaponSizeOf(*character) - body->growth) * std::min(Time().delta * ShareEachSecond, 1.0f);
    for (const Ref<SceneObject>& weapon : handler->weapons)  // one that he wears in its place
        if (weapon) weapon->Parent()->transform.SetLocalScale(glm::vec3(body->growth));
}

void AttackGrowth::OnCreate() { root = Object().GetComponent<EntityTemplateRoot>(); }

void AttackGrowth::OnFrame() {
    const sim::Attack* attack = root ? root->Attack() : nullptr;
    const sim::AttackData* data = attack ? attack->Fields.AttackData() : nullptr;
    if (!data || !grown) return;
    float size = (attack->DynamicBody.Shape.BoxExtents.X / data->Transform.ShapeConfig.BoxExtents.X).ToFloat();
    // With the root, four times the authored force doubles the width, so the area grows as the
    // damage does.
    if (attack->AttackBoxData.Random.Enabled && data->Force.Value > 0)
        size *= std::sqrt((attack->Fields.AttackInfo.Damage / data->Force.Value).ToFloat());
    grown->transform.SetLocalScale(glm::vec3(size));
}

}  // namespace vorlan
