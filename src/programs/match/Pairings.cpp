/*
 * Judges the balance of the game from the tallies of all duels. The private methods turn the
 * counts into percentages, computed anew at each call, and PrintTable lays them out by fighter and
 * opponent. FindFaults holds the same figures against the limits below, with some room for chance
 * when duels are few. Print shows both and reports success only if no fault was found.
 */
#include "Pairings.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

// What the game asks of itself, in percent.
static constexpr double MostWins = 56, MostWinsOfPairing = 65, MostWinsOfSeat = 52;
static constexpr double MostHitsOfMove = 20, MostOutOfTime = 10, MostFalls = 10;
static constexpr double ShortestMatch = 60, LongestMatch = 150;  // seconds
static constexpr int HitsAgainstAll = 200;                       // that one lands in a duel against each

// Duels are stored under the smaller index first, so WinsOf(5, 2) and WinsOf(2, 5) read the same
// tally and differ only in whose wins they take. A fighter has no entry against himself, and at()
// would throw.
double Pairings::WinsOf(size_t fighter, size_t opponent) const {
    const Tally& tally = Duels.at(std::minmax(fighter, opponent));
    const auto found = tally.Fighters.find(Fighters[fighter]);
    // Divides by the duels that were counted, not by those planned: 30 wins in 50 give 60.
    return found == tally.Fighters.end() ? 0 : 100.0 * found->second.Wins / double(tally.Seconds.size());
}

// The mean over the opponents, each with equal weight: 60, 50 and 40 percent give 50. There must
// be at least two fighters.
double Pairings::WinsOf(size_t fighter) const {
    double sum = 0;
    for (size_t opponent = 0; opponent < Fighters.size(); ++opponent)
        if (opponent != fighter) sum += WinsOf(fighter, opponent);
    return sum / double(Fighters.size() - 1);
}

// Adds up falls and deaths over all duels before dividing, so a duel with many deaths weighs more:
// 3 falls among 40 deaths give 7.5.
double Pairings::FallsOf(size_t fighter) const {
    double falls = 0, deaths = 0;
    for (const auto& [pair, tally] : Duels)
        if (const auto found = tally.Fighters.find(Fighters[fighter]); found != tally.Fighters.end()) {
            falls += found->second.Falls;
            deaths += found->second.Deaths;
        }
    return deaths > 0 ? 100 * falls / deaths : 0;
}

std::map<std::string, double> Pairings::SharesOf(const std::string& fighter) const {
    std::map<std::string, double> shares;
    int all = 0;
    for (const auto& [pair, tally] : Duels) {
        for (const auto& [attack, count] : tally.Hits) {
            // The slash belongs to the prefix, or a fighter whose name begins with this one's
            // would add his hits here.
            if (!attack.starts_with(fighter + "/")) continue;  // a grab is everybody's, a creature has but one blow
            shares[attack] += count;
            all += count;
        }
    }
    // If no hit was found the map is empty, so nothing is divided by zero.
    for (auto& [attack, share] : shares) share *= 100.0 / all;
    return shares;
}

void Pairings::PrintTable() const {
    std::printf("Duels won against each, in percent\n%-13s  all", "");
    // Cuts names to five characters to fit the width of the columns below.
    for (const std::string& name : Fighters) std::printf(" %5.5s", name.c_str());
    std::printf("  falls  most hits\n");
    for (size_t fighter = 0; fighter < Fighters.size(); ++fighter) {
        std::printf("%-13s %4.0f", Fighters[fighter].c_str(), WinsOf(fighter));
        for (size_t opponent = 0; opponent < Fighters.size(); ++opponent)
            if (opponent == fighter) std::printf("     -");
            else std::printf(" %5.0f", WinsOf(fighter, opponent));
        std::printf("  %3.0f %%", FallsOf(fighter));
        const auto shares = SharesOf(Fighters[fighter]);
        const auto most = std::ranges::max_element(shares, {}, [](const auto& entry) { return entry.second; });
        if (most != shares.end()) std::printf("  %2.0f %% %s", most->second, most->first.c_str());
        std::printf("\n");
    }
}

