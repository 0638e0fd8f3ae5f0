#pragma once

#include "engine/objects/Authored.h"
#include "engine/sound/AudioClip.h"

#include <string>

namespace vorlan {

// What all menus have in common.
struct MenuConfiguration {
    Ref<Asset> theme;       // the interface's colours for what is on and off
    std::string menuScene;  // "Menu"; without one there is nowhere to go after a match
    Ref<AudioClip> uiClickAudio;
    double defaultTweenDuration = 0.4;  // in seconds
};
VORLAN_DESCRIBE(MenuConfiguration, (), (theme, menuScene, uiClickAudio, defaultTweenDuration))

}  // namespace vorlan
