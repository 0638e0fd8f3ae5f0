/*
 * Runs the party in which a chest gives out its rewards card by card and then lays them all out.
 * OpenChest resets the state, starts CROpen and asks for the inventory meanwhile, so upgrades may
 * become known before or after the summary appears. openingIndex walks through the currencies and
 * then the items; a tap that canShowNext allows starts CRShowNext, until the index reaches
 * MaxOpening. A tap on the summary leads to GoOn, which turns to ChestsToOpen for the next chest
 * or leaves.
 */
#include "menu/chests/ChestOpeningManager.h"

#include "app/LocalizationManager.h"
#include "app/LocalizedText.h"
#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Tween.h"
#include "menu/chests/ChestsToOpen.h"
#include "menu/fighters/CharacterSculpturesManager.h"
#include "menu/store/AccountCurrencyInfoController.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/store/StoreManager.h"
#include "ui/SharedScreenManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ChestOpeningManager, Component,
    (summaryWrapper, summaryItemsWrapper, hint, stage, hush, chestWrapper, chestItemsWrapper, toldItemsWrapper,
        chestItem, sculptureWrapper, characterInventoryElement, sculpturesTrail, upgradeWrapper, upgradeText,
        upgradeMls, unlockedMls, audioEvent),
    (OnShowNextItem))

// Which chest

void ChestOpeningManager::GoOn() {
    // The flag must stand before OpenNext, which comes straight back to ShowNext if the next chest
    // is already opened. Otherwise the summary stays up while the answer is on its way.
    isWaitingForNext = ChestsToOpen::Instance()->HasNext();
    if (isWaitingForNext) ChestsToOpen::Instance()->OpenNext();
    else Leave();
}

void ChestOpeningManager::StopWaiting() {
    // Does nothing unless the player is waiting for another chest, so a request that fails in the
    // background doesn't close a party he is still watching.
    if (std::exchange(isWaitingForNext, false)) Leave();
}

void ChestOpeningManager::ShowNext() {
    // Outside such a wait an opened chest stays in its queue until OpenOnHome is called.
    if (isWaitingForNext) OpenOnHome();
}

bool ChestOpeningManager::IsDue() const {
    return ChestsToOpen::Instance()->Opened() || ChestsToOpen::Instance()->HasNext();
}

void ChestOpeningManager::OpenOnHome() {
    if (!ChestsToOpen::Instance()->Opened()) return;  // its answer is still on its way
    const ChestsToOpen::Chest& chest = *ChestsToOpen::Instance()->Opened();
    OpenChest(StoreManager::catalogData.Find(chest.Instance.ItemId), *chest.Content, {});
    // OpenChest clears this flag, so it has to be set afterwards. It lets ShowSummary take the
    // chest off the queue.
    isFromPlayersChests = true;
}

// One chest

static void FetchStars(const std::vector<CharacterConfig*>& characters) {
    CharacterSculpturesManager* stars = CharacterSculpturesManager::Instance();
    if (stars && !characters.empty()) stars->CheckCharacters(characters, {});
}

static void LetStarsWait(bool wait) {
    if (CharacterSculpturesManager* stars = CharacterSculpturesManager::Instance()) stars->waitsForChest = wait;
}

