#pragma once

#include "engine/objects/Engine.h"
#include "sim/kernel/SimGame.h"

namespace vorlan {

// Base of components that want to know when a match of the simulation begins and ends.
class SimCallbacks : public Component {
public:
    virtual void OnGameStart(sim::SimGame&) {}
    virtual void OnGameStartFromSnapshot(sim::SimGame&, int) {}  // in place of the first, with the tick it begins at
    virtual void OnGameDestroyed(sim::SimGame&) {}

    // Calls a hook of all active ones. What one of them throws keeps nobody else from hearing.
    template <class... Arguments>
    static void Notify(void (SimCallbacks::*hook)(sim::SimGame&, Arguments...), const char* name, sim::SimGame& game,
        Arguments... arguments) {
        const auto call = [&](Component& component) {
            if (auto* callbacks = component.As<SimCallbacks>()) (callbacks->*hook)(game, arguments...);
        };
        Engine::Current().CallForAll(call, name);
    }
};

}  // namespace vorlan
