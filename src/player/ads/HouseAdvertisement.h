#pragma once

#include "engine/canvas/Label.h"
#include "player/ads/AdvertisementService.h"

namespace vorlan {

// Stands for a video while the game is tested: a panel that counts some seconds down. Who closes it earlier has skipped.
class HouseAdvertisement : public Component, public AdvertisementService {
public:
    Ref<SceneObject> panel;
    Ref<Label> secondsLeft;
    float duration = 5;

    void Initialise(const std::string& gameId) override;
    bool IsReady(const std::string&) const override { return isReady; }
    void Show(const std::string& placement) override;
    void Skip() { Finish(ShowResult::Skipped); }

private:
    Routine CRPlay();
    void Finish(ShowResult result);

    bool isReady = false;
    std::string placementShown;
    RoutineHandle playing;
};

}  // namespace vorlan
