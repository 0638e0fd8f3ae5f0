#pragma once

#include "app/LocalizedText.h"
#include "match/flow/SimCallbacks.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// A match alone against bots stands still meanwhile, one with others goes on.
class PauseMenu : public SimCallbacks {
public:
    Ref<VorlanButton> pauseButton;
    Ref<SceneObject> settingsPanel;  // the menu itself
    Ref<LocalizedText> title;        // which is just a menu while the fight goes on
    Ref<SceneObject> warning;        // that the fight goes on, with others
    Ref<CanvasGroup> mainHudCanvasGroup;
    Ref<Label> goesOn;  // counts down after a pause

    void Close();
    void OnPauseClick();
    void OnResumeAfter(float delay);  // in seconds of real time

    void OnGameStart(sim::SimGame&) override { Close(); }
    void OnGameStartFromSnapshot(sim::SimGame&, int) override { Close(); }

private:
    void OnStart() override;
    void OnFrame() override;
    void OnPause(bool isAway) override;
    void AskToLeave(const std::string& why, std::function<void()> goal, std::function<bool()> isOpen);
    void Resume();
    Routine CRResume(float delay);
    Routine CRCountDown();

    RoutineHandle resuming;
};

}  // namespace vorlan
