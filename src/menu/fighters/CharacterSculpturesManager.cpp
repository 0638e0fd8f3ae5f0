#include "menu/fighters/CharacterSculpturesManager.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"
#include "menu/fighters/CharacterPanels.h"
#include "menu/fighters/CharacterUpgradeScreen.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/store/StoreManager.h"
#include "services/accounts/Rules.h"
#include "ui/SharedScreenManager.h"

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
    accountChanged = PlayFabManager::Instance()->OnAccountChanged.Add([] { unseen.clear(); });
    CheckCharacters(VorlanManager::EnabledCharacters(), {});
}

// --- Who can have his next star ---

void CharacterSculpturesManager::CheckCharacters(
    const std::vector<CharacterConfig*>& characters, std::function<void()> callback) {
    if (callback) callbacks.push_back(std::move(callback));
    StartRoutine(CRCheckCharacters({characters.begin(), characters.end()}));
}

void CharacterSculpturesManager::CheckCharactersForce(
    const std::vector<CharacterConfig*>& characters, std::function<void()> callback) {
    isUrgent = true;
    CheckCharacters(characters, std::move(callback));
}

// Where a party disturbs nobody: in no lesson, and not on the way into a match.
static bool IsAtHome() {
    const MenuManager* menu = MenuManager::Instance();
    const TutorialManager* lessons = TutorialManager::Instance();
    const MatchManager* match = MatchManager::Instance();
    return !menu || (menu->InMainMenu() && !(lessons && lessons->BeforeTutorialUIActive()) &&
                        !(match && match->IsMatchMaking()));
}

Routine CharacterSculpturesManager::CRCheckCharacters(std::vector<Ref<CharacterConfig>> characters) {
    co_await Until([] {
        const PlayFabManager& backend = *PlayFabManager::Instance();
        return backend.FullyLoggedIn() && backend.Account.CharactersFullyLoaded && backend.CharactersSynced();
    });
    co_await WaitForFrames(5);
    for (const Ref<CharacterConfig>& character : characters) {
        const bool isDue = character->HasEnoughSculpturesForUpgrade() || unseen.contains(character->characterName);
        if (isDue && !std::ranges::count(charactersInQueue, character)) charactersInQueue.push_back(character);
    }
    if (!charactersInQueue.empty()) co_await Until([this] { return isUrgent || IsAtHome(); });
    if (!ScreenIsShown() && !showingCharacterScreen) co_await CRShowNextCharacterInQueue();
}

// Whoever is refused is skipped. He is tried again the next time that somebody looks.
Routine CharacterSculpturesManager::CRShowNextCharacterInQueue() {
    showingCharacterScreen = true;
    isUpgraded = false;
    while (!isUpgraded && !charactersInQueue.empty()) {
        const Ref<CharacterConfig> next = charactersInQueue.front();
        charactersInQueue.erase(charactersInQueue.begin());
        co_await CRUpgradeCharacter(next);
    }
    showingCharacterScreen = false;
    if (!isUpgraded) OnDone();
}

// --- The next star ---

static CharacterTitleDataLevel LevelOf(const CharacterConfig& character) {
    const std::shared_ptr<CharacterResultWrapper> record = character.CharacterInstance();
    return record->CharacterResult ? record->TitleData.CharacterLevel : CharacterTitleDataLevel();
}

// A fighter who was just unlocked has no record yet.
static void Keep(const CharacterConfig& character, const accounts::GetCharacterDataResult& data) {
    std::shared_ptr<CharacterResultWrapper> record = character.CharacterInstance();
    if (!record->CharacterResult)
        record = PlayFabAccount::Instance().CharacterInfo().AddCharacter(
            {.CharacterId = data.CharacterId, .CharacterType = character.itemId});
    record->UpdateLocalCharacterTitleData(data);
    record->InvokeOnCharacterDataRetrievedCallback();
}

