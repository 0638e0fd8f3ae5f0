#pragma once

#include "app/DebuggableComponent.h"
#include "engine/sound/AudioClip.h"

namespace vorlan {

// Greets the player when the menu opens for the first time, and tells him whenever it opens that there is a newer game.
class StartupManager : public DebuggableComponent {
public:
    Ref<AudioClip> welcomeAudio;
    float checkGameVersionTimeout = 5;  // seconds in which the service may tell its version

private:
    void OnStart() override;
    Routine CRCheckGameVersion();

    static inline bool firstStartup = true;
};

}  // namespace vorlan
