#pragma once

#include "app/DebugConfiguration.h"
#include "engine/objects/Component.h"

namespace vorlan {

// The application root: what the whole game is set up with. One instance lives across all scenes.
class VorlanManager : public Component {
public:
    static constexpr const char* CONTROLLER_SUPPORT_PREF_KEY = "ControllerSupport";

    static VorlanManager* Instance() { return instance.Get(); }

    bool cinematicMode = false;  // the match camera flies by the keyboard
    DebugConfiguration debugConfig;

    static bool ControllerSupport();  // switched on in the settings
    static void UpdateControllerSupport(bool value);
    static bool ControllerConnected();
    // In a match the controllers' buttons play, elsewhere they work the menus.
    static void UpdateGamepadInputSettings(bool inGame);

private:
    void OnCreate() override;

    static inline Ref<VorlanManager> instance;
};

}  // namespace vorlan