void ChestOpeningManager::OpenChest(
    const CatalogData::Item& catalogItem, const accounts::OpenContainerResult& opened, std::function<void()> onDone) {
    // The state of the chest before is dropped here, but not charactersThatCanBeUpgraded, which
    // gathers fighters over several chests until Leave.
    result = opened;
    openingDoneCallback = std::move(onDone);
    openingIndex = 0;
    chestOpeningDone = canShowNext = isWaitingForNext = isFromPlayersChests = false;
    spawnedChestItems.clear();
    // Stars are held back until the summary appears or the screen is disabled, whichever comes
    // first.
    LetStarsWait(true);
    // When one chest follows another the screen is up already and isn't tweened in again.
    if (!Object().IsActive()) MenuManager::Instance()->TweenObjects(&Object(), nullptr, {}, true, true);
    summaryWrapper->SetActive(false);
    hint->SetActive(false);
    SetShown(hush, false);
    SetShown(sculptureWrapper, false);
    stage->GetRectangle()->anchoredPosition = glm::vec3(0);
    stage->transform.SetLocalScale(glm::vec3(1));
    for (const Ref<SceneObject>& wrapper : {chestItemsWrapper, toldItemsWrapper, summaryItemsWrapper, chestWrapper})
        for (SceneObject* old : wrapper->Children()) Destroy(old);
    const Ref<Template> model = catalogItem->GetTemplate();
    chestItemController =
        model ? Instantiate(*model->object, chestWrapper.Get()).GetComponent<ChestItemController>() : nullptr;
    if (!audioEvent.empty()) VorlanManager::PlayAudio(audioEvent, this);
    // A reveal still running for the chest before would go on with the new result and move its
    // index.
    StopRoutine(revealing);
    revealing = StartRoutine(CROpen());

    hasAccountCoins = false;
    AccountCurrencyInfoController::WaitsForAccount = true;
    PlayFabManager::Instance()->GetUserInventory(
        [self = Ref(this)](bool isKnown) {
            AccountCurrencyInfoController::WaitsForAccount = false;
            if (!isKnown || !self) return;
            // The upgrades can't be told on this screen any more, so the enabled fighters are
            // checked instead of those in the chest.
            if (!self->Object().IsActive()) return FetchStars(VorlanManager::EnabledCharacters());  // he was faster
            self->hasAccountCoins = true;
            self->CountCoins();
            self->FindUpgrades();
        },
        true);
}

// By this chest, or by one before it.
bool ChestOpeningManager::CanBeUpgraded(const CharacterConfig* character) const {
    return std::ranges::any_of(charactersThatCanBeUpgraded, [=](const auto& each) { return each == character; });
}

// Those that come out later are in the account already, but the player hasn't seen them.
void ChestOpeningManager::CountCoins() {
    // Built anew from openingIndex on each call. With 100 and then 50 of one currency, 150 is held
    // back at first, 50 after the first card and nothing after the second.
    AccountCurrencyInfoController::StillToBeTold.clear();
    if (!hasAccountCoins) return;
    for (size_t i = size_t(openingIndex); i < result.GrantedCurrencies.size(); ++i)
        AccountCurrencyInfoController::StillToBeTold[result.GrantedCurrencies[i].Currency] +=
            result.GrantedCurrencies[i].Amount;
}

// What is reset here is shared with others and outlives the screen, so leaving in the middle of a
// party must not keep stars or balances held back.
void ChestOpeningManager::OnDisable() {
    LetStarsWait(false);
    AccountCurrencyInfoController::WaitsForAccount = false;
    AccountCurrencyInfoController::StillToBeTold.clear();
}

void ChestOpeningManager::FindUpgrades() {
    for (const accounts::OpenContainerGrantedItems& item : result.GrantedItems) {
        const CatalogData::Item granted = StoreManager::catalogData.Find(item.ItemId);
        if (!granted || !granted->CustomData || !granted->CustomData->IsSculpture()) continue;
        CharacterConfig* character = granted->CustomData->CharacterConfig();
        if (!character || !character->HasEnoughSculpturesForUpgrade() || CanBeUpgraded(character)) continue;
        // Taken for the first fighter alone, because the upgrade text names just him.
        if (charactersThatCanBeUpgraded.empty()) isNewFighter = !character->Unlocked();
        charactersThatCanBeUpgraded.emplace_back(character);
    }
    // The inventory came later than the summary, which is filled again to add the stars on the
    // cards and the upgrade text.
    if (chestOpeningDone) ShowSummary();
}

Routine ChestOpeningManager::CROpen() {
    if (chestItemController) {
        co_await Seconds(chestItemController->waitTimeForOpeningChest);
        chestItemController->Open();
    }
    co_await CRShowNext();
}

