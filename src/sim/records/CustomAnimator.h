#pragma once

#include "sim/kernel/Described.h"
#include "sim/kernel/Serialize.h"

#include <array>

namespace vorlan::sim {

// The action that a character asks its animator for.
enum class RequestAnimState : int32_t {
    None,
    NormalAttack,
    SpecialAttack,
    Jump,
    Block,
    EdgeGrab,
    DodgeForward,
    DodgeBackward,
    DodgeAir,
    HeavyForward,
    HeavyUp,
    HeavyDown,
    SpecialAttackUp,
    SpecialAttackCounter,
    SpecialAttackHold,
    Spawn,
    SpecialAttackCharge,
    Victory,
    Defeat,
    ItemPickup,
    ItemPlace,
    ItemRocketShoot,
    Dizzy,
    SpecialAttackAbility,
    SpecialAttackOnHit,
    Grab,
    GrabHold,
    GrabRelease,
    ThrowForward,
    ThrowBackward,
    AttackChainOnHit,
    SpecialAttackAbsorb,
    SpecialAttackAbsorbed,
    Transformed,
    Resurrect,
};
VORLAN_DESCRIBE_ENUM(RequestAnimState, None, NormalAttack, SpecialAttack, Jump, Block, EdgeGrab, DodgeForward,
    DodgeBackward, DodgeAir, HeavyForward, HeavyUp, HeavyDown, SpecialAttackUp, SpecialAttackCounter, SpecialAttackHold,
    Spawn, SpecialAttackCharge, Victory, Defeat, ItemPickup, ItemPlace, ItemRocketShoot, Dizzy, SpecialAttackAbility,
    SpecialAttackOnHit, Grab, GrabHold, GrabRelease, ThrowForward, ThrowBackward, AttackChainOnHit, SpecialAttackAbsorb,
    SpecialAttackAbsorbed, Transformed, Resurrect)

// What a hit forces upon it.
enum class PrimaryAnimState : int32_t { None, FlinchStart, Flinch, KnockbackStart, KnockBackLoop, Grabbed, Absorbed };
VORLAN_DESCRIBE_ENUM(PrimaryAnimState, None, FlinchStart, Flinch, KnockbackStart, KnockBackLoop, Grabbed, Absorbed)

// One value, seen as the type its graph declares for it.
struct CustomAnimatorRuntimeVariable {
    Fixed FP;

    int32_t Integer() const { return int32_t(uint32_t(uint64_t(FP.raw))); }
    bool Boolean() const { return (FP.raw & 0xFF) != 0; }
    void SetInteger(int32_t value) { FP.raw = (FP.raw & ~int64_t(0xFFFFFFFF)) | uint32_t(value); }
    void SetBoolean(bool value) { FP.raw = (FP.raw & ~int64_t(0xFF)) | int64_t(value); }

    // All three views travel; the first holds the whole value.
    void Serialize(SimBitStream& stream) {
        int32_t integer = Integer();
        bool boolean = Boolean();
        SerializePlain(stream, FP);
        SerializePlain(stream, integer);
        SerializePlain(stream, boolean);
    }
};
VORLAN_DESCRIBE(CustomAnimatorRuntimeVariable, (), (FP))

// Where a character's animator stands. All times are seconds of the state's own time.
struct CustomAnimator {
    int32_t id;  // asset of the graph, 0 for none
    Fixed time;
    Fixed normliased_time;
    Fixed last_time;
    Fixed length;
    int32_t current_state_id;  // 0 for none
    Bool32 freeze;
    Fixed speed;

    // While a transition runs: the state being left and the one it leads to, 0 when none runs.
    int32_t from_state_id;
    Fixed from_state_time;
    Fixed from_state_last_time;
    Fixed from_state_normliased_time;
    Fixed from_length;
    int32_t to_state_id;
    Fixed to_state_time;
    Fixed to_state_last_time;
    Fixed to_state_normliased_time;
    Fixed to_length;
    int32_t transition_index;
    Fixed transition_time;
    Fixed transition_duration;

    int32_t animator_blend_count;
    std::array<CustomAnimatorRuntimeVariable, 12> AnimatorVariables;  // in the order of the graph's
};
VORLAN_DESCRIBE(CustomAnimator, (),
    (id, time, normliased_time, last_time, length, current_state_id, freeze, speed, from_state_id, from_state_time,
        from_state_last_time, from_state_normliased_time, from_length, to_state_id, to_state_time, to_state_last_time,
        to_state_normliased_time, to_length, transition_index, transition_time, transition_duration,
        animator_blend_count, AnimatorVariables))

}  // namespace vorlan::sim
