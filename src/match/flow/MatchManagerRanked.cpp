// What ranked matches do to the player's rating.

#include "match/flow/FrameSetup.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"

#include <limits>

namespace vorlan {

using namespace PhotonExtensionMethods;

const RankedConfig& MatchManager::Ranked() {
    // While the service hasn't told them nobody plays for his rating, but whoever waits gets bots all the same.
    static const RankedConfig unknown = [] {
        RankedConfig rules;
        rules.ReplaceWithBotsEnabled = true;
        rules.BotConfig = {{.TimeToReplaceMin = 3,
            .TimeToReplaceMax = 5,
            .MaxEloValue = std::numeric_limits<int32_t>::max(),
            .Difficulty = "Normal"}};
        return rules;
    }();
    const PlayFabManager* backend = PlayFabManager::Instance();
    const RankedConfig* known = backend ? backend->RankedConfig() : nullptr;
    return known ? *known : unknown;
}

int MatchManager::RatingAfter(bool hasWon) const {
    const GameManager* match = GameManager::Instance();
    // Without word of the ratings both teams count as equals.
    const RankedResult result = match && match->rankedResult ? *match->rankedResult : RankedResult({}, Ranked());
    const auto reward = result.eloRewards.find(playerConfig.PlayerConfig.TeamId);
    return RatingAfterMatch(PlayerElo(), reward == result.eloRewards.end() ? 0 : reward->second, hasWon, Ranked());
}

int MatchManager::UpdateEloRating(MatchResult result) {
    const bool hasWon = result == MatchResult::Won, isDraw = result == MatchResult::Draw;
    if (isDraw) LogWarning("Both teams won! How is this possible?");
    const int before = PlayerElo(), after = isDraw ? before : RatingAfter(hasWon);
    GameManager* match = GameManager::Instance();
    phase = MatchPhase::Rated;
    if (!PlayFabManager::Instance()) return after;
    const auto correct = [match = Ref(match), number = match ? match->matchNumber : 0, after](int rating) {
        if (!match || match->matchNumber != number || rating == after) return;
        match->gameEndData.eloAfterCalculation = rating;
        if (!match->gameEndData.RatingChange()) PlayFabManager::Instance()->UpdateAccount();  // which knows the season
        match->RatingUpdated.Call();
    };
    LeaderboardData::UpdateEloRating(after - before, GetCharacterId(playerConfig.PlayerConfig), correct);
    return after;
}

// After the match its result counts, also for those who don't wait for it. Whoever goes before hasn't been counted yet.
void MatchManager::OnDisconnectedUpdateEloRating() {
    if (!RankedEloGrant()) return;
    GameManager* match = GameManager::Instance();
    const MatchResult result = match ? match->gameEndData.result : MatchResult::Left;
    const int before = PlayerElo(), after = UpdateEloRating(result);
    FrameSetup* memory = FrameSetup::Instance();
    if (result != MatchResult::Left || !PlayFabManager::Instance()) return;
    const MatchStatistics values = match ? match->StatisticsValues() : MatchStatistics();
    PlayFabAccount::Instance().TitleData.IncrementStatistic(GameEndData{.isRanked = true}.Outcome(), values);
    if (!memory) return;
    memory->FrameData().CountedLoss = values;
    memory->FrameData().EloDeltaGranted = after - before;
    memory->SaveFrameData();
}

}  // namespace vorlan