Routine ChestOpeningManager::CRShowNext() {
    // The tap after the last card ends here, and a chest without rewards comes here at once.
    if (openingIndex >= MaxOpening()) {
        ShowSummary();
        canShowNext = true;
        co_return;
    }
    SetShown(sculptureWrapper, false);
    if (!spawnedChestItems.empty()) {
        // The card before gives up its particles and words and moves over to those already told,
        // which leaves chestItemsWrapper to the new one.
        SetShown(spawnedChestItems.back()->onOpenParticleWrapper, false);
        spawnedChestItems.back()->ShowWords(false);
        spawnedChestItems.back()->Object().SetParent(toldItemsWrapper.Get(), false);
    }
    co_await NextFrame();
    // The first reward comes with the opening itself; the jump is for those after it.
    if (chestItemController && openingIndex > 0) {
        chestItemController->Jump();
        co_await Seconds(chestItemController->nextItemAnimationStateWaitTime);
    }
    co_await CRHoldBreath();
    ShowCard();
    // CRHoldBreath and ShowCard need the index of the card they deal with, while CountCoins and
    // the hint need the number already shown, so it goes up between them.
    ++openingIndex;
    CountCoins();
    if (auto* words = hint->GetComponent<LocalizedText>()) {
        words->key = openingIndex < MaxOpening() ? "store.chests.next" : "store.chests.continue";
        words->Fill();
    }
    hint->SetActive(true);
    canShowNext = true;
}

Routine ChestOpeningManager::CRHoldBreath() {
    // Below zero for coins, which have no suspense. With 2 currencies, index 1 gives -1, and index
    // 3 gives 1, the second item.
    const int item = openingIndex - int(result.GrantedCurrencies.size());
    const CatalogData::Item next =
        item < 0 ? nullptr : StoreManager::catalogData.Find(result.GrantedItems[size_t(item)].ItemId);
    const CatalogItemLevelConfig* rarity = next ? next->LevelConfig() : nullptr;
    if (!rarity || rarity->suspense <= 0) co_return;
    SetShown(hush, true);
    if (!rarity->suspenseAudio.empty()) VorlanManager::PlayAudio(rarity->suspenseAudio, this);
    co_await Seconds(rarity->suspense);
    SetShown(hush, false);
}

// Coins come first, then items.
void ChestOpeningManager::ShowCard() {
    ChestOpeningItem& card = Instantiate(*chestItem, chestItemsWrapper.Get());
    card.Object().SetActive(true);
    spawnedChestItems.emplace_back(card);
    const int coins = int(result.GrantedCurrencies.size());
    if (openingIndex < coins) return card.ShowUsingCurrency(result.GrantedCurrencies[size_t(openingIndex)]);
    const accounts::OpenContainerGrantedItems& item = result.GrantedItems[size_t(openingIndex - coins)];
    card.ShowUsingItem(item);
    const CatalogData::Item granted = StoreManager::catalogData.Find(item.ItemId);
    CharacterConfig* character = granted && granted->CustomData ? granted->CustomData->CharacterConfig() : nullptr;
    // Coins have returned above; an item that belongs to no fighter leaves sculptureWrapper
    // hidden, as CRShowNext has set it.
    if (!character || !sculptureWrapper) return;
    sculptureWrapper->SetActive(true);
    characterInventoryElement->Initialise(*character, item.Amount);
    if (sculpturesTrail) sculpturesTrail->Show(item.Amount, nullptr, granted->ItemImage().Get());
}

void ChestOpeningManager::OnShowNextItem() {
    // Taps during a reveal are ignored. The flag falls with the tap that is taken and rises again
    // at the end of CRShowNext.
    if (!canShowNext) return;
    canShowNext = false;
    hint->SetActive(false);
    if (chestOpeningDone) return GoOn();
    StopRoutine(revealing);
    revealing = StartRoutine(CRShowNext());
}

