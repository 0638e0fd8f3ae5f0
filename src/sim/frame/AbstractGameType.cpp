/*
 * Supplies what game types have in common: the clock, the state of a team after a death, and the
 * winner as the first in the order by kills and deaths.
 */
#include "sim/frame/AbstractGameType.h"

#include "sim/frame/Frame.h"

namespace vorlan::sim {

const AbstractGameType* GameState::GameType() const { return GameType_.Asset(); }

void AbstractGameType::Update(Frame& frame) const { frame.Global().GameState.Time += frame.DeltaTime(); }

void AbstractGameType::UpdateTeamAlive(Frame& frame, int32_t teamId) const {
    GameState& state = frame.Global().GameState;
    TeamData& team = state.Teams.at(size_t(teamId));
    // Counted afresh from the members, so calling this twice doesn't add lives twice.
    team.TotalLifes = 0;
    team.TeamAlive = false;
    for (EntityRefCharacter member : team.Characters) {
        const Character* character = frame.GetCharacter(member);
        // Members without a character or out of the game add nothing; one who is still in it keeps
        // the team alive even with 0 lives.
        if (!character || character->CharacterInfo.GeneralInfo.IsGameOver) continue;
        team.TotalLifes += character->CharacterInfo.GeneralInfo.Lifes;
        team.TeamAlive = true;
    }
    if (!team.TeamAlive) team.TeamDiedTime = state.TimeLeft;
}

const TeamData& AbstractGameType::GetWinningTeam(const Frame& frame) const {
    TeamOrder order = GetWinningTeamsInOrder(frame);
    // Without any order the first team stands in, so there has to be at least one.
    return frame.Global().GameState.Teams[size_t(order.empty() ? 0 : order[0])];
}

TeamOrder AbstractGameType::GetWinningTeamsInOrder(const Frame& frame) const {
    return GetTeamsOrderedByKillDeath(frame, false);
}

}  // namespace vorlan::sim
