#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace vorlan::accounts {

struct RankedPlayer {
    std::string PlayFabId;    // a bot has none
    std::string CharacterId;  // of the fighter that is played, as the account has it
    int32_t Team = 0;
    int32_t Rating = 0, CharacterRating = 0;  // of a bot; what players have is known
};

// What the accounts service hears of ranked matches. Nobody but the room service tells it, so ratings and rewards follow
// from what happened and not from what a client says.
class RankedMatches {
public:
    virtual ~RankedMatches() = default;

    // A match has begun. `matchId` is never used again.
    virtual void Begin(const std::string& matchId, const std::vector<RankedPlayer>& players) = 0;

    // It is over. Who isn't among `present` has left it; without a winner it was a draw.
    virtual void End(
        const std::string& matchId, const std::vector<std::string>& present, std::optional<int32_t> winningTeam) = 0;
};

}  // namespace vorlan::accounts
