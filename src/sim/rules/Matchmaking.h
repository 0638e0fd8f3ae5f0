#pragma once

#include "sim/frame/RuntimeConfig.h"

#include <random>

namespace vorlan::sim {

class Frame;
struct Character;

// The matches of players who search for any opponent.
struct Matchmaking : SimAsset {
    std::vector<std::string> Arenas;  // by name; one of them is drawn
    RuntimeConfig QuickMatch;         // both without an arena, a seed and bots
    RuntimeConfig RankedMatch;
    int32_t QuickMatchPlaces = 4, RankedMatchPlaces = 2;

    // For bots, and for players who have none yet.
    std::vector<std::string> FirstNames, LastNames;
    int32_t NumbersBehindNames = 999;
    std::string DrawName(bool hasNumber, bool hasSpace, std::mt19937& random) const;
};
VORLAN_DESCRIBE(Matchmaking, (SimAsset),
    (Arenas, QuickMatch, RankedMatch, QuickMatchPlaces, RankedMatchPlaces, FirstNames, LastNames, NumbersBehindNames))

// Bots who play the same fighter as somebody before them look different, as long as there are colours. In a room the
// host has chosen some of them, who keep their looks.
void DressApart(std::vector<PlayerConfig>& bots, const std::vector<PlayerConfig>& players, bool areSomeChosen = false);

// The colours that a fighter without a skin wears in a match: others than his player's if somebody before him has those.
// People come before bots, each by his seat, in the room and before the match as well.
int32_t ColoursOf(const Frame& frame, const Character& character);

}  // namespace vorlan::sim
