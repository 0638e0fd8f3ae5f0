/*
 * Plays a countdown in place of a video and reports its end or a skip through OnFinished.
 */
#include "player/ads/HouseAdvertisement.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"

#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(HouseAdvertisement, Component, (panel, secondsLeft, duration), (Skip))

void HouseAdvertisement::Initialise(const std::string&) {
    // Set first, so that listeners who ask IsReady get a yes.
    isReady = true;
    OnReady.Call("video");
    OnReady.Call("rewardedVideo");
}

void HouseAdvertisement::Show(const std::string& placement) {
    placementShown = placement;
    panel->SetActive(true);
    // An earlier countdown would otherwise end the new one.
    StopRoutine(playing);
    playing = StartRoutine(CRPlay());
}

Routine HouseAdvertisement::CRPlay() {
    // Rounded up: 4.2 counts from 5.
    for (int left = int(std::ceil(duration)); left > 0; --left) {
        secondsLeft->text = std::to_string(left);
        co_await RealSeconds(1);
    }
    Finish(ShowResult::Finished);
}

void HouseAdvertisement::Finish(ShowResult result) {
    StopRoutine(playing);
    // An active panel means nothing was reported yet, so each showing ends once.
    if (!panel->IsActive()) return;
    panel->SetActive(false);
    OnFinished.Call(placementShown, result);
}

}  // namespace vorlan
