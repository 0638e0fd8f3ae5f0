/*
 * Measures what fighters make of buttons and holds it against fixed limits or against what the
 * same buttons do in another situation. Every case begins with a match against Spartacus; Stand or
 * Place puts the fighters where they are needed, Play and TicksUntil feed the buttons, and State,
 * X and Damage tell what came of them. Several tests branch: Remember keeps a frame and GoBackTo
 * returns to it, so that two runs differ in nothing but what is pressed. Some write positions,
 * states or timers straight into the frame to get to a situation quickly.
 */
#include "sim/character/CharacterAnimator.h"
#include "sim/character/CharacterData.h"
#include "sim/content/Sparring.h"
#include "sim/tuning/CustomAnimatorGraph.h"

#include <cstdio>
#include <set>

// How the fight feels in the hands: scripted presses against somebody who only stands there.
namespace vorlan::sim {
namespace {

// Both ends are allowed values, so a limit with equal ones, like that for the combo, asks for
// exactly this number.
struct Limit {
    const char* What;
    double Least, Most;
};
// Ticks, units and units a second. What fast games of the kind have in common.
constexpr Limit Jump{"a jump, from the press to the ground", 38, 66};
constexpr Limit Hop{"a hop", 20, 44};
constexpr Limit Crossing{"a run across the ruin's deck", 80, 116};
constexpr Limit Turn{"a run turned round, until it is as fast again", 1, 10};
constexpr Limit Roll{"the way of a roll", 1.5, 3.5};
// Counted in the direction of the blow: below zero he has slid back with the stick, for which a
// fifth of a unit is allowed.
constexpr Limit Drift{"the way of a heavy blow, with the stick held back", -0.2, 1.2};
constexpr Limit Reel{"the way of somebody dizzy who wants to run", 0, 0.1};
constexpr Limit Combo{"jabs of a combo that land, of three", 3, 3};
constexpr Limit Opening{"the time to answer a smash that was blocked", 6, 45};
constexpr Limit Smash{"a heavy blow, from the press to the hit", 8, 20};

class FeelTest : public Sparring, public testing::WithParamInterface<std::string> {
protected:
    // Every test gets a fixture of its own and so a new match. A test that changes `setup` later
    // has to call Start again.
    FeelTest() {
        Begin(GetParam(), "Spartacus");
        Stand(-4, 6);
    }

