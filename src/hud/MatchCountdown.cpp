#include "hud/MatchCountdown.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"

namespace vorlan {

VORLAN_COMPONENT(MatchCountdown, Component, (ReadyVorlanVisibleTime, Ready, ReadyVorlan), ())

static float CountdownLeft() {
    return GameManager::SimRunning() ? GameManager::CurrentFrame()->Global().GameState.CountdownTimeLeft.ToFloat() : 0;
}

Routine MatchCountdown::CRCountDown() {
    Ready->SetActive(false);
    ReadyVorlan->SetActive(false);
    co_await Until([] { return GameManager::SimRunning(); });
    const MatchManager* match = MatchManager::Instance();
    if (match && (match->LoadedFromSnapshot() || !match->IsAnActualMatch())) co_return;
    if (GameManager::CurrentRuntimeConfig().GameConfig.TutorialEnabled()) co_return;

    Ready->SetActive(true);
    if (VorlanManager::Instance() && VorlanManager::Instance()->cinematicMode) StartRoutine(CRHideThis(0));
    co_await Until([] { return CountdownLeft() <= 0; });  // who is told to fight can
    Ready->SetActive(false);
    ReadyVorlan->SetActive(true);
    co_await CRHideThis(ReadyVorlanVisibleTime);
}

Routine MatchCountdown::CRHideThis(float seconds) {
    co_await Seconds(seconds);
    Object().SetActive(false);
}

}  // namespace vorlan
