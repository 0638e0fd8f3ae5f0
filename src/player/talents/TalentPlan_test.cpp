/*
 * Tests the rules of TalentPlan on a small tree that forks after its first talent and joins again
 * at the last. Every test begins with an empty saved state and 8 tokens, which pay for all the
 * steps in the tree. Saving is played by passing the edited state back to Begin, and news from the
 * service by calling Update with an empty state.
 */
#include "player/talents/TalentPlan.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

using enum TalentTreeNodeStateType;

//   first - left  - last        two steps each
//         \ right /
struct TalentPlanTest : testing::Test {
    TalentTreeCharacterNodeManager tree;
    TalentPlan plan;

    TalentPlanTest() {
        // Links are given in one direction only, so the tests also rely on neighbours being found
        // from the other end.
        tree.Attack.Nodes = {
            Node("first", {"left", "right"}), Node("left", {"last"}), Node("right", {"last"}), Node("last", {})};
        plan.Begin(&tree, {}, 8);
    }
    static TalentTreeNodeDrawer Node(std::string guid, std::vector<std::string> next) {
        TalentTreeNodeDrawer node;
        node.Guid = std::move(guid);
        node.LinkedNodes = std::move(next);
        node.AttackUpgrades.resize(2);
        return node;
    }
    // Returns a reference into the tree and not a copy, since the plan compares addresses. An
    // unknown guid would dereference null.
    const TalentTreeNodeDrawer& At(std::string_view guid) const { return *tree.FindNode(guid); }
    // The second step is tried only if the first one succeeded.
    void ClaimAll(std::string_view guid) { EXPECT_TRUE(plan.Claim(At(guid)) && plan.Claim(At(guid))) << guid; }
};

TEST_F(TalentPlanTest, OpensTalentsOneAfterAnother) {
    EXPECT_EQ(plan.GetStateType(At("first")), CanClaim);
    EXPECT_EQ(plan.GetStateType(At("left")), CannotClaim);
    EXPECT_FALSE(plan.Claim(At("left")));
    EXPECT_TRUE(plan.Claim(At("first")));
    EXPECT_EQ(plan.GetStateType(At("left")), CannotClaim) << "half a talent opens nothing";
    EXPECT_TRUE(plan.Claim(At("first")));
    EXPECT_EQ(plan.GetStateType(At("first")), Claimed);
    EXPECT_EQ(plan.GetStateType(At("left")), CanClaim);
    EXPECT_EQ(plan.GetStateType(At("last")), CannotClaim);
}

TEST_F(TalentPlanTest, NeverClaimsBeyondTheLastStepOrTheLastToken) {
    ClaimAll("first");
    EXPECT_FALSE(plan.Claim(At("first")));
    // Drops the claims made so far; one token then pays for half of the first talent.
    plan.Begin(&tree, {}, 1);
    EXPECT_TRUE(plan.Claim(At("first")));
    EXPECT_EQ(plan.TokensLeft(), 0);
    EXPECT_FALSE(plan.Claim(At("first")));
}

TEST_F(TalentPlanTest, TakesBackWhatNothingHangsOn) {
    for (const char* talent : {"first", "left", "last"}) ClaimAll(talent);
    EXPECT_FALSE(plan.CanUnclaim(At("first")));
    EXPECT_FALSE(plan.CanUnclaim(At("left"))) << "the last one hangs on it";
    ClaimAll("right");
    // The last talent is still reached through the right one, so the left one is free to go.
    EXPECT_TRUE(plan.Unclaim(At("left"))) << "by now another way leads there";
    EXPECT_FALSE(plan.CanUnclaim(At("right")));
    // Three talents of 2 steps remain: 8 - 6 = 2.
    EXPECT_EQ(plan.TokensLeft(), 2);
}

TEST_F(TalentPlanTest, KeepsWhatIsApplied) {
    ClaimAll("first");
    // Both states are now equal, with the 2 steps of the first talent saved.
    plan.Begin(&tree, plan.Edited(), 8);
    EXPECT_FALSE(plan.HasChanges());
    EXPECT_FALSE(plan.CanUnclaim(At("first")));
    ClaimAll("left");
    // Goes back to what was saved, so the left talent loses both steps and the first keeps its
    // own.
    plan.Discard();
    EXPECT_EQ(plan.Edited().GetClaimedCount("left"), 0);
    EXPECT_EQ(plan.Edited().GetClaimedCount("first"), 2);
}

TEST_F(TalentPlanTest, OutlivesNewsThatItCanStillBePaidAfter) {
    ClaimAll("first");
    plan.Update({}, 9);  // the fighter has risen a level
    EXPECT_TRUE(plan.HasChanges());
    // The 2 planned steps are still paid for: 9 - 2 = 7.
    EXPECT_EQ(plan.TokensLeft(), 7);
    // Now 2 steps stand against 1 token, which is too little to keep the plan.
    plan.Update({}, 1);  // somebody has played with the same account elsewhere
    EXPECT_FALSE(plan.HasChanges());
    EXPECT_EQ(plan.TokensLeft(), 1);
}

}  // namespace
}  // namespace vorlan
