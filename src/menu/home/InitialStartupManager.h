#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Canvas.h"
#include "engine/controls/InputField.h"
#include "ui/HomePopups.h"

namespace vorlan {

// The first questions that a new player is asked, once the lessons are over: what he is called and, on a phone, how large
// his buttons shall be.
class InitialStartupManager : public DebuggableComponent, public HomePopup {
public:
    Ref<SceneObject> loginPopup;
    Ref<SceneObject> playerNamePanel;
    Ref<InputField> playerNameText;
    Ref<SceneObject> playerNameShade;    // behind the panel, unless it is the first question
    Ref<SceneObject> playerNameClose;    // unless it is
    Ref<SceneObject> playerNameLogIn;    // for whoever isn't logged in yet
    std::vector<Ref<CanvasGroup>> home;  // what a new player doesn't see yet
    Ref<SceneObject> controlSizePopup;
    bool showPcControls = false;  // for whoever hasn't learnt the keys in the lessons
    Ref<SceneObject> controlsPcPopup;
    bool isInitialStartup = false;  // the questions are being asked

    void Show();
    void AskForName();  // at any time
    void OnAfterLogin(bool hasName);
    void OnPlayerNameSubmit();
    void OnAfterPlayerName();
    void OnAfterControlSize();

private:
    void OnStart() override;
    void ShowHome(bool isShown);
    bool IsDue() const override;
    void OpenOnHome() override { Show(); }

    Subscription nameChanged;
};

}  // namespace vorlan