// What counts is what his record says afterwards: the answer may have been lost. Whoever is in a match by then sees it when
// he is back.
Routine CharacterSculpturesManager::CRUpgradeCharacter(Ref<CharacterConfig> character) {
    const auto [known, isNew] = unseen.try_emplace(character->characterName, LevelOf(*character));
    const CharacterTitleDataLevel before = known->second;
    if (isNew) co_await CRAskForStar(character);
    if (LevelOf(*character).Stars <= before.Stars) {
        unseen.erase(character->characterName);
        co_return;
    }
    const auto isRefreshed = std::make_shared<bool>(false);
    PlayFabManager::Instance()->GetUserInventory([isRefreshed](bool) { *isRefreshed = true; }, true);
    co_await Until([isRefreshed] { return *isRefreshed; });
    if (character->HasEnoughSculpturesForUpgrade()) charactersInQueue.insert(charactersInQueue.begin(), character);
    isUpgraded = true;
    co_await Until([this] { return isUrgent || IsAtHome(); });
    unseen.erase(character->characterName);
    ShowScreen(*character, before);
}

Routine CharacterSculpturesManager::CRAskForStar(Ref<CharacterConfig> character) {
    PlayFabManager& backend = *PlayFabManager::Instance();
    PlayFabCloudScriptManager& service = *PlayFabCloudScriptManager::Instance();
    const std::shared_ptr<CharacterResultWrapper> owned = character->CharacterInstance();
    const auto isDone = std::make_shared<bool>(false);
    const auto onResult = [=, self = Ref(this), &backend](const accounts::CharacterStarLevelUpResult& result) {
        *isDone = true;
        if (result.Success) return Keep(*character, result.CharacterData);
        using Detail = accounts::CharacterStarLevelUpErrorDetail;
        if (result.ErrorDetail != Detail::CharacterAlreadyOwned || !self || std::exchange(self->hasReloaded, true))
            return;
        backend.GetUsersCharacters(false, [=](bool) {
            if (self) self->CheckCharacters({character.Get()}, {});
        });
    };
    const auto onError = [=, &backend](const accounts::Error&) {
        backend.GetUsersCharacters(
            false, [=](bool) { character->CharacterInstance()->ReadAgain([isDone] { *isDone = true; }); });
    };
    if (owned->CharacterResult) {
        service.CharacterStarLevelUp(
            {{}, owned->CharacterResult->CharacterId, backend.catalogVersion}, onResult, onError);
    } else {
        const auto item = character->Item();
        service.UnlockCharacter(
            {{{}, "", backend.catalogVersion}, item ? item->catalogItem.DisplayName : character->CharacterDisplayName(),
                character->itemId},
            onResult, onError);
    }
    co_await Until([isDone] { return *isDone; });
}

// --- What the player sees of it ---

void CharacterSculpturesManager::ShowScreen(const CharacterConfig& character, const CharacterTitleDataLevel& before) {
    const bool isNew = before.Stars < 1;
    const float wait = isNew ? unlockedWaitTimeBeforeSpawningCharacter : starUpgradeWaitTimeBeforeSpawningCharacter;
    content->Object().SetActive(true);
    SetText(characterName, ToUpper(character.CharacterDisplayName()));
    SetText(region, ToUpper(LocalizationManager::GetLocalizedValue(isNew ? unlockedHeaderMls : starUpgradeHeaderMls)));
    SetText(characterLoreText, character.CharacterLoreText());
    characterPreview->UpdateCharacter(
        {.characters = {character.characterName}, .autoRetrieveInventoryGear = true}, wait);
    StartRoutine(CRAnnounce(character, wait));
    const CharacterTitleDataLevel reached = LevelOf(character);
    const int tokens = reached.GetTotalTalentTreePointsFromStars(character.ItemLevel()) -
                       before.GetTotalTalentTreePointsFromStars(character.ItemLevel());
    SetShown(talentPointWrapper, tokens > 0);
    SetText(talentPointText, "+" + std::to_string(tokens));
    SetShown(unlockedWrapper, isNew);
    SetShown(starUpgradeWrapper, !isNew);
    if (confettiWrapper)
        for (SceneObject* old : confettiWrapper->Children()) Destroy(old);
    StartRoutine(CRShowConfetti(character));
    if (isNew || !starElement) return;
    for (auto* gain : starUpgradeWrapper->GetComponentsInChildren<CharacterStarGain>(true)) gain->Initialise(character);
    starElement->UpdateStars(character, reached.Stars - 1, true);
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
    if (showingCharacterScreen) return;
    if (charactersInQueue.empty()) return OnDone();
    StartRoutine(CRShowNextCharacterInQueue());
}

void CharacterSculpturesManager::OnDone() {
    isUrgent = false;
    for (const auto& callback : std::exchange(callbacks, {})) callback();
    if (ScreenIsShown()) SharedScreenManager::Instance()->OnBack();
}

}  // namespace vorlan
