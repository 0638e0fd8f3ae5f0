/*
 * Records where a player stands in the tutorial: the current step with its progress, the actions
 * open to the player and the bots taking part. The step is one flat record for all kinds of step,
 * with StepType naming the kind. Since the enums start with None at 0, a zeroed record reads as
 * having no step, message or action. The allowed actions are an InputInfo, the same type that
 * filters a player's Input.
 */
#pragma once

#include "sim/records/EntityRef.h"
#include "sim/records/Input.h"

#include <array>

namespace vorlan::sim {

enum class TutorialStepTypes : int32_t {
    None,
    Waypoints,
    SpawnBots,
    ChooseCharacter,
    ReadMessage,
    ExecuteAction,
    KnockoutBorders,
    SetBotDamage,
    WaitTime,
    SetBotDifficulty,
    KnockoutBot,
};
// The list is written out by hand, so a new step type has to be entered here as well as in the
// enum.
VORLAN_DESCRIBE_ENUM(TutorialStepTypes, None, Waypoints, SpawnBots, ChooseCharacter, ReadMessage, ExecuteAction,
    KnockoutBorders, SetBotDamage, WaitTime, SetBotDifficulty, KnockoutBot)

enum class TutorialReadMessageTypes : int32_t {
    None,
    Movement,
    NormalAttack,
    HeavyAttack,
    SpecialAttack,
    Defend,
    KnockoutBorders,
    KnockoutBordersAfter,
    KnockoutBot,
};
VORLAN_DESCRIBE_ENUM(TutorialReadMessageTypes, None, Movement, NormalAttack, HeavyAttack, SpecialAttack, Defend,
    KnockoutBorders, KnockoutBordersAfter, KnockoutBot)

enum class TutorialActionTypes : int32_t { None, NormalAttack, HeavyAttack, SpecialAttack, Defend };
VORLAN_DESCRIBE_ENUM(TutorialActionTypes, None, NormalAttack, HeavyAttack, SpecialAttack, Defend)

// How far the current step has come.
struct TutorialStepInfo {
    Bool32 MarkStepAsDone;
    TutorialStepTypes StepType;
    TutorialReadMessageTypes ReadMessageType;
    // Don't cast this to InputActions, as the numbers differ: NormalAttack is 1 here, which is
    // Jump there, and HeavyAttack is 2, which is SpecialAttack there.
    TutorialActionTypes ExecuteActionType;
    int32_t StepIteration;  // actions done, waypoints passed, characters shown
    int32_t TotalIterations;
    // This and NextIterationFrame are frame numbers, unlike the times in GameState, which are
    // seconds.
    int32_t StartFrame;
    int32_t NextIterationFrame;  // when the step goes on by itself
    EntityRefTutorialWaypoint CurrentWaypoint;
    std::array<EntityRefCharacter, 20> ChooseCharacters;
};
VORLAN_DESCRIBE(TutorialStepInfo, (),
    (MarkStepAsDone, StepType, ReadMessageType, ExecuteActionType, StepIteration, TotalIterations, StartFrame,
        NextIterationFrame, CurrentWaypoint, ChooseCharacters))

struct TutorialInfo {
    int32_t CurrentStepId;
    TutorialStepInfo CurrentStepInfo;
    Bool32 IsInputBlocked;  // the player can do only what is allowed
    Bool32 InformedTutorialDone;
    // A zeroed set allows nothing: CheckAllowedInput would then centre the stick and clear all six
    // buttons.
    InputInfo AllowedInput;
    InputInfo NewAllowedInput;  // what this step introduces, for the hints on screen
    // No count is kept beside these 20 places, unlike the character lists of TeamData, so a place
    // in use has to be told by its reference.
    std::array<EntityRefCharacter, 20> Bots;
};
VORLAN_DESCRIBE(TutorialInfo, (),
    (CurrentStepId, CurrentStepInfo, IsInputBlocked, InformedTutorialDone, AllowedInput, NewAllowedInput, Bots))
static_assert(std::has_unique_object_representations_v<TutorialInfo>);

}  // namespace vorlan::sim
