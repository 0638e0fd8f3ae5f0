#pragma once

#include "menu/chests/ChestItemController.h"
#include "menu/chests/ChestOpeningCharacterInventoryElement.h"
#include "menu/chests/ChestOpeningItem.h"
#include "menu/store/StoreMenuManager.h"
#include "player/catalogue/CatalogItemWrapper.h"
#include "services/accounts/ServerFunctions.h"
#include "ui/HomePopups.h"
#include "ui/TrailTweenToTarget.h"

#include <functional>
#include <vector>

namespace vorlan {

class CharacterConfig;

// A small party: the chest opens, a tap shows the next reward, and in the end all of them lie there.
class ChestOpeningManager : public Component, public HomePopup {
public:
    static ChestOpeningManager* Instance() { return FindInMenu<ChestOpeningManager>(); }

    Ref<SceneObject> summaryWrapper;
    Ref<SceneObject> summaryItemsWrapper;  // where all rewards lie in the end
    Ref<SceneObject> hint;                 // that there is more to see
    Ref<SceneObject> stage;                // of the chest, which makes room for the summary
    Ref<SceneObject> hush;                 // over everything, before something very rare comes out
    Ref<SceneObject> chestWrapper;
    Ref<SceneObject> chestItemsWrapper;  // of the card that has just come out
    Ref<SceneObject> toldItemsWrapper;   // of those before it
    Ref<ChestOpeningItem> chestItem;
    Ref<SceneObject> sculptureWrapper;  // of the fighter whose sculptures have just come out
    Ref<ChestOpeningCharacterInventoryElement> characterInventoryElement;
    Ref<TrailTweenToTarget> sculpturesTrail;
    Ref<SceneObject> upgradeWrapper;  // somebody can have his next star
    Ref<Label> upgradeText;
    std::string upgradeMls = "store.chests.upgrade", unlockedMls = "store.chests.unlocked";  // of a new one
    std::string audioEvent;

    void OpenChest(const CatalogData::Item& catalogItem, const accounts::OpenContainerResult& result,
        std::function<void()> onDone);
    void OnShowNextItem();

    // The player's chests come as soon as the service has opened them. Whoever has several sees one after the other.
    void ShowNext();
    void StopWaiting();  // there is no next one now
    bool IsDue() const override;
    void OpenOnHome() override;

private:
    void OnDisable() override;
    int MaxOpening() const { return int(result.GrantedCurrencies.size() + result.GrantedItems.size()); }
    void GoOn();
    bool CanBeUpgraded(const CharacterConfig* character) const;
    Routine CROpen();
    Routine CRShowNext();
    Routine CRHoldBreath();
    void ShowCard();
    void CountCoins();
    void FindUpgrades();
    void ShowSummary();
    void FillSummary();
    void Leave();

    accounts::OpenContainerResult result;
    std::function<void()> openingDoneCallback;
    std::vector<Ref<ChestOpeningItem>> spawnedChestItems;
    std::vector<Ref<CharacterConfig>> charactersThatCanBeUpgraded;
    Ref<ChestItemController> chestItemController;
    RoutineHandle revealing;
    int openingIndex = 0;
    bool chestOpeningDone = false;
    bool canShowNext = false;
    bool isNewFighter = false;         // the first of those who can be upgraded; later he may be one already
    bool hasAccountCoins = false;      // the balances count what is in the chest
    bool isFromPlayersChests = false;  // not the one of the lessons
    bool isWaitingForNext = false;
};

}  // namespace vorlan
