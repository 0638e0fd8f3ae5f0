#pragma once

#include "engine/objects/Component.h"
#include "sim/kernel/SimGame.h"

namespace vorlan {

// Base of components that want to know when a match of the simulation begins and ends.
class SimCallbacks : public Component {
public:
    SimCallbacks();

    virtual void OnGameStart(sim::SimGame&) {}
    virtual void OnGameStartFromSnapshot(sim::SimGame&, int) {}  // in place of the first, with the tick it begins at
    virtual void OnGameDestroyed(sim::SimGame&) {}

    // Calls a notice of all active ones in the order in which they were made.
    template <class... Arguments>
    static void Notify(
        void (SimCallbacks::*notice)(sim::SimGame&, Arguments...), sim::SimGame& game, Arguments... arguments) {
        for (SimCallbacks* callbacks : Active()) (callbacks->*notice)(game, arguments...);
    }

private:
    static std::vector<SimCallbacks*> Active();
};

}  // namespace vorlan
