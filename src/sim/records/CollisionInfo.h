#pragma once

#include "sim/kernel/CountedArray.h"
#include "sim/kernel/Described.h"
#include "sim/kernel/Plain.h"

#include <array>
#include <type_traits>

// What a body touches, and what a character has used up since it last stood on the ground.
namespace vorlan::sim {

enum class AirStateExecutionType : int32_t {
    None,
    JumpAir,
    SpecialAirUp,
    SpecialAirDown,
    SpecialAirSide,
    SpecialAirNeutral,
    DodgeAir,
};
VORLAN_DESCRIBE_ENUM(
    AirStateExecutionType, None, JumpAir, SpecialAirUp, SpecialAirDown, SpecialAirSide, SpecialAirNeutral, DodgeAir)

// On a character: how often it did this since it left the ground. In its asset: how often it may.
struct AirStateExecution {
    AirStateExecutionType ExecutionType;
    int32_t TotalTimesExecuted;
};
VORLAN_DESCRIBE(AirStateExecution, (), (ExecutionType, TotalTimesExecuted))
static_assert(std::has_unique_object_representations_v<AirStateExecution>);

enum class CooldownExecutionType : int32_t {
    None,
    DodgeAir,
    JumpAir,
    SpecialUp,
    SpecialDown,
    SpecialSide,
    SpecialNeutral,
    SpecialAirUp,
    SpecialAirDown,
    SpecialAirSide,
    SpecialAirNeutral,
    AirUp,
    AirDown,
    AirForward,
    AttackUp,
    AttackDown,
    HeavyUp,
    HeavyDown,
    HeavyForward,
    SpecialNeutralEmp,
};
VORLAN_DESCRIBE_ENUM(CooldownExecutionType, None, DodgeAir, JumpAir, SpecialUp, SpecialDown, SpecialSide,
    SpecialNeutral, SpecialAirUp, SpecialAirDown, SpecialAirSide, SpecialAirNeutral, AirUp, AirDown, AirForward,
    AttackUp, AttackDown, HeavyUp, HeavyDown, HeavyForward, SpecialNeutralEmp)

struct CooldownExecution {
    CooldownExecutionType ExecutionType;
    Fixed CooldownInSeconds;
    int32_t FrameExecuted;  // tick of the last use
};
VORLAN_DESCRIBE(CooldownExecution, (), (ExecutionType, CooldownInSeconds, FrameExecuted))
static_assert(std::has_unique_object_representations_v<CooldownExecution>);

// The contacts of the last collision step. Fields that end in Old are those of the step before.
struct CollisionInfo {
    Bool32 above;
    Bool32 below;  // stands on something
    Bool32 left;
    Bool32 right;
    int32_t verticalLayer;
    int32_t horizontalLayer;
    Fixed edgeGrabTimer;  // seconds since the character let go of a ledge
    int32_t moveDir;      // -1 or +1
    int32_t faceDir;      // -1 or +1
    Bool32 back;          // the stick points against the facing
    Bool32 ascendingSlope;
    Bool32 descendingSlope;
    Fixed slopeAngle;  // degrees between the slope's normal and straight up
    FixedVector2 normal;
    Fixed slopeAngleOld;
    FixedVector2 moveAmountOld;  // the wanted move, before anything stopped it
    Bool32 belowOld;
    Bool32 ascendingSlopeOld;
    Bool32 descendingSlopeOld;
    int32_t AirStateExecutionsCount;
    std::array<AirStateExecution, 10> AirStateExecutions;  // each type at most once, unused entries are zero
    int32_t CooldownExecutionsCount;
    std::array<CooldownExecution, 10> CooldownExecutions;

    bool vertical() const { return above || below; }
    bool horizontal() const { return left || right; }
    bool canEdgeGrab() const { return edgeGrabTimer > 0.5_fp; }

    bool IsSound() const {
        return IsCountOf(AirStateExecutions, AirStateExecutionsCount) &&
               IsCountOf(CooldownExecutions, CooldownExecutionsCount);
    }

    // Starts a collision step: the contacts become the old ones.
    void Reset();

    // None when the action wasn't recorded. Change the entry in place.
    AirStateExecution* GetAirStateExecution(AirStateExecutionType type);
    const AirStateExecution* GetAirStateExecution(AirStateExecutionType type) const;
    bool AddAirStateExecution(const AirStateExecution& execution);  // false when the list is full
    void ClearAllAirStateExecution();

    CooldownExecution* GetCooldownExecution(CooldownExecutionType type);
    const CooldownExecution* GetCooldownExecution(CooldownExecutionType type) const;
    bool AddCooldownExecution(const CooldownExecution& execution);  // false when the list is full
    void RemoveCooldownExecution(CooldownExecutionType type);

    static constexpr int32_t HashSeed = 499;
};
VORLAN_DESCRIBE(CollisionInfo, (),
    (above, below, left, right, verticalLayer, horizontalLayer, edgeGrabTimer, moveDir, faceDir, back, ascendingSlope,
        descendingSlope, slopeAngle, normal, slopeAngleOld, moveAmountOld, belowOld, ascendingSlopeOld,
        descendingSlopeOld, AirStateExecutionsCount, AirStateExecutions, CooldownExecutionsCount, CooldownExecutions))
static_assert(std::has_unique_object_representations_v<CollisionInfo>);

}  // namespace vorlan::sim
