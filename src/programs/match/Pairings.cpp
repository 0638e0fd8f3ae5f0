#include "Pairings.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

static constexpr double MostWins = 58, MostWinsOfPairing = 68, MostHitsOfMove = 20;  // percent
static constexpr double ShortestMatch = 60, LongestMatch = 150;                      // seconds, of nine in ten

static double Percent(int part, int all) { return 100.0 * part / std::max(all, 1); }
static double ChanceIn(int cases) { return 3 * 50 / std::sqrt(std::max(cases, 1)); }  // three standard deviations

static const Tally& DuelsBetween(const Pairings& pairings, size_t fighter, size_t opponent) {
    return pairings.Duels.at(std::minmax(fighter, opponent));
}

int Pairings::WinsOf(size_t fighter, size_t opponent) const {
    const auto& results = DuelsBetween(*this, fighter, opponent).Fighters;
    const auto found = results.find(Fighters[fighter]);
    return found == results.end() ? 0 : found->second.Wins;
}

int Pairings::DuelsOf(size_t fighter, size_t opponent) const {
    return int(DuelsBetween(*this, fighter, opponent).Seconds.size());
}

bool Pairings::Print() const {
    bool isWell = true;
    auto complain = [&isWell](const std::string& what, double value, const char* unit) {
        std::printf("! %s: %.0f%s\n", what.c_str(), value, unit);
        isWell = false;
    };
    std::printf("Duels won against each, in percent\n%-13s  all", "");
    for (const std::string& name : Fighters) std::printf(" %5.5s", name.c_str());
    std::printf("\n");
    for (size_t fighter = 0; fighter < Fighters.size(); ++fighter) {
        int wins = 0, duels = 0;
        std::string row;
        for (size_t opponent = 0; opponent < Fighters.size(); ++opponent) {
            char cell[16] = "     -";
            if (opponent != fighter) {
                wins += WinsOf(fighter, opponent);
                duels += DuelsOf(fighter, opponent);
                const double share = Percent(WinsOf(fighter, opponent), DuelsOf(fighter, opponent));
                std::snprintf(cell, sizeof cell, " %5.0f", share);
            }
            row += cell;
        }
        std::printf("%-13s %4.0f%s\n", Fighters[fighter].c_str(), Percent(wins, duels), row.c_str());
    }
    std::vector<double> seconds;
    std::map<std::string, int> hits, hitsOf;
    for (const auto& [pair, tally] : Duels) {
        seconds.insert(seconds.end(), tally.Seconds.begin(), tally.Seconds.end());
        for (const auto& [attack, count] : tally.Hits) {
            hits[attack] += count;
            hitsOf[attack.substr(0, attack.find('/'))] += count;
        }
        if (tally.Unfinished > 0)
            complain(Fighters[pair.first] + " : " + Fighters[pair.second] + " without an end", tally.Unfinished, "");
    }
    std::ranges::sort(seconds);
    const double shortest = seconds[seconds.size() / 20], longest = seconds[seconds.size() * 19 / 20];
    std::printf("nine duels in ten last %.0f to %.0f seconds, half of them %.0f\n", shortest, longest,
        seconds[seconds.size() / 2]);

    for (size_t fighter = 0; fighter < Fighters.size(); ++fighter) {
        int wins = 0, duels = 0;
        for (size_t opponent = 0; opponent < Fighters.size(); ++opponent) {
            if (opponent == fighter) continue;
            const int won = WinsOf(fighter, opponent), played = DuelsOf(fighter, opponent);
            wins += won, duels += played;
            if (Percent(won, played) > MostWinsOfPairing + ChanceIn(played))
                complain(Fighters[fighter] + " beats " + Fighters[opponent], Percent(won, played), " %");
        }
        if (Percent(wins, duels) > MostWins + ChanceIn(duels))
            complain(Fighters[fighter] + " wins", Percent(wins, duels), " %");
    }
    if (shortest < ShortestMatch * 0.8) complain("short duels", shortest, " s");
    if (longest > LongestMatch * 1.2) complain("long duels", longest, " s");
    for (const auto& [attack, count] : hits) {
        const std::string owner = attack.substr(0, attack.find('/'));
        if (std::ranges::count(Fighters, owner) == 0) continue;  // a grab is everybody's, a creature has but one blow
        if (Percent(count, hitsOf[owner]) > MostHitsOfMove + ChanceIn(hitsOf[owner]))
            complain("too much of " + attack, Percent(count, hitsOf[owner]), " %");
    }
    return isWell;
}
