#pragma once

#include "app/AudioManager.h"
#include "app/DebugConfiguration.h"
#include "app/MenuConfiguration.h"
#include "app/TeamConfiguration.h"
#include "engine/objects/Component.h"

#include <vector>

namespace vorlan {

// The application root: what the whole game is set up with. One instance lives across all scenes.
class VorlanManager : public Component {
public:
    static constexpr const char* CONTROLLER_SUPPORT_PREF_KEY = "ControllerSupport";

    static VorlanManager* Instance() { return instance.Get(); }

    static inline bool onlineMode = false;  // the match is played with others over the network
    static inline bool IsPaused = false;    // the pause menu of a match is open

    bool cinematicMode = false;  // the match camera flies by the keyboard
    MenuConfiguration MenuConfig;
    DebugConfiguration debugConfig;
    std::vector<TeamConfiguration> teamConfiguration;  // by team

    static TeamConfiguration TeamConfigurationOf(int teamId);  // more teams than looks begin again at the first

    // Where the component is, and following it; else in the middle. None and a line in the log for an unknown event.
    static std::shared_ptr<SoundEventInstance> PlayAudio(std::string_view event, const Component* at = nullptr);
    static void PlayAudio(const AudioClip* clip, AudioTypes type);

    static std::string CamelCaseToWhiteSpaces(std::string_view text);  // "Level2Boss" becomes "Level 2 Boss"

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
