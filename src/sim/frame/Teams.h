#pragma once

#include "sim/records/GameState.h"

#include <boost/container/static_vector.hpp>

// Who plays with whom. In a free-for-all every player is a team.
namespace vorlan::sim {

class Frame;
struct Character;

// Teams by number, in some order.
using TeamOrder = boost::container::static_vector<int32_t, MaxTeams>;

void AddToTeam(Frame& frame, const Character& character, bool canWinMatch);
void RemoveFromTeam(Frame& frame, const Character& character);

// Lists the members and opponents of every team that has members. Summoned creatures and bodies that a transformation
// left behind are opponents to others, but members of nothing.
void UpdateTeams(Frame& frame);

int32_t GetTotalKills(const Frame& frame, const TeamData& team);
int32_t GetTotalDeaths(const Frame& frame, const TeamData& team);

// What decides when the time is up: knock-outs, less one's own falls where these count, and among equals the damage done.
struct TeamScore {
    int32_t Points;
    Fixed DamageDone;
    auto operator<=>(const TeamScore&) const = default;
};
TeamScore GetScore(const Frame& frame, const TeamData& team, bool includeDeaths);

// Teams with members. Equals keep their order.
TeamOrder GetTeamsOrderedByKillDeath(const Frame& frame, bool includeDeaths);
// Whoever is still in the game, or fell later. Among those who are even in that the score decides.
bool HasDoneBetter(const Frame& frame, const TeamData& team, const TeamData& other);
TeamOrder GetTeamsOrderedByDeathTime(const Frame& frame);

const TeamData& GetTeamData(const Frame& frame, SimGameEndData end);

}  // namespace vorlan::sim
