#pragma once

#include "engine/objects/Component.h"
#include "sim/kernel/SimTickInput.h"
#include "sim/records/Input.h"

#include <utility>

namespace vorlan {

// Tells the simulation what the players at this device do. The newest one of all scenes is asked.
class SimInputProvider : public Component {
public:
    static SimInputProvider* Newest() { return newest.Get(); }

    // Once for each new tick and local player.
    virtual std::pair<sim::Input, sim::SimInputFlags> PollInput(int player) = 0;

protected:
    void OnCreate() override { newest = this; }

private:
    static inline Ref<SimInputProvider> newest;
};

}  // namespace vorlan
