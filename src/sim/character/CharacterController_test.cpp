/*
 * Puts fighters into small arenas of boxes and polygons, drives them tick by tick and checks where
 * they end, how fast they are and what they touch. Boxes are given by centre and half size, so the
 * expected places follow from the face of a box and half the body. Settle lets a fighter come to
 * rest first, as the grounded flag comes only from a sweep. The last test replaces chosen cases by
 * a long random run that looks for bodies inside solid ground.
 */
#include "sim/character/FighterArena.h"
#include "sim/character/Holds.h"
#include "sim/character/RayCastController.h"
#include "sim/character/TransformSpawnHelper.h"
#include "sim/kernel/SimPhysics2D.h"

#include <cmath>
#include <random>

namespace vorlan::sim {
namespace {

// Used as stick positions; None is a stick at rest.
constexpr FixedVector2 Left{-1, 0}, Right{1, 0}, Down{0, -1}, None{0, 0};

// A floor with its top at 0, from -10 to 10.
SimStaticCollider Floor() { return ArenaBox({0, -2}, {10, 2}); }

using CharacterControllerTest = FighterArena;

// The place at rest is compared exactly, without a tolerance: a drift of one smallest unit per
// tick would add up and must not occur.
TEST_F(CharacterControllerTest, StandsStillExactlyOnTheFloorAndRunsAtFullSpeedAtOnce) {
    StartOn({Floor()});
    Character& fighter = AddFighterAt(0, 1.5);
    Settle(fighter);
    Advance(fighter);
    FixedVector2 rest = fighter.Transform2D.Position;
    // Half the body's height above the floor's top at 0.
    EXPECT_EQ(rest.Y, 0.9_fp);
    for (int i = 0; i < 100; ++i) Advance(fighter);
    EXPECT_EQ(fighter.Transform2D.Position, rest);

    for (int tick = 1; tick <= 30; ++tick) {
        Advance(fighter, Right);
        // There is no run-up: after n ticks the way is n full steps at speed 7, so one slower tick
        // would show.
        ASSERT_NEAR(X(fighter), 7 * Tick * tick, Close) << tick;
        ASSERT_EQ(fighter.Transform2D.Position.Y, rest.Y);
    }
    Fixed stopped = fighter.Transform2D.Position.X;
    // With the stick released the whole speed is gone within the same tick, so the place doesn't
    // change at all.
    Advance(fighter);
    EXPECT_EQ(fighter.Transform2D.Position.X, stopped);
}

// Follows the use of an air jump through its record: free before, used up after the jump, and free
// again once the floor is touched.
TEST_F(CharacterControllerTest, AnAirJumpCountsOnceAndLandingGivesItBack) {
    StartOn({Floor()});
    Character& fighter = AddFighterAt(0, 3);
    const CharacterData& data = *fighter.Fields.CharacterData();
    Advance(fighter);
    ASSERT_TRUE(data.CanExecuteStateInAir(fighter, AirStateExecutionType::JumpAir));
    Enter(fighter, CharacterStateType::JumpAir);
    for (int i = 0; i < 3; ++i) Advance(fighter);
    // The square root of 2gh for a jump height of 2.8, as SetAndCalculateAirValues works out
    // AirJumpVelocity.
    EXPECT_NEAR(fighter.CharacterInfo.GeneralInfo.Velocity.Y.ToDouble(), std::sqrt(2 * Gravity * 2.8), 0.05);
    EXPECT_FALSE(data.CanExecuteStateInAir(fighter, AirStateExecutionType::JumpAir));
    // Landing is what clears the record, in HandleCollisionLogic.
    Settle(fighter);
    EXPECT_TRUE(data.CanExecuteStateInAir(fighter, AirStateExecutionType::JumpAir));
}

TEST_F(CharacterControllerTest, APlatformCarriesFromAboveLetsThroughFromBelowAndDropsWhoPressesDown) {
    // The platform reaches from 1.9 to 2.1, above the head of a fighter who stands on the floor.
    StartOn({Floor(), ArenaBox({0, 2}, {2, 0.1_fp}, SimLayer::Platform)});
    Character& fighter = AddFighterAt(0, 0.9);
    Settle(fighter);
    Enter(fighter, CharacterStateType::Jump);
    double highest = 0;
    for (int i = 0; i < 70; ++i) {
        Advance(fighter, None, true);
        highest = std::max(highest, Y(fighter));
    }
    // Standing on the platform puts the centre at 2.1 + 0.9 = 3, so more than 3.5 shows that he
    // passed through it from below and well beyond.
    EXPECT_GT(highest, 3.5);
    EXPECT_NEAR(Y(fighter), 2.1 + HalfHeight, Close);

    // Leaves the jump first, so that only the stick can explain the drop.
    Enter(fighter, CharacterStateType::None);
    Advance(fighter, Down);
    // A single tick of pressing down has to be enough; the ticks after it run with the stick at
    // rest and must not catch him again.
    EXPECT_FALSE(fighter.CollisionInfo.below);
    for (int i = 0; i < 60; ++i) Advance(fighter);
    EXPECT_NEAR(Y(fighter), HalfHeight, Close);
}

TEST_F(CharacterControllerTest, AWallStopsTheBodyAtItsFace) {
    // The wall's centre is at 4 and its half width 1, so its face is at 3.
    StartOn({Floor(), ArenaBox({4, 2}, {1, 4})});
    Character& fighter = AddFighterAt(0, 0.9);
    Settle(fighter);
    for (int i = 0; i < 60; ++i) Advance(fighter, Right);
    EXPECT_NEAR(X(fighter), 3 - HalfWidth, 0.001);
    EXPECT_TRUE(fighter.CollisionInfo.right);
    // Speed is worked back from the way made, so pushing against a wall for many ticks stores
    // none.
    EXPECT_EQ(fighter.CharacterInfo.GeneralInfo.Velocity.X, Fixed(0));
    Advance(fighter, Left);
    // Leaving takes a full step in the first tick: the wall doesn't hold on to him.
    EXPECT_NEAR(X(fighter), 3 - HalfWidth - 7 * Tick, Close);
}

// A ramp of 30 degrees up and one down, with a flat top.
TEST_F(CharacterControllerTest, ASlopeIsWalkedUpAndDownWithoutLeavingTheGround) {
    // The way up is 4 units long, from 1 to 5, which makes the top about 2.31 high. The way down
    // from 6 to 9 has only 3 units for the same height and is steeper.
    double rise = std::tan(M_PI / 6) * 4;
    Fixed top = Fixed::FromFloat(float(rise));
    StartOn({Floor(), ArenaPolygon({{1, 0}, {9, 0}, {9, -1}, {1, -1}}),
        ArenaPolygon({{1, 0}, {9, 0}, {6, top}, {5, top}})});
    // Height of the ramp at x. At 3 the way up gives 2 * 2.31 / 4, about 1.15, and the way down
    // far more, so the smaller one counts. Beyond the feet the clamp gives the floor's 0.
    auto heightAt = [&](double x) {
        double up = (x - 1) * rise / 4, down = (9 - x) * rise / 3;
        return std::clamp(std::min(up, down), 0.0, rise);
    };
    Character& fighter = AddFighterAt(0, 0.9);
    Settle(fighter);
    for (FixedVector2 stick : {Right, Left}) {
        for (int i = 0; i < 80; ++i) {
            Advance(fighter, stick);
            double x = X(fighter), feet = Y(fighter) - HalfHeight;
            // A box on a slope rests on whichever lower corner has the higher ground under it.
            double ground = std::max(heightAt(x - HalfWidth), heightAt(x + HalfWidth));
            // While the body is above any part of the flat top, that carries it, even if both
            // corners are already past its ends.
            if (x - HalfWidth < 6 && x + HalfWidth > 5) ground = rise;
            ASSERT_TRUE(fighter.CollisionInfo.below) << x;
            ASSERT_NEAR(feet, ground, 0.12) << x;
        }
    }
}

// Rarely does somebody come down so that his way ends exactly where the slope begins.
TEST_F(CharacterControllerTest, WhoFallsOntoTheFootOfASlopeWalksUpAndNotIntoIt) {
    // The slope starts at x 5 and rises 1 unit over 3.
    StartOn({Floor(), ArenaPolygon({{5, -3}, {8, -3}, {8, 1}, {5, 0}})});
    Character& fighter = AddFighterAt(0, 0.924);
    // A copy to start each run from, so that no contact or speed of one run gets into the next.
    const auto start = std::make_unique<Character>(fighter);
    for (int i = 0; i < 4'000; ++i) {
        fighter = *start;
        // Moves the start by the smallest step a Fixed has, 1/65536. The 4000 runs cover only
        // about 0.06 units, but leave out no position between.
        fighter.Transform2D.Position.X.raw = (4.6_fp).raw + i;
        fighter.CharacterInfo.GeneralInfo.Velocity = {6, -5};
        for (int tick = 0; tick < 4; ++tick) Advance(fighter, Right);
        const double front = X(fighter) + HalfWidth;
        // The front corner must be above the slope, with 0.05 to spare. At a front of 5.3 the
        // slope is 0.1 high, so feet above 0.05 pass.
        ASSERT_GT(Y(fighter) - HalfHeight, (front - 5) / 3 - 0.05) << "from " << 4.6 + i / 65536.;
    }
}

TEST_F(CharacterControllerTest, WalkingOffALedgeFallsButOntoNobodysHead) {
    StartOn({ArenaBox({-5, -2}, {5, 2}), ArenaBox({5, -4}, {5, 2})});  // two units down at 0
    // Stands on the lower floor with his head at -0.2, just below the edge the walker comes over.
    Character& below = AddFighterAt(0.9, -1.1);
    Settle(below);
    Character& walker = AddFighterAt(-1, 0.9);
    Settle(walker);
    while (walker.CollisionInfo.below) Advance(walker, Right);
    EXPECT_GT(X(walker) - HalfWidth, -0.025);  // the outermost ray stands a little inside the body
    // In the tick that loses the ground the walker still has the floor speed of -2, so he is one
    // tick of it lower; gravity starts with the next.
    EXPECT_NEAR(Y(walker), HalfHeight - 2 * Tick, 0.01);
}

TEST_F(CharacterControllerTest, CharactersOnTheGroundDontWalkThroughEachOther) {
    StartOn({Floor()});
    Character& one = AddFighterAt(-1, 0.9);
    Character& two = AddFighterAt(1, 0.9);
    Settle(one);
    Settle(two);
    for (int i = 0; i < 60; ++i) {
        // Moves first, so his own contacts are fresh when the other one runs into him.
        Advance(two);
        Advance(one, Right);
    }
    // Body touches body: the centres stay two half widths apart.
    EXPECT_NEAR(X(one), 1 - 2 * HalfWidth, 0.001);
    EXPECT_EQ(one.CollisionInfo.horizontalLayer, SimLayer::Character);
}

TEST_F(CharacterControllerTest, AHitSendsTheCharacterFlyingAndTheFloorThrowsItBack) {
    StartOn({Floor()});
    Character& fighter = AddFighterAt(0, 0.9);
    Settle(fighter);
    fighter.CharacterInfo.PrimaryAnimState = PrimaryAnimState::KnockbackStart;
    // Stun covers the tick below and the 59 of the loop, after which the flight has to be over.
    fighter.CharacterInfo.StunnedInfo.StunnedFrames = 60;
    fighter.CharacterInfo.KnockbackInfo.Power = 10;
    fighter.CharacterInfo.KnockbackInfo.AttackDegree = 315;  // into the ground
    // Mirrors the angle, so that 315 degrees point down and to the left.
    fighter.CharacterInfo.KnockbackInfo.Direction = -1;
    Advance(fighter);
    FixedVector2 velocity = fighter.CharacterInfo.GeneralInfo.Velocity;
    EXPECT_NEAR(velocity.X.ToDouble(), -8 * std::sqrt(0.5), 0.01);
    // The upward sign shows that the bounce took place within the very first tick, and the speed
    // is down from 10 to 8.
    EXPECT_NEAR(velocity.Y.ToDouble(), 8 * std::sqrt(0.5), 0.01);

    for (int i = 0; i < 59; ++i) {
        Advance(fighter);
        ASSERT_GE(Y(fighter), HalfHeight - 0.001);
    }
    EXPECT_EQ(fighter.CharacterInfo.PrimaryAnimState, PrimaryAnimState::None);
}

TEST_F(CharacterControllerTest, PlanningAMoveLeavesTheCharacterAsItWas) {
    StartOn({Floor()});
    Character& fighter = AddFighterAt(0, 0.9);
    Settle(fighter);
    Enter(fighter, CharacterStateType::Jump);
    for (int i = 0; i < 4; ++i) Advance(fighter, None, true);
    auto before = std::make_unique<Character>(fighter);
    // The ticks before passed true and this input is all defaults, so the hop flag is among the
    // things a prediction could change.
    Input letGo{};
    FixedVector2 last{};
    FixedVector2 way = CharacterController::PredictVelocity(*frame, fighter, letGo, Right, None, true, 20, last);
    EXPECT_GT(way.X, Fixed(0));
    // Compares all bytes, so a field added to Character later is covered as well.
    EXPECT_EQ(std::memcmp(before.get(), &fighter, sizeof(Character)), 0);
}

TEST_F(CharacterControllerTest, WhoIsHeldPushedOrGrowsStaysOutOfWalls) {
    StartOn({Floor(), ArenaBox({4, 2}, {1, 4})});
    Character& holder = AddFighterAt(2.5, 0.9);
    Character& held = AddFighterAt(0, 0.9);
    // A hold is linked from both sides, and the test has to set both links itself.
    holder.Fields.GrabbingCharacter = held.EntityRef();
    held.Fields.GrabbedByCharacter = holder.EntityRef();
    held.CharacterInfo.KnockbackInfo.Direction = 1;
    // From the holder at 2.5 this leads to 3.4, inside the wall that begins at 3, so the held one
    // has to stop at its face.
    held.CharacterInfo.KnockbackInfo.HoldOffset = {0.9_fp, 0};
    ExecuteGrabLogic(*frame, held);
    EXPECT_NEAR(X(held), 3 - HalfWidth, 0.001);

    held.CharacterInfo.GrabInfo.GrabbedFrames = LongestGrab;  // the two are pushed apart, one of them into the wall
    ExecuteGrabLogic(*frame, held);
    // The holder has free space behind him and gets the whole push, while the held one can't go
    // any further.
    EXPECT_NEAR(X(holder), 2.5 - 0.65, 0.001);
    EXPECT_NEAR(X(held), 3 - HalfWidth, 0.001);
    EXPECT_NEAR(Y(held), HalfHeight + 0.25, 0.001);

    // A body grown to a half width of 1 must have its centre at 3 - 1 = 2.
    RayCastController::MakeRoom(*frame, held.Transform2D.Position, {1, 0.9_fp});
    EXPECT_NEAR(X(held), 2, 0.001);
}

TEST_F(CharacterControllerTest, ATeleportThatFindsNoGroundEndsInNone) {
    StartOn({Floor()});
    // The floor's underside is at -4 and the head at -4.1, so the offset of 1 upwards would end
    // inside the floor.
    Character& fighter = AddFighterAt(-9, -5);  // right below the floor, and facing away from it
    fighter.CollisionInfo.faceDir = -1;
    TransformPosition ahead{.Offset = {0, 1}};
    ahead.OnLayer = {SimLayerMask::Of({SimLayer::Ground}), 4, 2, 6};
    TransformSpawnHelper::TeleportACharacter(*frame, fighter, ahead);
    // The centre may be at -4 - 0.9 at most, or the head would be in the floor.
    EXPECT_LE(fighter.Transform2D.Position.Y.ToFloat(), -4.9 + Close);
}

// Solid ground of every kind, and fighters that do anything at any time.
TEST_F(CharacterControllerTest, NoBodyEndsInsideSolidGround) {
    // A closed room from -12 to 12 and from 0 to 14, with a block on the floor, one in the air, a
    // platform and a ramp up to the right wall.
    std::vector<SimStaticCollider> colliders = {ArenaBox({0, -3}, {12, 3}), ArenaBox({-13, 5}, {1, 12}),
        ArenaBox({13, 5}, {1, 12}), ArenaBox({0, 15}, {14, 1}), ArenaBox({-7, 1}, {1.5_fp, 1}),
        ArenaBox({4, 5}, {1, 1}), ArenaBox({-3, 3}, {2, 0.1_fp}, SimLayer::Platform),
        ArenaPolygon({{6, 0}, {12, 0}, {12, 3}})};
    StartOn(colliders);
    // A fixed seed, so that a failure comes back on the same tick.
    std::mt19937 random(5);
    auto draw = [&](int count) { return int(random() % uint32_t(count)); };
    std::vector<Character*> fighters;
    for (int i = 0; i < 4; ++i) fighters.push_back(&AddFighterAt(-10 + 4 * i, 8));
    std::array<Input, 4> inputs{};

    for (int tick = 0; tick < 250'000; ++tick) {
        for (size_t i = 0; i < fighters.size(); ++i) {
            Character& fighter = *fighters[i];
            CharacterInfo& info = fighter.CharacterInfo;
            // A stick is kept for 8 ticks on average, long enough to run into something.
            if (draw(8) == 0) inputs[i].Directional = {draw(3) - 1, draw(3) - 1};
            if (draw(20) == 0) {
                constexpr CharacterStateType states[] = {CharacterStateType::None, CharacterStateType::Jump,
                    CharacterStateType::JumpAir, CharacterStateType::DodgeAir};
                // Entered without asking whether the state is allowed now, so that odd transitions
                // are tried too.
                Enter(fighter, states[draw(4)]);
            }
            if (draw(200) == 0) {
                info.PrimaryAnimState = PrimaryAnimState::KnockbackStart;
                // May be 0, which gives a knock whose stun is over at once.
                info.StunnedInfo.StunnedFrames = draw(60);
                info.KnockbackInfo.Applied = false;
                info.KnockbackInfo.Power = draw(40);
                info.KnockbackInfo.AttackDegree = draw(360);
                info.KnockbackInfo.Direction = draw(2) * 2 - 1;
            }
            FixedVector2 before = fighter.Transform2D.Position;
            Advance(fighter, inputs[i].Directional, draw(2) == 0);

            ASSERT_LT(std::abs(X(fighter)), 12) << "left the arena on tick " << tick;
            // The same as a height between 0 and 14.
            ASSERT_LT(std::abs(Y(fighter) - 7), 7) << "left the arena on tick " << tick;
            SimShapeConfig core = fighter.DynamicBody.Shape;
            // A little smaller than the body, so that touching a wall or rounding at a slope
            // doesn't count as being inside.
            core.BoxExtents -= FixedVector2{0.03_fp, 0.03_fp};
            // Platforms are left out, since a body may pass through them on its way up.
            for (const SimStaticCollider& collider : frame->Map()->StaticColliders)
                if (collider.Layer == SimLayer::Ground)
                    ASSERT_FALSE(SimPhysics2D::Overlap(fighter.Transform2D.Position, core, collider))
                        << "tick " << tick << ", from " << before.X.ToDouble() << ", " << before.Y.ToDouble() << " to "
                        << X(fighter) << ", " << Y(fighter) << ", state "
                        << EnumName(fighter.CharacterState.CurrentState()->StateType) << ", stun "
                        << info.StunnedInfo.StunnedFrames;
        }
    }
}

}  // namespace
}  // namespace vorlan::sim
