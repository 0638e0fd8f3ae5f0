/*
 * Asks the service to unlock fighters or give them their next star, and shows each result on a
 * screen of its own. A check waits until the account is ready, notes in unseen what the fighter
 * had, asks, and queues him if his record then has more stars. Home or the continue button takes
 * fighters from the queue; showing one drops his note and checks him again. As the notes are
 * stored, a star that was given but not shown is found at the next start. The callbacks wait until
 * no check runs, the queue is empty and the screen has been left.
 */
#include "menu/fighters/CharacterSculpturesManager.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/TutorialProgress.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/StoredRecord.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/CharacterPanels.h"
#include "menu/fighters/CharacterUpgradeScreen.h"
#include "menu/fighters/InventoryUIManager.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryManager.h"
#include "player/store/StoreManager.h"
#include "player/store/StoreMenu.h"
#include "services/accounts/Rules.h"
#include "ui/Deck.h"
#include "ui/SharedScreenManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterSculpturesManager, Component,
    (content, region, characterName, characterLoreText, characterPreview, talentPointWrapper, talentPointText,
        unlockedWrapper, unlockedWaitTimeBeforeSpawningCharacter, unlockedHeaderMls, confettiWrapper, confettiDelay,
        starUpgradeWrapper, starElement, attributesPanel, starToSpawnWhenUpgrade,
        starUpgradeWaitTimeBeforeSpawningCharacter, starUpgradeHeaderMls, continueButton, chooseButton, talentsButton,
        glance),
    (OnContinue, OnChoose, OnTalents))

static constexpr const char* UnseenStars = "UnseenStars";

void CharacterSculpturesManager::OnStart() {
    // Must be read before the check at the end, which also takes up fighters who have a note but
    // no sculptures left to spend.
    unseen = ReadCopy<decltype(unseen)>(UnseenStars).value_or(decltype(unseen)());
    if (StoreManager* store = StoreManager::Instance())
        bought =
            store->SculpturesBought.Add([this](CharacterConfig& character) { CheckCharactersForce({&character}, {}); });
    // The notes and the queue belong to one account. The empty map is written too, or else the old
    // notes would return at the next start.
    accountChanged = PlayFabManager::Instance()->OnAccountChanged.Add([this] {
        unseen.clear();
        KeepUnseen();
        charactersInQueue.clear();
    });
    CheckCharacters(VorlanManager::EnabledCharacters(), {});
}

// Follows each change of the map, so that the stored notes and those in memory agree.
void CharacterSculpturesManager::KeepUnseen() const {
    WriteCopy(UnseenStars, unseen);
    Preferences::Current().Save();
}

// --- Who can have his next star ---

void CharacterSculpturesManager::CheckCharacters(
    const std::vector<CharacterConfig*>& characters, std::function<void()> callback) {
    if (callback) callbacks.push_back(std::move(callback));
    // Counted before the routine starts, so that the end of another check can't call the callback
    // while this one still waits.
    ++checks;
    // The routine gets a list of its own, since it goes on after the caller's vector may be gone.
    StartRoutine(CRCheckCharacters({characters.begin(), characters.end()}));
}

void CharacterSculpturesManager::CheckCharactersForce(
    const std::vector<CharacterConfig*>& characters, std::function<void()> callback) {
    // With a screen remembered, IsDue is already true while the check runs, and not just when
    // somebody is in the queue.
    earnedOn = MenuScreen::Current();
    CheckCharacters(characters, std::move(callback));
}

// Without a tutorial, or when its current step isn't one of the interface, there is no step to ask
// and no chest counts as closed.
static bool IsFirstChestClosed() {
    const TutorialManager* tutorial = TutorialManager::Instance();
    const TutorialUI* step = tutorial ? tutorial->CurrentTutorialAsTutorialUI() : nullptr;
    return step && step->result == TutorialUIStepResult::OpenChest;
}

// The service may have opened a chest long before the player sees what was in it.
bool CharacterSculpturesManager::HidesSculptures() const {
    // The flag lives only as long as the game runs, while the stored key still holds the stars
    // back after a restart.
    return waitsForChest || IsFirstChestClosed() || Preferences::Current().HasKey(UnseenChest);
}