    static void Expect(const Limit& limit, double measured) {
        // Printed even when it passes, so that a run shows how near to its limits each fighter is.
        std::printf("%-12s %-55s %.2f\n", GetParam().c_str(), limit.What, measured);
        EXPECT_GE(measured, limit.Least) << limit.What;
        EXPECT_LE(measured, limit.Most) << limit.What;
    }
};

TEST_P(FeelTest, Jumps) {
    Stand(-2.5, 6);  // nothing above him that he could reach
    for (bool isHop : {false, true}) {
        // The hop is the same button let go after two ticks instead of twenty.
        const int press = isHop ? 2 : 20;
        int ticks = 0;
        // He still stands when the press begins, so standing counts as landed only after he has
        // left the ground once.
        for (bool hasLeft = false; ticks < 200 && !(hasLeft && Stands()); ++ticks) {
            Play(ticks < press ? Press({0, 0}, &Input::Jump) : Input{});
            hasLeft |= !Stands();
        }
        Expect(isHop ? Hop : Jump, ticks);
        // A second without buttons, so that the next jump begins from rest.
        for (int i = 0; i < 60; ++i) Play({});
    }
}

TEST_P(FeelTest, RunsTurnsAndRolls) {
    Of(1).Transform2D.Position = {0, 4.45_fp + 1.1_fp};  // out of the way, on the upper platform
    Stand(-7.2, 7.5);
    Of(1).DynamicBody.Enabled = false;
    const int ticks = TicksUntil([this] { return X() > 0; }, Press({1, 0}));
    // The way from -7.2 to 0 is 7.2 units, and the deck is taken as 16 wide: 45 ticks would give
    // 45 * 16 / 7.2 = 100.
    Expect(Crossing, ticks * 16 / 7.2);
    // His speed in the middle is the measure: the turn is over when he runs at least as fast the
    // other way.
    const Fixed speed = Of(0).CharacterInfo.GeneralInfo.Velocity.X;
    Expect(Turn, TicksUntil([&] { return Of(0).CharacterInfo.GeneralInfo.Velocity.X <= -speed; }, Press({-1, 0})));
    Stand(0, 7.5);
    const double before = X();
    Play(Press({1, 0}, &Input::Defend));
    // Long enough for the roll to end, with the stick let go, so that no step is added to its way.
    for (int i = 0; i < 40; ++i) Play({});
    Expect(Roll, X() - before);
}

TEST_P(FeelTest, StandsFirmWhileHeStrikes) {
    Stand(-4, -2.6);
    const double before = X();
    const Fixed unhurt = Of(1).CharacterInfo.GeneralInfo.TotalDamage;
    for (int i = 0; i < 3; ++i) Play(Press({1, 0}, &Input::HeavyAttack));
    int hitAfter = 0;
    // Goes on counting after the three ticks of the press, so that `hitAfter` is the time since
    // the button went down.
    for (int i = 4; i < 60; ++i) {
        Play(Press({-1, 0}));
        // The way is measured up to the end of the blow; after it the stick would carry him off.
        if (State() != "HeavyForward") break;
        EXPECT_EQ(Of(0).CollisionInfo.faceDir, 1);
        if (hitAfter == 0 && Of(1).CharacterInfo.GeneralInfo.TotalDamage > unhurt) hitAfter = i;
    }
    Expect(Drift, X() - before);
    // Without a hit this is still 0, which is below the least and fails.
    Expect(Smash, hitAfter);
}

// On each arena, from either side.
TEST_P(FeelTest, ClimbsWithOneShortPress) {
    for (const char* arena : {"ruin", "shrine", "fang", "lake"}) {
        Begin(GetParam(), "Spartacus", arena);
        int climbed = 0;
        for (const EdgeGrab& ledge : frame->GetAllEdgeGrabs()) {
            const int toArena = ledge.Fields.FaceDir;
            // A little outside the ledge and above it, looking in: for a FaceDir of 1 that is 0.4
            // to the left and 0.6 up, from where he falls past it and takes hold.
            Place(0, ledge.Transform2D.Position + FixedVector2(-0.4_fp * toArena, 0.6_fp), toArena);
            Of(0).CollisionInfo.edgeGrabTimer = 1;
            TicksUntil([this] { return State() == "Hang"; }, {});
            Play(20, {});
            // He must not climb or let go by himself within these twenty ticks, or the press below
            // would prove nothing.
            ASSERT_EQ(State(), "Hang") << arena;
            // Down for a single tick.
            Play(Press({0, 0}, &Input::Jump));
            Play(100, {});
            EXPECT_TRUE(Stands()) << arena << ", " << State();
            ++climbed;
        }
        // On an arena without ledges the loop would pass with nothing tried.
        EXPECT_GE(climbed, 2) << arena;
    }
}

TEST_P(FeelTest, StrikesOnceForEachPress) {
    // The other stands within reach. However long the button was down, the second jab must not
    // follow from it in the forty ticks after.
    for (int held : {2, 4, 6, 8}) {
        Stand(-4, -2.9);
        Play(held, Press({0, 0}, &Input::NormalAttack));
        for (int i = 0; i < 40; ++i) {
            Play({});
            EXPECT_NE(State(), "Jab2") << "held for " << held << " ticks";
        }
    }
}

// Pressed while a blow ends or a landing does, and let go before: what comes is what would have come at rest, even if
// the stick points elsewhere by then.
TEST_P(FeelTest, StrikesAsAskedAheadOfTime) {
    const std::pair<FixedVector2, SimButton Input::*> presses[] = {{{0, 0}, &Input::SpecialAttack},
        {{-1, 0}, &Input::SpecialAttack}, {{0, 1}, &Input::SpecialAttack}, {{0, -1}, &Input::SpecialAttack},
        {{-1, 0}, &Input::NormalAttack}, {{0, 1}, &Input::NormalAttack}, {{0, -1}, &Input::NormalAttack},
        {{-1, 0}, &Input::Grab}};
    // The state from which each of the three situations is built anew.
    const std::unique_ptr<Frame> atRest = Remember();
    for (std::string_view busy : {"Jab1", "AirForward", "Land"}) {
        GoBackTo(*atRest);
        const bool inAir = busy == "AirForward";
        // Lifts him back to the same height tick after tick, so that he doesn't land before the
        // blow in the air is over.
        auto stayUp = [&] {
            if (inAir) Place(0, {-4, 7}, 1);
        };
        stayUp();
        Play({});
        // Taken before he is busy: from here the presses show what they do at rest.
        const std::unique_ptr<Frame> before = Remember();
        // Put into the landing directly, without a fall, and its length is set to 12 ticks below,
        // the same for all fighters.
        if (busy == "Land") Of(0).CustomAnimator.current_state_id = GetAnimatorState(Of(0), busy)->id;
        Play(2, busy == "Land" ? Input{} : Press({0, 0}, &Input::NormalAttack));
        Of(0).CharacterInfo.LagInfo.Land = 12;
        ASSERT_EQ(State(), busy);
        const std::unique_ptr<Frame> begun = Remember();
        auto isOver = [&] {
            stayUp();
            return State() != busy;
        };
        // The ticks from `begun` to the end. Finding out plays the frame on, which does no harm,
        // as each press below goes back first.
        const int length = busy == "Land" ? 12 : TicksUntil(isOver, {});
        for (auto [stick, button] : presses) {
            GoBackTo(*before);
            Play(3, Press(stick, button));
            const std::string wanted(State());
            const int faceDir = Of(0).CollisionInfo.faceDir;
            // What looks like the busy state itself couldn't be told from it, so such a press
            // isn't tried.
            if (wanted == busy) continue;

            GoBackTo(*begun);
            // Waits until 9 ticks are left: for a length of 12 that is 3 ticks. The button is then
            // down for 5 and up for the last 4, so it's no longer held when he gets free.
            for (int i = 9; i < length; ++i) {
                Play({});
                stayUp();
            }
            Play(5, Press(stick, button));
            // The stick now points right, while the presses go left, up, down or nowhere. Name and
            // direction have to come from the press that was kept.
            TicksUntil([&] { return State() != busy; }, Press({1, 0}));
            Play(Press({1, 0}));  // as far into it as above
            EXPECT_EQ(State(), wanted) << "during " << busy;
            EXPECT_EQ(Of(0).CollisionInfo.faceDir, faceDir) << wanted << " during " << busy;
        }
    }
}

// Who juggles somebody presses the next blow before this one is over.
TEST_P(FeelTest, StrikesTheSameBlowAgain) {
    const std::pair<FixedVector2, SimButton Input::*> presses[] = {
        {{1, 0}, &Input::HeavyAttack}, {{0, 1}, &Input::NormalAttack}, {{0, 0}, &Input::NormalAttack}};
    for (auto [stick, button] : presses) {
        const bool isInAir = button == &Input::NormalAttack;
        Stand(-4, 6);
        // High enough up that two blows are over before he lands.
        if (isInAir) Place(0, {-4, 16}, 1);
        Play(2, {});
        Play(3, Press(stick, button));
        const std::string blow(State());
        // In the last four frames of the animation.
        auto isNearlyOver = [&] {
            return Of(0).CharacterState.FramesAlive >= GetAnimationLengthInFrames(*frame, Of(0)) - 4;
        };
        TicksUntil(isNearlyOver, Press(stick));
        Play(3, Press(stick, button));
        // The frames of a state count from its beginning, so being far from the end again means
        // that a new one has begun; the name then tells whether it is the same blow.
        TicksUntil([&] { return !isNearlyOver(); }, Press(stick));
        EXPECT_EQ(State(), blow);
    }
}

// Who wants to get back and presses too early doesn't shoot.
TEST_P(FeelTest, FollowsASpecialWithTheSame) {
    auto isAtRest = [this] { return State() == "Idle" || State() == "Run" || State() == "Fall" || State() == "Land"; };
    for (const PlayerEmpowerments& earned : {PlayerEmpowerments{}, PlayerEmpowerments{1, 1, 1}}) {
        // Talents are part of the setup, so the match is started again for each set of them.
        setup.Players[0].PlayerConfig.Empowerments = earned;
        Start();
        Stand(-4, 6);
        const std::unique_ptr<Frame> onGround = Remember();
        Place(0, {-4, 16}, 1);
        Play(2, {});
        const std::unique_ptr<Frame> inAir = Remember();
        for (FixedVector2 stick : {FixedVector2(0, 0), {1, 0}, {0, 1}, {0, -1}}) {
            const Input press = Press(stick, &Input::SpecialAttack);
            std::set<std::string, std::less<>> same;  // it may have several states, and others in the air
            for (const Frame* start : {onGround.get(), inAir.get()}) {
                GoBackTo(*start);
                // Collects every state from the press until he is at rest, from the ground and
                // from the air into one set.
                for (Play(3, press); !isAtRest(); Play(Press(stick))) same.emplace(State());
            }
            for (const Frame* start : {onGround.get(), inAir.get()}) {
                GoBackTo(*start);
                Play(3, press);
                const int length = TicksUntil(isAtRest, Press(stick));
                for (int early = 1; early <= 12; ++early) {
                    GoBackTo(*start);
                    Play(3, press);
                    // For a length of 30 and 5 ticks early, 25 ticks pass, then 3 with the button
                    // and 5 without. That is 33, so he is looked at 3 ticks after the first
                    // special would have ended.
                    Play(length - early, Press(stick));
                    Play(3, press);
                    Play(early, Press(stick));
                    const std::string_view next = State();
                    // A press more than 6 ticks ahead may be kept or dropped. Either way nothing
                    // but the same special or rest may follow.
                    const bool isForgotten = early > 6 || stick.Y > 0 || next == "Land";  // in the air he rises once
                    EXPECT_TRUE(same.contains(next) || (isForgotten && isAtRest()))
                        << next << ", pressed " << early << " ticks before the end of " << *same.begin();
                }
            }
        }
    }
}

// Nobody burns himself for half a second, and nothing happens.
TEST_P(FeelTest, LetsGoWhateverHeHasGatheredHoweverOften) {
    for (const PlayerEmpowerments& earned : {PlayerEmpowerments{}, PlayerEmpowerments{1, 1, 1}}) {
        setup.Players[0].PlayerConfig.Empowerments = earned;
        Start();
        Stand(-4, 6);
        for (FixedVector2 stick : {FixedVector2(0, 0), {1, 0}, {0, -1}}) {
            for (int tick = 0; tick < 300; ++tick) {
                // Taken before the tick, to be set against what the tick has led to: gathering
                // must not pass into a state that is on cooldown.
                const bool gathers = Of(0).CharacterInfo.ActiveState == CharacterStateType::SpecialAttackCharge;
                // Two ticks down and two up, 75 presses in all, while the stick stays where it is.
                Play(Press(stick, tick % 4 < 2 ? &Input::SpecialAttack : nullptr));
                EXPECT_FALSE(gathers && Of(0).CharacterState.IsOnCooldown) << State();
            }
        }
    }
}

TEST_P(FeelTest, ComesDownHoweverOftenHeUsesASpecial) {
    Place(0, {12, 16}, 1);
    const std::unique_ptr<Frame> high = Remember();
    // Does more than ask: each call also puts him back to x = 12, so that no special carries him
    // over the arena, where he would land.
    auto comesDown = [this] {
        Of(0).Transform2D.Position.X = 12;  // beside the arena
        return Of(0).Transform2D.Position.Y < -1;
    };
    // The fall without any button, against which the others are measured.
    const int fall = TicksUntil(comesDown, {});
    constexpr int CarriedOnce = 35;  // at most
    for (FixedVector2 stick : {FixedVector2(1, 0), {0, -1}}) {
        // Out of every six ticks: with 3 he taps, with 6 he never lets go.
        for (int held : {3, 6}) {
            GoBackTo(*high);
            int ticks = 0;
            for (; ticks < 600 && !comesDown(); ++ticks)
                Play(Press(stick, ticks % 6 < held ? &Input::SpecialAttack : nullptr));
            // For a fall of 100 ticks he may take up to 135, however often he presses, so a
            // special must not lift him again and again.
            EXPECT_LE(ticks, fall + CarriedOnce) << "with the stick at " << stick.X.ToInt() << ", " << stick.Y.ToInt();
        }
    }
}

TEST_P(FeelTest, JumpsAtOnceWhenHeRunsOffTheArenaAfterAJab) {
    // Close to the right edge, with the other just in front of him.
    Stand(6.4, 7.3);
    Play(3, Press({0, 0}, &Input::NormalAttack));
    TicksUntil([this] { return !Stands(); }, Press({1, 0}));
    // The jab has to land, or it would be another case.
    EXPECT_GT(Damage(1), 0);
    // Within four ticks of the press he is in his second jump, back towards the arena.
    EXPECT_LE(TicksUntil([this] { return State() == "AirJump"; }, Press({-1, 0}, &Input::Jump)), 4);
}

TEST_P(FeelTest, ComesToRestAfterAStrikeInTheAirHoweverHeTimesHisNext) {
    Place(0, {-4, 16}, 1);
    Play(2, Press({0, 0}, &Input::NormalAttack));
    TicksUntil([this] { return State() == "Fall"; }, {});
    // Low enough to land soon, and out of the strike already, so the landing is that of a fall
    // after it.
    Place(0, {-4, 7}, 1);
    const std::unique_ptr<Frame> falls = Remember();
    const int landing = TicksUntil([this] { return Stands(); }, {});
    // For a landing after 20 ticks he presses after 18, 19, 20 and 21, from just before he touches
    // the ground until just after.
    for (int wait = landing - 2; wait <= landing + 1; ++wait) {
        GoBackTo(*falls);
        Play(wait, {});
        for (int i = 0; i < 4; ++i) {
            Play(Press({0, 0}, &Input::NormalAttack));
            EXPECT_NE(State(), "Jab1") << "pressed " << wait - landing << " ticks after he has landed";
        }
    }
}

// However long the landing is, and although he has let the button go since.
TEST_P(FeelTest, AnswersWhatWasPressedWhileHeLanded) {
    for (FixedVector2 blow : {FixedVector2(0, 0), {0, 1}, {0, -1}}) {
        for (SimButton Input::* button : {&Input::NormalAttack, &Input::SpecialAttack}) {
            Place(0, {-4, 16}, 1);
            Play(2, Press(blow, button));
            TicksUntil([this] { return State() == "Fall"; }, {});
            Place(0, {-4, 7}, 1);
            TicksUntil([this] { return State() == "Land"; }, {});
            // Let go after three ticks, while he is still landing; the jump has to come without a
            // further press.
            Play(3, Press({0, 0}, &Input::Jump));
            EXPECT_LE(TicksUntil([this] { return State() == "Jump"; }, {}), 18) << blow.Y.ToInt();
            // Two seconds for the jump to end before the next case.
            Play(120, {});
        }
    }
}

// The next finger is down before the last one is up, or on the same tick.
TEST_P(FeelTest, AnswersFingersThatOverlap) {
    Stand(-4, 6);
    const std::unique_ptr<Frame> atRest = Remember();
    const std::pair<SimButton Input::*, const char*> presses[] = {{&Input::NormalAttack, "Jab1"},
        {&Input::HeavyAttack, "HeavyForward"}, {&Input::Grab, "Grab"}, {&Input::Jump, "Jump"}};
    for (auto [button, wanted] : presses) {
        GoBackTo(*atRest);
        Play(15, Press({0, 0}, &Input::Defend));
        Input both = Press({0, 0}, &Input::Defend);
        both.*button = true;
        Play(4, both);
        // As long as the shield's button is down, the other one does nothing.
        EXPECT_EQ(State(), "Block");
        // The second button has been down all along and isn't pressed anew. It has to count once
        // the shield's comes up.
        Play(3, Press({0, 0}, button));
        EXPECT_EQ(State(), wanted);
    }
    GoBackTo(*atRest);
    Input leap = Press({1, 0}, &Input::Jump);
    leap.NormalAttack = true;
    Play(4, leap);
    // The jump comes first, and the blow that was pressed with it follows in the air.
    TicksUntil([this] { return State() != "Jump"; }, {});
    EXPECT_EQ(State(), "AirForward");
}

// Both hold their shields, and whoever has struck is the last to have his up.
TEST_P(FeelTest, StandsOpenAfterABlockedSmash) {
    Stand(-4, -2.6);
    const Input shield = Press({0, 0}, &Input::Defend);
    Play(3, Press({1, 0}, &Input::HeavyAttack), shield);
    // Taken while the blow is still on its way; a loss of more than 10 from here means that it has
    // landed.
    const Fixed whole = Of(1).CharacterInfo.GeneralInfo.ShieldAmount;
    int open = 0;
    // Ends when the one who struck has his own shield up and can no longer be answered.
    for (int i = 0; i < 90 && State() != "Block"; ++i) {
        Play(shield, shield);
        const bool isHit = Of(1).CharacterInfo.GeneralInfo.ShieldAmount < whole - Fixed(10);
        // Counts the ticks in which the other is neither stunned nor frozen. If he can move from
        // round 20 on and the first blocks in round 45, that makes 26.
        open += isHit && !Of(1).CharacterInfo.StunnedInfo.IsShieldStunned() &&
                !Of(1).CharacterInfo.FreezeFrameData.IsFreezing();
    }
    Expect(Opening, open);
}

TEST_P(FeelTest, RisesThroughWhoeverStandsBesideHim) {
    for (double distance : {0.8, 0.9}) {
        Stand(-4, -4 + distance);
        Play(3, Press({0, 1}, &Input::SpecialAttack));
        Play(40, {});
        EXPECT_GT(Damage(1), 0) << distance << " away";
    }
}

TEST_P(FeelTest, ReelsWhereHeStands) {
    Of(0).CharacterInfo.RequestAnimState = RequestAnimState::Dizzy;
    // Two ticks for the request to become his state.
    Play({});
    Play({});
    ASSERT_EQ(State(), "Dizzy");
    const double before = X();
    for (int i = 0; i < 100; ++i) Play(Press({1, 0}));
    Expect(Reel, std::abs(X() - before));
}

TEST_P(FeelTest, LandsTheWholeCombo) {
    for (double distance : {0.85, 1.0, 1.2, 1.4}) {
        Stand(-4, -4 + distance);
        int landed = 0;
        // Each distance counts from 0, which relies on Stand to take the damage of the last one
        // away; what was left would pass for a hit.
        Fixed damage = 0;
        for (int i = 0; i < 90; ++i) {
            // Down for three ticks and up for three, until the third jab has begun, so that no
            // fourth blow is asked for.
            Play(i % 6 < 3 && State() != "Jab3" ? Press({0, 0}, &Input::NormalAttack) : Input{});
            const Fixed now = Of(1).CharacterInfo.GeneralInfo.TotalDamage;
            // Adds 1 on each tick in which the damage has grown, however much it was.
            landed += now > damage;
            damage = now;
            if (landed == 3) break;
        }
        Expect(Combo, landed);
    }
}

struct Talent {
    std::string_view Fighter;
    PlayerEmpowerments Earned;
    FixedVector2 Stick;
    SimButton Input::* Button;
    // The state that has to come with the talent and must not come without it.
    std::string_view Move;
};
const Talent Talents[] = {{"Spartacus", {.Attack = 1}, {0, 0}, &Input::SpecialAttack, "GreatSpear"},
    {"Spartacus", {.Defence = 1}, {1, 0}, &Input::SpecialAttack, "ChargeUnstopped"},
    {"Spartacus", {.Agility = 1}, {0, 1}, &Input::SpecialAttack, "HighLeap"},
    {"Thor", {.Attack = 1}, {0, 0}, &Input::SpecialAttack, "GreatHammer"},
    {"Thor", {.Defence = 1}, {0, -1}, &Input::SpecialAttack, "HealingThunder"},
    {"Thor", {.Agility = 1}, {1, 0}, &Input::SpecialAttack, "QuickCharge"},
    {"Anubis", {.Attack = 1}, {0, 0}, &Input::SpecialAttack, "LoyalScarab"},
    {"Anubis", {.Defence = 1}, {1, 0}, &Input::SpecialAttack, "WhirlUnstopped"},
    {"Anubis", {.Agility = 1}, {0, -1}, &Input::SpecialAttack, "QuickSand"},
    {"Cupid", {.Attack = 1}, {0, -1}, &Input::SpecialAttack, "LongCharm"},
    {"Cupid", {.Defence = 1}, {0, 0}, &Input::NormalAttack, "ThirstyWhirl"},
    {"Cupid", {.Agility = 1}, {1, 0}, &Input::SpecialAttack, "QuickDart"}};

TEST_P(FeelTest, TalentsUnlockMovesOfHisOwn) {
    for (const Talent& talent : Talents) {
        // A fighter without an entry in the table passes with nothing checked.
        if (talent.Fighter != GetParam()) continue;
        for (bool hasIt : {false, true}) {
            setup.Players[0].PlayerConfig.Empowerments = hasIt ? talent.Earned : PlayerEmpowerments{};
            Start();
            Stand(-4, 6);
            // This one is a move in the air, so he jumps first; for the others the loop doesn't
            // run.
            for (int i = 0; i < 12 && talent.Move == "ThirstyWhirl"; ++i) Play(Press({0, 0}, &Input::Jump));
            for (int i = 0; i < 4; ++i) Play(Press(talent.Stick, talent.Button));
            // Checks both ways at once: with the talent the names have to be equal, without it
            // they have to differ.
            EXPECT_EQ(State() == talent.Move, hasIt) << talent.Move << ", but " << State();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(
    Fighters, FeelTest, testing::ValuesIn(AllFighters()), [](const auto& info) { return info.param; });

}  // namespace
}  // namespace vorlan::sim
