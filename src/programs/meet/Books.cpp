/*
 * Keeps the players of each match by account and, once the match ends, notes any honest one who
 * lost to the cheat. Begin must come before End, which judges the stored list and adds to a text
 * and a count that are read from outside under the same mutex.
 */
#include "programs/meet/Books.h"

#include "programs/meet/Cheat.h"

#include <algorithm>
#include <iterator>

namespace vorlan {

std::string Books::Trouble() const {
    std::lock_guard lock(mutex);
    return trouble;
}

int Books::Judged() const {
    std::lock_guard lock(mutex);
    return judged;
}

void Books::Begin(const std::string& match, const std::vector<accounts::RankedPlayer>& players) {
    std::lock_guard lock(mutex);
    // Entries without an account id are dropped, so a list of one in End means that a single
    // account took part.
    std::ranges::copy_if(players, std::back_inserter(matches[match]),
        [](const accounts::RankedPlayer& player) { return !player.PlayFabId.empty(); });
}

// The cheat runs into his ruin, or leaves his fighter to a bot. So he wins only when the other one leaves, and whoever stays
// loses nothing.
void Books::End(const std::string& match, const std::vector<std::string>& present, std::optional<int32_t> winningTeam) {
    std::lock_guard lock(mutex);
    // An unknown match yields an empty list here, and End returns without a verdict.
    const std::vector<accounts::RankedPlayer>& players = matches[match];
    const auto cheat = std::ranges::find_if(players, Cheat::IsHis, &accounts::RankedPlayer::PlayFabId);
    if (cheat == players.end()) return;
    if (players.size() == 1 && winningTeam == cheat->Team && !present.empty()) trouble += " the cheat beats a bot;";
    for (const accounts::RankedPlayer& player : players) {
        if (Cheat::IsHis(player.PlayFabId)) continue;
        ++judged;
        const bool isThere = std::ranges::count(present, player.PlayFabId) > 0;
        // Staying through a match without a winning team is no loss, but being absent is one
        // whoever won.
        const bool hasLost = !isThere || (winningTeam && *winningTeam != player.Team);
        if (hasLost && !Unsteady.contains(player.PlayFabId)) trouble += " " + player.PlayFabId + " loses to the cheat;";
    }
}

}  // namespace vorlan