bool CharacterSculpturesManager::CanAskForStar() const {
    const PlayFabManager& backend = *PlayFabManager::Instance();
    // Several checks may run at once, and the fighter in upgraded works as their lock: as long as
    // he is set, the others wait.
    return !upgraded && !HidesSculptures() && backend.FullyLoggedIn() && backend.Account.CharactersFullyLoaded() &&
           backend.CharactersSynced();
}

// Whoever is refused is skipped. He is tried again the next time that somebody looks.
Routine CharacterSculpturesManager::CRCheckCharacters(std::vector<Ref<CharacterConfig>> characters) {
    co_await Until([this] { return CanAskForStar(); });
    co_await WaitForFrames(5);
    for (const Ref<CharacterConfig>& character : characters) {
        co_await Until([this] { return CanAskForStar(); });  // a chest may have begun to open since
        // A note alone is enough: his star may have been given before the game ended, with the
        // sculptures already spent. Whoever is queued already is skipped, as two checks may name
        // the same fighter.
        const bool isDue = character->HasEnoughSculpturesForUpgrade() || unseen.contains(character->itemId);
        if (!isDue || std::ranges::count(charactersInQueue, character)) continue;
        // Nothing is awaited between the condition above and this line, so no other check can slip
        // in.
        upgraded = character;
        co_await CRUpgradeCharacter(character);
        upgraded = nullptr;
    }
    // Has to come before the call below, which does nothing while a check is counted.
    --checks;
    TellWhenAllAreSeen();
}

// --- The next star ---

static CharacterTitleDataLevel LevelOf(const CharacterConfig& character) {
    // Without a record a default level stands in, so callers can compare stars without asking
    // first whether he is owned.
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
    // Comes after the update, so that whoever listens reads the new values.
    record->InvokeOnCharacterDataRetrievedCallback();
}

// What counts is what his record says afterwards: the answer may have been lost. Whoever is in a match by then sees it when
// he is back.
Routine CharacterSculpturesManager::CRUpgradeCharacter(Ref<CharacterConfig> character) {
    // An existing note wins over the present level. If it says 2 stars and the record already says
    // 3, the service isn't asked again and he goes straight to the queue. Without a note, 2 is
    // compared with 2, and he has to ask.
    const auto [known, isNew] = unseen.try_emplace(character->itemId, LevelOf(*character));
    // Copied, because the map may be cleared during the waits below when the account changes.
    const int starsBefore = known->second.Stars;
    // Stored before the service is asked, so that a star given just before the game ends still
    // leaves a trace.
    if (isNew) KeepUnseen();
    if (LevelOf(*character).Stars <= starsBefore) co_await CRAskForStar(character);
    if (LevelOf(*character).Stars > starsBefore) {
        const auto isRefreshed = std::make_shared<bool>(false);
        // The inventory is read again before he is queued, so that the check after his screen
        // counts what is left. The flag is set whether or not the reading succeeded, so a failure
        // doesn't hold up the queue.
        PlayFabManager::Instance()->GetUserInventory([isRefreshed](bool) { *isRefreshed = true; }, true);
        co_await Until([isRefreshed] { return *isRefreshed; });
        charactersInQueue.push_back(character);
        // Whose first chest was broken off sees its fighter on Home, though the lessons go on.
        if (!earnedOn && TutorialProgress::TutorialActive) earnedOn = MenuManager::Instance()->mainMenu;
        if (StoreMenu* store = StoreMenu::Instance()) store->OnStoreRefreshed();  // it may have no more use for him
    } else {
        // Without a new star the note has to go, or he would count as due at every later check,
        // even with too few sculptures.
        unseen.erase(character->itemId);
        KeepUnseen();
    }
}

