/*
 * Leads through the list of steps by a stored index. StartTutorialChapter either parks a step in
 * beforeTutorialUI until its helper screen has been closed, or gives it to Execute, which makes it
 * currentTutorial. Purchases, ended games, lesson events and menus report what the player did, and
 * a report that fits the current step leads to ExecuteNewStep. That empties currentTutorial, pays
 * the step and lets GoOn move the index, save, and start the next step or complete the tutorial.
 */
#include "menu/tutorial/TutorialManager.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Preferences.h"
#include "match/flow/GameManager.h"
#include "menu/tutorial/PlayFabDataManager.h"
#include "player/account/FueFunnelManager.h"
#include "player/account/PlayFabManager.h"
#include "player/store/StoreManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TutorialManager, Component,
    (debug, dontDestroyOnLoad, silverCoinsOnCompleted, changeColors, imageDisabledColor, textDisabledColor,
        activeIndicator, elementToShowAfterTutorialCompletion, tutorials, chosenCharacter),
    ())

// Until the menu has counted it.
static constexpr StoredFlag HasPlayedMatch{"TutorialMatchPlayed"};

bool TutorialManager::GuidesNow() {
    if (!TutorialActive || !Instance()) return false;
    const TutorialUI* step = Instance()->CurrentTutorialAsTutorialUI();
    // No menu step is current during a lesson or while a helper screen waits; that needs no
    // service, so the guidance goes on without a connection.
    const bool needsService = step && step->result != TutorialUIStepResult::PlayMatch;
    const PlayFabManager* backend = PlayFabManager::Instance();
    return !needsService || (backend && backend->ConnectedToInternet() && VorlanManager::HasInternet());
}

bool TutorialManager::HasHelperScreen() {
    // Clamped before the conversion, as -1 would become a huge size_t.
    const auto index = size_t(std::max(TutorialStepIndex(), 0));
    if (!TutorialActive || !Instance() || index >= Instance()->tutorials.size()) return false;
    const TutorialItem& item = Instance()->tutorials[index];
    return item.toShowBeforeExecute && dynamic_cast<const TutorialUI*>(item.tutorial.Get());
}

int TutorialManager::TutorialProgressionIndex() const {
    // Only steps before the index count. At index 3, with one of the first three not counted, the
    // result is 2; an index past the end takes in the whole list.
    const auto done = std::min(size_t(std::max(TutorialStepIndex(), 0)), tutorials.size());
    return int(std::count_if(tutorials.begin(), tutorials.begin() + ptrdiff_t(done),
        [](const TutorialItem& item) { return item.tutorial && item.tutorial->countStepInProgression; }));
}

bool TutorialManager::BeforeTutorialUIActive() const {
    const SceneObject* helper = beforeTutorialUI ? beforeTutorialUI->toShowBeforeExecute.Get() : nullptr;
    return helper && helper->IsActiveInHierarchy();
}

void TutorialManager::OnStart() {
    subscriptions.push_back(
        sim::EventTutorialCompleted::OnRaised.Add([this](const auto&) { OnEventTutorialCompleted(); }));
    subscriptions.push_back(sim::EventGameEnded::OnRaised.Add([this](const auto&) { OnGameEnded(); }));
    if (ShouldStartTutorial()) StartTutorial();
    // Only then is it known what the player has.
    subscriptions.push_back(PlayFabManager::Instance()->AttachOnFullyLoggedIn([this] { CheckForStepCompletion(); }));
    subscriptions.push_back(StoreManager::OnPurchased.Add([this](const StorePurchaseItem& item, const auto&) {
        CheckForTutorialStepCompletion(item.storeItem.StoreItem.ItemId, item.currency);
    }));
    CheckTutorialCharacterGrant();
}

void TutorialManager::CheckForTutorialStepCompletion(std::string_view itemId, std::string_view currency) {
    const TutorialUI* step = CurrentTutorialAsTutorialUI();
    if (!ShouldStartTutorial() || !step || step->result != TutorialUIStepResult::BuyItem) return;
    // The same item bought for another currency doesn't end the step here, though
    // CRCheckForStepCompletion, which asks only for ownership, still may.
    if (step->itemId == itemId && EnumName(step->currencyToBuyWith) == currency) ExecuteNewStep();
}

