#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "services/accounts/ServerFunctions.h"
#include "store/catalogue/CatalogItemWrapper.h"
#include "store/screens/StoreMenuManager.h"
#include "ui/AnimatorUIController.h"
#include "ui/Deck.h"
#include "ui/TrailTweenToTarget.h"

#include <functional>
#include <vector>

namespace vorlan {

class CharacterConfig;

// On the model of a chest: it jumps for each thing that comes out.
class ChestItemController : public AnimatorUIController {
public:
    float waitTimeForOpeningChest = 0.8f;
    std::string nextItemAnimationStateName = "NextItem";
    float nextItemAnimationStateWaitTime = 0.15f;
    Ref<SceneObject> closed;  // until the first reward comes
    Ref<SceneObject> opened;
};

// The card of one reward.
class ChestOpeningItem : public Component {
public:
    Ref<Label> rarityText;
    Ref<Label> rewardAmountText;
    Ref<Image> rewardImage;
    Ref<Deck> rewardBackground;
    Ref<SceneObject> onOpenParticleWrapper;

    void ShowUsingCurrency(const accounts::OpenContainerGrantedCurrencies& coins);
    void ShowUsingItem(const accounts::OpenContainerGrantedItems& item);
};

// A small party: the chest opens, a tap shows the next reward, and in the end all of them lie there.
class ChestOpeningManager : public Component {
public:
    static ChestOpeningManager* Instance() { return FindInMenu<ChestOpeningManager>(); }

    Ref<SceneObject> summaryWrapper;
    Ref<SceneObject> chestWrapper;
    Ref<SceneObject> chestItemsWrapper;
    Ref<ChestOpeningItem> chestItem;
    Ref<TrailTweenToTarget> goldCoinsTrail;
    std::string audioEvent;

    void OpenChest(const CatalogData::Item& catalogItem, const accounts::OpenContainerResult& result,
        std::function<void()> onDone);
    void OnShowNextItem();

private:
    int MaxOpening() const { return int(result.GrantedCurrencies.size() + result.GrantedItems.size()); }
    Routine CROpen();
    Routine CRShowNext();
    void ShowCard();
    void OnDoneOpeningChest();
    void FindUpgrades();

    accounts::OpenContainerResult result;
    std::function<void()> openingDoneCallback;
    std::vector<Ref<ChestOpeningItem>> spawnedChestItems;
    std::vector<Ref<CharacterConfig>> charactersThatCanBeUpgraded;
    Ref<ChestItemController> chestItemController;
    RoutineHandle revealing;
    int openingIndex = 0;
    bool chestOpeningDone = false;
    bool canShowNext = false;
};

}  // namespace vorlan
