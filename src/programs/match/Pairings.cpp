#include "Pairings.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

// What the game asks of itself, in percent and in seconds of nine duels in ten.
static constexpr double MostWins = 58, MostWinsOfPairing = 68, MostHitsOfMove = 20;
static constexpr double ShortestMatch = 60, LongestMatch = 150;

double Pairings::WinsOf(size_t fighter, size_t opponent) const {
    const Tally& tally = Duels.at(std::minmax(fighter, opponent));
    const auto found = tally.Fighters.find(Fighters[fighter]);
    return found == tally.Fighters.end() ? 0 : 100.0 * found->second.Wins / double(tally.Seconds.size());
}

double Pairings::WinsOf(size_t fighter) const {
    double sum = 0;
    for (size_t opponent = 0; opponent < Fighters.size(); ++opponent)
        if (opponent != fighter) sum += WinsOf(fighter, opponent);
    return sum / double(Fighters.size() - 1);
}

std::map<std::string, double> Pairings::SharesOf(const std::string& fighter) const {
    std::map<std::string, double> shares;
    int all = 0;
    for (const auto& [pair, tally] : Duels) {
        for (const auto& [attack, count] : tally.Hits) {
            if (!attack.starts_with(fighter + "/")) continue;  // a grab is everybody's, a creature has but one blow
            shares[attack] += count;
            all += count;
        }
    }
    for (auto& [attack, share] : shares) share *= 100.0 / all;
    return shares;
}

void Pairings::PrintTable() const {
    std::printf("Duels won against each, in percent\n%-13s  all", "");
    for (const std::string& name : Fighters) std::printf(" %5.5s", name.c_str());
    std::printf("  most hits\n");
    for (size_t fighter = 0; fighter < Fighters.size(); ++fighter) {
        std::printf("%-13s %4.0f", Fighters[fighter].c_str(), WinsOf(fighter));
        for (size_t opponent = 0; opponent < Fighters.size(); ++opponent) {
            if (opponent == fighter) std::printf("     -");
            else std::printf(" %5.0f", WinsOf(fighter, opponent));
        }
        const auto shares = SharesOf(Fighters[fighter]);
        const auto most = std::ranges::max_element(shares, {}, [](const auto& entry) { return entry.second; });
        if (most != shares.end()) std::printf("  %2.0f %% %s", most->second, most->first.c_str());
        std::printf("\n");
    }
}

bool Pairings::Print() const {
    PrintTable();
    bool isWell = true;
    auto complain = [&isWell](const std::string& what, double value, const char* unit) {
        std::printf("! %s: %.0f%s\n", what.c_str(), value, unit);
        isWell = false;
    };
    std::vector<double> seconds;
    for (const auto& [pair, tally] : Duels) {
        seconds.insert(seconds.end(), tally.Seconds.begin(), tally.Seconds.end());
        for (const std::string& fault : tally.Faults) std::printf("! %s\n", fault.c_str());
        isWell &= tally.Faults.empty();
        if (tally.Unfinished > 0)
            complain(Fighters[pair.first] + " : " + Fighters[pair.second] + " without an end", tally.Unfinished, "");
    }
    std::ranges::sort(seconds);
    const double shortest = seconds[seconds.size() / 20], longest = seconds[seconds.size() * 19 / 20];
    std::printf("nine duels in ten last %.0f to %.0f seconds, half of them %.0f\n", shortest, longest,
        seconds[seconds.size() / 2]);
    // Few duels prove little.
    const auto duels = int(seconds.size() / Duels.size());
    const auto room = [=](int cases) { return duels < 200 ? 3 * 50 / std::sqrt(cases) : 0; };  // 3 standard deviations
    if (shortest < ShortestMatch - room(duels) / 4) complain("short duels", shortest, " s");
    if (longest > LongestMatch + room(duels) / 4) complain("long duels", longest, " s");
    for (size_t fighter = 0; fighter < Fighters.size(); ++fighter) {
        const std::string& name = Fighters[fighter];
        for (size_t opponent = 0; opponent < Fighters.size(); ++opponent) {
            const double wins = opponent == fighter ? 0 : WinsOf(fighter, opponent);
            if (wins > MostWinsOfPairing + room(duels)) complain(name + " beats " + Fighters[opponent], wins, " %");
        }
        if (WinsOf(fighter) > MostWins + room(duels * int(Fighters.size() - 1)))
            complain(name + " wins", WinsOf(fighter), " %");
        for (const auto& [attack, share] : SharesOf(name))
            if (share > MostHitsOfMove + room(duels * 200)) complain("too much of " + attack, share, " %");
    }
    return isWell;
}
