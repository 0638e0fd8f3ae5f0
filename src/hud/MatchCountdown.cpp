/*
 * Shows one sign while the match counts down and another for a moment when it begins. Each game
 * start replaces the running routine with a new one.
 */
#include "hud/MatchCountdown.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"

namespace vorlan {

VORLAN_COMPONENT(MatchCountdown, Component, (ReadyVorlanVisibleTime, Ready, ReadyVorlan), ())

static float CountdownLeft() {
    return GameManager::SimRunning() ? GameManager::CurrentFrame()->Global().GameState.CountdownTimeLeft.ToFloat() : 0;
}

void MatchCountdown::OnGameStart(sim::SimGame&) {
    // Two routines would switch the same signs against each other.
    StopRoutine(countdown);
    countdown = StartRoutine(CRCountDown());
}

Routine MatchCountdown::CRCountDown() {
    // Both go off before the first wait, so a countdown stopped halfway leaves no sign behind.
    Ready->SetActive(false);
    ReadyVorlan->SetActive(false);
    co_await Until([] { return GameManager::SimRunning(); });
    const MatchManager* match = MatchManager::Instance();
    // Without a match manager the countdown is shown all the same.
    if (match && !match->IsAnActualMatch()) co_return;
    if (GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled()) co_return;

    Ready->SetActive(true);
    co_await Until([] { return CountdownLeft() <= 0; });  // who is told to fight can
    Ready->SetActive(false);
    ReadyVorlan->SetActive(true);
    co_await Seconds(ReadyVorlanVisibleTime);
    ReadyVorlan->SetActive(false);
}

}  // namespace vorlan
