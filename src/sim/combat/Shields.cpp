/*
 * Settles a hit that meets a shield or a counter instead of the body. A block either wears the
 * shield down, which brings stun, modifiers and a signal, or breaks it; both ways then share the
 * freeze frames and the effects on the attacker. The signal leads to
 * CharacterSystem::OnCharacterBlocked, which tells bots how long the attack will go on.
 */
#include "sim/combat/Shields.h"

#include "sim/character/CharacterAnimator.h"
#include "sim/character/PlayerModifiers.h"
#include "sim/combat/CharacterSystem.h"
#include "sim/combat/Hits.h"
#include "sim/kernel/FixedMath.h"
#include "sim/tuning/KnockbackConfiguration.h"

namespace vorlan::sim {

void SetAttackBlocked(const Frame& frame, Character& bot, const Attack& attack, const Character& attacker) {
    if (!attacker.CharacterState.CurrentState()) return;
    CharacterBotCombatBlockedInfo& blocked = bot.CharacterInfo.CharacterBotInfo.CombatInfo.AttackBlockedInfo;
    // Estimates when the attack ends: on frame 1000, with an animation of 40 frames, the attacker
    // 12 frames into its state and the attack 2 frames old, that is 1026.
    int32_t end = frame.Number + GetAnimationLengthInFrames(frame, attacker) - attacker.CharacterState.FramesAlive -
                  attack.Fields.FramesAlive;
    // Keeps the latest end, so a shorter attack blocked in between doesn't make the bot think that
    // the danger is over sooner.
    if (end <= blocked.AttackEndFrame) return;
    blocked = {frame.Number, end, true, attack.EntityRef(), attacker.EntityRef()};
}

void OnHitBlock(
    Frame& frame, const AttackInfo& attackInfo, Character& defender, const Attack& attack, Character& attacker) {
    const Fixed shieldDamage = (attackInfo.Damage * attackInfo.AttackShieldMultiplier) * attackInfo.ShieldMultiplier;
    Fixed& shield = defender.CharacterInfo.GeneralInfo.ShieldAmount;
    // A shield that exactly equals the damage holds and drops to 0; only greater damage breaks it.
    if (shield < shieldDamage) {
        ShieldBreak(frame, defender);
    } else {
        shield -= shieldDamage;
        const KnockbackConfiguration& config = *frame.RuntimeConfig().KnockbackConfig;
        // With a base of 3 and 0.4 per damage, a shield damage of 10 stuns for 7 frames.
        defender.CharacterInfo.StunnedInfo.ShieldStunnedFrames =
            FixedMath::RoundToInt(config.ShieldStunBase + config.ShieldStunPerDamage * shieldDamage);
        ActivatePlayerModifier(frame, defender, &attacker, CharacterModifierTrigger::OnBlocked);
        ActivatePlayerModifier(frame, attacker, &defender, CharacterModifierTrigger::OnAttackWasDodgedOrBlocked);
        ActivatePlayerModifier(frame, attacker, &defender, CharacterModifierTrigger::OnAttackWasBlocked);
        frame.Signals.OnCharacterBlocked(defender.EntityRef(), attacker.EntityRef(), attack.EntityRef(), shieldDamage);
    }
    OnHitCalculateFreezeFrames(frame, defender, attacker, shieldDamage, attack);
    // An attacker without a current state still gets its freeze frames, but has no state in which
    // to note the hit.
    if (!attacker.CharacterState.CurrentState()) return;
    attacker.CharacterState.HittedEntities.attackHitEnemy = true;
    if (attacker.CharacterInfo.ActiveState == CharacterStateType::SpecialAttackStopOnHit)
        attacker.CharacterInfo.RequestAnimState = RequestAnimState::SpecialAttackOnHit;
}

void OnHitCounter(
    Frame& frame, const AttackInfo& attackInfo, Character& defender, const Attack& attack, Character& attacker) {
    defender.CharacterInfo.RequestAnimState = RequestAnimState::SpecialAttackCounter;
    // Freezes by the full damage of the attack, where a block goes by the damage to the shield.
    OnHitCalculateFreezeFrames(frame, defender, attacker, attackInfo.Damage, attack);
}

void ShieldBreak(Frame& frame, Character& character) {
    // A broken shield stays up until the state changes, and would break again on every tick.
    if (character.CharacterInfo.RequestAnimState == RequestAnimState::Dizzy) return;
    // The check above lets this event out once per break, as the request set below stops a repeat
    // while it is pending.
    frame.Events.CharacterShieldBreak(character.EntityRef());
    character.CharacterInfo.GeneralInfo.ShieldAmount = 0;
    character.CharacterInfo.RequestAnimState = RequestAnimState::Dizzy;
}

void CharacterSystem::OnCharacterBlocked(
    Frame& frame, EntityRefCharacter characterRef, EntityRefCharacter attackerRef, EntityRefAttack attackRef, Fixed) {
    Character* character = frame.GetCharacter(characterRef);
    const Character* attacker = frame.GetCharacter(attackerRef);
    const Attack* attack = frame.GetAttack(attackRef);
    // The signal carries references, so each of the three is looked up again, and one that is gone
    // ends the handling.
    if (!character || !attacker || !attack) return;
    if (character->CharacterInfo.CharacterBotInfo.IsBot) SetAttackBlocked(frame, *character, *attack, *attacker);
    frame.Events.CharacterBlocked(characterRef, attack->Fields.faceDir);
}

}  // namespace vorlan::sim
