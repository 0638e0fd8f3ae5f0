#pragma once

#include "base/Listeners.h"
#include "engine/objects/Component.h"
#include "match/flow/SimInputProvider.h"
#include "sim/frame/RuntimeConfig.h"
#include "sim/kernel/SimGame.h"

#include <cstdint>
#include <memory>
#include <optional>

namespace vorlan {

struct SimStartParameters {
    sim::RuntimeConfig RuntimeConfig;
    sim::SimSessionConfig SessionConfig;  // with the number of seats
    sim::SimGameMode Mode = sim::SimGameMode::Local;
    std::vector<int> LocalSeats = {0};         // of the players at this device
    sim::SimConnection* Connection = nullptr;  // to the relay, in a match with others; has to outlive the match
    std::optional<sim::SimSnapshot> Snapshot;  // continues a match that runs elsewhere
    int ClosedTick = INT32_MAX;                // the last one that has been played there; no snapshot can be newer
    Ref<SimInputProvider> InputProvider;       // the newest one without
    // What is watched in the mode of that name.
    std::shared_ptr<const sim::SimReplay> Replay;

    bool IsShared() const { return Mode == sim::SimGameMode::Multiplayer; }  // with others, whose time goes on
};

// Runs one match of the simulation among the scenes, whichever of them are loaded.
class SimRunner : public Component {
public:
    static SimRunner* Default() { return running.Get(); }

    // Ends the match that runs and starts another one, which runs when this returns. Throws std::invalid_argument when
    // it can't be played.
    static SimRunner& StartGame(SimStartParameters parameters);
    // The same beside all others that run.
    void Start(SimStartParameters start);
    static void ShutdownAll(bool immediate = false);  // else at the end of the frame
    // Decides a match in which only bots fight on within a moment.
    void PlayOut();

    sim::SimGame* Game() const { return game.get(); }
    const SimStartParameters& Parameters() const { return parameters; }

private:
    void End();
    void Update();
    bool IsHurrying() const;
    void Hurry();
    sim::SimSeatInput PollInput(int seat) const;
    void OnDestroy() override { End(); }

    static inline Ref<SimRunner> running;

    SimStartParameters parameters;
    std::shared_ptr<sim::SimGame> game;
    Subscription eachFrame;
    bool isPlayedOut = false;
};

}  // namespace vorlan
