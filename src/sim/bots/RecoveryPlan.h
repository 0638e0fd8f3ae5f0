#pragma once

#include "sim/bots/CharacterBotRecoveryAction.h"

#include <string>

// Plans the inputs that bring a bot back to the arena, by playing them through ahead of time.
namespace vorlan::sim {

struct RecoveryPlanSettings {
    Fixed Threshold = 0;  // this near the target it only drifts while it sinks
    int32_t DriftDurationInFrames = 30;
};

// Makes a new plan, unless the old one may stand.
void PlanRecovery(Frame& frame, Character& bot, const RecoveryPlanSettings& settings);

// The move of a kind that carries the bot farthest, or none.
const CharacterBotRecoveryAction* ChooseRecoveryMove(Frame& frame, const Character& bot, RecoveryInputActions kind,
    const AirStateExecutionsLeft& airExecutions, int direction);

std::string ToText(FixedVector2 place);  // for the log of a bot that somebody follows

}  // namespace vorlan::sim
