#include "sim/kernel/SimEventQueue.h"

#include "base/Log.h"

#include <algorithm>
#include <exception>

namespace vorlan::sim {

SimEventQueue::~SimEventQueue() {
    for (SimEventBase* event : waiting) event->Release();
}

void SimEventQueue::TakeFrom(SimFrameBase& frame) {
    for (Heard& entry : heard)
        if (entry.tick == frame.Number) entry.timesInThisRun = 0;

    const auto first = ptrdiff_t(waiting.size());
    for (SimEventBase* event = frame.TakeEvents(); event; event = event->Tail) waiting.push_back(event);
    std::reverse(waiting.begin() + first, waiting.end());
    const auto isRefused = [&](SimEventBase* event) {
        const bool isWanted = event->Synced() ? frame.IsVerified : IsNew(*event);
        if (!isWanted) event->Release();
        return !isWanted;
    };
    waiting.erase(std::remove_if(waiting.begin() + first, waiting.end(), isRefused), waiting.end());

    if (frame.IsVerified) std::erase_if(heard, [&](const Heard& entry) { return entry.tick <= frame.Number; });
}

// Two equal events of one tick are two events: a tick simulated again may repeat each of them once.
bool SimEventQueue::IsNew(const SimEventBase& event) {
    int32_t hash = event.GetHashCode();
    auto entry = std::ranges::find_if(heard,
        [&](const Heard& other) { return other.tick == event.Tick && other.id == event.Id() && other.hash == hash; });
    if (entry == heard.end()) {
        heard.push_back({event.Tick, event.Id(), hash, 1, 1});
        return true;
    }
    if (++entry->timesInThisRun <= entry->times) return false;
    entry->times = entry->timesInThisRun;
    return true;
}

void SimEventQueue::Deliver(SimGame* game) {
    // A subscriber may end the game or start another one, so take the list out first.
    std::vector<SimEventBase*> events;
    events.swap(waiting);
    for (SimEventBase* event : events) {
        try {
            event->Raise(game);
        } catch (const std::exception& error) {
            LogError("A handler of event {0} failed: {1}", event->Id(), error.what());
        }
        event->Release();
    }
    if (waiting.empty()) {
        events.clear();
        waiting.swap(events);  // keeps the memory
    }
}

}  // namespace vorlan::sim
