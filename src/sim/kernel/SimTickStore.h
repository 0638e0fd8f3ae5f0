#pragma once

#include "sim/kernel/SimTickInput.h"

#include <deque>
#include <memory>

namespace vorlan::sim {

// Closed ticks as their match keeps them. Whoever gets them may read them on any thread; only there it costs something.
class SimTickRange {
public:
    std::vector<std::shared_ptr<const std::vector<uint8_t>>> Packs;  // the outermost may hold some more
    std::vector<SimTickInput> Newest;                                // which are in no pack yet
    int32_t After = 0, UpTo = 0;

    std::vector<SimTickInput> TakeNext();  // some, one after the other; none at the end

private:
    size_t takenPacks = 0;
};

// All closed ticks of a match, packed but for those of the last second.
class SimTickStore {
public:
    explicit SimTickStore(int32_t after = 0) : start(after), last(after) {}  // the tick at which a match goes on

    void Add(SimTickInput tick);
    int32_t Last() const { return last; }  // where it starts while there is none
    int32_t FirstOfLastMinute() const;

    // All after `after` up to `upTo`.
    std::vector<SimTickInput> Read(int32_t after, int32_t upTo) const;
    SimTickRange Range(int32_t after, int32_t upTo) const;
    SimTickRange Next(int32_t after) const;  // as many as fit into a message: whole packs, as long as there are any
    void Forget(int32_t upTo);               // and keep no more than a pack of those

private:
    int32_t start, last;
    int32_t forgottenPacks = 0;
    std::deque<std::shared_ptr<const std::vector<uint8_t>>> packs;  // that follow those
    std::vector<SimTickInput> newest;  // of the last second, which everybody asks for again and again
};

}  // namespace vorlan::sim
