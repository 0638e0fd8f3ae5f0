/*
 * Checks which state a chest slot gets from its end time, the present time and whether another
 * chest is unlocking.
 */
#include "player/store/ChestSlots.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

using namespace std::chrono_literals;

TEST(ChestSlots, OneChestAtATimeIsUnlocked) {
    const UtcTime now = *ParseTime("2026-01-01T12:00:00Z");
    const ChestSlot locked{"a", 0, ""}, running{"b", 1, "2026-01-01T12:15:00Z"}, broken{"c", 2, "soon"};
    EXPECT_EQ(StateOf(locked, false, now), ChestSlotState::Locked);
    EXPECT_EQ(StateOf(locked, true, now), ChestSlotState::LockedCannotUnlock);
    // "soon" can't be read as a time, so the slot counts as not started.
    EXPECT_EQ(StateOf(broken, false, now), ChestSlotState::Locked);
    EXPECT_EQ(StateOf(running, true, now), ChestSlotState::Opening);
    // At exactly 12:15 the end is no longer later than now.
    EXPECT_EQ(StateOf(running, false, now + 15min), ChestSlotState::Ready);
    EXPECT_FALSE(CanOpenAnyChestNow({{locked, running}}, now));
    EXPECT_TRUE(CanOpenAnyChestNow({{locked, running}}, now + 15min));
    EXPECT_FALSE(CanOpenAnyChestNow({{locked}}, now));
}

}  // namespace
}  // namespace vorlan
