/*
 * Runs the menu page of one fighter: what it shows, the gear he wears or tries on, how he is taken
 * and how he gains a level. ShowPage sets CurrentConfig, which the other methods read, then
 * refreshes texts and buttons and starts the preview routine. Gear lies in layers: triedOn covers
 * characterActiveGear, which covers what InventoryManager holds. saveChanges tells the player's
 * own choice from one made for a bot, so BeginVisit belongs before the ShowPage of a visit.
 * Backend answers come late, so their callbacks compare the fighter they began with to
 * CurrentConfig.
 */
#include "menu/fighters/CharacterInventory.h"

#include "app/AssetBundleManager.h"
#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterUpgradeScreen.h"
#include "menu/fighters/InventoryUIManager.h"
#include "menu/store/StoreCatalogItem.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/account/PlayFabManager.h"
#include "player/inventory/InventoryManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "ui/EventSelector.h"

namespace vorlan {

VORLAN_COMPONENT(CharacterInventory, Component,
    (debug, storeManager, upgradeScreen, loadingScreen, poster, characterRegion, characterPreview, characterLevel,
        lookButton, talentTreeButton, allFightersButton, othersTalentPoints, sculptureWrapper, sculptureImage,
        sculptureAmount, nextStar, upgradeButton, upgradeButtonNotEnoughStars, experienceWrapper, upgradeButtonText,
        experienceText, nextLevelWrapper, nextLevelText, levelUpLoadMask, readyButton, unansweredPopup, unansweredText),
    (OnReadyClicked, OnAllFightersClicked, LevelUpCharacter))

CharacterInventory* CharacterInventory::Instance() {
    // Null without a manager or when its wrapper is empty, so callers have to check.
    const InventoryUIManager* manager = InventoryUIManager::Instance();
    return manager ? manager->characterInventoryWrapper.Get() : nullptr;
}

Listeners<const CharacterChoice&>& CharacterInventory::CharacterChosen() {
    // Created at the first call and shared by all callers, so listeners can be added before a page
    // exists.
    static Listeners<const CharacterChoice&> listeners;
    return listeners;
}

// A popup or a store may have put on him what was just bought.
void CharacterInventory::OnCreate() {
    choice = InventoryManager::Instance()->OnSelectedCharacterChanged.Add([this] {
        // Without the pending entry, GetCharacterActiveGear on the player's own visit falls
        // through to the inventory, so the page shows the change made elsewhere and not an older
        // local look.
        characterActiveGear.erase(InventoryManager::Instance()->SelectedCharacter());
        if (CurrentConfig) ShowPage(*CurrentConfig);
    });
}

// ShowPage stops halfway while the page is inactive, so the call at the end makes up for a fighter
// who was set before the page was enabled.
void CharacterInventory::OnEnable() {
    PlayFabManager& backend = *PlayFabManager::Instance();
    news.push_back(backend.OnCharacterDataRetrievedFromServer.Add([this](CharacterResultWrapper& character) {
        // Data for another fighter changes nothing here; a whole inventory, below, refreshes the
        // page whoever is shown.
        if (character.CharacterConfig() == CurrentConfig.Get()) UpdateScreen();
    }));
    news.push_back(backend.OnInventoryRetrievedFromServer.Add([this] { UpdateScreen(); }));
    if (storeManager)
        news.push_back(storeManager->OnBought.Add([this](const CatalogItemWrapper& item) { WearBought(item); }));
    if (lookButton) {  // whatever he looked at last
        const EventSystem& events = EventSystem::Current();
        // Each visit starts on the look tab: of the toggles under the same parent only lookButton
        // stays on, and a selection left on one of them moves there too.
        for (auto* tab : lookButton->Object().Parent()->GetComponentsInChildren<VorlanToggle>()) {
            tab->SetIsOn(tab == lookButton.Get());
            if (events.Selected() == tab && !events.IsSelectedForNow()) lookButton->Select();  // he comes back
        }
    }
    if (CurrentConfig) ShowPage(*CurrentConfig);
}

// What is tried on for somebody else is no look of the player's own.
void CharacterInventory::BeginVisit(bool isOwnChoice, sim::Characters takenByBot) {
    botsFighter = takenByBot;
    // Pending gear survives only from one own visit to the next. Going from player to bot, from
    // bot to player or from bot to bot empties it.
    if (saveChanges != isOwnChoice || !isOwnChoice) characterActiveGear.clear();
    saveChanges = isOwnChoice;
}

// --- What the page shows ---

void CharacterInventory::ShowPage(CharacterConfig& config) {
    // Has to be compared before CurrentConfig is overwritten. A level-up still running for the
    // earlier fighter lowers the mask only if he is still shown, so the switch itself must lower
    // it.
    if (CurrentConfig != &config) SetShown(levelUpLoadMask, false);  // it is the last one who waits
    CurrentConfig = config;
    triedOn.reset();
    if (storeManager) {
        storeManager->customer = config;
        // Cleared first, so that on a bot's visit no handler from an earlier own visit is left
        // that would save to the player's inventory.
        storeManager->DressCustomer = nullptr;
        if (saveChanges) storeManager->DressCustomer = [this] { PutOn(); };
    }
    auto& history = Object().GetComponent<MenuScreen>()->screenConfig.history;
    history.historyName = config.CharacterDisplayName();
    history.onVisibleBreadCrumpTag = history.onAfterBreadCrumpTag = config.LocalizationPrefix() + ".name";
    // Unlike the refresh below, this also runs while the page is inactive.
    LeadKeysToNext();
    if (!IsActiveAndEnabled()) return;
    UpdateScreen();
    // A load still under way for the last look is stopped, or it could finish later and put that
    // look back into the preview.
    StopRoutine(showing);
    showing = StartRoutine(CRShow(GetCharacterActiveGear(config.characterName)));
}

// The gear is taken by value because the routine outlives the caller's temporary: it is read again
// after the wait for the assets.
Routine CharacterInventory::CRShow(InventoryActiveCharacterGear gear, bool showsBack) {
    SetShown(loadingScreen, !CurrentConfig->CharacterAssetConfig());
    co_await AssetBundleManager::Instance()->CRLoadCharacter(gear.Character);
    CharacterPreviewUpdate update = Wearing(gear);
    update.showsBack = showsBack;
    characterPreview->UpdateCharacter(std::move(update), 0);
    SetShown(loadingScreen, false);
}

// Backend events can arrive before any fighter was set, hence the check. The preview is left
// alone, so a piece being tried on stays on.
void CharacterInventory::UpdateScreen() {
    if (!CurrentConfig) return;
    if (poster) poster->look = ToLower(EnumName(CurrentConfig->characterName));
    SetText(characterRegion, CurrentConfig->RegionName());
    ShowOthersTalentPoints();
    if (characterLevel) characterLevel->RetrieveAndUpdateUsingCharacter(*CurrentConfig);
    UpdateSculptures();
    UpdateUpgradeButton();
    LeadKeysToNext();
}

void CharacterInventory::ShowOthersTalentPoints() {
    const int ofOthers = CharacterConfig::TokensLeftOfAll(CurrentConfig.Get());
    if (allFightersButton) allFightersButton->unread.ShowUnreadIcon(ofOthers > 0);
    SetText(othersTalentPoints, std::to_string(ofOthers));
}

// Whoever isn't taken yet is taken; then come his next level, his talents, and his look.
void CharacterInventory::LeadKeysToNext() {
    auto& keys = *Object().GetComponent<EventSelector>();
    // On a bot's visit IsNewChoice is true for every fighter, so the ready button comes first
    // there.
    keys.firstSelected = IsNewChoice(CurrentConfig->characterName) ? readyButton : upgradeButton;
    keys.untilThen = CurrentConfig->TalentTreeHasTokensLeft() ? talentTreeButton : lookButton;
}

// Hides in steps: everything if the fighter's item names no sculpture, image and amount if that
// sculpture isn't found. With 12 owned and 30 required the amount reads 12/30; without a next
// price it is just 12 and the star is hidden.
void CharacterInventory::UpdateSculptures() {
    const auto item = CurrentConfig->Item();
    const bool hasSculptures = item && item->CustomData && !item->CustomData->SculptureItemId.empty();
    SetShown(sculptureWrapper, hasSculptures);
    const auto sculpture = hasSculptures ? CurrentConfig->SculptureItem() : nullptr;
    SetShown(sculptureImage, sculpture != nullptr);
    SetShown(sculptureAmount, sculpture != nullptr);
    if (!sculpture) return;
    if (sculptureImage) StoreManager::LoadImagesprite(*sculpture, sculptureImage.Get());
    const CharacterSculpturePriceConfig* next = CurrentConfig->SculptureLevelUpPriceConfig();
    const std::string owned = InThousands(sculpture->InventoryAmount());
    SetText(sculptureAmount, next ? owned + "/" + InThousands(next->SculpturesRequired) : owned);
    SetShown(nextStar, next != nullptr);
}

// Works out which hint fits: level up, more stars or more experience. The stars hint suppresses
// the experience one. At level 4 with 250 of 400 experience the texts say 150 missing and next
// level 5. The reference level points into data, which must therefore stay alive to the end.
void CharacterInventory::UpdateUpgradeButton() {
    const auto data = CurrentConfig->TitleData(true);
    const CharacterTitleDataLevel& level = data->CharacterLevel;
    const CharacterLevelUpConfig* next = level.LevelUpConfig();
    const bool isKnown = level.Level > 0, canLevelUp = next && level.CanLevelUp();
    // Level 0 counts as not known, so no stars are asked for then, nor while the player is in a
    // room.
    const bool needsStars = isKnown && level.MaxLevelForStars() && !CurrentConfig->IsMaximumLevelPossible() &&
                            !PhotonExtensionMethods::Realtime().InRoom();
    SetShown(upgradeButton, canLevelUp);
    SetShown(upgradeButtonNotEnoughStars, needsStars);
    SetShown(experienceWrapper, next && !level.HasEnoughExperience() && !needsStars);
    SetShown(nextLevelWrapper, next != nullptr);
    SetText(upgradeButtonText, next ? InThousands(next->Price) : "");
    SetText(experienceText, LocalizationManager::FormatLocalizedValue("menu.fighter.experience",
                                {InThousands(level.ExperienceRequired() - level.CurrentExperience)}));
    SetText(nextLevelText, std::to_string(level.Level + 1));
}

void CharacterInventory::Flourish() const {
    // Looked up at each call; while the wrapper holds no fighter, nothing happens.
    if (auto* fighter = characterPreview->characterWrapper->GetComponentInChildren<CharacterPreview>())
        fighter->Flourish();
}

// --- His look ---

InventoryActiveCharacterGear CharacterInventory::GetCharacterActiveGear(sim::Characters character) const {
    // Pending gear wins, then a bot gets bare gear with only the character set, and the player
    // gets what the inventory holds. Pieces merely tried on are left out; ShownGear adds them.
    const auto chosen = characterActiveGear.find(character);
    if (chosen != characterActiveGear.end()) return chosen->second;
    if (!saveChanges) return {.Character = character};  // a bot has nothing from the player's wardrobe yet
    return InventoryManager::Instance()->GetCharacterGear(character);
}

InventoryActiveCharacterGear CharacterInventory::ShownGear() const {
    return triedOn ? *triedOn : GetCharacterActiveGear(CurrentConfig->characterName);
}

// Works on its own copy, so the caller's gear stays as it was. With an item, the slot comes from
// the item's own data and type is ignored; type matters only when there is no item or it has no
// custom data, and that slot then gets an empty id and palette 0.
static InventoryActiveCharacterGear LookWith(
    InventoryActiveCharacterGear gear, const CatalogItemWrapper* item, CatalogItemType type) {
    if (item && item->CustomData)
        vorlan::UpdateGear(gear, item->ItemId(), item->CustomData->ItemType(), item->CustomData->ColorPaletteIndex);
    else vorlan::UpdateGear(gear, "", type, 0);
    return gear;
}

// What is tried on comes off again with the next thing.
void CharacterInventory::EquipGear(const CatalogItemWrapper* item, CatalogItemType type) {
    triedOn = LookWith(GetCharacterActiveGear(CurrentConfig->characterName), item, type);
    StopRoutine(showing);
    // The preview turns round only for a piece put on the back, not when the back is emptied.
    showing = StartRoutine(CRShow(*triedOn, item && type == CatalogItemType::Back));
    // Called without waiting for the model to load; triedOn is already set, so listeners reading
    // ShownGear get the new look.
    GearChanged.Call();
}

void CharacterInventory::UpdateGear(const CatalogItemWrapper* item, CatalogItemType type) {
    // Stored before it is shown, because EquipGear builds on GetCharacterActiveGear and calls the
    // listeners, who should find the stored and the shown look in agreement.
    SetCharacterActiveGear(LookWith(GetCharacterActiveGear(CurrentConfig->characterName), item, type));
    EquipGear(item, type);
}

void CharacterInventory::WearBought(const CatalogItemWrapper& item) {
    // The purchase may be something that isn't worn, or be meant for a fighter other than the one
    // shown; neither touches his look.
    if (!item.CustomData || !IsWorn(*item.CustomData) || !item.CustomData->CanEquip(CurrentConfig->characterName))
        return;
    UpdateGear(&item, item.CustomData->ItemType());
}

void CharacterInventory::PutOn() {
    InventoryManager& inventory = *InventoryManager::Instance();
    const sim::Characters character = CurrentConfig->characterName;
    // The gear goes in before the selection: the handler from OnCreate drops the selected
    // fighter's pending entry and reads his gear from the inventory again.
    inventory.Wear({{character, GetCharacterActiveGear(character)}});
    inventory.SetSelectedCharacter(character);
}

void CharacterInventory::ShowBuyPopup(const StoreItemWrapper& item) {
    if (storeManager) storeManager->UpdateDescriptionPopup(item, false);
}

// --- The choice ---

void CharacterInventory::OnReadyClicked() { SelectCharacter(CurrentConfig->characterName); }

// In a room the player may have left it to chance.
sim::Characters CharacterInventory::Taken() const {
    if (!saveChanges) return botsFighter;
    const RoomClient& room = PhotonExtensionMethods::Realtime();
    // Outside a room there is no request and the selected fighter counts. In a room a random
    // request outweighs him, so even the selected fighter is then a new choice.
    const auto request =
        room.InRoom() ? PhotonExtensionMethods::GetCharacterConfig(room.LocalPlayer().Properties) : std::nullopt;
    return request && request->IsRandom ? sim::Characters::Random : InventoryManager::Instance()->SelectedCharacter();
}

bool CharacterInventory::IsNewChoice(sim::Characters character) const { return !saveChanges || character != Taken(); }

void CharacterInventory::OnAllFightersClicked() { InventoryUIManager::Instance()->ShowAllFighters(); }

void CharacterInventory::SelectCharacter(sim::Characters character) {
    // Noted before character is overwritten with the fighter drawn below. A random draw gets its
    // gear at once and leaves the inventory's selection as it is.
    CharacterChoice choice{.isRandom = character == sim::Characters::Random};
    if (choice.isRandom) {
        character = saveChanges ? VorlanManager::UnlockedRandomCharacter() : VorlanManager::AllRandomCharacter();
        choice.gear = InventoryActiveGear::GetRandomCharacterGear(character, saveChanges);
    } else {
        // Read before the pending map is emptied below, while a look not yet saved can still be
        // found.
        choice.gear = GetCharacterActiveGear(character);
        if (saveChanges) {
            InventoryManager& inventory = *InventoryManager::Instance();
            // Saves the pending looks of all fighters, not just the chosen one. The exchange
            // empties the map before Wear runs, so nothing is handed over twice.
            inventory.Wear(std::exchange(characterActiveGear, {}));
            inventory.SetSelectedCharacter(character);
            if (TutorialManager* tutorial = TutorialManager::Instance())
                tutorial->CheckTutorialStepExecuted(TutorialUIStepResult::EquipItem);
        }
        const CharacterConfig* config = VorlanManager::GetCharacterConfig(character);
        if (config && config->CharacterAssetConfig()) config->CharacterAssetConfig()->PlayAnnouncerAudio();
    }
    // Listeners hear of a random choice and of any choice for a bot. A named fighter the player
    // takes for himself goes through SetSelectedCharacter instead.
    if (choice.isRandom || !saveChanges) CharacterChosen().Call(choice);  // else it is the player's selection
    InventoryUIManager::Instance()->Leave();
}

// --- The next level ---

void CharacterInventory::LevelUpCharacter() {
    const std::shared_ptr<CharacterResultWrapper> character = CurrentConfig->CharacterInstance();
    const CharacterTitleDataLevel level = character->TitleData.CharacterLevel;
    const CharacterLevelUpConfig* next = level.LevelUpConfig();
    // The active mask doubles as a lock: a second click while a request is running does nothing.
    if (!character->CharacterResult || !next || !level.CanLevelUp() || levelUpLoadMask->IsActive()) return;
    const ScreenConfiguration needs{.internetRequired = true, .accountRequired = true};  // else his coins aren't known
    if (!needs.IsOpenToPlayer()) return;
    const bool isBalanceKnown =
        PlayFabAccount::Instance().Balance.has_value();  // else the service says whether he can pay
    // After a successful conversion this method runs again from the top, so all checks are
    // repeated with the new balance.
    if (isBalanceKnown && !level.HasEnoughFundsLevelUp()) return OfferConversion(*next);
    levelUpLoadMask->SetActive(true);
    character->LevelUp(
        [self = Ref(this), fighter = CurrentConfig, levelBefore = level.Level](auto outcome, const auto& result) {
            if (!self) return;
            // A level gained is celebrated even if the player has moved on to another fighter; a
            // failure is reported only while the same one is shown.
            if (outcome == ChangeOutcome::Made) self->OnLevelUp(*fighter, levelBefore);
            else if (self->CurrentConfig == fighter) self->FailLevelUp(outcome, result);
        });
}

void CharacterInventory::FailLevelUp(ChangeOutcome outcome, const accounts::CharacterLevelUpResult& result) {
    using Detail = accounts::CharacterLevelUpErrorDetail;
    // Lowered before anything else, since OfferConversion leads back to LevelUpCharacter, which
    // refuses to start while the mask is up.
    levelUpLoadMask->SetActive(false);
    if (outcome == ChangeOutcome::Unknown) return ShowUnanswered("level");
    if (result.ErrorDetail == Detail::NotEnoughExperience)
        vorlan::LogError("Player didn't have enought experience, how is this possible?");
    const CharacterLevelUpConfig* next = CurrentConfig->CharacterInstance()->TitleData.CharacterLevel.LevelUpConfig();
    if (next && result.ErrorDetail == Detail::InsufficientFunds) OfferConversion(*next);
    else VorlanManager::Instance()->ShowToast("toasts.character.no_level_up", true, nullptr, ToastLocation::Top);
}

void CharacterInventory::ShowUnanswered(const std::string& change) {
    if (!IsActiveAndEnabled()) return;  // it would wait there for his next visit
    // The change becomes the end of the key: "level" gives menu.fighter.unanswered.level, so each
    // new value needs its own text.
    unansweredText->SetKey("menu.fighter.unanswered." + change);
    unansweredPopup->SetActive(true);
}

// The party begins when the coins are counted.
void CharacterInventory::OnLevelUp(const CharacterConfig& fighter, int levelBefore) {
    if (TutorialManager* tutorial = TutorialManager::Instance())
        tutorial->CheckTutorialStepExecuted(TutorialUIStepResult::LevelUpCharacter);
    // The mask stays up until the inventory has answered, and the celebration follows whatever the
    // answer's flag says. levelBefore is carried along from before the request, as the fighter's
    // data may show the new level by then.
    PlayFabManager::Instance()->GetUserInventory(
        [self = Ref(this), fighter = Ref(fighter), levelBefore](bool) {
            if (!self) return;
            if (self->CurrentConfig == fighter.Get()) self->levelUpLoadMask->SetActive(false);
            self->upgradeScreen->Celebrate(*fighter, levelBefore);
        },
        true);
}

bool CharacterInventory::HasTalentsToLearn(const CharacterConfig& character) const {
    // True only for the fighter on an active page, since ShowTalents opens the tree of the one
    // shown.
    const bool isLookedAt = IsActiveAndEnabled() && CurrentConfig == &character;
    return isLookedAt && talentTreeButton && character.TalentTreeHasTokensLeft();
}

// The button isn't checked here; a yes from HasTalentsToLearn guarantees that it exists.
void CharacterInventory::ShowTalents() { talentTreeButton->InvokeOnToggle(); }

void CharacterInventory::OfferConversion(const CharacterLevelUpConfig& next) {
    const CurrencyConfiguration* currency = StoreManager::CurrencyConfig(next.Currency);
    if (!currency) return;
    // With a price of 500 and a balance of 320 the popup gets both numbers. The level-up resumes
    // only if this page still shows the same fighter, while a failed conversion is reported even
    // if the page is gone.
    StoreManager::Instance()->ShowInsufficientFundsPopup(levelUpLoadMask, *currency,
        PlayFabAccount::Instance().BalanceOf(next.Currency), next.Price,
        [self = Ref(this), fighter = CurrentConfig](bool isConverted) {
            if (!isConverted) MenuManager::ShowSceneObject(VorlanManager::Instance()->unknownErrorPopup.Get());
            else if (self && self->CurrentConfig == fighter) self->LevelUpCharacter();
        });
}

}  // namespace vorlan
