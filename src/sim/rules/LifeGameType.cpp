#include "sim/rules/LifeGameType.h"

#include "sim/frame/AbstractGameMode.h"
#include "sim/frame/Frame.h"

#include <algorithm>

namespace vorlan::sim {

static bool IsEndless(const Frame& frame) { return frame.RuntimeConfig().GameConfig.InfiniteMode; }

// Teams that the end of the match depends on: those with members that can win or, when there are none, all with
// members. Creatures and training partners fight, but don't win.
template <class Visitor>
static void ForEachContender(const GameState& state, Visitor visit) {
    bool canAnyWin = false;
    for (const TeamData& team : state.Teams) canAnyWin |= team.IsFilled() && team.CanWinMatch;
    for (const TeamData& team : state.Teams)
        if (team.IsFilled() && (team.CanWinMatch || !canAnyWin)) visit(team);
}

static int32_t CountAliveContenders(const GameState& state) {
    int32_t alive = 0;
    ForEachContender(state, [&](const TeamData& team) { alive += team.TeamAlive; });
    return alive;
}

void LifeGameType::Initialize(Frame& frame) const { frame.Global().GameState.TimeLeft = TotalTime; }

// Who comes late has as many lives as the one with the fewest among those who still fight, or coming late would pay.
void LifeGameType::InitCharacter(Frame& frame, Character& character) const {
    int32_t& lifes = character.CharacterInfo.GeneralInfo.Lifes;
    lifes = IsEndless(frame) ? 0 : Lifes;
    for (const Character& other : frame.GetAllCharacters()) {
        const CharacterGeneralInfo& info = other.CharacterInfo.GeneralInfo;
        const bool isFighting = &other != &character && !other.CreatureInfo.IsCreature && !info.IsGameOver;
        if (isFighting) lifes = std::min(lifes, info.Lifes);
    }
}

bool LifeGameType::CanRespawn(Frame& frame, Character& character) const {
    if (IsEndless(frame)) return true;
    if (--character.CharacterInfo.GeneralInfo.Lifes < 1) return false;
    UpdateTeamAlive(frame, character.Fields.TeamId);
    return true;
}

bool LifeGameType::GameEnd(Frame& frame) const {
    if (IsEndless(frame)) return false;
    const GameState& state = frame.Global().GameState;
    if (state.TimeLeft <= 0) return true;
    bool hasContenders = false;
    ForEachContender(state, [&](const TeamData&) { hasContenders = true; });
    int32_t alive = CountAliveContenders(state);
    return hasContenders && (state.CurrentGameMode() == GameModes::Survival ? alive == 0 : alive < 2);
}

const TeamData& LifeGameType::GetWinningTeam(const Frame& frame) const {
    const GameState& state = frame.Global().GameState;
    const TeamData* winner = nullptr;
    ForEachContender(state, [&](const TeamData& team) {
        if (!winner || HasDoneBetter(frame, team, *winner)) winner = &team;
    });
    return winner ? *winner : state.Teams[0];
}

// When the time runs out several teams are alive, and their kills decide.
TeamOrder LifeGameType::GetWinningTeamsInOrder(const Frame& frame) const {
    TeamOrder order = GetTeamsOrderedByDeathTime(frame);
    auto winner = std::ranges::find(order, GetWinningTeam(frame).TeamId);
    if (winner != order.end()) std::rotate(order.begin(), winner, winner + 1);
    return order;
}

}  // namespace vorlan::sim
