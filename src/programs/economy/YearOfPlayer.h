#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace vorlan {

struct KindOfPlayer {
    const char* Name;
    int MinutesADay;
    int Sessions;  // into which they fall, from 9 to 21 o'clock
};

// What somebody had after so many days.
struct Possessions {
    int Fighters = 0, Stars = 0, HighestLevel = 0, Silver = 0, VorlanCoins = 0;
};

struct YearResult {
    std::map<std::string, int> FighterOnDay;  // by his item
    std::map<int, Possessions> AfterDays;
    int Matches = 0, ChestsBought = 0;
};

// Plays matches, opens the chests that they bring, and spends what there is as a sensible player would.
YearResult PlayYear(const KindOfPlayer& kind, int seed, int days, const std::filesystem::path& folder);

}  // namespace vorlan
