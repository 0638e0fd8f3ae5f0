/*
 * Shows Ready once the simulation runs, swaps it for ReadyVorlan when the countdown is down to
 * ReadyVorlanVisibleTime, and switches its object off after that time has passed again.
 */
#include "match/view/hud/MatchCountdown.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/GameManager.h"

namespace vorlan {

VORLAN_COMPONENT(MatchCountdown, Component, (ReadyVorlanVisibleTime, Ready, ReadyVorlan), ())

static float CountdownLeft() {
    // Gives 0 without a simulation, so the wait for ReadyVorlan does not read a missing frame.
    return GameManager::SimRunning() ? GameManager::CurrentFrame()->Global().GameState.CountdownTimeLeft.ToFloat() : 0;
}

Routine MatchCountdown::CRCountDown() {
    Ready->SetActive(false);
    ReadyVorlan->SetActive(false);
    co_await Until([] { return GameManager::SimRunning(); });
    if (GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled()) co_return;

    Ready->SetActive(true);
    co_await Until([this] { return CountdownLeft() <= ReadyVorlanVisibleTime; });
    Ready->SetActive(false);
    ReadyVorlan->SetActive(true);
    co_await Seconds(ReadyVorlanVisibleTime);
    Object().SetActive(false);
}

}  // namespace vorlan
