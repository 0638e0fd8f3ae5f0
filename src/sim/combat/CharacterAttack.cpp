/*
 * Turns the tuning data of an attack into a live attack, and picks the numbers that count for its
 * category. CheckAndCreateAttack waits for the right frame of the current state; the static
 * CreateAttack then finds the facing and links the result to the state, while the public one fills
 * in the attack itself. An attack of origin Hand also writes to the character: its hit group and
 * the frames from which an air dodge may break it off, which the input editing reads later. The
 * getters at the end only read points and modifiers, and their category choice goes through
 * OfCategory.
 */
#include "sim/combat/CharacterAttack.h"

#include "sim/character/CharacterAnimator.h"
#include "sim/character/CharacterController.h"
#include "sim/character/StateActions.h"
#include "sim/character/TransformSpawnHelper.h"
#include "sim/combat/AttackController.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

#include <algorithm>
#include <cmath>

namespace vorlan::sim {

static Fixed SizeOf(const Character& character) {
    return character.CharacterModifierInfo.ActiveModifier.Size.GetValue();
}

// Attacks of one group go on with the list of whom the group has hit.
static void ShareHitGroup(Character& character, Attack& attack, const AttackData& data) {
    HittedEntities& ofState = character.CharacterState.HittedEntities;
    const CooldownExecutionType group = data.General.HitGroup;
    // None is left out, or attacks without a group would spare whomever an earlier one without a
    // group had hit.
    if (ofState.AttackGroup == group && group != CooldownExecutionType::None) attack.Fields.HittedEntities = ofState;
    attack.Fields.HittedEntities.AttackGroup = group;
    // Kept on the state so that its next attack can compare groups. This has to come after the
    // comparison above.
    ofState.AttackGroup = group;
}

// When an air dodge may break the state off: a share of what is left after the last box, less after a hit.
static void CalculateFirstDodgeAbleFrame(const Frame& frame, Character& character, const AttackData& data) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (!state) return;
    const int32_t animation = GetAnimationLengthInFrames(frame, character);
    const int32_t last = data.GetLastBoxFrame();
    auto frameAfter = [&](Fixed multiplier, double fallback) {
        // A multiplier of zero or less counts as not set. With the last box on frame 20 of 40, the
        // fallbacks give 25 after a hit and 30 without one.
        const double share = multiplier > 0 ? multiplier.ToDouble() : fallback;
        // With the last box on frame 21 of 40, half of the rest gives 30.5, which becomes 30.
        return int32_t(std::nearbyint(last + (animation - last) * share));  // halves to the even neighbour
    };
    CharacterQueueInputInfo& queue = character.CharacterInfo.QueueInputInfo;
    queue.lastAttackBoxActiveFrame = last;
    queue.fastAirDodgeFrame = frameAfter(data.Lag.FastAirDodgeFrameMultiplier, 0.25);
    queue.slowAirDodgeFrame = frameAfter(data.Lag.SlowAirDodgeFrameMultiplier, 0.5);
}

static void InitialiseDynamicBody(Frame& frame, const Character& character, Attack& attack, const AttackData& data,
    const SimTransform2D& source, int32_t faceDir) {
    const Fixed size = SizeOf(character);
    SimShapeConfig shape = data.GetShapeConfig();
    // Charge and size multiply each other: a charge factor of 1.5 on a character of size 2 makes
    // the box three times as large. The charge must already have been copied to the attack.
    if (attack.Fields.ActiveCharge) shape.BoxExtents *= attack.Fields.ChargeMultipliers.sizeMultiplier;
    shape.BoxExtents *= size;
    attack.DynamicBody.Initialise(shape, 1);
    attack.DynamicBody.IsTrigger = true;
    attack.Transform2D = source;

    const TransformPosition& position = data.Transform.Position;
    if (position.OnLayer.LayerMask.IsSet()) {
        // Searches from the character's own position, not from `source`, which may lie elsewhere.
        const HitInfo ground =
            TransformSpawnHelper::FindLayerHit(frame, character.Transform2D.Position, faceDir, position);
        if (ground.found) attack.Transform2D.Position = ground.position;
        else frame.DestroyAttack(&attack);
    }
    // Goes on top of the position set above, be it `source` or the ground found. The offset grows
    // with the character's size but not with the charge.
    ApplyOffset(attack, attack.Transform2D, faceDir, position.Offset * size);
}