// Sends one request, a star for a fighter with a record and an unlocking for one without, and
// returns when it is settled. It reports no result: the caller compares the stars in the record.
Routine CharacterSculpturesManager::CRAskForStar(Ref<CharacterConfig> character) {
    PlayFabManager& backend = *PlayFabManager::Instance();
    PlayFabCloudScriptManager& service = *PlayFabCloudScriptManager::Instance();
    const std::shared_ptr<CharacterResultWrapper> owned = character->CharacterInstance();
    // Shared with the callbacks, which hold copies of the pointer and may set it after this
    // routine is gone.
    const auto isDone = std::make_shared<bool>(false);
    const auto onResult = [=, self = Ref(this), &backend](const accounts::CharacterStarLevelUpResult& result) {
        *isDone = true;
        if (result.Success) return Keep(*character, result.CharacterData);
        using Detail = accounts::CharacterStarLevelUpErrorDetail;
        // Being owned already means that the list here is old, so it is read anew and he is
        // checked once more. The exchange stands last, so that only this case uses up the single
        // reload, which keeps a repeated refusal from going round in circles.
        if (result.ErrorDetail != Detail::CharacterAlreadyOwned || !self || std::exchange(self->hasReloaded, true))
            return;
        backend.GetUsersCharacters(false, [=](bool) {
            if (self) self->CheckCharacters({character.Get()}, {});
        });
    };
    // After an error the star may have been given all the same. The list and then his own record
    // are read again before the wait ends, so that the comparison of stars sees the truth; a
    // failed reading ends the wait too.
    const auto onError = [=, &backend](const accounts::Error&) {
        backend.GetUsersCharacters(
            false, [=](bool) { character->CharacterInstance()->ReadAgain([isDone](bool) { *isDone = true; }); });
    };
    if (owned->CharacterResult) {
        service.CharacterStarLevelUp(
            {{}, owned->CharacterResult->CharacterId, backend.catalogVersion}, onResult, onError);
    } else {
        // Without a catalogue item his display name is sent in place of the item's.
        const auto item = character->Item();
        service.UnlockCharacter(
            {{{}, "", backend.catalogVersion}, item ? item->catalogItem.DisplayName : character->CharacterDisplayName(),
                character->itemId},
            onResult, onError);
    }
    co_await Until([isDone] { return *isDone; });
}

// --- What the player sees of it ---

bool CharacterSculpturesManager::IsDue() const { return !charactersInQueue.empty() || (earnedOn && checks > 0); }

void CharacterSculpturesManager::OpenOnHome() {
    if (charactersInQueue.empty()) return;  // somebody's star is still on its way
    const Ref<CharacterConfig> character = charactersInQueue.front();
    charactersInQueue.erase(charactersInQueue.begin());
    // Taking the note out marks the star as seen. It must happen before the check below, which
    // would otherwise compare with the old stars and queue the same one again. If the note is
    // gone, his present level stands in, and no gain in talent points is shown.
    const auto before = unseen.extract(character->itemId);
    KeepUnseen();
    ShowScreen(*character, before ? before.mapped() : LevelOf(*character));
    CheckCharacters({character.Get()}, {});  // there may be enough for another one
}