void TutorialManager::StartTutorial() {
    TutorialActive = true;
    const int index = std::max(TutorialStepIndex(), 0);
    SetTutorialStepIndex(index);
    // With no step at this index, as with an empty list, GoOn finds no next one either, and so
    // pays for the whole and completes the tutorial.
    if (size_t(index) >= tutorials.size()) return GoOn(false);
    StartTutorialChapter(tutorials[size_t(index)], false);
    TutorialStarted.Set(true);
    PlayFabDataManager::Instance()->TutorialStarted();
}

// A step with a helper screen begins when that has been read.
void TutorialManager::StartTutorialChapter(TutorialItem step, bool waitsToShow) {
    if (step.toShowBeforeExecute) StartRoutine(CRShowBeforeUI(step, !waitsToShow));
    else Execute(step);
}

// The step is taken by value, because the routine goes on after its caller has returned.
Routine TutorialManager::CRShowBeforeUI(TutorialItem step, bool isShown) {
    co_await Until([] { return VorlanManager::Instance()->InMenuScene(); });
    // The account may have reported the tutorial as completed during the wait; a step parked now
    // would bring it back.
    if (TutorialCompleted.Get()) co_return;
    beforeTutorialUI = step;
    if (isShown) ShowBeforeScreen();
}

void TutorialManager::Execute(const TutorialItem& step) {
    // Set before the listeners and Start are called, so that they already find this step as the
    // current one.
    currentTutorial = step;
    OnExecuteNewTutorial.Call(*step.tutorial);
    step.tutorial->Start();
    CheckForStepCompletion();
    // CheckTutorialStepExecuted makes sure later that this really is a match step.
    if (HasPlayedMatch.Get()) CompleteMatchStep();  // the game ended on its results
}

void TutorialManager::CheckForStepCompletion() {
    // While a check is running another one isn't needed, since its loop looks at the following
    // step by itself.
    if (!stepCheck.IsRunning()) stepCheck = StartRoutine(CRCheckForStepCompletion());
}

void TutorialManager::ShowBeforeScreen() {
    // After the last step there is no helper screen. Complete leaves the final element to this
    // call when the owner of an action wanted to wait.
    if (size_t(TutorialStepIndex()) >= tutorials.size()) {
        if (elementToShowAfterTutorialCompletion) StartRoutine(CRShowInMenu(elementToShowAfterTutorialCompletion));
        return;
    }
    visibleHelperScreen = tutorials[size_t(TutorialStepIndex())].toShowBeforeExecute;
    SetShown(visibleHelperScreen, true);
}

Routine TutorialManager::CRShowInMenu(Ref<SceneObject> element) {
    co_await Until([] { return VorlanManager::Instance()->InMenuScene(); });
    SetShown(element, true);
}

// However the helper screen was closed, it has been read.
void TutorialManager::OnFrame() {
    // visibleHelperScreen is set only when the screen is really shown, so a step that still waits
    // for ShowBeforeScreen isn't taken for read.
    if (visibleHelperScreen && beforeTutorialUI && !visibleHelperScreen->IsActive()) OnClickedTutorialBeforeUI();
}

void TutorialManager::OnClickedTutorialBeforeUI() {
    visibleHelperScreen = nullptr;
    // The parked step is taken out before it runs, so it can't be started twice, and the next one
    // may be parked in its place meanwhile.
    Execute(*std::exchange(beforeTutorialUI, std::nullopt));
}

void TutorialManager::CheckTutorialStepExecuted(TutorialUIStepResult result) {
    const TutorialUI* step = CurrentTutorialAsTutorialUI();
    if (TutorialActive && step && step->result == result) ExecuteNewStep();
}

// The step ends at once, so that no second report pays it again while the next one waits for its helper screen.
void TutorialManager::ExecuteNewStep(std::function<void()> toShowBeforeUI) {
    if (!currentTutorial) return;
    // The funnel has to be told before currentTutorial is emptied, as the step is looked up there.
    if (const TutorialUI* step = CurrentTutorialAsTutorialUI())
        FueFunnelManager::TutorialUI(step->FueFunnelName, step->stepSequence);
    const TutorialItem done = *std::exchange(currentTutorial, std::nullopt);
    if (done.tutorial && done.tutorial->silverCoinsOnComplete > 0)
        PlayFabManager::Instance()->IncrementSilverCoins(done.tutorial->silverCoinsOnComplete);
    // The action itself isn't called; only whether there is one decides if the next helper screen
    // waits.
    GoOn(toShowBeforeUI != nullptr);
}

