/*
 * Checks how a fighter asks for an edge, hangs from it and leaves it, with one edge beside the
 * right corner of a small block. A fighter is made ready in the air, calls RequestEdgeGrab and is
 * then put into Hang by the test. The edge names its holder and the fighter its edge, so both
 * sides are looked at after requests, changes of state and ticks.
 */
#include "sim/character/EdgeGrabs.h"

#include "sim/character/FighterArena.h"

namespace vorlan::sim {
namespace {

class EdgeGrabsTest : public FighterArena {
protected:
    void SetUp() override {
        // The block reaches from -5 to 5 with its top at height 0, so its right corner is (5, 0).
        StartOn({ArenaBox({0, -2}, {5, 2})});
        edge = frame->CreateEdgeGrab();
        edge->Transform2D.Position = {5.3_fp, -0.3_fp};
        edge->Fields.Size = {0.25_fp, 0.2_fp};
        edge->Fields.FaceDir = -1;
    }

    Character& Faller() {
        Character& fighter = AddFighterAt(5.6, -1);
        // Long enough since the last hold: the tests below expect 0.5 to be refused and 0.6 to do.
        fighter.CollisionInfo.edgeGrabTimer = 1;
        fighter.CharacterInfo.GeneralInfo.InvurnableCooldown = -1;
        return fighter;
    }

    Character& Hanger() {
        Character& fighter = Faller();
        EXPECT_TRUE(RequestEdgeGrab(fighter, *edge));
        Change(fighter, CharacterStateType::Hang);
        return fighter;
    }

    EdgeGrab* edge = nullptr;
};

TEST_F(EdgeGrabsTest, OnlyAFreeFallerWhoDoesntPointAwayMayGrab) {
    struct {
        const char* Name;
        double Timer;
        int Stick;
        PrimaryAnimState Primary;
        bool MayGrab;
    } cases[] = {
        {"neutral stick", 1, 0, PrimaryAnimState::None, true},
        {"towards the arena", 1, -1, PrimaryAnimState::None, true},
        {"away from it", 1, 1, PrimaryAnimState::None, false},
        {"half a second after letting go", 0.5, 0, PrimaryAnimState::None, false},
        {"while reeling", 1, 0, PrimaryAnimState::KnockBackLoop, false},
    };
    for (const auto& test : cases) {
        Character& fighter = Faller();
        fighter.CollisionInfo.edgeGrabTimer = Fixed::FromFloat(float(test.Timer));
        fighter.CharacterInfo.RawInput.Directional = {test.Stick, 0};
        fighter.CharacterInfo.PrimaryAnimState = test.Primary;
        EXPECT_EQ(RequestEdgeGrab(fighter, *edge), test.MayGrab) << test.Name;
        EXPECT_EQ(fighter.CharacterInfo.RequestAnimState == RequestAnimState::EdgeGrab, test.MayGrab) << test.Name;
    }
}

TEST_F(EdgeGrabsTest, HangsStillBesideTheCornerAndIsInvulnerableNowAndThen) {
    Character& fighter = Hanger();
    // The edge's inner upper corner is (5.05, -0.1). The grab offset puts the middle of the body
    // at (5.47, -0.9), and with a half width of 0.4 its side stays clear of the wall at 5.
    EXPECT_NEAR(X(fighter), 5.3 - 0.25 + 0.42, 0.001);
    EXPECT_NEAR(Y(fighter), -0.3 + 0.2 - 0.8, 0.001);
    EXPECT_EQ(fighter.CharacterInfo.GeneralInfo.InvurnableFrames, 30);
    FixedVector2 place = fighter.Transform2D.Position;
    for (int i = 0; i < 60; ++i) Advance(fighter);
    EXPECT_EQ(fighter.Transform2D.Position, place);

    Change(fighter, CharacterStateType::Jump);
    EXPECT_TRUE(edge->Fields.HangingCharacter.IsNone());
    EXPECT_FALSE(RequestEdgeGrab(fighter, *edge));
    fighter.CollisionInfo.edgeGrabTimer = 0.6_fp;
    // Cleared by hand, so that the 0 after the second hang shows that no new frames were given.
    fighter.CharacterInfo.GeneralInfo.InvurnableFrames = 0;
    EXPECT_TRUE(RequestEdgeGrab(fighter, *edge));
    Change(fighter, CharacterStateType::Hang);
    EXPECT_EQ(fighter.CharacterInfo.GeneralInfo.InvurnableFrames, 0);
}

TEST_F(EdgeGrabsTest, TheNextOnePushesTheHolderOff) {
    Character& first = Hanger();
    Character& second = Hanger();
    EXPECT_EQ(edge->Fields.HangingCharacter, second.EntityRef());
    EXPECT_EQ(first.CharacterInfo.RequestAnimState, RequestAnimState::Jump);
    // The first one leaves only now, which must not wipe out the newer holder.
    Change(first, CharacterStateType::Jump);
    EXPECT_EQ(edge->Fields.HangingCharacter, second.EntityRef());
}

TEST_F(EdgeGrabsTest, AGrabThatNeverCameDoesntHoldTheFallerInTheAir) {
    Character& fighter = Faller();
    ASSERT_TRUE(RequestEdgeGrab(fighter, *edge));
    Advance(fighter);
    EXPECT_EQ(fighter.CharacterInfo.GeneralInfo.Velocity, FixedVector2::Zero());
    // Another request replaces the grab before Hang was entered, so the next tick has to drop the
    // link and let the fighter fall.
    fighter.CharacterInfo.RequestAnimState = RequestAnimState::NormalAttack;
    Advance(fighter);
    EXPECT_LT(fighter.CharacterInfo.GeneralInfo.Velocity.Y, Fixed(0));
    EXPECT_TRUE(fighter.Fields.LinkedEdgeGrab.IsNone());
}

}  // namespace
}  // namespace vorlan::sim