static void InitialiseAttackInfo(
    const Frame& frame, const Character& character, Attack& attack, const AttackData& data) {
    const ForceAttackData& force = data.Force;
    const CharacterStateData* state = character.CharacterState.CurrentState();
    const PlayerAttributesConfiguration& attributes = *frame.RuntimeConfig().AttributesConfiguration();
    // The shield multiplier starts from 1 and is moved by the character's attribute points. An
    // AttackShieldMultiplier of 0 in the data means that none is set and becomes 1, so data can't
    // ask for a factor of 0.
    attack.Fields.AttackInfo = {.Damage = force.Value,
        .GatherSpecialAbility = !state || !state->SpecialAbility.Enabled,  // the ability doesn't fill its own meter
        .KnockbackScale = force.KnockbackScale,
        .KnockbackBase = force.KnockbackBase,
        .KnockbackSet = force.KnockbackSet,
        .KnockBackDegree = force.KnockBackDegree,
        .KnockBackFacingOnLocation = force.KnockBackFacingOnLocation,
        .NoFreezeFrames = data.Event.NoFreezeFrames,
        .NoKnockBack = data.Event.NoKnockBack,
        .ShieldMultiplier = attributes.Attack.ShieldMultiplier.Calculate(
            1, character.CharacterInfo.Attributes.Attack.ShieldMultiplier, attributes.MaxPoints),
        .AttackShieldMultiplier = force.AttackShieldMultiplier != 0 ? force.AttackShieldMultiplier : Fixed(1)};
}

static void CreateAttack(Frame& frame, Character& character, const Input& input) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    const AttackData* data = state ? state->AttackData.Instance() : nullptr;
    if (!data) return;
    const int32_t faceDir = CharacterController::GetCharacterFaceDir(input, character);
    const Attack* attack = CreateAttack(frame, character, *data, character.Transform2D, faceDir, AttackOrigin::Hand);
    // When no slot was free the link becomes None, so it doesn't go on pointing at an earlier
    // attack.
    character.CharacterState.LinkedAttack = attack ? attack->EntityRef() : EntityRef::None();
}

void CheckAndCreateAttack(Frame& frame, Character& character, const Input& input) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    const AttackData* attack = state ? state->AttackData.Instance() : nullptr;
    if (!attack || character.CharacterState.IsOnCooldown) return;
    // Tests for equality, so the attack comes on one frame and not on each one after it. A
    // CreateOnFrame of 0 counts as 1.
    if (character.CharacterState.FramesAlive != std::max(attack->General.CreateOnFrame, 1)) return;
    CreateAttack(frame, character, input);
    // The cooldown starts with the attack and not with the state, so a state broken off before its
    // frame isn't put on cooldown here.
    AddStateToCooldown(frame, character);
}

