/*
 * Gives the steps of the tutorial their behaviour. A match step hands itself to TutorialManager,
 * while a menu step can tell whether it is already done, make the player for its match, and have
 * its chest opened by the server.
 */
#include "menu/tutorial/Tutorial.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/account/PlayFabAccount.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/FighterInMatch.h"
#include "player/inventory/InventoryManager.h"
#include "player/store/StoreManager.h"
#include "sim/kernel/KernelJson.h"

namespace vorlan {

VORLAN_ASSET(Tutorial, Asset, (silverCoinsOnComplete, countStepInProgression))
VORLAN_ASSET(TutorialInGame, Tutorial, (arena, charactersToLoadBundle, runtimeConfig, runtimePlayer))
VORLAN_ASSET(
    TutorialUI, Tutorial, (FueFunnelName, stepSequence, result, itemId, currencyToBuyWith, tutorialInGameSettings))

void TutorialInGame::Start(const sim::RuntimePlayer& player) const {
    TutorialManager::Instance()->StartTutorialInGame(*this, player);
}

bool TutorialUI::CheckIsCompleted(float sequence) const {
    // TutorialManager asks with 0, which only steps numbered 0 or lower pass here. For a step
    // numbered 3 it then depends on whether the item to buy is already owned.
    if (sequence >= stepSequence) return true;
    return result == TutorialUIStepResult::BuyItem && PlayFabAccount::Instance().Inventory().ContainsItem(itemId);
}

sim::RuntimePlayer TutorialUI::CreateRuntimePlayer() const {
    const sim::PlayerConfig& place = tutorialInGameSettings->runtimePlayer.PlayerConfig;
    sim::RuntimePlayer player{PlayerInMatch(InventoryManager::Instance()->SelectedCharacterGear())};
    // Only the seat and the team come from the authored player; the rest is built from the gear of
    // the selected character.
    player.PlayerConfig.IndexInRoom = place.IndexInRoom;
    player.PlayerConfig.TeamId = place.TeamId;
    return player;
}

void TutorialUI::OpenChest(ChestOpened success, std::function<void()> failure) const {
    auto refused = [failure](const accounts::Error&) { failure(); };
    PlayFabCloudScriptManager::Instance()->OpenTutorialContainer(
        {.ItemId = itemId, .CatalogVersion = PlayFabManager::Instance()->catalogVersion},
        [chestId = itemId, success, failure](const accounts::OpenContainerResult& result) {
            // The answer must be a success and the chest known to the catalogue, so success never
            // gets a null chest; either one missing leads to failure.
            const auto chest = StoreManager::catalogData.Find(chestId);
            if (result.Success && chest) success(chest, result);
            else failure();
        },
        refused);
}

}  // namespace vorlan
