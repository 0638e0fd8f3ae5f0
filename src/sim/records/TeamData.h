#pragma once

#include "sim/kernel/CountedArray.h"
#include "sim/kernel/Described.h"
#include "sim/records/EntityRef.h"

#include <array>

namespace vorlan::sim {

struct TeamDataCharacterInfo {
    int32_t CharactersCount;
    std::array<EntityRefCharacter, 20> Characters;

    static constexpr int32_t HashSeed = 431;
    bool IsFilled() const { return CharactersCount > 0; }
    bool IsSound() const { return IsCountOf(Characters, CharactersCount); }

    // For range-for over those in use.
    const EntityRefCharacter* begin() const { return Characters.data(); }
    const EntityRefCharacter* end() const { return Characters.data() + CharactersCount; }
};
VORLAN_DESCRIBE(TeamDataCharacterInfo, (), (CharactersCount, Characters))

inline constexpr int32_t MaxTeams = 20;  // one for each character

struct TeamData {
    int32_t TeamId;  // the team's place among all
    Bool32 TeamAlive;
    Fixed TeamDiedTime;  // seconds that were left when the last member fell; 0 while alive
    int32_t TotalDeaths;
    int32_t TotalLifes;  // of those still in the game
    Bool32 CanWinMatch;
    TeamDataCharacterInfo Characters;
    TeamDataCharacterInfo Opponents;  // everybody of another team

    static constexpr int32_t HashSeed = 421;
    bool IsFilled() const { return Characters.IsFilled(); }
};
VORLAN_DESCRIBE(
    TeamData, (), (TeamId, TeamAlive, TeamDiedTime, TotalDeaths, TotalLifes, CanWinMatch, Characters, Opponents))
static_assert(std::has_unique_object_representations_v<TeamData>);

}  // namespace vorlan::sim
