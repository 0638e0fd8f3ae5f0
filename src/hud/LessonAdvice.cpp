/*
 * Chooses the line that a player should read now, from the state of the simulation alone. WhatToDo
 * serves the lessons and TipFor the first match; both ask WayBack first, because a fall matters
 * more than any task. Only when it has no advice does WhatToDo name the current step, and TipFor
 * look for a rival who is ready to be struck out. Nothing is remembered between calls, so the
 * answer changes as soon as the frame does.
 */
#include "hud/LessonAdvice.h"

#include "base/Describe.h"
#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/EdgeGrabs.h"
#include "sim/frame/Frame.h"
#include "sim/frame/PlayerInput.h"
#include "sim/tuning/CharacterStateData.h"

namespace vorlan {

using Actions = sim::TutorialActionTypes;
using Steps = sim::TutorialStepTypes;

static LessonLine LessonOf(const sim::Frame& frame, const sim::Character* player) {
    const sim::TutorialInfo& lessons = frame.Global().TutorialInfo;
    const sim::TutorialStepInfo& step = lessons.CurrentStepInfo;
    if (step.StepType == Steps::Waypoints) {
        // The order matters from here on: a newly allowed special comes before any jump, and a
        // sign beyond the edge before the first plain jump.
        if (lessons.NewAllowedInput.SpecialAttack) return {.text = "up", .action = "SpecialAttack", .isUpwards = true};
        const auto* sign = frame.GetTutorialWaypoint(step.CurrentWaypoint);
        if (sign && sim::IsOverTheEdge(frame, sign->Transform2D.Position)) return {"edge", "Jump"};
        if (lessons.AllowedInput.Jump && step.StepIteration == 0) return {"jump", "Jump"};
        const bool isOut = player && sim::IsOverTheEdge(frame, player->Transform2D.Position);
        return {isOut ? "back" : "walk", "Horizontal"};
    }
    if (step.StepType == Steps::KnockoutBot) return {"fight", "HeavyAttack"};
    const std::string_view text = step.ExecuteActionType == Actions::Defend ? "defend" : "execute";
    return {text, EnumName(step.ExecuteActionType), step.TotalIterations > 1};
}

// Being over the edge isn't enough where the lesson's own sign is out there. Then he may rise
// towards it, and counts as fallen only when his velocity turns negative or he is below height 0.
static bool HasFallen(const sim::Frame& frame, const sim::Character& player) {
    if (player.CollisionInfo.below) return false;  // some arenas have ground beyond their edges
    const auto* sign = frame.GetTutorialWaypoint(frame.Global().TutorialInfo.CurrentStepInfo.CurrentWaypoint);
    const bool isMeantToBeOut = sign && sim::IsOverTheEdge(frame, sign->Transform2D.Position);
    const bool isFalling = player.CharacterInfo.GeneralInfo.Velocity.Y < 0;
    const bool isOut = sim::IsOverTheEdge(frame, player.Transform2D.Position) && (isFalling || !isMeantToBeOut);
    return isOut || player.Transform2D.Position.Y < 0;
}

// Nobody can do what he is asked for from there. Only what he has left is named.
static std::optional<LessonLine> WayBack(const sim::Frame& frame, const sim::Character& player) {
    const bool canJump = sim::ActionIsEnabled(frame, sim::InputActions::Jump);
    // Hanging comes before the test for a fall, as he needs help there even if he hasn't fallen.
    if (sim::CheckCharacterState(player, sim::CharacterStateType::Hang))
        return LessonLine{"climb", canJump ? "Jump" : "Horizontal"};
    if (!canJump || !HasFallen(frame, player)) return std::nullopt;
    // A jump is named before the special, so that the special is still left to him afterwards.
    if (sim::CanJump(player)) return LessonLine{"return", "Jump"};
    const bool canRise =
        sim::ActionIsEnabled(frame, sim::InputActions::SpecialAttack) &&
        player.Fields.CharacterData()->CanExecuteStateInAir(player, sim::AirStateExecutionType::SpecialAirUp);
    if (!canRise) return std::nullopt;
    return LessonLine{.text = "rise", .action = "SpecialAttack", .isUpwards = true};
}

// Nothing saves whoever is lost already: he reads what he is to do as soon as he is back.
LessonLine WhatToDo(const sim::Frame& frame, const sim::Character* player) {
    const bool canComeBack = player && !player->CharacterInfo.GeneralInfo.IsDead;
    const std::optional<LessonLine> advice = canComeBack ? WayBack(frame, *player) : std::nullopt;
    // LessonOf is worked out in either case, so it has to cope with a player who is null.
    return advice.value_or(LessonOf(frame, player));
}

static bool IsFlying(const sim::Frame& frame, const sim::Character& rival) {
    return sim::CheckCharacterState(rival, sim::CharacterStateType::KnockbackStart) ||
           sim::CheckCharacterState(rival, sim::CharacterStateType::KnockbackLoop) ||
           sim::IsOverTheEdge(frame, rival.Transform2D.Position);
}

// The text stands for the step here. It is "fight" only in a knockout step and while WayBack has
// nothing to say, so a player who has to save himself isn't watching.
bool WatchesHisEnemyFly(const sim::Frame& frame, const sim::Character& player) {
    if (WhatToDo(frame, &player).text != "fight") return false;
    for (const sim::Character& rival : frame.GetAllCharacters())
        if (&rival != &player && IsFlying(frame, rival)) return true;
    return false;
}

bool RisesFromFall(const sim::Frame& frame, const sim::Character& player) {
    return player.CollisionInfo.GetAirStateExecution(sim::AirStateExecutionType::SpecialAirUp) &&
           HasFallen(frame, player);
}

std::optional<LessonLine> TipFor(const sim::Frame& frame, const sim::Character& player) {
    constexpr int MuchDamage = 80, EnoughToWin = 100;
    const sim::CharacterGeneralInfo& mine = player.CharacterInfo.GeneralInfo;
    // At exactly 80 damage he is told nothing; the explanation starts above it.
    if (mine.IsDead) return mine.TotalDamage > MuchDamage ? std::optional(LessonLine{"flight", ""}) : std::nullopt;
    if (auto wayBack = WayBack(frame, player)) {
        wayBack->urgency = Urgency::Saving;
        return wayBack;
    }
    // He has fallen and has neither jump nor special left. Without this line he would be told to
    // strike a rival while he drops.
    if (HasFallen(frame, player)) return std::nullopt;
    for (const sim::Character& rival : frame.GetAllCharacters()) {
        const sim::CharacterGeneralInfo& his = rival.CharacterInfo.GeneralInfo;
        if (&rival == &player || his.IsDead) continue;
        // A rival who is already flying needs no further blow, so the search goes on to the
        // others.
        if (his.TotalDamage > EnoughToWin && !IsFlying(frame, rival)) return LessonLine{"fight", "HeavyAttack"};
    }
    return std::nullopt;
}

}  // namespace vorlan
