#pragma once

#include "sim/kernel/SimTickInput.h"

#include <map>

namespace vorlan::sim {

// What a player's hand does, as far as the relay has heard of it. Whoever taps a button while his line hangs has let it go before
// anybody hears of that: it is pressed then as it was, and what he does meanwhile doesn't wait for it.
class SimHand {
public:
    // The next that he has done, for this tick, which may be closed already.
    void GoOn(int32_t tick, const SimSeatInput& input);
    // What goes into this tick, which closes now.
    SimSeatInput Show(int32_t tick);
    // He isn't there for this tick, so all buttons are up in it.
    void Rest() { shown = 0; }

private:
    SimSeatInput newest;
    bool isNew = false;                      // no tick has shown it
    uint8_t shown = 0;                       // buttons that are down in the last tick
    uint8_t unseen = 0;                      // buttons that he holds, though no tick has shown that he pressed them
    SimSeatInput pressed;                    // the newest with a press
    std::map<int32_t, SimSeatInput> missed;  // presses that no tick has shown, by when he let go
};

}  // namespace vorlan::sim
