/*
 * Turns enough sculptures into a fighter's next star, or into the fighter himself, and shows the
 * player the result. Checks put fighters into one queue; `CRShowNextCharacterInQueue` takes them
 * from there until the backend grants one, and then the screen stays until `OnContinue` asks for
 * the next. When the queue has run out, `OnDone` calls the waiting callbacks and leaves the
 * screen. The checks share the queue, the callbacks and `showingCharacterScreen`, which keeps a
 * second run from starting.
 */
#include "progression/screens/CharacterSculpturesManager.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "backend/PlayFabCloudScriptManager.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"
#include "progression/characters/CharacterConfig.h"
#include "progression/screens/CharacterUpgradeScreen.h"
#include "services/accounts/Rules.h"
#include "store/StoreManager.h"
#include "ui/SharedScreenManager.h"
#include "ui/menu/tutorial/TutorialManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterSculpturesManager, Component,
    (content, region, characterName, characterLoreText, characterPreview, talentPointWrapper, talentPointText,
        unlockedWrapper, unlockedWaitTimeBeforeSpawningCharacter, unlockedHeaderMls, confettiWrapper, confettiDelay,
        starUpgradeWrapper, starElement, starToSpawnWhenUpgrade, starUpgradeWaitTimeBeforeSpawningCharacter,
        starUpgradeHeaderMls),
    (OnContinue))

void CharacterSculpturesManager::OnStart() {
    if (StoreManager* store = StoreManager::Instance())
        bought =
            store->SculpturesBought.Add([this](CharacterConfig& character) { CheckCharactersForce({&character}, {}); });
    CheckCharacters(VorlanManager::EnabledCharacters(), {});
}

// --- Who can have his next star ---

void CharacterSculpturesManager::CheckCharacters(
    const std::vector<CharacterConfig*>& characters, std::function<void()> callback) {
    // Called by `OnDone`, so not until the whole queue is worked off, whichever check filled it.
    if (callback) callbacks.push_back(std::move(callback));
    StartRoutine(CRCheckCharacters({characters.begin(), characters.end()}, false));
}

// Goes ahead without waiting for the main menu, as after a purchase in the store.
void CharacterSculpturesManager::CheckCharactersForce(
    const std::vector<CharacterConfig*>& characters, std::function<void()> callback) {
    if (callback) callbacks.push_back(std::move(callback));
    StartRoutine(CRCheckCharacters({characters.begin(), characters.end()}, true));
}

// The list is taken by value, since the routine goes on waiting long after the caller's own list
// is gone.
Routine CharacterSculpturesManager::CRCheckCharacters(std::vector<Ref<CharacterConfig>> characters, bool force) {
    co_await Until([] {
        const PlayFabManager& backend = *PlayFabManager::Instance();
        return backend.FullyLoggedIn() && backend.Account.CharactersFullyLoaded && backend.CharactersSynced();
    });
    co_await WaitForFrames(5);
    for (const Ref<CharacterConfig>& character : characters) {
        // Checks can overlap while they wait, so whoever is queued already isn't added again.
        if (character->HasEnoughSculpturesForUpgrade() && !std::ranges::count(charactersInQueue, character))
            charactersInQueue.push_back(character);
    }
    if (!force && !charactersInQueue.empty())
        co_await Until([] {
            const TutorialManager* lessons = TutorialManager::Instance();
            const bool isTaught = lessons && lessons->BeforeTutorialUIActive();
            return !MenuManager::Instance() || (MenuManager::Instance()->InMainMenu() && !isTaught);
        });
    // The flag is needed too, because the screen isn't up yet while the backend is asked. Whoever
    // is queued meanwhile is taken by the run in progress or by `OnContinue`. An empty queue goes
    // on as well, since that run then ends in `OnDone` and the callbacks are called.
    if (!ScreenIsShown() && !showingCharacterScreen) co_await CRShowNextCharacterInQueue();
}

// Whoever is refused is skipped. He is tried again the next time that somebody looks.
Routine CharacterSculpturesManager::CRShowNextCharacterInQueue() {
    showingCharacterScreen = true;
    isUpgraded = false;
    // Stops at the first success, since its screen waits for the player; the rest stay queued.
    while (!isUpgraded && !charactersInQueue.empty()) {
        const Ref<CharacterConfig> next = charactersInQueue.front();
        charactersInQueue.erase(charactersInQueue.begin());
        co_await CRUpgradeCharacter(next);
    }
    showingCharacterScreen = false;
    if (!isUpgraded) OnDone();
}

// --- The next star ---

