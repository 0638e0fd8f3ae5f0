/*
 * Fills the popup whenever it is enabled: coins that count up, a chest, and the rating after a
 * ranked match. HasSomethingToShow is static, so it can be asked without a popup, and goes by the
 * same conditions as the parts.
 */
#include "match/view/hud/EndGameRewardsPopup.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"

namespace vorlan {

VORLAN_COMPONENT(EndGameRewardsPopup, Component,
    (header, headerMls, goldCoinsRewardWrapper, goldCoinsRewardText, chestRewardWrapper, chestImage, ratingWrapper,
        ratingText, ratingChangeText),
    ())

static bool HasNewRating() {
    const MatchManager* match = MatchManager::Instance();
    // Until the scores are calculated, the rating counts as not new.
    return match && match->isRankedMatch && match->scoresCalculated;
}

bool EndGameRewardsPopup::HasSomethingToShow() {
    const auto& reward = GameManager::Instance()->matchReward;
    return HasNewRating() || (reward && (reward->SoftCurrency > 0 || !reward->GrantedChestItemId.empty()));
}

void EndGameRewardsPopup::OnEnable() {
    // There may be a new rating but no reward; a default one stands in then.
    const auto reward = GameManager::Instance()->matchReward.value_or(accounts::GrantItemsAfterMatchResult());
    const std::string player = VorlanManager::PlayerName();
    const std::string fighter = MatchManager::Instance()->playerConfig.PlayerConfig.Character;
    // The header greets a nameless player by his fighter.
    SetText(header, Format(LocalizationManager::GetLocalizedValue(headerMls), {player.empty() ? fighter : player}));
    SetShown(goldCoinsRewardWrapper, reward.SoftCurrency > 0);
    SetShown(chestRewardWrapper, !reward.GrantedChestItemId.empty());
    ShowRating();
    if (reward.SoftCurrency > 0) StartRoutine(CRCountCoins(reward.SoftCurrency));
}

void EndGameRewardsPopup::ShowRating() {
    const GameManager& match = *GameManager::Instance();
    const int change = match.eloAfterCalculation - match.eloBeforeCalculation;
    SetShown(ratingWrapper, HasNewRating());
    SetText(ratingText, std::to_string(match.eloAfterCalculation));
    // A loss brings its own minus: -12 gives "(-12)", 15 gives "(+15)" and 0 gives "(+0)".
    SetText(ratingChangeText, Format(change < 0 ? "({0})" : "(+{0})", {change}));
}

Routine EndGameRewardsPopup::CRCountCoins(int amount) {
    SetText(goldCoinsRewardText, "0");
    co_await Seconds(0.5f);
    // One coin a frame, so 60 coins take 60 frames.
    for (int shown = 1; shown <= amount; ++shown) {
        SetText(goldCoinsRewardText, "+" + std::to_string(shown));
        co_await NextFrame();
    }
}

}  // namespace vorlan