Attack* CreateAttack(Frame& frame, Character& character, const AttackData& data, const SimTransform2D& source,
    int32_t faceDir, AttackOrigin origin) {
    Attack* created = frame.CreateAttack();
    if (!created) return nullptr;
    Attack& attack = *created;
    AttackFields& fields = attack.Fields;
    fields.Source = character.EntityRef();
    fields.AttackData_ = &data;
    if (origin == AttackOrigin::Hand) {
        ShareHitGroup(character, attack, data);
        CalculateFirstDodgeAbleFrame(frame, character, data);
    } else {
        // Carries the group's tag but takes over no list of those already hit, and the character's
        // state doesn't learn of it.
        fields.HittedEntities.AttackGroup = data.General.HitGroup;
    }
    const std::string_view look = data.General.Template.empty() ? "Attack" : std::string_view(data.General.Template);
    attack.Template.Asset = SimAssetDB::Find<SimTemplateAsset>(look);
    fields.phase = AttackPhase::disabled;
    // Has to come before InitialiseDynamicBody, which scales the box by the charge.
    if (character.CharacterState.CurrentState()) {
        fields.ActiveCharge = character.CharacterState.ActiveCharge;
        fields.ChargeMultipliers = character.CharacterState.ChargeMultipliers;
    }
    InitialiseDynamicBody(frame, character, attack, data, source, faceDir);
    fields.faceDir = faceDir;
    AttackController::FindAttackBoxData(attack);
    // The first update runs in the tick of creation, before AttackInfo is filled in, so it can't
    // count on the damage or knockback set below.
    AttackController::Update(frame, attack, character);
    InitialiseAttackInfo(frame, character, attack, data);
    return created;
}

void CheckChain(const Frame& frame, Character& character, RequestAnimState requestAnimState) {
    const CharacterChainAttackInfo& chain = character.CharacterInfo.ChainAttackInfo;
    // The end of the buffer is exclusive: with FrameBufferEnd at 120, a request in tick 119 still
    // chains and one in tick 120 doesn't. Without a match, Chained keeps the value it had.
    if (chain.ChainedRequestAnimState == requestAnimState && frame.Number < chain.FrameBufferEnd)
        character.CharacterState.Chained = chain.ChainedValue;
}

// The one of five values that belongs to the category.
static Fixed OfCategory(const AttackData& data, Fixed ground, Fixed air, Fixed heavy, Fixed special, Fixed thrown) {
    switch (data.General.Category) {
        case AttackCategories::Ground:
            return ground;
        case AttackCategories::Air:
            return air;
        case AttackCategories::Heavy:
            return heavy;
        case AttackCategories::Special:
            return special;
        case AttackCategories::Throw:
            return thrown;
    }
    // Any other category gets no points and no flat change.
    return 0;
}

Fixed GetAttributePoints(const Character& character, const AttackData& data, bool isAttacker) {
    // Works on any set of points with these five fields, so attack and defence share one choice.
    auto pick = [&](const auto& points) {
        return OfCategory(
            data, points.DamageGround, points.DamageAir, points.DamageHeavy, points.DamageSpecial, points.DamageThrow);
    };
    const PlayerAttributes& attributes = character.CharacterInfo.Attributes;
    return isAttacker ? pick(attributes.Attack) : pick(attributes.Defence);
}

Fixed GetAttackDamageModifier(const Character& attacker, const AttackData& data) {
    const CharacterModifier& active = attacker.CharacterModifierInfo.ActiveModifier;
    return OfCategory(data, active.AttackDamageGround.GetValue(), active.AttackDamageAir.GetValue(),
        active.AttackDamageHeavy.GetValue(), active.AttackDamageSpecial.GetValue(),
        active.AttackDamageThrow.GetValue());
}

Fixed GetDefendDamageModifier(const Character& defender, const AttackData& data) {
    const CharacterModifier& active = defender.CharacterModifierInfo.ActiveModifier;
    return OfCategory(data, active.DefendDamageGround.GetValue(), active.DefendDamageAir.GetValue(),
        active.DefendDamageHeavy.GetValue(), active.DefendDamageSpecial.GetValue(),
        active.DefendDamageThrow.GetValue());
}

void ApplyOffset(Attack& attack, const SimTransform2D& source, int32_t faceDir, FixedVector2 offset) {
    // Only X is mirrored: an offset of {2, 1} with faceDir -1 lands 2 lower in X and 1 higher in
    // Y. Both coordinates are worked out before the assignment, so `source` may be the attack's
    // own transform, as it is in InitialiseDynamicBody.
    attack.Transform2D.Position = {source.Position.X + offset.X * faceDir, source.Position.Y + offset.Y};
}

}  // namespace vorlan::sim
