#include "hud/MatchEnding.h"

#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "hud/HudController.h"
#include "hud/Verdict.h"
#include "match/flow/GameManager.h"
#include "sim/frame/Events.h"

namespace vorlan {

VORLAN_COMPONENT(MatchEnding, Component, (knockout, knockoutText, timeUp, left, pauseMenu, endGameController), ())

void MatchEnding::OnCreate() { SetShown(endGameController, false); }

void MatchEnding::OnStart() {
    someoneStruck = sim::EventCharacterKill::OnRaised.Add([this](const auto&) { isStruckOut = true; });
    someoneLost = sim::EventCharacterDeath::OnRaised.Add(
        [this](const auto&) { hasFallenAlone = !std::exchange(isStruckOut, false); });
    if (auto* match = GameManager::Instance())
        gameEnded = match->Ended.Add([this](GameEndData data) {
            if (!ending.IsRunning()) ending = StartRoutine(CROnGameEnded(data));
        });
}

void MatchEnding::OnGameStart(sim::SimGame&) {
    StopRoutine(ending);
    SetShown(endGameController, false);
}

void MatchEnding::ShowHowItEnded(const sim::Frame& frame) {
    const std::string whoLeft = WhoHasLeft(frame);
    const bool isTimeUp = !frame.RuntimeConfig().GameConfig.InfiniteMode && GameManager::TimeLeft() <= 0;
    SetKey(knockoutText, hasFallenAlone ? "match.fallen" : "match.knockout");
    SetText(left, ToUpper(whoLeft));
    SetShown(left, !whoLeft.empty());
    if (whoLeft.empty()) SetShown(isTimeUp ? timeUp : knockout, true);
}

Routine MatchEnding::CROnGameEnded(GameEndData data) {
    if (!GameManager::SimRunning()) co_return;
    const std::string reason = WhatDecided(*GameManager::CurrentFrame());
    ShowHowItEnded(*GameManager::CurrentFrame());
    co_await Until([] { return !GameManager::SimRunning() || GameManager::EndgameTimeLeft() <= 0; });
    if (pauseMenu) pauseMenu->Close();
    HudController::Instance()->HideAll();
    if (!endGameController || !GameManager::SimRunning()) co_return;
    endGameController->Object().SetActive(true);
    endGameController->GameEnd(data, reason);
    VorlanManager::UpdateGamepadInputSettings(false);
}

}  // namespace vorlan
