#pragma once

#include "base/Listeners.h"
#include "engine/objects/Component.h"
#include "sim/frame/RuntimeConfig.h"

#include <vector>

namespace vorlan {

// Somebody on the loading screen: a player, a bot, or a bot that passes for a player.
struct PlayerConfigLoadingScreen {
    sim::PlayerConfig PlayerConfig;
    bool IsPlayer = false;
    bool IsLocalPlayer = false;
};

// Who meets whom, shown while a match is brought up. Every start needs a stop: until then further ones are ignored. The
// first instance lives across all scenes.
class LoadingScreenManager : public Component {
public:
    static LoadingScreenManager* Instance() { return instance.Get(); }

    float loadingScreenMinimumTime = 1;  // seconds
    Ref<SceneObject> loadingScreenWrapper;

    void StartLoadingScreen(const sim::PlayerConfig& localPlayer, const sim::RuntimeConfig& runtimeConfig,
        const std::vector<sim::PlayerConfig>& otherPlayers, bool isSpectator);
    void StopLoadingScreen();
    bool IsLoadingScreenDone() const { return isLoadingScreenDone; }  // it was seen long enough
    bool LoadingScreenVisible() const;

    // Whoever lays the screen out hears who stands on it: the local player first unless he only watches.
    Listeners<const std::vector<PlayerConfigLoadingScreen>&, const sim::RuntimeConfig&> Started;

private:
    void OnCreate() override;
    Routine CRCheckLoadingScreenTimer();

    static inline Ref<LoadingScreenManager> instance;

    bool isLoadingScreenDone = false;
    RoutineHandle loadingScreenRoutine;
};

}  // namespace vorlan