double Pairings::ShareInTime() const {
    int inTime = 0, all = 0;
    for (const auto& [pair, tally] : Duels) {
        all += int(tally.Seconds.size());
        for (double seconds : tally.Seconds) inTime += seconds >= ShortestMatch && seconds <= LongestMatch;
    }
    return 100.0 * inTime / all;
}

double Pairings::WinsOfFirstSeat() const {
    int wins = 0;
    for (const auto& [pair, tally] : Duels)
        if (tally.WinsOfTeam.contains(0)) wins += tally.WinsOfTeam.at(0);
    // Divides by the duels planned, so one without a winner counts as not won by the first seat.
    return 100.0 * wins / double(DuelsOfEach * int(Duels.size()));
}

std::vector<std::string> Pairings::FindFaults() const {
    std::vector<std::string> faults;
    const auto expect = [&](double value, double most, int cases, const std::string& what) {
        // A share near one half spreads by 50 / sqrt(cases) points. With 100 duels of each pair
        // the room is 150 / 10 = 15, so a pairing is reported above 80 instead of 65. From 200
        // duels on the limits hold as they are.
        const double chance = DuelsOfEach < 200 ? 3 * 50 / std::sqrt(cases) : 0;  // three standard deviations
        if (value > most + chance) faults.push_back(what + ": " + std::to_string(std::lround(value)) + " %");
    };
    for (const auto& [pair, tally] : Duels) {
        faults.insert(faults.end(), tally.Faults.begin(), tally.Faults.end());
        if (tally.Unfinished > 0)
            faults.push_back(Fighters[pair.first] + " against " + Fighters[pair.second] + " never ends");
    }
    const int allDuels = DuelsOfEach * int(Duels.size());
    expect(100 - ShareInTime(), MostOutOfTime, allDuels, "duels too short or too long");
    expect(WinsOfFirstSeat(), MostWinsOfSeat, allDuels, "the first seat wins");
    expect(100 - WinsOfFirstSeat(), MostWinsOfSeat, allDuels, "the second seat wins");
    for (size_t fighter = 0; fighter < Fighters.size(); ++fighter) {
        const std::string& name = Fighters[fighter];
        const int duels = DuelsOfEach * int(Fighters.size() - 1);
        expect(WinsOf(fighter), MostWins, duels, name + " wins");
        // The complement turns the upper limit into a lower one: with 56 at most for wins and
        // losses alike, a fighter has to win at least 44.
        expect(100 - WinsOf(fighter), MostWins, duels, name + " loses");
        expect(FallsOf(fighter), MostFalls, duels, name + " throws lives away");
        // Goes through each pair from both sides, as expect only looks for values that are too
        // high.
        for (size_t opponent = 0; opponent < Fighters.size(); ++opponent)
            if (opponent != fighter)
                expect(
                    WinsOf(fighter, opponent), MostWinsOfPairing, DuelsOfEach, name + " beats " + Fighters[opponent]);
        // The cases here are hits, estimated from the number of duels: 50 of each pair stand for
        // 10,000 hits and leave 1.5 points of room.
        for (const auto& [attack, share] : SharesOf(name))
            expect(share, MostHitsOfMove, DuelsOfEach * HitsAgainstAll, "too much of " + attack);
    }
    return faults;
}

bool Pairings::Print() const {
    PrintTable();
    std::printf("%.0f %% of the duels last %.0f to %.0f seconds, and the first seat wins %.0f %%\n", ShareInTime(),
        ShortestMatch, LongestMatch, WinsOfFirstSeat());
    const std::vector<std::string> faults = FindFaults();
    for (const std::string& fault : faults) std::printf("! %s\n", fault.c_str());
    return faults.empty();
}
