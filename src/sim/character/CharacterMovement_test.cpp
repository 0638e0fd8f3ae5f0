/*
 * Predicts a fighter's path with a small model in doubles and compares it with the simulation
 * after each tick. A test takes the starting place and speed from the fighter with WayOf and hands
 * Follow a function that sets the model's speed. Follow advances the fighter, then the model, and
 * checks both coordinates. The test of two climbers compares heights with the ground's formula
 * instead.
 */
#include "sim/character/CharacterMovement.h"

#include "sim/character/EdgeGrabs.h"
#include "sim/character/FighterArena.h"

#include <cmath>
#include <functional>

namespace vorlan::sim {
namespace {

// A speed of sqrt(2 * gravity * height) just reaches that height: with gravity 26, a 3.2 jump
// takes off at about 12.9, a 1.5 hop at 8.83 and a 2.8 air jump at 12.07.
const double JumpSpeed = std::sqrt(2 * 26 * 3.2), HopSpeed = std::sqrt(2 * 26 * 1.5),
             AirJumpSpeed = std::sqrt(2 * 26 * 2.8);

// Each tick of a fighter's way, worked out by hand and held against the fighter.
class CharacterMovementTest : public FighterArena {
protected:
    struct Way {
        double X = 0, Y = 0, SpeedX = 0, SpeedY = 0;

        void Fall() { SpeedY = std::max(SpeedY - Gravity * Tick, -14.0); }
        // A gap smaller than one tick's change is closed exactly, so the speed settles on its
        // target instead of swinging around it.
        void Drift(double speed, double change) { SpeedX += std::clamp(speed - SpeedX, -change * Tick, change * Tick); }
        void Move() {
            Move(X, SpeedX);
            Move(Y, SpeedY);
            if (Y < HalfHeight) Y = HalfHeight, SpeedY = 0;
        }

    private:
        // What a tick could move is the speed that the next one changes, both rounded as the simulation does it.
        static void Move(double& place, double& speed) {
            // floor rounds a move to the left or down away from zero, so equal speeds in opposite
            // directions can differ by one 65536th; trunc then cuts the speed towards zero.
            const double move = std::floor(speed * Tick * 65536) / 65536;
            place += move;
            speed = std::trunc(move / Tick * 65536) / 65536;
        }
    };

