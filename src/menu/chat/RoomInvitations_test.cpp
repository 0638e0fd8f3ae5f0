/*
 * Takes two friends through being invited, expected, removed and given up, and checks who is still
 * awaited.
 */
#include "menu/chat/RoomInvitations.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(RoomInvitations, NobodyHasToWaitForWhoeverIsOnHisWay) {
    const ExpectedPlayer ben{"b", "Ben", 1}, cid{"c", "Cid", 2};
    RoomInvitations invitations;
    invitations.Add("b", "Ben");
    // Being on his way replaces Ben's invitation instead of joining it, so there are 2 and not 3.
    invitations.Expect({ben, cid});
    EXPECT_EQ(invitations.AwaitedCount(), 2) << "he is asked no more";
    invitations.Remove("b");
    invitations.Expect({ben});
    EXPECT_EQ(invitations.AwaitedCount(), 0) << "the others change nothing about it";
    invitations.Expect({});
    invitations.Expect({ben});  // from another match
    EXPECT_TRUE(invitations.IsOnHisWay("b"));
    // 60 seconds are below the limit of 90; the 120 after the second call are above it.
    invitations.Wait(60);
    EXPECT_EQ(invitations.AwaitedCount(), 1) << "he may have much to read";
    invitations.Wait(60);
    EXPECT_EQ(invitations.AwaitedCount(), 0) << "he may have gone away from his machine";
}

}  // namespace
}  // namespace vorlan
