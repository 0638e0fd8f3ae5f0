/*
 * Tells how a match ended and then opens the results. Events of the simulation note during the
 * fight whether the last fall followed a strike and where it happened. When the game ends, a
 * routine shows the fitting word, waits for the endgame time to run out and passes the reason on
 * to the results. A new game stops that routine and hides the results again.
 */
#include "hud/MatchEnding.h"

#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "hud/HudController.h"
#include "hud/Verdict.h"
#include "match/flow/GameManager.h"
#include "match/view/SimToView.h"

namespace vorlan {

VORLAN_COMPONENT(
    MatchEnding, Component, (knockout, knockoutText, timeUp, left, pauseMenu, outNotice, endGameController), ())

void MatchEnding::OnCreate() { SetShown(endGameController, false); }

void MatchEnding::OnStart() {
    // The strike has to be raised before the death it causes, since the death reads this mark.
    someoneStruck = sim::EventCharacterKill::OnRaised.Add([this](const auto&) { isStruckOut = true; });
    someoneLost = sim::EventCharacterDeath::OnRaised.Add([this](const auto& event) { NoteFall(event); });
    if (auto* match = GameManager::Instance())
        gameEnded = match->Ended.Add([this] {
            // A second signal while the routine runs doesn't start it over.
            if (!ending.IsRunning()) ending = StartRoutine(CROnGameEnded());
        });
}

void MatchEnding::OnGameStart(sim::SimGame&) {
    StopRoutine(ending);
    SetShown(endGameController, false);
}

void MatchEnding::NoteFall(const sim::EventCharacterDeath& event) {
    // Reading the mark also clears it, so a later fall without a strike counts as his own.
    hasFallenAlone = !std::exchange(isStruckOut, false);
    const sim::Character* fallen =
        GameManager::SimRunning() ? GameManager::CurrentFrame()->GetCharacter(event.Character) : nullptr;
    // If the fighter can't be found any more, the place of the fall before stays.
    if (fallen) placeOfFall = PositionOf(fallen->Transform2D);
}

// As near as the whole word finds room on the screen, below the clock.
static void StandAt(Label& word, glm::vec3 place) {
    constexpr float Margin = 24, Clock = 70;
    const Camera* camera = Camera::Main();
    if (!camera) return;
    const auto screen = word.Object().Parent()->GetRectangle()->WorldCorners();
    const float unit = Canvas::Of(word.Object())->Scale();
    const glm::vec2 half = unit * (glm::vec2(word.Wanted(0).preferred, word.size) / 2.0f + Margin);
    // At scale 2 a word 200 wide and 50 high keeps its middle 248 from the sides and 98 from the
    // bottom, and 140 more from the top for the clock.
    const glm::vec2 low = glm::vec2(screen[0]) + half, high = glm::vec2(screen[2]) - half - glm::vec2(0, unit * Clock);
    word.Object().transform.SetPosition(glm::vec3(glm::clamp(glm::vec2(camera->WorldToScreen(place)), low, high), 0));
}

void MatchEnding::ShowHowItEnded(const sim::Frame& frame) {
    const std::string whoLeft = WhoHasLeft(frame);
    const bool isTimeUp = !frame.RuntimeConfig().GameConfig.InfiniteMode && GameManager::TimeLeft() <= 0;
    SetKey(knockoutText, hasFallenAlone ? "match.fallen" : "match.knockout");
    SetText(left, ToUpper(whoLeft));
    SetShown(left, !whoLeft.empty());
    // Whoever left decides the match, so neither of the other two words is switched on.
    if (!whoLeft.empty()) return;
    SetShown(timeUp, isTimeUp);
    SetShown(knockout, !isTimeUp);
    if (knockout) StandAt(*knockout, placeOfFall);
}

Routine MatchEnding::CROnGameEnded() {
    if (!GameManager::SimRunning()) co_return;
    // Taken before the wait, as the simulation may be gone afterwards.
    const std::string reason = WhatDecided(*GameManager::CurrentFrame());
    ShowHowItEnded(*GameManager::CurrentFrame());
    co_await Until([] { return !GameManager::SimRunning() || GameManager::EndgameTimeLeft() <= 0; });
    if (pauseMenu) pauseMenu->Close();
    // The frame and the results belong to a running simulation, so without one the rest of the HUD
    // is merely hidden.
    if (!endGameController || !GameManager::SimRunning()) co_return HudController::Instance()->HideAll();
    endGameController->Object().SetActive(true);
    VorlanManager::UpdateGamepadInputSettings(false);
    // Whoever has already gone on from the notice isn't led through the results again.
    if (outNotice && outNotice->HasGoneOn()) co_await endGameController->CRSkipResults();
    else endGameController->GameEnd(reason);
    HudController::Instance()->HideAll();
}

}  // namespace vorlan