    // `steer` sets the speed of each tick, the first of which is 1.
    void Follow(Character& fighter, Way& way, int ticks, FixedVector2 stick, int jumpTicks,
        const std::function<void(int tick)>& steer) {
        // The button is down for ticks 1 to jumpTicks, so 0 means it is not pressed. A failed
        // ASSERT leaves this function but not the test that called it.
        for (int tick = 1; tick <= ticks; ++tick) {
            Advance(fighter, stick, tick <= jumpTicks);
            steer(tick);
            way.Move();
            ASSERT_NEAR(X(fighter), way.X, Close) << "tick " << tick;
            ASSERT_NEAR(Y(fighter), way.Y, Close) << "tick " << tick;
        }
    }
    Way WayOf(const Character& fighter) {
        const FixedVector2 speed = fighter.CharacterInfo.GeneralInfo.Velocity;
        return {X(fighter), Y(fighter), speed.X.ToDouble(), speed.Y.ToDouble()};
    }
};

struct JumpCase {
    const char* Name;
    int HeldTicks;  // of the jump button
    int HopTick;    // the one on which the jump becomes a hop
};
class JumpTest : public CharacterMovementTest, public testing::WithParamInterface<JumpCase> {};

// Ticks 1 and 2 are the crouch, without speed. HopTick is asked first, so a hop on tick 3 replaces
// the whole jump and one on tick 6 replaces that tick's fall. A HopTick of 0 never comes, since
// ticks count from 1.
TEST_P(JumpTest, CrouchesThenFollowsTheParabola) {
    Start();
    Character& fighter = AddFighter(0, 0);
    Enter(fighter, CharacterStateType::Jump);
    Way way = WayOf(fighter);
    Follow(fighter, way, 70, {0, 0}, GetParam().HeldTicks, [&](int tick) {
        if (tick == GetParam().HopTick) way.SpeedY = HopSpeed;
        else if (tick == 3) way.SpeedY = JumpSpeed;
        else if (tick > 3) way.Fall();
    });
    EXPECT_TRUE(fighter.CollisionInfo.below);
}

// Held for 1 tick, the button is up at take-off and tick 3 starts a hop. Held for 5, it is first
// up on tick 6, which cuts the rise. Held for 7, it comes up on tick 8 and the jump stays whole.
INSTANTIATE_TEST_SUITE_P(Jumps, JumpTest,
    testing::Values(JumpCase{"Full", 99, 0}, JumpCase{"LetGoBeforeTakeOff", 1, 3}, JumpCase{"LetGoInFlight", 5, 6},
        JumpCase{"LetGoTooLateForAHop", 7, 0}),
    [](const auto& info) { return info.param.Name; });

TEST_F(CharacterMovementTest, InTheAirSpeedGrowsAndFades) {
    Start();
    Character& fighter = AddFighterAt(0, 50);
    Way way = WayOf(fighter);
    // `speed` and `change` are copied because the returned function outlives the call that made
    // it; `way` is the test's own and must be shared.
    auto drift = [&](double speed, double change) {
        return [&way, speed, change](int) {
            way.Drift(speed, change);
            way.Fall();
        };
    };
    Follow(fighter, way, 30, {1, 0}, 0, drift(6, 18));
    Follow(fighter, way, 30, {0, 0}, 0, drift(0, 10));
    Follow(fighter, way, 30, {-1, 0}, 0, drift(-6, 18));
}

TEST_F(CharacterMovementTest, AnAirJumpTurnsTheWayAtOnce) {
    Start();
    Character& fighter = AddFighterAt(0, 5);
    fighter.CharacterInfo.GeneralInfo.Velocity = {-6, -10};
    Enter(fighter, CharacterStateType::JumpAir);
    Way way = WayOf(fighter);
    Follow(fighter, way, 60, {1, 0}, 0, [&](int tick) {
        way.Drift(6, 18);
        way.Fall();
        // Comes after Drift and Fall because it replaces what they did: on tick 3 the speed goes
        // straight to 6, whatever was left of the -6 at the start.
        if (tick == 3) way.SpeedX = 6, way.SpeedY = AirJumpSpeed;
    });
}

struct DodgeCase {
    const char* Name;
    FixedVector2 Stick;
    double SpeedX, SpeedY;
};
class AirDodgeTest : public CharacterMovementTest, public testing::WithParamInterface<DodgeCase> {};

// Straight for a while, then gravity comes back.
TEST_P(AirDodgeTest, GoesWhereTheStickPoints) {
    const DodgeCase& dodge = GetParam();
    Start();
    Character& fighter = AddFighterAt(0, 30);
    Enter(fighter, CharacterStateType::DodgeAir);
    Way way = WayOf(fighter);
    Follow(fighter, way, 40, dodge.Stick, 0, [&](int tick) {
        // Before tick 3 he still steers and falls as usual. The dodge then sets both speeds, ticks
        // 4 to 11 lose 12 a second sideways without gravity, and from tick 12 he falls again.
        if (tick < 3) way.Drift(6 * dodge.Stick.X.ToDouble(), 18);
        if (tick > 3) way.Drift(0, 12);
        if (tick < 3 || tick >= 12) way.Fall();
        if (tick == 3) way.SpeedX = dodge.SpeedX, way.SpeedY = dodge.SpeedY;
    });
}

// A dodge has speed 12, with 0.9 of it upwards (10.8) and 0.71 on each axis diagonally (8.52),
// close to the 0.707 that would keep the length at 12.
INSTANTIATE_TEST_SUITE_P(Dodges, AirDodgeTest,
    testing::Values(DodgeCase{"Sideways", {1, 0}, 12, 0}, DodgeCase{"Up", {0, 1}, 0, 12 * 0.9},
        DodgeCase{"Down", {0, -1}, 0, -12}, DodgeCase{"Diagonally", {-1, 1}, -12 * 0.71, 12 * 0.71}),
    [](const auto& info) { return info.param.Name; });

TEST_F(CharacterMovementTest, AnAirDodgeWithoutADirectionOnlyFalls) {
    Start();
    Character& fighter = AddFighterAt(0, 30);
    Enter(fighter, CharacterStateType::DodgeAir);
    Way way = WayOf(fighter);
    Follow(fighter, way, 40, {0, 0}, 0, [&](int) { way.Fall(); });
}

TEST_F(CharacterMovementTest, AGroundDodgeSlidesForItsWindow) {
    Start();
    Character& fighter = AddFighter(0, 0);
    fighter.CollisionInfo.faceDir = -1;
    Enter(fighter, CharacterStateType::DodgeForward);
    Way way = WayOf(fighter);
    // Ticks 4 to 15 slide at 10, twelve in all, and negative because he faces left.
    Follow(fighter, way, 30, {0, 0}, 0, [&](int tick) { way.SpeedX = tick >= 4 && tick < 16 ? -10 : 0; });
}

TEST_F(CharacterMovementTest, ABlockStopsARunner) {
    Start();
    Character& fighter = AddFighter(0, 0);
    Way way = WayOf(fighter);
    Follow(fighter, way, 10, {1, 0}, 0, [&](int) { way.SpeedX = 7; });
    Enter(fighter, CharacterStateType::Block);
    Follow(fighter, way, 10, {1, 0}, 0, [&](int) { way.SpeedX = 0; });
    EXPECT_TRUE(fighter.CollisionInfo.below);
}

// The push that keeps a standing fighter in touch with the ground is the first tick's fall.
TEST_F(CharacterMovementTest, WhoPressesDownFallsThroughAPlatform) {
    StartOn({ArenaBox({0, -1}, {20, 1}), ArenaBox({0, 5}, {2, 0.1_fp}, SimLayer::Platform)});
    Character& fighter = AddFighterAt(0, 6.5);
    Settle(fighter);
    Way way = WayOf(fighter);
    EXPECT_NEAR(way.Y, 5.1 + HalfHeight, Close);
    Follow(fighter, way, 1, {0, -1}, 0, [&](int) { way.SpeedY = -2; });
    Follow(fighter, way, 60, {0, 0}, 0, [&](int) { way.Fall(); });
    EXPECT_TRUE(fighter.CollisionInfo.below);
}

// 30 degrees up to the right. A runner's speed points along the ground.
TEST_F(CharacterMovementTest, ASlopeTakesItsShareOfARun) {
    const double angle = M_PI / 6;
    const Fixed height = Fixed::FromFloat(float(10 * std::tan(angle)));
    StartOn({ArenaBox({0, -1}, {20, 1}), ArenaPolygon({{0, 0}, {10, 0}, {10, height}})});
    Character& fighter = AddFighter(-0.5, 0);
    for (auto [direction, ticks] : {std::pair(1, 30), {-1, 20}}) {
        for (int i = 0; i < 3; ++i) Advance(fighter, {direction, 0});  // onto the slope, or from one foot to the other
        Way way = WayOf(fighter);
        Follow(fighter, way, ticks, {direction, 0}, 0, [&](int) {
            // The run's 7 splits into 6.06 across and 3.5 up, both negated on the way back.
            way.SpeedX = direction * 7 * std::cos(angle);
            way.SpeedY = direction * 7 * std::sin(angle);
        });
    }
}

// On the level ground above, the first one gets ahead faster than the slope lets the second one climb.
TEST_F(CharacterMovementTest, WhoClimbsCloseBehindAnotherIsNotDrawnIntoTheSlope) {
    StartOn({ArenaBox({0, -1}, {20, 1}), ArenaPolygon({{0, 0}, {15, 0}, {15, 3}, {6, 3}})});
    Character& first = AddFighter(-0.6, 0);
    Character& second = AddFighter(-1.4, 1);
    for (int tick = 0; tick < 80; ++tick) {
        for (Character* fighter : {&first, &second}) {
            Advance(*fighter, {1, 0});
            // The ramp rises 3 over a width of 6, and the right foot meets it first: with that
            // foot at 4 the ground is 2 high, and beyond 6 it stays at 3.
            const double ground = std::clamp((X(*fighter) + HalfWidth) / 2, 0.0, 3.0);
            ASSERT_NEAR(Y(*fighter) - HalfHeight, ground, 0.05) << "tick " << tick;
        }
    }
}

// Whoever holds a ledge hangs still, and leaves it with a whole jump even when the button is let go at once. The stick
// leads him away from the arena.
TEST_F(CharacterMovementTest, ALedgeIsHeldAndLeftWithAWholeJump) {
    StartOn({ArenaBox({-5, 4}, {5, 1})});
    EdgeGrab& edge = *frame->CreateEdgeGrab();
    edge.Transform2D.Position = {0.3_fp, 4.7_fp};
    edge.Fields.Size = {0.25_fp, 0.2_fp};
    edge.Fields.FaceDir = -1;
    Character& fighter = AddFighterAt(0.6, 4);
    fighter.CollisionInfo.edgeGrabTimer = 1;
    ASSERT_TRUE(RequestEdgeGrab(fighter, edge));
    Change(fighter, CharacterStateType::Hang);
    // Hanging puts him at (0.47, 4.1), not at the (0.6, 4) where he was added. The speed stays 0,
    // so the empty steering checks that he neither falls nor drifts.
    Way way{0.3 - 0.25 + 0.42, 4.7 + 0.2 - 0.8};
    Follow(fighter, way, 20, {0, 0}, 0, [](int) {});
    Change(fighter, CharacterStateType::Jump);
    Follow(fighter, way, 40, {1, 0}, 1, [&](int tick) {
        // He is off the ledge at once and falls for two ticks. Tick 3 has the whole jump's 12.9,
        // though a button held for 1 tick gives a hop from the ground.
        way.Drift(6, 18);
        way.Fall();
        if (tick == 3) way.SpeedX = 6, way.SpeedY = JumpSpeed;
    });
}

}  // namespace
}  // namespace vorlan::sim
