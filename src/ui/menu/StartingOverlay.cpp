#include "ui/menu/StartingOverlay.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"

namespace vorlan {

VORLAN_COMPONENT(StartingOverlay, Component, (debug), (Fail))

void StartingOverlay::Begin(const std::function<void()>& search) {
    Object().SetActive(true);
    search();
}

// Each try has its own clock: the routine ends whenever the overlay is hidden.
void StartingOverlay::OnEnable() { StartRoutine(CRGiveUp()); }

Routine StartingOverlay::CRGiveUp() {
    const float patience = MatchManager::Instance()->matchBeginsWaitTime;
    co_await Seconds(patience > 0 ? patience : 10);
    Fail();
}

void StartingOverlay::Fail() {
    Object().SetActive(false);
    VorlanManager::Instance()->ShowToast(MatchManager::Instance()->unableToConnectToRoom, true, {}, ToastLocation::Top);
}

}  // namespace vorlan
