#pragma once

#include "sim/kernel/SimFrameBase.h"

#include <vector>

namespace vorlan::sim {

// Hands on what the ticks raised, in the order it was raised: synced events once their tick is verified, others at
// their first appearance, so that a tick simulated again is not heard twice.
class SimEventQueue {
public:
    SimEventQueue() = default;
    ~SimEventQueue();
    SimEventQueue(const SimEventQueue&) = delete;
    SimEventQueue& operator=(const SimEventQueue&) = delete;

    void TakeFrom(SimFrameBase& frame);
    void Deliver(SimGame* game);

private:
    struct Heard {
        int32_t tick;
        int32_t id;
        int32_t hash;
        int32_t times;
        int32_t timesInThisRun;
    };
    bool IsNew(const SimEventBase& event);

    std::vector<SimEventBase*> waiting;
    std::vector<Heard> heard;  // of ticks that may still be simulated again
};

}  // namespace vorlan::sim
