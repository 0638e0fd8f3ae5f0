#pragma once

#include "hud/PortraitView.h"
#include "match/flow/SimCallbacks.h"

#include <vector>

namespace vorlan {

// What lies over a match as a whole: the fighters' cards, and what is gone when the next match or the results come.
class HudController : public SimCallbacks {
public:
    static HudController* Instance() { return instance.Get(); }

    Ref<SceneObject> main;                     // everything but the panels that open over it
    std::vector<Ref<PortraitView>> portraits;  // by the fighters' places in the room
    int maxLifesToShow = 8;
    std::vector<Ref<SceneObject>> atUpperEdge;  // what is to be read there, beside the cards
    std::vector<Ref<SceneObject>> passing;      // shown only while its match runs
    Ref<SceneObject> remainingCount;            // creatures of the running wave, against which all fight together
    Ref<Label> remainingCountText;

    // The card is empty and in the team's colours. None when there are fewer cards than that.
    PortraitView* DeliverPortrait(int index, int teamId);
    PortraitView* GetPortrait(int index) const;
    void HideAll();
    void SetRemaining(const std::string& count);

    void OnGameStart(sim::SimGame&) override;
    void OnGameStartFromSnapshot(sim::SimGame& game, int) override { OnGameStart(game); }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

    static inline Ref<HudController> instance;
};

}  // namespace vorlan
