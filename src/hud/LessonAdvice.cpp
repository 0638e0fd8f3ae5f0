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
        const auto* sign = frame.GetTutorialWaypoint(step.CurrentWaypoint);
        if (sign && sim::IsOverTheEdge(frame, sign->Transform2D.Position)) return {"edge", "Jump"};
        const bool isUpThere = !sign || !player || sign->Transform2D.Position.Y > player->Transform2D.Position.Y + 1;
        const bool isJump = lessons.AllowedInput.Jump && isUpThere;
        return isJump ? LessonLine{"jump", "Jump"} : LessonLine{"walk", "Horizontal"};
    }
    if (step.StepType == Steps::KnockoutBot) return {"fight", "HeavyAttack"};
    const std::string_view text = step.ExecuteActionType == Actions::Defend ? "hold" : "execute";
    return {text, EnumName(step.ExecuteActionType), step.TotalIterations > 1};
}

// Nobody can do what he is asked for from there.
static std::optional<LessonLine> WayBack(const sim::Frame& frame, const sim::Character& player) {
    const bool canJump = sim::ActionIsEnabled(frame, sim::InputActions::Jump);
    const sim::CharacterStateData* state = player.CharacterState.CurrentState();
    if (state && state->StateType == sim::CharacterStateType::Hang)
        return LessonLine{"climb", canJump ? "Jump" : "Horizontal"};
    const sim::CharacterInfo& info = player.CharacterInfo;
    const auto* sign = frame.GetTutorialWaypoint(frame.Global().TutorialInfo.CurrentStepInfo.CurrentWaypoint);
    const bool isMeantToBeOut = sign && sim::IsOverTheEdge(frame, sign->Transform2D.Position);
    const bool isOut = !isMeantToBeOut && sim::IsOverTheEdge(frame, player.Transform2D.Position);
    const bool hasFallen =
        isOut || player.Transform2D.Position.Y < 0 || info.GeneralInfo.IsDead || info.RespawnInfo.IsRespawning;
    if (!hasFallen || !canJump) return std::nullopt;
    const bool hasJumpLeft = info.GeneralInfo.IsDead || sim::CanJump(player);
    const bool canRise =
        sim::ActionIsEnabled(frame, sim::InputActions::SpecialAttack) &&
        player.Fields.CharacterData()->CanExecuteStateInAir(player, sim::AirStateExecutionType::SpecialAirUp);
    return !hasJumpLeft && canRise ? LessonLine{"rise", "SpecialAttack"} : LessonLine{"return", "Jump"};
}

LessonLine WhatToDo(const sim::Frame& frame, const sim::Character* player) {
    const std::optional<LessonLine> advice = player ? WayBack(frame, *player) : std::nullopt;
    return advice.value_or(LessonOf(frame, player));
}

std::optional<LessonLine> TipFor(const sim::Frame& frame, const sim::Character& player) {
    constexpr int MuchDamage = 80, EnoughToWin = 100;
    const sim::CharacterGeneralInfo& mine = player.CharacterInfo.GeneralInfo;
    if (mine.IsDead && mine.TotalDamage > MuchDamage) return LessonLine{"flight", ""};
    if (const auto wayBack = WayBack(frame, player)) return wayBack;
    for (const sim::Character& rival : frame.GetAllCharacters()) {
        const sim::CharacterGeneralInfo& his = rival.CharacterInfo.GeneralInfo;
        if (&rival != &player && !his.IsDead && his.TotalDamage > EnoughToWin)
            return LessonLine{"fight", "HeavyAttack"};
    }
    return std::nullopt;
}

}  // namespace vorlan
