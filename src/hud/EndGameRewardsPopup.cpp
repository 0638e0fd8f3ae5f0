#include "hud/EndGameRewardsPopup.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "player/store/StoreManager.h"

namespace vorlan {

VORLAN_COMPONENT(EndGameRewardsPopup, Component,
    (header, headerMls, goldCoinsRewardWrapper, goldCoinsRewardText, chestRewardWrapper, chestImage, statistics), ())

static bool HasNewRating() {
    const MatchManager* match = MatchManager::Instance();
    return match && match->IsRankedMatch() && match->ScoresCalculated();
}

bool EndGameRewardsPopup::HasSomethingToShow() {
    const auto& reward = GameManager::Instance()->matchReward;
    return HasNewRating() || (reward && (reward->SoftCurrency > 0 || !reward->GrantedChestItemId.empty()));
}

void EndGameRewardsPopup::OnEnable() {
    const auto reward = GameManager::Instance()->matchReward.value_or(accounts::GrantItemsAfterMatchResult());
    const std::string player = VorlanManager::PlayerName();
    const std::string fighter = MatchManager::Instance()->playerConfig.PlayerConfig.Character;
    const std::string praise = LocalizationManager::GetLocalizedValue(headerMls);
    SetText(header, ToUpper(Format(praise, {player.empty() ? fighter : player})));
    SetShown(goldCoinsRewardWrapper, reward.SoftCurrency > 0);
    const CatalogData::Item chest = StoreManager::catalogData.Find(reward.GrantedChestItemId);
    SetShown(chestRewardWrapper, chest != nullptr);
    if (chest) StoreManager::LoadImagesprite(*chest, chestImage.Get());
    statistics->Object().SetActive(HasNewRating());
    const GameManager& match = *GameManager::Instance();
    if (HasNewRating()) statistics->UpdateValues(match.eloAfterCalculation, match.eloBeforeCalculation);
    if (reward.SoftCurrency > 0) StartRoutine(CRCountCoins(reward.SoftCurrency));
    const bool isAlone = !chest && !HasNewRating();
    goldCoinsRewardWrapper->Parent()->transform.SetLocalScale(glm::vec3(isAlone ? 1.35f : 1));
}

Routine EndGameRewardsPopup::CRCountCoins(int amount) {
    SetText(goldCoinsRewardText, "0");
    co_await Seconds(0.5f);
    for (int shown = 1; shown <= amount; ++shown) {
        SetText(goldCoinsRewardText, "+" + std::to_string(shown));
        co_await NextFrame();
    }
}

}  // namespace vorlan
