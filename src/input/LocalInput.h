#pragma once

#include "input/InputControlManager.h"
#include "match/flow/SimInputProvider.h"

namespace vorlan {

// Gives the simulation the input of this device, the same for every player who sits at it. Not each frame has a tick: what
// was pressed in one without counts in the next tick, also if it was let go since.
class LocalInput : public SimInputProvider {
public:
    Ref<InputControlManager> inputControlManager;

    std::pair<sim::Input, sim::SimInputFlags> PollInput(int player) override;
    sim::Input GetInput(int player) const;

private:
    void OnLateFrame() override;

    sim::Input missed{};
    bool isHeard = false;  // in this frame
};

}  // namespace vorlan
