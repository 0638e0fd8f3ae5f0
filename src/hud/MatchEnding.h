#pragma once

#include "app/LocalizedText.h"
#include "hud/EndGamePopupController.h"
#include "hud/OutNotice.h"
#include "hud/PauseMenu.h"
#include "match/flow/SimCallbacks.h"
#include "sim/frame/Events.h"

namespace vorlan {

// From the last fall to the results: a big word says how the match ended, until the simulation has waited long enough.
class MatchEnding : public SimCallbacks {
public:
    Ref<Label> knockout;  // where the last one was lost: above the winner it would speak of him
    Ref<LocalizedText> knockoutText;
    Ref<SceneObject> timeUp;
    Ref<Label> left;  // by everybody else
    Ref<PauseMenu> pauseMenu;
    Ref<OutNotice> outNotice;
    Ref<EndGamePopupController> endGameController;

    void OnGameStart(sim::SimGame&) override;
    void OnGameStartFromSnapshot(sim::SimGame& game, int) override { OnGameStart(game); }

private:
    void OnCreate() override;
    void OnStart() override;
    void NoteFall(const sim::EventCharacterDeath& event);
    void ShowHowItEnded(const sim::Frame& frame);
    Routine CROnGameEnded();

    RoutineHandle ending;
    bool isStruckOut = false, hasFallenAlone = false;  // whoever was lost last
    glm::vec3 placeOfFall{0};
    Subscription gameEnded, someoneStruck, someoneLost;
};

}  // namespace vorlan
