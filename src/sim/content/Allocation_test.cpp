/*
 * Counts the calls of the global operator new and expects none in the 4500 ticks of a second
 * match, after a first one has run in the same process. Both matches step two frames in turn: one
 * is copied into the other, which is simulated, reset and swapped in as the source of the next
 * tick.
 */
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimAssetDB.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <new>

long allocations = 0;

// The standard array form calls this one by default, so arrays are counted too.
void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace vorlan::sim {
namespace {

TEST(Allocation, TicksOfARunningMatchNeedNone) {
    SimAssetDB::Init(LoadContent(VORLAN_CONTENT));
    MatchRequest request;
    request.Bots = {"Spartacus:hard", "Thor:hard", "Anubis:hard", "Cupid:hard"};
    auto newFrame = PrepareMatch(request).FrameMaker();
    int ticksThatAllocate = 0, lastOne = 0;
    for (bool isPoolFilled : {false, true}) {  // the first match brings one event of each kind at a time
        auto frame = newFrame(), next = newFrame();
        frame->Start();
        for (int tick = 1; tick <= 4500; ++tick) {
            SimTickInput input{.Tick = tick};
            // Taken before the copy, so that copying and resetting count as well as simulating.
            const long before = allocations;
            next->CopyFrom(*frame);
            next->Simulate(input, true);
            next->Reset();
            std::swap(frame, next);
            if (!isPoolFilled || allocations == before) continue;
            ++ticksThatAllocate;
            lastOne = tick;
        }
    }
    EXPECT_EQ(ticksThatAllocate, 0) << "the last one was " << lastOne;
    SimAssetDB::Dispose();
}

}  // namespace
}  // namespace vorlan::sim
