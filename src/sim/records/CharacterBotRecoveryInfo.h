#pragma once

#include "sim/kernel/CountedArray.h"
#include "sim/records/Input.h"
#include "sim/records/References.h"

#include <array>

// How a bot that was knocked off the arena plans to come back.
namespace vorlan::sim {

enum class CharacterStateType : int32_t;

// The approach point of an edge: the edge itself or one of two points above it.
enum class CharacterBotRecoveryPaths : int32_t { None, Low, Middle, High };
VORLAN_DESCRIBE_ENUM(CharacterBotRecoveryPaths, None, Low, Middle, High)

// The height that the way keeps to around its target.
enum class CharacterBotRecoveryDirection : int32_t { Low, Middle, High };
VORLAN_DESCRIBE_ENUM(CharacterBotRecoveryDirection, Low, Middle, High)

enum class BotRecoveryDirectionPattern : int32_t { None = 0, Up = 1, Down = -1 };
VORLAN_DESCRIBE_ENUM(BotRecoveryDirectionPattern, None, Up, Down)

enum class RecoveryInputActions : int32_t { Movement, Falling, StateXRecovery, StateYRecovery, Jump, Dodge };
VORLAN_DESCRIBE_ENUM(RecoveryInputActions, Movement, Falling, StateXRecovery, StateYRecovery, Jump, Dodge)

// What a difficulty unlocks by chance for one recovery.
enum class BotRecoveryContentLevels : int32_t {
    None,
    RecoverSaferOption,
    DodgeAttacks,
    ChangePathDuringRecovery,
    EdgeGuardDuringRecovery,
    CancelEndLag,
};
VORLAN_DESCRIBE_ENUM(BotRecoveryContentLevels, None, RecoverSaferOption, DodgeAttacks, ChangePathDuringRecovery,
    EdgeGuardDuringRecovery, CancelEndLag)

struct CharacterBotRecoveryInputPositionInfo {
    FixedVector2 StartPosition;
    FixedVector2 EndPosition;

    FixedVector2 Velocity() const { return EndPosition - StartPosition; }
};
VORLAN_DESCRIBE(CharacterBotRecoveryInputPositionInfo, (), (StartPosition, EndPosition))

// One step of a plan: an input that is held for some ticks.
struct CharacterBotRecoveryInputInfo {
    int32_t StartFrame;  // 0: empty
    CharacterBotRecoveryInputPositionInfo CalculatedPositions;
    CharacterBotRecoveryInputPositionInfo RealPositions;
    FixedVector2 VelocityLastFrame;  // where the prediction of the next step begins
    FixedVector2 Velocity;           // the whole way
    Bool32 Logged;
    Bool32 IsDone;
    RecoveryInputActions LinkedAction;
    CharacterStateType FinishedState;  // ends the step when it comes; None: at once
    int32_t DurationInFrames;
    Input InputToExecute;

    bool Enabled() const { return StartFrame > 0; }
    int32_t EndFrame() const { return StartFrame + DurationInFrames; }
};
VORLAN_DESCRIBE(CharacterBotRecoveryInputInfo, (),
    (StartFrame, CalculatedPositions, RealPositions, VelocityLastFrame, Velocity, Logged, IsDone, LinkedAction,
        FinishedState, DurationInFrames, InputToExecute))

struct CharacterBotRecoveryChangePathContentLevel {
    Bool32 PathChanged;  // once for each recovery
    Fixed CharacterXValueReached;
};
VORLAN_DESCRIBE(CharacterBotRecoveryChangePathContentLevel, (), (PathChanged, CharacterXValueReached))

struct CharacterBotRecoveryContentLevels {
    int32_t AllowedContentLevelsCount;
    Bool32 CanExecuteAttacks;
    Bool32 CanExecuteDodge;
    std::array<BotRecoveryContentLevels, 5> AllowedContentLevels;
    CharacterBotRecoveryChangePathContentLevel ChangePath;

    bool IsSound() const { return IsCountOf(AllowedContentLevels, AllowedContentLevelsCount); }
};
VORLAN_DESCRIBE(CharacterBotRecoveryContentLevels, (),
    (AllowedContentLevelsCount, CanExecuteAttacks, CanExecuteDodge, AllowedContentLevels, ChangePath))

struct CharacterBotRecoveryInfo {
    Bool32 ForceRecalculation;
    CharacterBotRecoveryPaths CurrentPath;
    CharacterBotRecoveryDirection Direction;
    BotRecoveryDirectionPattern CurrentDirectionPattern;
    FixedVector2 PathLocation;
    EntityRefEdgeGrab EdgeGrab;  // the edge it comes back to, or guards
    int32_t CurrentExecutingInputIndex;
    int32_t TotalCalculatedInputs;  // from the current one to the end of the plan
    CharacterBotRecoveryContentLevels ContentLevels;
    std::array<CharacterBotRecoveryInputInfo, 20> Inputs;

    static constexpr int32_t HashSeed = 179;
    bool IsSound() const {
        int32_t size = int32_t(Inputs.size());
        return CurrentExecutingInputIndex >= 0 && CurrentExecutingInputIndex <= size && TotalCalculatedInputs >= 0 &&
               TotalCalculatedInputs <= size;
    }
};
VORLAN_DESCRIBE(CharacterBotRecoveryInfo, (),
    (ForceRecalculation, CurrentPath, Direction, CurrentDirectionPattern, PathLocation, EdgeGrab,
        CurrentExecutingInputIndex, TotalCalculatedInputs, ContentLevels, Inputs))
static_assert(std::has_unique_object_representations_v<CharacterBotRecoveryInfo>);

struct CharacterEdgeGuardingInfo {
    Bool32 IsEdgeGuarding;
    Bool32 EdgeGuardExecuted;
    AssetRefCharacterBotRecoveryAction EdgeGuardAction_;

    const CharacterBotRecoveryAction* EdgeGuardAction() const;
};
VORLAN_DESCRIBE(CharacterEdgeGuardingInfo, (), (IsEdgeGuarding, EdgeGuardExecuted, EdgeGuardAction_))

}  // namespace vorlan::sim
