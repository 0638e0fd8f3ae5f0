#pragma once

#include "engine/controls/InputField.h"
#include "ui/PopupScreen.h"

namespace vorlan {

// The first questions that a new player is asked, after his lessons: what he is called and, on a phone, how large his
// buttons shall be.
class InitialStartupManager : public DebuggableComponent {
public:
    Ref<SceneObject> loginPopup;
    Ref<SceneObject> playerNamePanel;
    Ref<InputField> playerNameText;
    Ref<SceneObject> controlSizePopup;
    bool showPcControls = false;
    Ref<SceneObject> controlsPcPopup;
    bool isInitialStartup = false;  // the questions are being asked

    static bool ShouldShow();
    void Show();
    void OnAfterLogin();
    void OnPlayerNameSubmit();
    void OnAfterPlayerName();
    void OnAfterControlSize();

private:
    void OnStart() override;

    std::vector<Subscription> due;
};

}  // namespace vorlan
