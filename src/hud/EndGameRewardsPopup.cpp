/*
 * Shows what matches have brought and hands each reward out to the screen only once. The end
 * screen asks HasSomethingToShow first; activating the popup then takes the rewards from the
 * MatchManager, fills the parts that apply and starts counting the coins. While it is open, the
 * text about missing chests follows the account data. Closing it clears what the coin counter
 * shares with the balance display.
 */
#include "hud/EndGameRewardsPopup.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameEventHandler.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "menu/store/AccountCurrencyInfoController.h"
#include "player/account/PlayFabManager.h"
#include "player/store/StoreManager.h"

#include <algorithm>
#include <map>

namespace vorlan {

VORLAN_COMPONENT(EndGameRewardsPopup, Component,
    (header, headerMls, goldCoinsRewardWrapper, goldCoinsRewardText, chestRewardWrapper, noChestRewardWrapper,
        noChestHeader, noChestText, chestPlaces, enoughWrapper, enoughText, statistics, experience),
    ())

static bool HasNewRating() { return GameManager::Instance()->gameEndData.isRated; }

bool EndGameRewardsPopup::HasSomethingToShow() {
    return HasNewRating() || !MatchManager::Instance()->newRewards.IsEmpty();
}

void EndGameRewardsPopup::OnEnable() {
    const GameEndData& end = GameManager::Instance()->gameEndData;
    // Exchanging them for an empty set keeps the same rewards from being shown again the next
    // time, and makes HasSomethingToShow false unless there is a new rating.
    const auto [silver, chests, learned, limit] = std::exchange(MatchManager::Instance()->newRewards, {});
    const std::string player = VorlanManager::PlayerName();
    const std::string fighter = MatchManager::Instance()->playerConfig.PlayerConfig.Character;
    SetText(header, ToUpper(LocalizationManager::FormatLocalizedValue(headerMls, {player.empty() ? fighter : player})));
    SetShown(goldCoinsRewardWrapper, silver > 0);
    const int kinds = ShowChests(chests);
    const bool hasEnough = limit != accounts::MatchRewardLimit::None;
    // A reached limit has its own explanation, so the one about missing chests appears only
    // without it.
    SetShown(noChestRewardWrapper, kinds == 0 && !hasEnough);
    SetShown(enoughWrapper, hasEnough);
    if (hasEnough) SetText(enoughText, GameEventHandler::WhyNothing(limit));
    statistics->Object().SetActive(HasNewRating());
    const std::optional<int> change = end.RatingChange();
    if (HasNewRating()) statistics->UpdateValues(end.eloAfterCalculation, change ? end.eloBeforeCalculation : 0);
    SetShown(statistics->earnedText, change.has_value());
    experience->Show(learned);
    if (silver > 0) StartRoutine(CRCountCoins(silver));
    const float size = HasNewRating() ? 0.75f : 1.1f;
    // The row shrinks to fit 880. Silver, two kinds of chest and a rating need 280 + 640 + 560 =
    // 1480, which gives about 0.59; silver and one kind without a rating need 600 and stop at 1.1.
    // Without chests one place is still reserved, for the text that explains it.
    const float signs = hasEnough ? 320.0f * float(kinds) + 500 : 320.0f * float(std::max(kinds, 1));
    const float width = (silver > 0 ? 280.0f : 0) + signs + (HasNewRating() ? 560.0f : 0), widest = 880;
    goldCoinsRewardWrapper->Parent()->transform.SetLocalScale(glm::vec3(std::min(size, widest / width)));
}

// The service tells a little later how many chests there are.
void EndGameRewardsPopup::OnFrame() {
    const auto& general = PlayFabAccount::Instance().ReadOnlyTitleData.General;
    // As long as no account data is there, the places count as not full.
    const bool isFull = general && int(general->ChestSlots.size()) >= chestPlaces;
    const std::string key = isFull ? "store.chests.full." : "store.chests.none.";
    SetText(noChestHeader, LocalizationManager::GetLocalizedValue(key + "header"));
    SetText(noChestText, LocalizationManager::GetLocalizedValue(key + "text"));
}

int EndGameRewardsPopup::ShowChests(const std::vector<accounts::ItemInstance>& chests) {
    std::map<std::string, int> counts;
    for (const accounts::ItemInstance& chest : chests) ++counts[chest.ItemId];
    int kinds = 0;
    for (const auto& [item, alike] : counts) {
        const CatalogData::Item chest = StoreManager::catalogData.Find(item);
        // Items missing from the catalogue are neither shown nor counted, so if there are no
        // others OnEnable says that there is no chest.
        if (!chest) continue;
        WonChest& shown = Instantiate(*chestRewardWrapper, chestRewardWrapper->Object().Parent());
        // Each kind lands behind the one before: the first right after the template, the second
        // two places after it.
        shown.Object().SetSiblingIndex(chestRewardWrapper->Object().SiblingIndex() + ++kinds);
        shown.Show(chest, alike);
    }
    return kinds;
}

// If the popup closes within the first half second, the amount held back would otherwise stay in
// the shared map.
void EndGameRewardsPopup::OnDisable() { AccountCurrencyInfoController::StillToBeTold.clear(); }

// Meanwhile they fly to the balance, which knows of them already.
Routine EndGameRewardsPopup::CRCountCoins(int amount) {
    SetText(goldCoinsRewardText, "0");
    AccountCurrencyInfoController::StillToBeTold[accounts::SilverCoins] = amount;
    co_await Seconds(0.5f);
    AccountCurrencyInfoController::StillToBeTold.clear();
    // One coin is added per frame, so 60 coins take 60 frames.
    for (int shown = 1; shown <= amount; ++shown) {
        SetText(goldCoinsRewardText, "+" + InThousands(shown));
        co_await NextFrame();
    }
}

}  // namespace vorlan
