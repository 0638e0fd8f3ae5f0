#include "hud/EndGameRewardsPopup.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/canvas/Image.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "player/store/StoreManager.h"

#include <algorithm>
#include <map>

namespace vorlan {

VORLAN_COMPONENT(EndGameRewardsPopup, Component,
    (header, headerMls, goldCoinsRewardWrapper, goldCoinsRewardText, chestRewardWrapper, nextOpponent, statistics,
        experience),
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
    const int kinds = ShowChests(chests);
    statistics->Object().SetActive(HasNewRating());
    SetShown(nextOpponent, HasNewRating());
    if (HasNewRating()) statistics->UpdateValues(match.eloAfterCalculation, match.eloBeforeCalculation);
    experience->Show(learned);
    if (silver > 0) StartRoutine(CRCountCoins(silver));
    const float size = HasNewRating() ? 0.75f : kinds > 0 ? 1.1f : 1.35f;
    const float width = (HasNewRating() ? 840.0f : 280.0f) + 320.0f * float(kinds), widest = 880;
    goldCoinsRewardWrapper->Parent()->transform.SetLocalScale(glm::vec3(std::min(size, widest / width)));
}

int EndGameRewardsPopup::ShowChests(const std::vector<std::string>& items) {
    std::map<std::string, int> counts;
    for (const std::string& item : items) ++counts[item];
    int kinds = 0;
    for (const auto& [item, count] : counts) {
        const CatalogData::Item chest = StoreManager::catalogData.Find(item);
        if (!chest) continue;
        SceneObject& shown = Instantiate(*chestRewardWrapper, chestRewardWrapper->Parent());
        shown.SetSiblingIndex(chestRewardWrapper->SiblingIndex() + ++kinds);
        shown.SetActive(true);
        shown.Find("Text")->GetComponent<Label>()->text = ToUpper(chest->DisplayName());
        shown.Find("Count")->GetComponent<Label>()->text = count > 1 ? "×" + std::to_string(count) : "";
        StoreManager::LoadImagesprite(*chest, shown.Find("Picture")->GetComponent<Image>());
    }
    return kinds;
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
