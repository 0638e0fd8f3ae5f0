#pragma once

#include "sim/kernel/SimRelay.h"

#include <mutex>

namespace vorlan {

// The running match of a room. Its messages are frequent and pass by everything else.
struct RoomMatch {
    explicit RoomMatch(const sim::SimRelaySetup& setup) : Relay(setup) {}
    std::mutex Mutex;  // for the relay
    sim::SimRelay Relay;
};

}  // namespace vorlan
