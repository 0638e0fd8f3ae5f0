#pragma once

#include "sim/records/CharacterModifier.h"

namespace vorlan::sim {

// What can set off a perk. "The other" is the second character of the event.
enum class CharacterModifierTrigger : int32_t {
    Permanent,  // after every spawn
    OnKill,     // the other is the victim
    OnDeath,    // the last attacker
    OnSpawn,
    OnHit,           // the defender
    OnDamaged,       // the attacker
    OnBlocked,       // the attacker
    OnGroundDodge,   // never raised
    OnGroundDodged,  // the attacker whose attack was dodged
    OnAirDodge,
    OnAirDodged,  // the attacker
    OnDodge,      // never raised
    OnDodged,     // the attacker
    OnJump,
    OnGroundJump,
    OnAirJump,
    OnAttackWasDodged,  // the defender, here and below
    OnAttackWasBlocked,
    OnAttackWasDodgedOrBlocked,
    OnCharacterTransformation,
};
VORLAN_DESCRIBE_ENUM(CharacterModifierTrigger, Permanent, OnKill, OnDeath, OnSpawn, OnHit, OnDamaged, OnBlocked,
    OnGroundDodge, OnGroundDodged, OnAirDodge, OnAirDodged, OnDodge, OnDodged, OnJump, OnGroundJump, OnAirJump,
    OnAttackWasDodged, OnAttackWasBlocked, OnAttackWasDodgedOrBlocked, OnCharacterTransformation)

enum class TargetPlayerModifier : int32_t { Self, Other };
VORLAN_DESCRIBE_ENUM(TargetPlayerModifier, Self, Other)

// A perk that a player's talents bring along.
struct PlayerModifierConfiguration : SimAsset {
    CharacterModifierTrigger Trigger = CharacterModifierTrigger::Permanent;
    Fixed TriggerThreshold = 0;  // the event's value must reach it
    TargetPlayerModifier Target = TargetPlayerModifier::Self;
    int32_t MaxActiveCount = 0;  // instances at once on one character
    CharacterModifierData Modifier;
};
VORLAN_DESCRIBE(PlayerModifierConfiguration, (SimAsset), (Trigger, TriggerThreshold, Target, MaxActiveCount, Modifier))

}  // namespace vorlan::sim