void CharacterSculpturesManager::ShowScreen(const CharacterConfig& character, const CharacterTitleDataLevel& before) {
    shown = character;
    if (attributesPanel) {
        // The panel reads both when a group is opened, so they are set for every fighter shown.
        attributesPanel->character = character;
        attributesPanel->before = before;
    }
    // Fewer than one star before means that he was just unlocked; this chooses the header, the
    // wait, the wrapper and the buttons.
    const bool isNew = before.Stars < 1;
    const float wait = isNew ? unlockedWaitTimeBeforeSpawningCharacter : starUpgradeWaitTimeBeforeSpawningCharacter;
    content->Object().SetActive(false);  // the next one begins like the first
    content->Object().SetActive(true);
    SetText(characterName, ToUpper(character.CharacterDisplayName()));
    SetText(region, ToUpper(LocalizationManager::GetLocalizedValue(isNew ? unlockedHeaderMls : starUpgradeHeaderMls)));
    SetText(characterLoreText, character.CharacterLoreText());
    characterPreview->UpdateCharacter(
        {.characters = {character.characterName}, .autoRetrieveInventoryGear = true}, wait);
    StartRoutine(CRAnnounce(character, wait));
    const CharacterTitleDataLevel reached = LevelOf(character);
    // Both sums use the same item level, so only the star counts: 5 points now against 3 before
    // give +2. Without a difference the wrapper stays hidden.
    const int tokens = reached.GetTotalTalentTreePointsFromStars(character.ItemLevel()) -
                       before.GetTotalTalentTreePointsFromStars(character.ItemLevel());
    SetShown(talentPointWrapper, tokens > 0);
    SetText(talentPointText, "+" + std::to_string(tokens));
    SetShown(unlockedWrapper, isNew);
    SetShown(starUpgradeWrapper, !isNew);
    if (confettiWrapper)
        for (SceneObject* old : confettiWrapper->Children()) Destroy(old);
    if (isNew) StartRoutine(CRShowConfetti(character));
    StartRoutine(CRShowButtons(isNew));
    // A new fighter has no earlier star to compare with, so the gains and the flying star are left
    // out.
    if (isNew || !starElement) return;
    for (const auto* gain : starUpgradeWrapper->GetComponentsInChildren<CharacterGain>(true))
        gain->Show(character, before);
    // One star too few is drawn on purpose: at 3 stars, two stand there and the third is the
    // object that is spawned next.
    starElement->UpdateStars(character, reached.Stars - 1, true);
    if (starToSpawnWhenUpgrade) Instantiate(*starToSpawnWhenUpgrade, starElement->starWrapper.Get()).SetActive(true);
}

Routine CharacterSculpturesManager::CRAnnounce(Ref<const CharacterConfig> character, float wait) {
    co_await Seconds(wait);
    // Without assets he is shown without the announcer.
    if (const CharacterAssetConfig* assets = character->CharacterAssetConfig()) assets->PlayAnnouncerAudio();
}

Routine CharacterSculpturesManager::CRShowConfetti(Ref<const CharacterConfig> character) {
    co_await Seconds(confettiDelay);
    if (confettiWrapper) ShowConfetti(*character, *confettiWrapper);
}

// Hides the buttons at once, also those left from the fighter before, and brings back the fitting
// ones after the glance. A new fighter can be chosen, one with talent points to spend can go to
// his talents, and continuing is possible for both.
Routine CharacterSculpturesManager::CRShowButtons(bool isNew) {
    SetShown(continueButton, false);
    SetShown(chooseButton, false);
    SetShown(talentsButton, false);
    co_await Seconds(glance);
    const bool canLearn = !isNew && shown->TalentTreeHasTokensLeft();
    // Continuing changes its look when the talents button stands beside it.
    continueButton->GetComponent<Deck>()->look = canLearn ? "violet" : "gold";
    SetShown(continueButton, true);
    SetShown(chooseButton, isNew);
    SetShown(talentsButton, canLearn);
}

void CharacterSculpturesManager::OnChoose() {
    InventoryManager::Instance()->SetSelectedCharacter(shown->characterName);
    OnContinue();
}

// Whoever else has a new star shows it later.
void CharacterSculpturesManager::OnTalents() {
    // The fighter kept here is const, so the one to open is looked up by name.
    InventoryUIManager::Instance()->ShowOwn(*VorlanManager::GetCharacterConfig(shown->characterName));
    CharacterInventory::Instance()->ShowTalents();
    TellWhenAllAreSeen();
}

void CharacterSculpturesManager::OnContinue() {
    // A second press may come when the screen has already been left, and would then go back from
    // some other screen.
    if (MenuScreen::Current() != content.Get()) return;
    if (!charactersInQueue.empty()) return OpenOnHome();
    SharedScreenManager::Instance()->OnBack();
    TellWhenAllAreSeen();
}

void CharacterSculpturesManager::TellWhenAllAreSeen() {
    // Called wherever one of these conditions may have ended; the last of them to end lets the
    // callbacks through.
    if (checks > 0 || !charactersInQueue.empty() || MenuScreen::Current() == content.Get()) return;
    earnedOn = nullptr;
    // The list is emptied before the calls, so each callback is called once, and one that starts a
    // new check can add another without disturbing this loop.
    for (const auto& callback : std::exchange(callbacks, {})) callback();
}

}  // namespace vorlan
