#include "programs/meet/Books.h"

#include "programs/meet/Cheat.h"

#include <algorithm>

namespace vorlan {

std::string Books::Trouble() const {
    std::lock_guard lock(mutex);
    return trouble;
}

void Books::Begin(const std::string& match, const std::vector<accounts::RankedPlayer>& players) {
    std::lock_guard lock(mutex);
    matches[match] = players;
}

// He does nothing in a match, so he can only win one that others have left.
void Books::End(const std::string& match, const std::vector<std::string>& present, std::optional<int32_t> winningTeam) {
    std::lock_guard lock(mutex);
    for (const accounts::RankedPlayer& player : matches[match]) {
        const bool hasWon = winningTeam == player.Team && std::ranges::count(present, player.PlayFabId) > 0;
        if (player.PlayFabId == Cheat::Name && hasWon && present.size() > 1) trouble += " the cheat has won;";
    }
}

}  // namespace vorlan
