/*
 * Keeps the member and opponent lists of the teams in the global game state, and ranks teams by
 * score or by how long they lasted. Joining and leaving edit one member list and then have
 * UpdateTeams rebuild the lists from the characters in the frame. Scores are not stored but summed
 * from the members on each request, so they depend on those lists being current.
 */
#include "sim/frame/Teams.h"

#include "sim/frame/AbstractGameType.h"
#include "sim/frame/Frame.h"

#include <algorithm>

namespace vorlan::sim {

static void Add(TeamDataCharacterInfo& list, EntityRefCharacter character) {
    Append(list.Characters, list.CharactersCount, character);
}

static bool IsMember(const Character& character) {
    return character.CreatureInfo.Owner.IsNone() && character.CharacterInfo.DestroyOnFrame == 0;
}

template <class Value>
static auto Sum(const Frame& frame, const TeamData& team, Value value) {
    // The sum takes the type that `value` returns, so kills add up as integers and damage in its
    // own type.
    decltype(value(CharacterGeneralInfo{})) sum = 0;
    // References whose character is no longer found add nothing.
    for (EntityRefCharacter member : team.Characters)
        if (const Character* character = frame.GetCharacter(member)) sum += value(character->CharacterInfo.GeneralInfo);
    return sum;
}

// Teams with members, by whatever `isAhead` says of two of them.
template <class IsAhead>
static TeamOrder Order(const GameState& state, IsAhead isAhead) {
    TeamOrder order;
    for (int32_t i = 0; i < state.TeamsCount; ++i) {
        if (!state.Teams[size_t(i)].IsFilled()) continue;
        // A team goes in front of the first one it is ahead of, else to the end, so equals stay in
        // order of index. Scores of 3, 5 and 3 give [0], then [1, 0], then [1, 0, 2].
        auto place = std::ranges::find_if(order, [&](int32_t other) { return isAhead(i, other); });
        order.insert(place, i);
    }
    return order;
}

void AddToTeam(Frame& frame, const Character& character, bool canWinMatch) {
    TeamData& team = frame.Global().GameState.Teams[size_t(character.Fields.TeamId)];
    team.CanWinMatch = canWinMatch;
    // Must come before UpdateTeams, which passes over teams without members and would never list
    // the first one.
    Add(team.Characters, character.EntityRef());
    UpdateTeams(frame);
}

void RemoveFromTeam(Frame& frame, const Character& character) {
    TeamDataCharacterInfo& members = frame.Global().GameState.Teams[size_t(character.Fields.TeamId)].Characters;
    // The others close up and `left` covers the freed tail: [A, B, C] without B becomes [A, C,
    // None] with a count of 2. If the character is not listed, the tail is empty and nothing
    // changes.
    auto left = std::ranges::remove(
        Used(members.Characters, members.CharactersCount), EntityRefCharacter(character.EntityRef()));
    std::ranges::fill(left, EntityRefCharacter::None());
    members.CharactersCount -= int32_t(left.size());
    UpdateTeams(frame);
}

void UpdateTeams(Frame& frame) {
    GameState& state = frame.Global().GameState;
    for (TeamData& team : Used(state.Teams, state.TeamsCount)) {
        // Checked before the lists are cleared, since it depends on the old members.
        if (!team.IsFilled()) continue;
        // The loop below only appends, so leftovers would show up twice.
        team.Characters = team.Opponents = {};
        for (const Character& character : frame.GetAllCharacters())
            if (character.Fields.TeamId != team.TeamId) Add(team.Opponents, character.EntityRef());
            else if (IsMember(character)) Add(team.Characters, character.EntityRef());
    }
}

int32_t GetTotalKills(const Frame& frame, const TeamData& team) {
    return Sum(frame, team, [](const CharacterGeneralInfo& info) { return info.TotalKills; });
}

int32_t GetTotalDeaths(const Frame& frame, const TeamData& team) {
    return Sum(frame, team, [](const CharacterGeneralInfo& info) { return info.TotalDeaths; });
}

TeamScore GetScore(const Frame& frame, const TeamData& team, bool includeDeaths) {
    // With 5 kills and 2 deaths this is 3 points, or 5 when deaths do not count; it can fall below
    // zero.
    return {GetTotalKills(frame, team) - (includeDeaths ? GetTotalDeaths(frame, team) : 0),
        Sum(frame, team, [](const CharacterGeneralInfo& info) { return info.TotalDamageDone; })};
}

TeamOrder GetTeamsOrderedByKillDeath(const Frame& frame, bool includeDeaths) {
    const GameState& state = frame.Global().GameState;
    auto score = [&](int32_t team) { return GetScore(frame, state.Teams[size_t(team)], includeDeaths); };
    return Order(state, [&](int32_t team, int32_t other) { return score(team) > score(other); });
}

bool HasDoneBetter(const Frame& frame, const TeamData& team, const TeamData& other) {
    if (team.TeamAlive != other.TeamAlive) return bool(team.TeamAlive);
    // Both teams are alive or both are out at this point, so looking at one is enough. Among the
    // fallen, the smaller TeamDiedTime ranks ahead.
    const bool haveLastedAsLong = team.TeamAlive || team.TeamDiedTime == other.TeamDiedTime;
    return haveLastedAsLong ? GetScore(frame, team, false) > GetScore(frame, other, false)
                            : team.TeamDiedTime < other.TeamDiedTime;
}

TeamOrder GetTeamsOrderedByDeathTime(const Frame& frame) {
    const GameState& state = frame.Global().GameState;
    return Order(state, [&](int32_t team, int32_t other) {
        return HasDoneBetter(frame, state.Teams[size_t(team)], state.Teams[size_t(other)]);
    });
}

const TeamData& GetTeamData(const Frame& frame, SimGameEndData end) {
    return frame.Global().GameState.Teams.at(size_t(end.TeamId));
}

}  // namespace vorlan::sim
