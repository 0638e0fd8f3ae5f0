#pragma once

#include "app/LocalizedText.h"
#include "hud/EndGamePopupController.h"
#include "hud/PauseMenu.h"
#include "match/flow/SimCallbacks.h"

namespace vorlan {

// From the last fall to the results: a big word says how the match ended, until the simulation has waited long enough.
class MatchEnding : public SimCallbacks {
public:
    Ref<SceneObject> knockout;
    Ref<LocalizedText> knockoutText;
    Ref<SceneObject> timeUp;
    Ref<Label> left;  // by everybody else
    Ref<PauseMenu> pauseMenu;
    Ref<EndGamePopupController> endGameController;

    void OnGameStart(sim::SimGame&) override;
    void OnGameStartFromSnapshot(sim::SimGame& game, int) override { OnGameStart(game); }

private:
    void OnCreate() override;
    void OnStart() override;
    void ShowHowItEnded(const sim::Frame& frame);
    Routine CROnGameEnded(GameEndData data);

    RoutineHandle ending;
    bool isStruckOut = false, hasFallenAlone = false;  // whoever was lost last
    Subscription gameEnded, someoneStruck, someoneLost;
};

}  // namespace vorlan
