/*
 * Checks how the cooldown list behaves when full and after a removal, and which corners win when
 * distances are equal.
 */
#include "sim/records/CollisionInfo.h"
#include "sim/records/ControllerInfo.h"

#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

TEST(CollisionInfo, AFullCooldownListRefusesAndARemovedEntryClosesTheGap) {
    CollisionInfo info{};
    // Fills all ten slots, with a tick of 100 plus the type so that entries can be told apart once
    // they move.
    for (int type = 1; type <= 10; ++type)
        ASSERT_TRUE(info.AddCooldownExecution({CooldownExecutionType(type), 0, 100 + type}));
    EXPECT_FALSE(info.AddCooldownExecution({CooldownExecutionType::AirUp, 0, 0}));

    info.RemoveCooldownExecution(CooldownExecutionType::DodgeAir);
    // The second removal finds nothing and must leave the count at 9.
    info.RemoveCooldownExecution(CooldownExecutionType::DodgeAir);
    EXPECT_EQ(info.CooldownExecutionsCount, 9);
    EXPECT_EQ(info.CooldownExecutions[0].ExecutionType, CooldownExecutionType::JumpAir);
    // Type 10 has moved from slot 9 to slot 8.
    EXPECT_EQ(info.CooldownExecutions[8].FrameExecuted, 110);
    EXPECT_EQ(info.CooldownExecutions[9].FrameExecuted, 0);
    EXPECT_EQ(info.GetCooldownExecution(CooldownExecutionType::DodgeAir), nullptr);
}

TEST(BoxCorners, TheShortestDistanceKeepsTheFirstOfEqualPairs) {
    BoxCorners box{{-1, 1}, {-1, -1}, {1, 1}, {1, -1}};
    // The same box moved right by 5: x = 1 and x = 4 lie 3 apart at the top and at the bottom, and
    // the top pair is met first.
    BoxCorners shifted{{4, 1}, {4, -1}, {6, 1}, {6, -1}};
    BoxCornersResult apart = CalculateShortestDistance(box, shifted);
    EXPECT_EQ(apart.Distance, Fixed(3));
    EXPECT_EQ(apart.PointOne, (FixedVector2{1, 1}));
    EXPECT_EQ(apart.PointTwo, (FixedVector2{4, 1}));

    BoxCornersResult same = CalculateShortestDistance(box, box);
    EXPECT_EQ(same.Distance, Fixed(0));
    EXPECT_EQ(same.PointOne, box.TopLeft);
}

}  // namespace
}  // namespace vorlan::sim
