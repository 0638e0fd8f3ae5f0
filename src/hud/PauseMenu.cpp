#include "hud/PauseMenu.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "hud/MatchExit.h"
#include "match/flow/GameManager.h"
#include "menu/chat/PhotonChatManager.h"
#include "menu/tutorial/TutorialManager.h"
#include "ui/EventSelector.h"

namespace vorlan {

VORLAN_COMPONENT(PauseMenu, Component, (pauseButton, settingsPanel, title, warning, mainHudCanvasGroup, goesOn),
    (OnPauseClick, OnResumeAfter))

void PauseMenu::OnStart() {
    SetShown(pauseButton, false);  // until the match runs; from now on its key may press it
    PhotonChatManager* chat = PhotonChatManager::Instance();
    if (!chat) return;
    chat->AskToLeaveMatch = [self = Ref(*this)](
                                const std::string& why, std::function<void()> follow, std::function<bool()> isOpen) {
        if (self) self->AskToLeave(why, std::move(follow), std::move(isOpen));
    };
}

// Once all is decided nothing keeps him.
void PauseMenu::AskToLeave(const std::string& why, std::function<void()> goal, std::function<bool()> isOpen) {
    if (!GameManager::SimRunning() || !GameManager::CurrentFrame()->Global().GameState.IsPlaying()) return goal();
    if (!isOpen()) return MatchExit::TellNobodyIsThere();
    OnPauseClick();
    settingsPanel->SetActive(true);
    settingsPanel->GetComponent<MatchExit>()->LeaveTo(std::move(goal), why, std::move(isOpen));
}

// Nothing on the screen leads a newcomer away from his lessons. Whoever looks for the way out has the usual key, until all is
// decided.
void PauseMenu::OnFrame() {
    if (!GameManager::SimRunning() || !pauseButton) return;
    const bool isLesson = GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled();
    const bool isLearning = isLesson || TutorialManager::GuidesNow();
    const bool isPlaying = GameManager::CurrentFrame()->Global().GameState.IsPlaying();
    const bool standsStill = GameManager::Game()->MayPause();
    SetShown(warning, !standsStill);
    SetKey(title, standsStill ? "match.pause.title" : "match.pause.menu");
    pauseButton->Object().SetActive(isPlaying && !isLearning);
    if (isPlaying && isLearning && !settingsPanel->IsActive())
        EventInputAction{.type = EventInputTypes::Pause, .buttonToClick = pauseButton}.CheckAndExecute();
}

// Whoever is called away from a fight that can wait finds it as he has left it.
void PauseMenu::OnPause(bool isAway) {
    const bool mayOpen = pauseButton && pauseButton->IsActiveAndEnabled() && !settingsPanel->IsActive();
    if (isAway && mayOpen && GameManager::SimRunning() && GameManager::Game()->MayPause()) pauseButton->Click();
}

void PauseMenu::OnPauseClick() {
    StopRoutine(resuming);
    SetShown(goesOn, false);
    VorlanManager::IsPaused = true;
    VorlanManager::UpdateGamepadInputSettings(false);
    if (mainHudCanvasGroup) mainHudCanvasGroup->interactable = false;
}

void PauseMenu::Resume() {
    VorlanManager::IsPaused = false;
    VorlanManager::UpdateGamepadInputSettings(true);
    if (mainHudCanvasGroup) mainHudCanvasGroup->interactable = true;
}

void PauseMenu::Close() {
    SetShown(settingsPanel, false);
    SetShown(goesOn, false);
    StopRoutine(resuming);
    Resume();
}

// Only the fighter waits: whoever wants to pause again may do so at once.
void PauseMenu::OnResumeAfter(float delay) {
    if (mainHudCanvasGroup) mainHudCanvasGroup->interactable = true;
    resuming = StartRoutine(CRResume(delay));
}

Routine PauseMenu::CRResume(float delay) {
    const bool hasStoodStill = GameManager::SimRunning() && GameManager::Game()->MayPause();
    if (hasStoodStill) co_await CRCountDown();
    else co_await RealSeconds(delay);
    Resume();
}

// Where the fight has stood still nobody is hit before he has found himself in it again. It counts from the press on and
// is over before anybody could think that his keys are dead.
Routine PauseMenu::CRCountDown() {
    constexpr float Step = 0.35f;
    for (int steps = 3; steps > 0 && goesOn; --steps) {
        goesOn->text = std::to_string(steps);
        goesOn->Object().SetActive(true);
        co_await RealSeconds(Step);
        goesOn->Object().SetActive(false);  // the next one slams in anew
    }
}

}  // namespace vorlan
