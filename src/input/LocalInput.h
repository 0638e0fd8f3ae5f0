#pragma once

#include "input/InputControlManager.h"
#include "match/flow/SimInputProvider.h"

namespace vorlan {

// Gives the simulation the input of this device, the same for every player who sits at it.
class LocalInput : public SimInputProvider {
public:
    Ref<InputControlManager> inputControlManager;

    std::pair<sim::Input, sim::SimInputFlags> PollInput(int player) override {
        return {GetInput(player), sim::SimInputFlags::Repeatable};
    }
    sim::Input GetInput(int player) const;
};

}  // namespace vorlan
