/*
 * Runs the flat display over a match by switching authored objects on and off. Every start, also
 * one from a snapshot, clears the display and shows the countdown; from then on each frame with a
 * running simulation refreshes the clock. The event for the end of the game starts a routine that
 * shows one of two end signs and clears everything once the end time is over. Cards are handed out
 * by index through DeliverPortrait.
 */
#include "match/view/hud/HudController.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"

#include <cstdio>

namespace vorlan {

VORLAN_COMPONENT(HudController, Component,
    (mainHudCanvasGroup, matchCountDown, portraits, maxLifesToShow, timer, timerText, timeToChangeText,
        timeToChangeColor, knockout, timeUp),
    ())

static void ChangeVisibility(const Ref<SceneObject>& object, bool isVisible) {
    if (object) object->SetActive(isVisible);
}

void HudController::OnCreate() {
    instance = this;
    // Remembered before UpdateTimer can overwrite it, so that OnGameStarted can give the label its
    // first colour back.
    if (timerText) timerColour = timerText->colour;
    HideAll();
    gameEnded = sim::EventGameEnded::OnRaised.Add([this](const sim::EventGameEnded&) { EndGame(); });
}

void HudController::OnFrame() {
    if (GameManager::SimRunning()) UpdateTimer();
}

void HudController::OnGameStarted() {
    // An ending left over from the last match would otherwise call HideAll in the middle of the
    // new one.
    StopRoutine(ending);
    HideAll();
    for (const Ref<PortraitView>& portrait : portraits)
        if (portrait) portrait->Delivered = false;
    if (timerText) timerText->colour = timerColour;
    ChangeVisibility(matchCountDown, true);
}

void HudController::HideAll() {
    for (const Ref<PortraitView>& portrait : portraits)
        if (portrait) portrait->Object().SetActive(false);
    for (const auto& part : {timer, knockout, timeUp, matchCountDown}) ChangeVisibility(part, false);
}

PortraitView* HudController::DeliverPortrait(int index, int teamId) {
    if (index < 0 || size_t(index) >= portraits.size() || !portraits[size_t(index)]) return nullptr;
    PortraitView& portrait = *portraits[size_t(index)];
    portrait.Object().SetActive(true);
    // Life icons take their colours when they are made, so the old ones must go before the card
    // changes teams.
    portrait.EmptyLives();
    portrait.UpdateAffectedAssets(VorlanManager::TeamConfigurationOf(teamId));
    portrait.Delivered = true;
    return &portrait;
}

// A match of lives shows its clock only when it matters, one against time always.
void HudController::UpdateTimer() {
    const sim::Frame& frame = *GameManager::CurrentFrame();
    const sim::GameState& state = frame.Global().GameState;
    if (state.Phase == sim::GamePhase::GameOver) return;
    const float seconds = GameManager::TimeLeft();
    const bool isShown =
        !frame.RuntimeConfig().GameConfig.InfiniteMode && (GameManager::CurrentGameType() == sim::GameTypes::Time ||
                                                              seconds <= state.GameType()->ShowTimerFrom.ToFloat());
    ChangeVisibility(timer, isShown);
    if (!isShown || !timerText) return;
    // Fractions are cut and negative time counts as 0: 75.9 seconds become 75 and read 01:15.
    const int whole = std::max(int(seconds), 0);
    char text[16];
    std::snprintf(text, sizeof text, "%02d:%02d", whole / 60 % 60, whole % 60);
    timerText->text = text;
    if (seconds <= timeToChangeText) timerText->colour = timeToChangeColor;
}

void HudController::EndGame() {
    if (!ending.IsRunning()) ending = StartRoutine(CROnGameEnded());
}

Routine HudController::CROnGameEnded() {
    if (!GameManager::SimRunning()) co_return;
    // Time left on the clock means that the match was decided before it ran out.
    ChangeVisibility(GameManager::TimeLeft() > 0 ? knockout : timeUp, true);
    co_await Until([] { return !GameManager::SimRunning() || GameManager::EndgameTimeLeft() <= 0; });
    HideAll();
}

}  // namespace vorlan
