#pragma once

#include "match/flow/SimCallbacks.h"
#include "match/view/hud/PortraitView.h"
#include "sim/frame/Events.h"

#include <vector>

namespace vorlan {

// Everything flat over a match: the row of cards, the clock, the big words at its beginning and its end.
class HudController : public SimCallbacks {
public:
    static HudController* Instance() { return instance.Get(); }

    Ref<CanvasGroup> mainHudCanvasGroup;
    Ref<SceneObject> matchCountDown;
    std::vector<Ref<PortraitView>> portraits;  // by the fighters' places in the room
    int maxLifesToShow = 8;
    Ref<SceneObject> timer;
    Ref<Label> timerText;
    float timeToChangeText = 10;  // seconds left
    glm::vec4 timeToChangeColor{1, 0.4f, 0.25f, 1};
    Ref<SceneObject> knockout;  // how the match ended
    Ref<SceneObject> timeUp;

    // The card is empty and in the team's colours. None when there are fewer cards than that.
    PortraitView* DeliverPortrait(int index, int teamId);
    void OnGameStarted();
    void EndGame();
    void HideAll();

    void OnGameStart(sim::SimGame&) override { OnGameStarted(); }
    void OnGameStartFromSnapshot(sim::SimGame&, int) override { OnGameStarted(); }

private:
    void OnCreate() override;
    void OnFrame() override;
    void UpdateTimer();
    Routine CROnGameEnded();

    static inline Ref<HudController> instance;
    glm::vec4 timerColour{1};
    RoutineHandle ending;
    Subscription gameEnded;
};

}  // namespace vorlan
