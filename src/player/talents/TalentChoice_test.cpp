/*
 * Tests the rules of TalentChoice on four talents in a diamond, where the last one can be reached
 * by two ways. The fixture starts each test with nothing applied and 8 tokens, just enough for the
 * 4 talents of 2 steps. Tests that need another starting point call Begin again on the same tree.
 */
#include "player/talents/TalentChoice.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

using enum TalentTreeNodeStateType;

//   first - left  - last        two steps each
//         \ right /
struct TalentChoiceTest : testing::Test {
    TalentTreeCharacterNodeManager tree;
    TalentChoice choice;

    TalentChoiceTest() {
        // The order matters: the talent at the front is the one that needs no neighbour.
        tree.Attack.Nodes = {
            Node("first", {"left", "right"}), Node("left", {"last"}), Node("right", {"last"}), Node("last", {})};
        choice.Begin(&tree, {}, 8);
    }
    static TalentTreeNodeDrawer Node(std::string guid, std::vector<std::string> next) {
        TalentTreeNodeDrawer node;
        node.Guid = std::move(guid);
        node.LinkedNodes = std::move(next);
        // The two entries are what gives the talent its two steps.
        node.AttackUpgrades.resize(2);
        return node;
    }
    // Hands out the object inside the tree, because the choice recognises the first talent by its
    // address. The guid must be one of the four, as the result of FindNode is dereferenced.
    const TalentTreeNodeDrawer& At(std::string_view guid) const { return *tree.FindNode(guid); }
    void ClaimAll(std::string_view guid) { EXPECT_TRUE(choice.Claim(At(guid)) && choice.Claim(At(guid))) << guid; }
};

TEST_F(TalentChoiceTest, OpensTalentsOneAfterAnother) {
    EXPECT_EQ(choice.GetStateType(At("first")), CanClaim);
    EXPECT_EQ(choice.GetStateType(At("left")), CannotClaim);
    EXPECT_FALSE(choice.Claim(At("left")));
    EXPECT_TRUE(choice.Claim(At("first")));
    EXPECT_EQ(choice.GetStateType(At("left")), CannotClaim) << "half a talent opens nothing";
    EXPECT_TRUE(choice.Claim(At("first")));
    EXPECT_EQ(choice.GetStateType(At("first")), Claimed);
    EXPECT_EQ(choice.GetStateType(At("left")), CanClaim);
    EXPECT_EQ(choice.GetStateType(At("last")), CannotClaim);
}

TEST_F(TalentChoiceTest, NeverClaimsBeyondTheLastStepOrTheLastToken) {
    ClaimAll("first");
    EXPECT_FALSE(choice.Claim(At("first")));
    // Starts afresh with a single token, so that tokens run out before the steps do.
    choice.Begin(&tree, {}, 1);
    EXPECT_TRUE(choice.Claim(At("first")));
    EXPECT_EQ(choice.TokensLeft(), 0);
    EXPECT_FALSE(choice.Claim(At("first")));
}

TEST_F(TalentChoiceTest, TakesBackWhatNothingHangsOn) {
    for (const char* talent : {"first", "left", "last"}) ClaimAll(talent);
    EXPECT_FALSE(choice.CanUnclaim(At("first")));
    EXPECT_FALSE(choice.CanUnclaim(At("left"))) << "the last one hangs on it";
    // Spends the last 2 of the 8 tokens and opens the second way to the last talent.
    ClaimAll("right");
    EXPECT_TRUE(choice.Unclaim(At("left"))) << "by now another way leads there";
    EXPECT_FALSE(choice.CanUnclaim(At("right")));
    EXPECT_EQ(choice.TokensLeft(), 2);
}

TEST_F(TalentChoiceTest, KeepsWhatIsApplied) {
    ClaimAll("first");
    choice.Claim(At("left"));
    // Makes the 3 chosen steps the applied ones: two of the first talent, one of the left.
    choice.Begin(&tree, choice.Claimed(), 8);
    EXPECT_FALSE(choice.HasChanges());
    EXPECT_FALSE(choice.CanUnclaim(At("first")));
    choice.Claim(At("left"));
    // Takes back just the second step, as the first is applied by now.
    EXPECT_TRUE(choice.Unclaim(At("left")));
    EXPECT_EQ(choice.Claimed().GetClaimedCount("left"), 1);
    choice.Claim(At("right"));
    choice.Discard();
    // The step on the right is gone, and 8 - 3 applied steps leave 5.
    EXPECT_EQ(choice.TokensLeft(), 5);
}

TEST_F(TalentChoiceTest, OutlivesNewsThatItCanStillBePaidAfter) {
    ClaimAll("first");
    choice.Update({}, 9);  // the fighter has risen a level
    EXPECT_TRUE(choice.HasChanges());
    EXPECT_EQ(choice.TokensLeft(), 7);
    // The 2 chosen steps cost more than the 1 token, so the choice falls back to the empty applied
    // state.
    choice.Update({}, 1);  // somebody has played with the same account elsewhere
    EXPECT_FALSE(choice.HasChanges());
    EXPECT_EQ(choice.TokensLeft(), 1);
}

}  // namespace
}  // namespace vorlan