void TutorialManager::GoOn(bool waitsToShow) {
    const int next = TutorialStepIndex() + 1;
    SetTutorialStepIndex(next);
    // With 5 steps, index 4 starts the last one and 5 completes the tutorial.
    const bool isDone = size_t(next) >= tutorials.size();
    if (isDone) {
        TutorialCompleted.Set(true);
        PlayFabManager::Instance()->IncrementSilverCoins(silverCoinsOnCompleted);
    }
    Preferences::Current().Save();  // with what is paid, and before that goes out: a crash neither loses nor doubles it
    if (isDone) Complete(waitsToShow);
    else StartTutorialChapter(tutorials[size_t(next)], waitsToShow);
}

void TutorialManager::Complete(bool waitsToShow) {
    Log("Tutorial has been completed!");
    if (!waitsToShow && elementToShowAfterTutorialCompletion)
        StartRoutine(CRShowInMenu(elementToShowAfterTutorialCompletion));
    MarkTutorialAsCompleted();
    PlayFabDataManager::Instance()->TutorialCompleted();
}

void TutorialManager::MarkTutorialAsCompleted() {
    TutorialActive = false;
    // Hidden, but not read: with beforeTutorialUI reset, OnFrame doesn't start the step because
    // its screen has gone.
    if (BeforeTutorialUIActive()) beforeTutorialUI->toShowBeforeExecute->SetActive(false);
    beforeTutorialUI.reset();
    currentTutorial.reset();
    OnTutorialCompleted.Call();
}

// Whoever has done a step before he was asked to needn't do it again.
Routine TutorialManager::CRCheckForStepCompletion() {
    // The step is looked up anew on each pass. The loop ends at a step not yet done, at a lesson,
    // or at a helper screen, while which currentTutorial is empty.
    for (const TutorialUI* step = CurrentTutorialAsTutorialUI(); step && step->CheckIsCompleted(0);
        step = CurrentTutorialAsTutorialUI()) {
        ::vorlan::LogInfo(
            "Marking step automatically as completed since the player already has it completed, step: {0}",
            step->stepSequence);
        ExecuteNewStep();
        co_await NextFrame();
    }
}

void TutorialManager::OnGameEnded() {
    const TutorialUI* step = CurrentTutorialAsTutorialUI();
    if (!ShouldStartTutorial() || !step || step->result != TutorialUIStepResult::PlayMatch) return;
    HasPlayedMatch.Set(true);
    // Saved before the wait for the menu, so that a match still counts if the game is closed on
    // the results.
    Preferences::Current().SaveThisFrame();
    CompleteMatchStep();
}

void TutorialManager::CompleteMatchStep() {
    if (!matchEnd.IsRunning()) matchEnd = StartRoutine(CRCompleteMatchStep());
}

Routine TutorialManager::CRCompleteMatchStep() {
    co_await NextFrame();  // then it is judged
    // Read before the wait, since the match may be gone once the menu is there. If it is counted
    // only after a restart, without a GameManager, hasWonMatch keeps its value.
    if (const GameManager* match = GameManager::Instance()) hasWonMatch = match->gameEndData.HasWon();
    co_await Until([] { return VorlanManager::Instance()->InMenuScene(); });
    // Cleared before the step ends, because Execute looks at the flag again and could otherwise
    // count the same match for a later step.
    HasPlayedMatch.Set(false);
    CheckTutorialStepExecuted(TutorialUIStepResult::PlayMatch);
}

void TutorialManager::OnEventTutorialCompleted() {
    // Only lessons end by this event; during a menu step, even one with a match, it is ignored.
    if (!currentTutorial || CurrentTutorialAsTutorialUI()) return;
    // Noted before ExecuteNewStep, so that it is in place when GoOn saves the preferences; the
    // grant is looked at after that.
    SetTutorialCharacterToBeGranted(std::string(EnumName(chosenCharacter)));
    ExecuteNewStep();
    CheckTutorialCharacterGrant();
}

}  // namespace vorlan
