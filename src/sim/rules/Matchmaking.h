#pragma once

#include "sim/frame/RuntimeConfig.h"
#include "sim/kernel/SimSessionConfig.h"

#include <map>
#include <random>

namespace vorlan::sim {

class Frame;
struct Character;

// The matches of players who search for any opponent.
struct Matchmaking : SimAsset {
    static const Matchmaking& Authored();  // or as it stands here, while there is no content

    std::vector<std::string> Arenas;  // by name; one of them is drawn
    RuntimeConfig QuickMatch;         // both without an arena, a seed and bots
    RuntimeConfig RankedMatch;
    int32_t QuickMatchPlaces = 4, RankedMatchPlaces = 2;
    int32_t totalCountdownInSeconds = 5;  // that two strangers in a quick room wait for more
    // These stand where menus have them, too: in the application's template, and in the files of fighters.
    SimSessionConfig DeterministicConfig;
    std::vector<std::string> DisabledFighters;  // whom no bot plays

    // For bots, and for players who have none yet.
    std::vector<std::string> FirstNames, LastNames;
    int32_t NumbersBehindNames = 999;
    std::string DrawName(bool hasNumber, bool hasSpace, std::mt19937& random) const;
};
VORLAN_DESCRIBE(Matchmaking, (SimAsset),
    (Arenas, QuickMatch, RankedMatch, QuickMatchPlaces, RankedMatchPlaces, totalCountdownInSeconds, DeterministicConfig,
        DisabledFighters, FirstNames, LastNames, NumbersBehindNames))

constexpr int PalettesOfFighter = 4;  // the last is worn by no bot that draws one

// Bots who play the same fighter as somebody before them look different, as long as there are colours. In a room the
// host has chosen some of them, who keep their looks.
void DressApart(std::vector<PlayerConfig>& bots, const std::vector<PlayerConfig>& players, bool areSomeChosen = false);

// The colours in which fighters without a skin meet, by their places: others than their players' where somebody before them
// has those. People come before bots.
std::map<int32_t, int32_t> ColoursInMatch(std::vector<PlayerConfig> people, std::vector<PlayerConfig> bots);
int32_t ColoursOf(const Frame& frame, const Character& character);  // the same, once he is there

}  // namespace vorlan::sim
