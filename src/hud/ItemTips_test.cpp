/*
 * Moves one item from out of reach to beside a standing fighter and then into his hands, and
 * checks what FindItemAtHand makes of it.
 */
#include "hud/ItemTips.h"

#include "sim/character/FighterArena.h"

namespace vorlan {
namespace {

using ItemTipsTest = sim::FighterArena;

TEST_F(ItemTipsTest, SpeakOfWhatThePlayerCanReachOrUse) {
    Start();
    sim::Character& player = AddFighter(0, 0);
    player.CollisionInfo.below = true;
    sim::Item& item = *frame->CreateItem();
    // Reach is 1.3 on each axis, so 4 is too far and the 1 below is near enough.
    item.Transform2D.Position = {4, 0};
    EXPECT_FALSE(FindItemAtHand(*frame, player).item);
    item.Transform2D.Position = {1, 0};
    EXPECT_EQ(FindItemAtHand(*frame, player).item, &item);
    EXPECT_FALSE(FindItemAtHand(*frame, player).isHeld);

    player.CharacterItemInfo.LinkedHoldingItem = item.EntityRef();
    item.Fields.State = sim::ItemState::Hold;
    EXPECT_TRUE(FindItemAtHand(*frame, player).item);
    EXPECT_TRUE(FindItemAtHand(*frame, player).isHeld);
    // The item is still linked, so it is neither offered for use nor found again as one to take
    // up.
    item.Fields.State = sim::ItemState::Activated;  // as a heart is at once
    EXPECT_FALSE(FindItemAtHand(*frame, player).item);
}

}  // namespace
}  // namespace vorlan