Routine CharacterSculpturesManager::CRUpgradeCharacter(Ref<CharacterConfig> character) {
    // Shared with both handlers, which fill it in later. An error stores a default result, so the
    // wait below ends either way.
    const auto answer = std::make_shared<std::optional<accounts::CharacterStarLevelUpResult>>();
    const auto onResult = [answer](const accounts::CharacterStarLevelUpResult& result) { *answer = result; };
    const auto onError = [answer](const accounts::Error&) { answer->emplace(); };
    PlayFabManager& backend = *PlayFabManager::Instance();
    const std::shared_ptr<CharacterResultWrapper> owned = character->CharacterInstance();
    // Read before the answer is applied, as an owned fighter's record is the one that gets updated
    // below. 0 stands for one who isn't owned yet.
    const int fromStars = owned->CharacterResult ? owned->TitleData.CharacterLevel.Stars : 0;
    if (owned->CharacterResult) {
        PlayFabCloudScriptManager::Instance()->CharacterStarLevelUp(
            {{}, owned->CharacterResult->CharacterId, backend.catalogVersion}, onResult, onError);
    } else {
        const auto item = character->Item();
        PlayFabCloudScriptManager::Instance()->UnlockCharacter(
            {{{}, "", backend.catalogVersion}, item ? item->catalogItem.DisplayName : character->CharacterDisplayName(),
                character->itemId},
            onResult, onError);
    }
    co_await Until([answer] { return answer->has_value(); });
    const accounts::CharacterStarLevelUpResult& result = **answer;
    if (!result.Success) {
        using Detail = accounts::CharacterStarLevelUpErrorDetail;
        // The service knows of a fighter whom the local data lacks, so the characters are loaded
        // anew and he is checked again. `hasReloaded` allows this once, or a lasting mismatch
        // would go round forever.
        if (result.ErrorDetail == Detail::CharacterAlreadyOwned && !std::exchange(hasReloaded, true))
            backend.GetUsersCharacters(false, [self = Ref(this), character](bool) {
                if (self) self->CheckCharacters({character.Get()}, {});
            });
        co_return;
    }
    const std::string& id = result.CharacterData.CharacterId;
    const std::shared_ptr<CharacterResultWrapper> record =
        owned->CharacterResult
            ? owned
            : backend.Account.CharacterInfo().AddCharacter({.CharacterId = id, .CharacterType = character->itemId});
    record->UpdateLocalCharacterTitleData(result.CharacterData);
    record->InvokeOnCharacterDataRetrievedCallback();
    const auto isRefreshed = std::make_shared<bool>(false);
    // The sculptures are counted again below, so the new inventory has to be awaited, or those
    // just spent could count once more. The flag is set whatever the load reports.
    backend.GetUserInventory([isRefreshed](bool) { *isRefreshed = true; }, true);
    co_await Until([isRefreshed] { return *isRefreshed; });
    // In front of the others, so that a fighter with enough for two stars gets both in a row, the
    // second after `OnContinue`.
    if (character->HasEnoughSculpturesForUpgrade()) charactersInQueue.insert(charactersInQueue.begin(), character);
    isUpgraded = true;
    ShowScreen(*character, fromStars);
}

// --- What the player sees of it ---

void CharacterSculpturesManager::ShowScreen(const CharacterConfig& character, int fromStars) {
    const bool isNew = fromStars < 1;
    const float wait = isNew ? unlockedWaitTimeBeforeSpawningCharacter : starUpgradeWaitTimeBeforeSpawningCharacter;
    content->Object().SetActive(true);
    SetText(characterName, ToUpper(character.CharacterDisplayName()));
    SetText(region, ToUpper(LocalizationManager::GetLocalizedValue(isNew ? unlockedHeaderMls : starUpgradeHeaderMls)));
    SetText(characterLoreText, character.CharacterLoreText());
    characterPreview->UpdateCharacter(
        {.characters = {character.characterName}, .autoRetrieveInventoryGear = true}, wait);
    StartRoutine(CRAnnounce(character, wait));
    const CharacterSculpturesConfig* steps = character.SculptureConfig();
    // The step is that of the star just reached: from 2 stars it is the one for star 3. Without a
    // step the talent points are hidden.
    const CharacterSculpturePriceConfig* step = steps ? accounts::GetSculpturePrice(*steps, fromStars + 1) : nullptr;
    SetShown(talentPointWrapper, step && step->TalentPointsOnUnlock > 0);
    SetText(talentPointText, "+" + std::to_string(step ? step->TalentPointsOnUnlock : 0));
    SetShown(unlockedWrapper, isNew);
    SetShown(starUpgradeWrapper, !isNew);
    StartRoutine(CRShowConfetti(character));
    if (isNew || !starElement) return;
    // The old count is handed over because the record has already been updated; the additional
    // star is spawned separately.
    starElement->UpdateStars(character, fromStars, true);
    if (starToSpawnWhenUpgrade) Instantiate(*starToSpawnWhenUpgrade, starElement->starWrapper.Get()).SetActive(true);
}

Routine CharacterSculpturesManager::CRAnnounce(Ref<const CharacterConfig> character, float wait) {
    co_await Seconds(wait);
    if (const CharacterAssetConfig* assets = character->CharacterAssetConfig()) assets->PlayAnnouncerAudio();
}

Routine CharacterSculpturesManager::CRShowConfetti(Ref<const CharacterConfig> character) {
    co_await Seconds(confettiDelay);
    if (confettiWrapper) ShowConfetti(*character, *confettiWrapper);
}

void CharacterSculpturesManager::OnContinue() {
    // A press during a run is ignored, since a second run would take from the same queue.
    if (showingCharacterScreen) return;
    if (charactersInQueue.empty()) return OnDone();
    StartRoutine(CRShowNextCharacterInQueue());
}

void CharacterSculpturesManager::OnDone() {
    // The list is emptied before the calls, so a callback that starts another check adds to a
    // fresh list rather than to the one being walked through.
    for (const auto& callback : std::exchange(callbacks, {})) callback();
    if (ScreenIsShown()) SharedScreenManager::Instance()->OnBack();
}

}  // namespace vorlan
