/*
 * Plays the opening of a chest: the model opens, taps bring the rewards one after another, and a
 * summary shows them together. OpenChest resets the state and starts CROpen, which leads into
 * CRShowNext for the first card; OnShowNextItem starts CRShowNext again for the following ones.
 * openingIndex says which reward comes next, and canShowNext lets a tap through when the step
 * before is finished. The rewards are already settled in the result handed to OpenChest, so the
 * routines just present them.
 */
#include "store/chests/ChestOpeningManager.h"

#include "app/Text.h"
#include "backend/PlayFabManager.h"
#include "engine/drawing/Particles.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "progression/characters/CharacterConfig.h"
#include "store/StoreManager.h"
#include "ui/SharedScreenManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ChestItemController, AnimatorUIController,
    (waitTimeForOpeningChest, nextItemAnimationStateName, nextItemAnimationStateWaitTime, closed, opened), ())
VORLAN_COMPONENT(ChestOpeningItem, Component,
    (rarityText, rewardAmountText, rewardImage, rewardBackground, onOpenParticleWrapper), ())
VORLAN_COMPONENT(ChestOpeningManager, Component,
    (summaryWrapper, chestWrapper, chestItemsWrapper, chestItem, goldCoinsTrail, audioEvent), (OnShowNextItem))

void ChestOpeningItem::ShowUsingCurrency(const accounts::OpenContainerGrantedCurrencies& coins) {
    rewardAmountText->text = std::to_string(coins.Amount) + "x";
    // Currencies have no rarity.
    rarityText->Object().SetActive(false);
    const CurrencyConfiguration* currency = StoreManager::CurrencyConfig(coins.Currency);
    if (!currency) return;
    rewardImage->sprite = currency->stackTexture;
}

void ChestOpeningItem::ShowUsingItem(const accounts::OpenContainerGrantedItems& item) {
    rewardAmountText->text = std::to_string(item.Amount) + "x";
    const CatalogData::Item granted = StoreManager::catalogData.Find(item.ItemId);
    // The amount is already set, so an unknown item still shows how many there are.
    if (!granted || !granted->CustomData) return;
    StoreManager::LoadImagesprite(*granted, rewardImage.Get(), *this);
    const CatalogItemLevelConfig* level = granted->LevelConfig();
    if (!level) return;
    rewardBackground->look = ToLower(EnumName(granted->CustomData->ItemLevel()));
    rarityText->Object().SetActive(true);
    rarityText->text = EnumName(granted->CustomData->ItemLevel());
    rarityText->colour = level->textColor;
    if (level->particleOnChestOpening && onOpenParticleWrapper)
        Instantiate(*level->particleOnChestOpening->object, onOpenParticleWrapper.Get());
    level->PlayUnlockAudio(this);
}

void ChestOpeningManager::OpenChest(
    const CatalogData::Item& catalogItem, const accounts::OpenContainerResult& opened, std::function<void()> onDone) {
    result = opened;
    openingDoneCallback = std::move(onDone);
    openingIndex = 0;
    // Taps are ignored until the first card is there.
    chestOpeningDone = canShowNext = false;
    charactersThatCanBeUpgraded.clear();
    spawnedChestItems.clear();
    summaryWrapper->SetActive(false);
    MenuManager::Instance()->TweenObjects(&Object(), nullptr, {}, true, true);
    Object().SetActive(true);
    // Clears the cards and the model of the chest before, as the same manager serves the next one.
    for (const Ref<SceneObject>& wrapper : {chestItemsWrapper, chestWrapper})
        for (SceneObject* old : wrapper->Children()) Destroy(old);
    const Ref<Template> model = catalogItem->GetTemplate();
    // Without a model the controller is null, and the steps below leave out its waiting and its
    // animations.
    chestItemController =
        model ? Instantiate(*model->object, chestWrapper.Get()).GetComponent<ChestItemController>() : nullptr;
    if (!audioEvent.empty()) VorlanManager::PlayAudio(audioEvent, this);
    // A routine left from the chest before would go on and deal cards into this one.
    StopRoutine(revealing);
    revealing = StartRoutine(CROpen());
    // Runs beside the animation, which doesn't wait for it. FindUpgrades comes after the answer,
    // so that it can judge by the inventory with the new sculptures.
    PlayFabManager::Instance()->GetUserInventory(
        [self = Ref(this)](bool) {
            if (self) self->FindUpgrades();
        },
        true);
}

