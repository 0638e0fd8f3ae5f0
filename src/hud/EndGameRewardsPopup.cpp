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
    (header, headerMls, goldCoinsRewardWrapper, goldCoinsRewardText, chestRewardWrapper, chestImage, chestCount,
        nextOpponent, statistics, experience),
    ())

static bool HasNewRating() {
    const MatchManager* match = MatchManager::Instance();
    return match && match->IsRankedMatch() && match->ScoresCalculated();
}

bool EndGameRewardsPopup::HasSomethingToShow() {
    return HasNewRating() || !MatchManager::Instance()->newRewards.IsEmpty();
}

void EndGameRewardsPopup::OnEnable() {
    const GameManager& match = *GameManager::Instance();
    const auto [silver, chests, learned] = std::exchange(MatchManager::Instance()->newRewards, {});
    const std::string player = VorlanManager::PlayerName();
    const std::string fighter = MatchManager::Instance()->playerConfig.PlayerConfig.Character;
    const std::string praise = LocalizationManager::GetLocalizedValue(headerMls);
    SetText(header, ToUpper(Format(praise, {player.empty() ? fighter : player})));
    SetShown(goldCoinsRewardWrapper, silver > 0);
    const CatalogData::Item chest = StoreManager::catalogData.Find(chests.empty() ? "" : chests.back());
    SetShown(chestRewardWrapper, chest != nullptr);
    SetText(chestCount, chests.size() > 1 ? "×" + std::to_string(chests.size()) : "");
    if (chest) StoreManager::LoadImagesprite(*chest, chestImage.Get());
    statistics->Object().SetActive(HasNewRating());
    SetShown(nextOpponent, HasNewRating());
    if (HasNewRating()) statistics->UpdateValues(match.eloAfterCalculation, match.eloBeforeCalculation);
    experience->Show(learned);
    if (silver > 0) StartRoutine(CRCountCoins(silver));
    const float size = HasNewRating() ? 0.75f : chest ? 1.1f : 1.35f;
    goldCoinsRewardWrapper->Parent()->transform.SetLocalScale(glm::vec3(size));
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