// A few cards are shown larger than many.
void ChestOpeningManager::FillSummary() {
    constexpr float Room = 1000, CardWidth = 222, Largest = 1.3f, Higher = 130;
    // 3 cards would give 1.5 and are held at 1.3, which lifts them by 39; 4 cards give about 1.13;
    // from 5 on the size is 1 and nothing is lifted.
    const float size = std::clamp(Room / (CardWidth * float(spawnedChestItems.size())), 1.0f, Largest);
    summaryItemsWrapper->transform.SetLocalScale({size, size, 1});
    summaryItemsWrapper->GetRectangle()->anchoredPosition.y = Higher * (size - 1);
}

static std::vector<CharacterConfig*> Pointers(const std::vector<Ref<CharacterConfig>>& characters) {
    std::vector<CharacterConfig*> pointers;
    for (const Ref<CharacterConfig>& character : characters) pointers.push_back(character.Get());
    return pointers;
}

void ChestOpeningManager::ShowSummary() {
    // This method can run twice for a chest, from CRShowNext and from FindUpgrades, but the stage
    // makes room and the queue moves on just once.
    if (!std::exchange(chestOpeningDone, true)) {
        const auto makeRoom = TweenSequence::New();
        makeRoom->Insert(0, MoveAnchored(stage->GetRectangle(), {-390, -10}, 0.3f, Ease::OutCubic));
        makeRoom->Insert(0, ScaleLocal(stage, {0.7f, 0.7f, 1}, 0.3f));
        makeRoom->Play();
        LetStarsWait(false);
        // Until now the chest has stayed in the queue and on the device, so a game that ended
        // halfway could ask for it again.
        if (isFromPlayersChests && ChestsToOpen::Instance()->Opened()) ChestsToOpen::Instance()->ForgetFirst();
    }
    hint->SetActive(false);
    SetShown(sculptureWrapper, false);
    summaryWrapper->SetActive(true);
    FillSummary();
    const size_t coins = result.GrantedCurrencies.size();
    for (size_t i = 0; i < spawnedChestItems.size(); ++i) {
        ChestOpeningItem& card = *spawnedChestItems[i];
        SetShown(card.onOpenParticleWrapper, false);
        card.ShowWords(true);
        card.Object().SetParent(summaryItemsWrapper.Get(), false);
        // The cards lie in the order in which they came out, so the same offset as in ShowCard
        // finds the item behind each.
        const CatalogData::Item item =
            i < coins ? nullptr : StoreManager::catalogData.Find(result.GrantedItems[i - coins].ItemId);
        const CharacterConfig* character = item && item->CustomData ? item->CustomData->CharacterConfig() : nullptr;
        SetShown(card.star, character && CanBeUpgraded(character));
    }
    FetchStars(Pointers(charactersThatCanBeUpgraded));  // so that the party can begin as soon as the player goes on
    upgradeWrapper->SetActive(!charactersThatCanBeUpgraded.empty());
    if (charactersThatCanBeUpgraded.empty()) return;
    upgradeText->text = LocalizationManager::FormatLocalizedValue(
        isNewFighter ? unlockedMls : upgradeMls, {charactersThatCanBeUpgraded.front()->CharacterDisplayName()});
}

// Whoever has enough sculptures now gets his star at once.
void ChestOpeningManager::Leave() {
    // Emptied before going back, so that the next party doesn't tell of these fighters again.
    const std::vector<CharacterConfig*> characters = Pointers(std::exchange(charactersThatCanBeUpgraded, {}));
    SharedScreenManager::Instance()->OnBack();
    CharacterSculpturesManager* stars = CharacterSculpturesManager::Instance();
    if (stars && !characters.empty()) {
        // The callback goes along with the fighters here instead of being called by this screen.
        stars->CheckCharactersForce(characters, std::exchange(openingDoneCallback, {}));
        stars->OpenOnHome();  // unless the first one is still on his way
    } else if (openingDoneCallback) {
        // The member is empty before the callback runs, so one that opens another chest doesn't
        // lose the callback it sets.
        std::exchange(openingDoneCallback, {})();
    }
}

}  // namespace vorlan