void ChestOpeningManager::FindUpgrades() {
    for (const accounts::OpenContainerGrantedItems& item : result.GrantedItems) {
        const CatalogData::Item granted = StoreManager::catalogData.Find(item.ItemId);
        if (!granted || !granted->CustomData || !granted->CustomData->IsSculpture()) continue;
        CharacterConfig* character = granted->CustomData->CharacterConfig();
        if (character && character->HasEnoughSculpturesForUpgrade())
            charactersThatCanBeUpgraded.emplace_back(character);
    }
}

Routine ChestOpeningManager::CROpen() {
    if (chestItemController) {
        co_await Seconds(chestItemController->waitTimeForOpeningChest);
        if (chestItemController->closed) chestItemController->closed->SetActive(false);
        if (chestItemController->opened) chestItemController->opened->SetActive(true);
    }
    co_await CRShowNext();
}

// Shows one reward for each run, and after the last one the summary. With 2 currencies and 3
// items, indexes 0 to 4 bring cards, the next run shows the summary, and the one after it leaves
// the screen. An empty chest goes straight to the summary.
Routine ChestOpeningManager::CRShowNext() {
    if (openingIndex >= MaxOpening()) {
        OnDoneOpeningChest();
        canShowNext = true;
        co_return;
    }
    // Hidden and not destroyed, because the summary shows the same cards again.
    if (!spawnedChestItems.empty() && spawnedChestItems.back()) spawnedChestItems.back()->Object().SetActive(false);
    co_await NextFrame();
    // The first card needs no jump, since CROpen has just played the opening.
    if (chestItemController && openingIndex > 0) {
        if (chestItemController->Animator)
            chestItemController->Animator->Play(chestItemController->nextItemAnimationStateName);
        co_await Seconds(chestItemController->nextItemAnimationStateWaitTime);
    }
    ShowCard();
    // Comes after ShowCard, which reads the index of the current reward.
    ++openingIndex;
    canShowNext = true;
}

// Coins come first, then items.
void ChestOpeningManager::ShowCard() {
    ChestOpeningItem& card = Instantiate(*chestItem, chestItemsWrapper.Get());
    card.Object().SetActive(true);
    spawnedChestItems.emplace_back(card);
    const int coins = int(result.GrantedCurrencies.size());
    // With 2 currencies, indexes 0 and 1 are coins and index 2 becomes item 0. CRShowNext has
    // checked the index against MaxOpening, so it stays in range.
    if (openingIndex >= coins) return card.ShowUsingItem(result.GrantedItems[size_t(openingIndex - coins)]);
    const accounts::OpenContainerGrantedCurrencies& granted = result.GrantedCurrencies[size_t(openingIndex)];
    card.ShowUsingCurrency(granted);
    if (goldCoinsTrail) goldCoinsTrail->Show(granted.Amount);
}

void ChestOpeningManager::OnShowNextItem() {
    if (!canShowNext) return;
    // Closed until CRShowNext opens it again, so quick taps can't skip a reward.
    canShowNext = false;
    StopRoutine(revealing);
    if (chestItemController) chestItemController->PlayWaitingState();
    revealing = StartRoutine(CRShowNext());
}

// Reached twice for a chest: the first time it lays out the summary, the second time it reports
// the end and goes back.
void ChestOpeningManager::OnDoneOpeningChest() {
    if (!chestOpeningDone) {
        chestOpeningDone = true;
        summaryWrapper->SetActive(true);
        for (const Ref<ChestOpeningItem>& card : spawnedChestItems)
            if (card) card->Object().SetActive(true);
        return;
    }
    // The member is emptied before the call, so the callback runs at most once, and one that it
    // sets itself isn't wiped.
    if (openingDoneCallback) std::exchange(openingDoneCallback, {})();
    SharedScreenManager::Instance()->OnBack();
}

}  // namespace vorlan
