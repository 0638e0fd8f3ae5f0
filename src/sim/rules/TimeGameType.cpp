/*
 * Rules of a match against the clock, in which nobody runs out of lives. Initialize sets the time,
 * CanRespawn counts the deaths of each team, and GameEnd stops the match when the time is up or
 * teams have left and fewer than two remain.
 */
#include "sim/rules/TimeGameType.h"

#include "sim/frame/Frame.h"

#include <algorithm>

namespace vorlan::sim {

void TimeGameType::Initialize(Frame& frame) const { frame.Global().GameState.TimeLeft = Time; }

void TimeGameType::InitCharacter(Frame&, Character& character) const { character.CharacterInfo.GeneralInfo.Lifes = 0; }

bool TimeGameType::CanRespawn(Frame& frame, Character& character) const {
    if (!frame.RuntimeConfig().GameConfig.InfiniteMode)
        ++frame.Global().GameState.Teams[size_t(character.Fields.TeamId)].TotalDeaths;
    return true;
}

// No fall is the last one here: teams are only out once their players have left for good.
static bool IsOneLeftAlone(const GameState& state) {
    const auto isIn = [](const TeamData& team) { return team.IsFilled() && team.TeamAlive; };
    const auto isOut = [](const TeamData& team) { return team.IsFilled() && !team.TeamAlive; };
    // Somebody must have left: a match with a single filled team from the start goes on.
    return std::ranges::any_of(state.Teams, isOut) && std::ranges::count_if(state.Teams, isIn) < 2;
}

bool TimeGameType::GameEnd(Frame& frame) const {
    GameState& state = frame.Global().GameState;
    if (frame.RuntimeConfig().GameConfig.InfiniteMode) return false;
    if (state.TimeLeft > 0) return IsOneLeftAlone(state);
    state.TimeLeft = 0;
    return true;
}

TeamOrder TimeGameType::GetWinningTeamsInOrder(const Frame& frame) const {
    const GameState& state = frame.Global().GameState;
    TeamOrder order = GetTeamsOrderedByKillDeath(frame, true);
    const auto best =
        std::ranges::find_if(order, [&](int32_t team) -> bool { return state.Teams[size_t(team)].TeamAlive; });
    // Brings the best team that is still alive to the front and keeps the others in order: 2, 0, 1
    // with team 2 out becomes 0, 2, 1.
    if (best != order.end()) std::rotate(order.begin(), best, best + 1);
    return order;
}

}  // namespace vorlan::sim
