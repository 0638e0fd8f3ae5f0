#pragma once

#include "sim/kernel/KernelJson.h"
#include "sim/records/CharacterBotRecoveryInfo.h"
#include "sim/records/CharacterInput.h"
#include "sim/records/CollisionInfo.h"

namespace vorlan::sim {

class Frame;
struct Character;

// How often a character may still jump, dodge or attack before it lands, counted along a plan.
class AirStateExecutionsLeft {
public:
    explicit AirStateExecutionsLeft(const Character& character);

    int32_t Left(AirStateExecutionType type) const { return left[size_t(type)]; }
    void Use(AirStateExecutionType type) { --left[size_t(type)]; }

private:
    std::array<int32_t, 7> left;
};

// A move that brings a bot back to the arena. Directions are -1 for left and 1 for right.
struct CharacterBotRecoveryAction : SimAsset {
    CharacterStateDataLink LinkedState;

    virtual Input GetInput(int direction) const = 0;
    virtual Input GetPlannedInput(int direction) const { return GetInput(direction); }
    virtual CharacterStateType GetFinishedState() const = 0;  // the state that tells it was done
    virtual AirStateExecutionType GetAirStateExecutionType() const = 0;
    virtual int32_t GetStartupFrames() const { return 0; }

    // How far it would carry the character. `velocity` is that before the move, and becomes that of its last tick.
    virtual FixedVector2 CalculateVelocity(
        Frame& frame, const Character& bot, int direction, FixedVector2& velocity) const = 0;

    int32_t GetDurationInFrames() const;
};
VORLAN_DESCRIBE(CharacterBotRecoveryAction, (SimAsset), (LinkedState))

struct CharacterBotRecoveryActionJump : CharacterBotRecoveryAction {
    Input GetInput(int direction) const override;
    Input GetPlannedInput(int direction) const override;  // drifts there as well
    CharacterStateType GetFinishedState() const override;
    AirStateExecutionType GetAirStateExecutionType() const override { return AirStateExecutionType::JumpAir; }
    FixedVector2 CalculateVelocity(Frame&, const Character&, int, FixedVector2&) const override;
};
VORLAN_DESCRIBE(CharacterBotRecoveryActionJump, (CharacterBotRecoveryAction), ())

struct CharacterBotRecoveryActionDodge : CharacterBotRecoveryAction {
    Input GetInput(int direction) const override;
    CharacterStateType GetFinishedState() const override;
    AirStateExecutionType GetAirStateExecutionType() const override { return AirStateExecutionType::DodgeAir; }
    int32_t GetStartupFrames() const override;  // until it makes invulnerable
    FixedVector2 CalculateVelocity(Frame&, const Character&, int, FixedVector2&) const override;
};
VORLAN_DESCRIBE(CharacterBotRecoveryActionDodge, (CharacterBotRecoveryAction), ())

// A state that some input leads to.
struct CharacterBotRecoveryActionState : CharacterBotRecoveryAction {
    CharacterInput ToTrigger{};

    Input GetInput(int direction) const override;
    CharacterStateType GetFinishedState() const override;
    AirStateExecutionType GetAirStateExecutionType() const override;
    FixedVector2 CalculateVelocity(Frame&, const Character&, int, FixedVector2&) const override;
};
VORLAN_DESCRIBE(CharacterBotRecoveryActionState, (CharacterBotRecoveryAction), (ToTrigger))

}  // namespace vorlan::sim
