/*
 * Applies a hit to the fighter it reaches, with OnHitDamage as the main path. It adds the damage,
 * sends the event, sets the freeze, runs modifiers and records the attacker, and after that works
 * out the knockback. KnockbackPower reads the defender's raised total, so damage must come first.
 * Unless the attack has no knockback or ResistKnockback bears it, Launch then breaks holds and
 * writes the flight, the stun and the animation state.
 */
#include "sim/combat/Hits.h"

#include "sim/character/CharacterAnimator.h"
#include "sim/character/CharacterController.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterModifiers.h"
#include "sim/character/Holds.h"
#include "sim/character/PlayerModifiers.h"
#include "sim/combat/AttackController.h"
#include "sim/combat/Items.h"
#include "sim/kernel/FixedMath.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/KnockbackConfiguration.h"

#include <algorithm>
#include <cmath>

namespace vorlan::sim {

Fixed KnockbackPower(const Frame& frame, const AttackInfo& attackInfo, const Character& defender) {
    // A set value other than zero is final: percentage, weight, scale and base are all skipped.
    if (attackInfo.KnockbackSet != 0) return attackInfo.KnockbackSet;
    const KnockbackConfiguration& config = *frame.RuntimeConfig().KnockbackConfig;
    const Fixed percentage = defender.CharacterInfo.GeneralInfo.TotalDamage;
    const Fixed fromPercentage = percentage / config.CurrentDamageDivider;
    // The percentage already includes this hit. A defender at 50 struck for 15 enters with 65, so
    // the product is 65 * 15 = 975 before the divider.
    const Fixed fromDamage = (percentage * attackInfo.Damage) / config.AttackDamageDivider;
    // A greater weight makes the divisor larger and so the blow weaker.
    const Fixed weight =
        config.WeightDivideOn / (defender.Fields.CharacterData()->GetWeight(frame, defender) + config.WeightAdd);
    const Fixed power = (fromPercentage + fromDamage) * weight * config.GlobalScaling + config.GloballAdd;
    // GloballAdd, added just above, is still multiplied by KnockbackScale, while KnockbackBase
    // comes last and is not scaled.
    return power * attackInfo.KnockbackScale + attackInfo.KnockbackBase;
}

// Needs a current state whose resistance is fully active at its present age. One satisfied
// condition is enough. The thresholds are inclusive and zero switches them off: a DamageThreshold
// of 15 bears a hit of 15, and one of 14 does not.
bool ResistKnockback(const Character& defender, Fixed power, Fixed damage) {
    const CharacterKnockbackResistanceStateInfo& resistance = defender.CharacterInfo.KnockbackResistanceStateInfo;
    if (!defender.CharacterState.CurrentState()) return false;
    if (!resistance.IsFullyActive(defender.CharacterState.FramesAlive)) return false;
    return resistance.Infinite || (resistance.KnockbackThreshold > 0 && power <= resistance.KnockbackThreshold) ||
           (resistance.DamageThreshold > 0 && damage <= resistance.DamageThreshold);
}

// One of the few places that count in floating point: the order and the precision of each step are part of the rules.
static int32_t FreezeFrames(const KnockbackConfiguration& config, Fixed damage) {
    const float points = damage.ToFloat();
    // This product is rounded to float before it is widened, while the root and the sum are in
    // double. With 0.3 per point and a base of 1.5, 15 damage gives 3.87 + 4.5 + 1.5 = 9.87, hence
    // 9 frames.
    const float linear = points * config.FreezeFramesPerDamage;
    const double frames = std::sqrt(double(points)) + double(linear) + double(config.FreezeFramesBase);
    // Clamping before the conversion keeps the value well inside the range of int32_t.
    return int32_t(std::floor(std::clamp(frames, 0.0, 10000.0)));
}

void OnHitCalculateFreezeFrames(
    const Frame& frame, Character& defender, Character& attacker, Fixed damage, const Attack& attack) {
    if (attack.Fields.AttackInfo.NoFreezeFrames) return;
    const int32_t frames = FreezeFrames(*frame.RuntimeConfig().KnockbackConfig, damage);
    // Takes the longer of the running freeze and the new one, so several hits in a row do not add
    // up: 2 frames left and 9 new ones give 9, and 20 left stay 20.
    auto freeze = [frames](Character& character) {
        int32_t& left = character.CharacterInfo.FreezeFrameData.TotalFrames;
        left = std::max(left, frames);
    };
    freeze(defender);
    if (attack.Fields.AttackData()->IsMelee()) freeze(attacker);
}

static void ExecuteDamage(Frame& frame, const AttackInfo& attackInfo, Character& attacker, Character& defender) {
    const Fixed damage = attackInfo.Damage;
    // KnockbackPower reads this total as the percentage, so it has to be raised before the power
    // is computed.
    defender.CharacterInfo.GeneralInfo.TotalDamage += damage;
    defender.CharacterInfo.GeneralInfo.TotalDamageRecieved += damage;
    // What a creature does counts for the one who called it.
    Character* owner = frame.GetCharacter(attacker.CreatureInfo.Owner);
    (owner ? *owner : attacker).CharacterInfo.GeneralInfo.TotalDamageDone += damage;

    // The points for the special ability go to the attacker itself, even where the damage total
    // went to its owner.
    if (attackInfo.GatherSpecialAbility && attacker.CharacterInfo.SpecialAbilityInfo.Enabled)
        IncrementValue(frame, attacker, CharacterSpecialAbilityTypes::DamageDone, damage);
    if (defender.CharacterInfo.SpecialAbilityInfo.Enabled)
        IncrementValue(frame, defender, CharacterSpecialAbilityTypes::DamageTaken, damage);
}

constexpr Fixed PowerToFly = 80;  // a weaker blow only makes its prey flinch

// Which way the spark of a hit points, in degrees.
static int32_t HitEffectAngle(const Attack& attack) {
    const int degree = AttackController::GetKnockbackDegree(attack).ToInt();
    const bool toTheRight = attack.Fields.faceDir > 0;
    // Forward covers degrees below 71 and above 289, and 110 to 250 is backward; both are mirrored
    // by the attack's facing. A degree of 45 gives 0 facing right and 180 facing left. The bands
    // between them give 90 and 270 whichever way the attack faces.
    if (degree < 71 || degree > 289) return toTheRight ? 0 : 180;
    if (degree < 110) return 90;
    if (degree <= 250) return toTheRight ? 180 : 0;
    return 270;
}

static void ActivateAttackDataModifiers(Frame& frame, const Attack& attack, Character& attacker, Character& defender) {
    const AttackData& data = *attack.Fields.AttackData();
    Activate(frame, data.OnHitSelfModifiers, attacker);
    Activate(frame, data.OnHitOtherModifiers, defender);
}

// Nothing keeps its hold on a fighter that is sent flying.
static void ReleaseBeforeLaunch(Frame& frame, Character& defender) {
    ReleaseGrabbed(frame, defender);
    ReleaseAbsorbs(frame, defender);
    // The item is dropped here and not destroyed, unlike at death.
    if (Item* item = frame.GetItem(defender.CharacterItemInfo.LinkedHoldingItem)) Drop(frame, *item);
}

// Reads AttackDegree from the defender's knockback, so Launch must have stored it already. With
// the location rule, the side the defender stands on decides instead of the attack's facing, and
// equal X counts as the right side.
static void SetLaunchDirection(
    const AttackInfo& attackInfo, Character& defender, const Attack& attack, const Character& attacker) {
    CharacterKnockbackInfo& launch = defender.CharacterInfo.KnockbackInfo;
    int32_t& facing = defender.CollisionInfo.faceDir;
    if (attackInfo.KnockBackFacingOnLocation) {
        launch.Direction = defender.Transform2D.Position.X < attacker.Transform2D.Position.X ? -1 : 1;
        facing = -launch.Direction;
        return;
    }
    launch.Direction = attack.Fields.faceDir;
    // Both limits are exclusive. With Direction 1, a degree of 45 turns the defender to -1 and 135
    // turns it to 1, while exactly 90 is treated like 45.
    const bool sentBackwards = launch.AttackDegree > 90 && launch.AttackDegree < 270;
    facing = sentBackwards ? launch.Direction : -launch.Direction;
}

static void Launch(Frame& frame, const AttackInfo& attackInfo, Character& defender, const Attack& attack,
    Character& attacker, Fixed power) {
    CharacterInfo& info = defender.CharacterInfo;
    // Holds are undone before the new animation states are written below, so the launch has the
    // last word on them.
    ReleaseBeforeLaunch(frame, defender);

    info.KnockbackInfo.Power = power;
    info.KnockbackInfo.Applied = false;
    info.KnockbackInfo.AttackDegree = FixedMath::Floor(attackInfo.KnockBackDegree);
    SetLaunchDirection(attackInfo, defender, attack, attacker);

    // A charge in progress is lost with the launch, and the shield stun gives way to the stun
    // computed below.
    info.Charge.ActiveCharge = false;
    info.FramesCharging = 0;
    info.StunnedInfo.ShieldStunnedFrames = 0;
    info.GeneralInfo.InvurnableCooldown = -1;
    defender.CollisionInfo.ClearAllAirStateExecution();
    constexpr int shortestStun = 30;
    const Fixed stun = power * frame.RuntimeConfig().KnockbackConfig->StunnedFramesPerPower;
    // The product is cut to whole frames and then raised to at least 30, so even a weak launch
    // stuns for that long.
    info.StunnedInfo.StunnedFrames = std::max(stun.ToInt(), shortestStun);

    // Exactly 80 already flies. A weaker blow gets the same power, direction and stun fields and
    // differs in its first animation.
    info.PrimaryAnimState = power >= PowerToFly ? PrimaryAnimState::KnockbackStart : PrimaryAnimState::FlinchStart;
    info.RequestAnimState = RequestAnimState::None;
    TellAnimator(defender, info.PrimaryAnimState);
    TellAnimator(defender, info.RequestAnimState);
}

void OnHitDamage(
    Frame& frame, const AttackInfo& attackInfo, Character& defender, const Attack& attack, Character& attacker) {
    const Fixed damage = attackInfo.Damage;
    ExecuteDamage(frame, attackInfo, attacker, defender);
    frame.Events.CharacterPercentageChange(
        defender.EntityRef(), damage, attack.Transform2D.Position, HitEffectAngle(attack), false, true);
    OnHitCalculateFreezeFrames(frame, defender, attacker, damage, attack);
    attacker.CharacterInfo.LagInfo.Land = 0;
    ActivateAttackDataModifiers(frame, attack, attacker, defender);
    ActivatePlayerModifier(frame, attacker, &defender, CharacterModifierTrigger::OnHit, damage);
    ActivatePlayerModifier(frame, defender, &attacker, CharacterModifierTrigger::OnDamaged, damage);
    // OnCharacterDeath credits the kill from this field. It is set before the knockback is
    // decided, so a hit that is resisted still counts as the last one.
    defender.Fields.HitByLastCharacter = attack.Fields.Source;
    if (attacker.CharacterState.CurrentState()) attacker.CharacterState.HittedEntities.attackHitEnemy = true;

    const Fixed power = KnockbackPower(frame, attackInfo, defender);
    // Leaving here keeps the damage, the freeze and the modifiers, but skips the release, so the
    // defender's holds and item are not touched by Launch.
    if (attackInfo.NoKnockBack || ResistKnockback(defender, power, damage)) return;
    Launch(frame, attackInfo, defender, attack, attacker, power);
}

}  // namespace vorlan::sim
