/*
 * Tries buttons and stick positions in many places and timings for each fighter, and compares the
 * state that comes and the side it goes to with a table. The constructor plays up to a moment of
 * rest and remembers it; most tests go back to that moment or to one of their own before each try,
 * so tries don't influence each other. GoTo brings the fighter into the situation, and NextMove
 * presses and watches.
 */
#include "sim/character/CharacterStatus.h"
#include "sim/content/Sparring.h"
#include "sim/tuning/ItemSpec.h"

#include <map>
#include <set>

// Thumbs put the stick somewhere long before the button, a moment before it or with it, and leave both there for a while.
// What they mean comes, and goes where they point.
namespace vorlan::sim {
namespace {

// Markers and no names of states: the first accepts whatever special came first for the same move,
// the second leaves the case out.
constexpr std::string_view Own = "a special of his own", Nothing;

// One row of what is expected. With the stick forwards and the normal attack, a stick that came 2
// ticks before the button gives HeavyForward, one that came 12 ticks before gives Jab1. The names
// are compared as beginnings, so a state may have a longer name.
struct Move {
    FixedVector2 Stick;  // forwards
    SimButton Input::* Button;
    std::string_view Flicked, Held;  // what comes on the ground: the stick has just moved, or has long been there
    std::string_view InAir;
};
const Move Moves[] = {
    {{0, 0}, &Input::NormalAttack, "Jab1", "Jab1", "AirForward"},
    {{1, 0}, &Input::NormalAttack, "HeavyForward", "Jab1", "AirForward"},
    {{0, 1}, &Input::NormalAttack, "HeavyUp", "AttackUp", "AirUp"},
    {{0, -1}, &Input::NormalAttack, "HeavyDown", "Jab1", "AirDown"},
    {{0, 0}, &Input::HeavyAttack, "HeavyForward", "HeavyForward", Nothing},
    {{1, 0}, &Input::HeavyAttack, "HeavyForward", "HeavyForward", Nothing},
    {{0, 1}, &Input::HeavyAttack, "HeavyUp", "HeavyUp", Nothing},
    {{0, -1}, &Input::HeavyAttack, "HeavyDown", "HeavyDown", Nothing},
    {{0, 0}, &Input::SpecialAttack, Own, Own, Own},
    {{1, 0}, &Input::SpecialAttack, Own, Own, Own},
    {{0, 1}, &Input::SpecialAttack, Own, Own, Own},
    {{0, -1}, &Input::SpecialAttack, Own, Own, Own},
    {{0, 0}, &Input::Grab, "Grab", "Grab", Nothing},
    {{1, 0}, &Input::Grab, "Grab", "Grab", Nothing},
    {{0, -1}, &Input::Grab, "Grab", "Grab", Nothing},
    {{0, 0}, &Input::Defend, "Block", "Block", "DodgeAir"},
    {{1, 0}, &Input::Defend, "Dodge", "Dodge", "DodgeAir"},
    {{0, 0}, &Input::Jump, "Jump", "Jump", "AirJump"},
    {{1, 0}, &Input::Jump, "Jump", "Jump", "AirJump"},
};

struct Timing {
    // How long the stick is there before the button; -1 puts it there one tick after the button.
    // Held counts the ticks of the button.
    int StickBefore, Held;  // ticks
    bool IsFlick() const { return StickBefore < 10; }
    bool IsLate() const { return StickBefore < 0; }
};
constexpr Timing Timings[] = {{-1, 12}, {0, 4}, {0, 12}, {2, 12}, {12, 4}, {12, 12}};

enum class Where { OnGround, OnPlatform, BehindShield, AboutToJump, InAir };
VORLAN_DESCRIBE_ENUM(Where, OnGround, OnPlatform, BehindShield, AboutToJump, InAir)

class ThumbsTest : public Sparring, public testing::WithParamInterface<std::string> {
protected:
    ThumbsTest() {
        Begin(GetParam(), "Spartacus");
        Stand(0, 7);
        atRest = Remember();
    }

    // The states named here come without a button. Anything else counts as a move, also the empty
    // name in the tick in which he becomes somebody else.
    bool IsBusy() {
        const std::string_view state = State();
        return state != "Idle" && state != "Run" && state != "Fall" && state != "Land";
    }

    void GoTo(Where where, FixedVector2 stick, int ticks) {
        GoBackTo(*atRest);
        // He starts on the side away from the stick, at -1.5 for a stick to the right, and so has
        // more way to run before the button comes.
        if (where == Where::OnPlatform) Place(0, {stick.X * -1.5_fp, 5.6_fp}, 1);
        if (where == Where::InAir) Place(0, {12, 16}, 1);
        // In the air he gets just 2 ticks, so that he is still up there; elsewhere 15 let him
        // settle.
        Play(where == Where::InAir ? 2 : 15, {});
        if (where == Where::OnPlatform) Play(6, Press({0, 1}));  // the stick may come straight from up
        if (where == Where::BehindShield) {                      // let go as the next one is pressed
            const Input shield = Press({0, 0}, &Input::Defend);
            // An attack upwards while the shield is held. The five ticks of shield after it keep
            // these presses apart from the move that is tried next.
            Input inVain = Press({0, 1}, &Input::Defend);
            inVain.NormalAttack = true;
            Play(5, shield);
            Play(4, inVain);
            Play(5, shield);
        }
        // Plays nothing for -1 and 0, where the stick comes with the button or after it.
        Play(ticks, Press(stick));
        if (where == Where::AboutToJump) Play(2, Press(stick, &Input::Jump));
    }

    // His next move, and where it goes: his blow, or he himself if it is none.
    std::pair<std::string, int> NextMove(FixedVector2 stick, SimButton Input::* button, Timing timing) {
        // He may be in a busy state already, such as behind his shield, and that one isn't the
        // answer to the button.
        const std::string before(State());
        const double from = X();
        int ticks = 0;
        auto play = [&] {
            // With -1 this is false in tick 0 and true from tick 1 on.
            const bool isThere = ticks + timing.StickBefore >= 0;
            Play(ticks < timing.Held ? Press(isThere ? stick : FixedVector2::Zero(), button) : Input{});
            ++ticks;
        };
        // At least one tick is played, then more until a new busy state comes or 20 ticks have
        // passed.
        do play();
        while (ticks < 20 && (State() == before || !IsBusy()));
        const std::string move(State());
        // The same input goes on while the move lasts, up to tick 80 in all, because a blow may
        // appear well after its state has begun.
        for (; ticks < 80 && IsBusy(); play())
            if (const Attack* blow = frame->GetAttack(Of(0).CharacterState.LinkedAttack))
                return {move, blow->Fields.faceDir};
        // Without a blow the way he went decides, and if that is 0.1 or less, the way he faces.
        // From 0 to -0.4 gives -1, even if he faces right.
        const bool hasMoved = std::abs(X() - from) > 0.1;
        return {move, hasMoved ? X() > from ? 1 : -1 : Of(0).CollisionInfo.faceDir};
    }

    std::unique_ptr<Frame> atRest;
};

TEST_P(ThumbsTest, GetTheMoveThatTheyMean) {
    std::map<std::pair<const Move*, bool>, std::string> specials;  // as they came first, on the ground and in the air
    auto expect = [&](Where where, const Move& move, Timing timing, int side) {
        const FixedVector2 stick{move.Stick.X * side, move.Stick.Y};
        // A stick held down for 12 ticks has taken him through the platform before the button
        // comes, so the move in the air is expected; a flick of 2 ticks hasn't.
        const bool hasDropped = where == Where::OnPlatform && stick.Y < 0 && !timing.IsFlick();
        const bool isInAir = where == Where::AboutToJump || where == Where::InAir || hasDropped;
        std::string_view meant = isInAir ? move.InAir : timing.IsFlick() ? move.Flicked : move.Held;
        const bool goesOn = where == Where::AboutToJump && move.Button == &Input::Jump;
        const bool dodges = where == Where::BehindShield && (timing.StickBefore > 0 || move.Button == &Input::Defend);
        // Left out are moves that the table doesn't expect, a jump pressed on into the next one,
        // what the shield turns into a dodge, and a late stick in the air.
        if (meant == Nothing || goesOn || dodges || (isInAir && timing.IsLate())) return;

        GoTo(where, stick, timing.StickBefore);
        const auto [came, goesTo] = NextMove(stick, move.Button, timing);
        if (timing.IsLate()) meant = came;  // the stick says only where to, then
        // The first special seen for this row, on the ground or in the air, becomes the one that
        // all later timings, places and sides have to match.
        if (meant == Own) meant = specials.try_emplace({&move, isInAir}, came).first->second;
        // Normal attacks in the air don't turn him: with the stick to the left he still strikes to
        // the right, where GoTo made him face.
        const bool turns = where != Where::InAir || move.Button != &Input::NormalAttack;
        EXPECT_TRUE(came.starts_with(meant) && goesTo == (turns ? side : 1))
            << came << " to " << goesTo << " for " << meant << " to " << side << ", " << EnumName(where)
            << ", with the stick there for " << timing.StickBefore << " ticks and the button for " << timing.Held;
    };
    for (const auto& [where, name] : EnumEntries<Where>)
        for (const Move& move : Moves)
            for (Timing timing : Timings)
                for (int side : {1, -1})
                    if (side == 1 || move.Stick.X != 0) expect(where, move, timing, side);

    std::set<std::string> different;
    for (const auto& [move, name] : specials) different.insert(name);
    // Up to eight names are gathered, four stick positions on the ground and in the air. At least
    // four have to differ, or the stick would hardly matter.
    EXPECT_GE(different.size(), 4u);
}

// The stick goes there before he has his prey or later, and the grab's button may still be down.
TEST_P(ThumbsTest, ThrowWhereTheyPoint) {
    Stand(0, 1.1);
    const std::unique_ptr<Frame> face = Remember();
    for (int side : {1, -1})
        for (int stickAfter : {4, 12, 30})
            for (int held : {4, 14}) {
                GoBackTo(*face);
                // Ends with the first damage, so a stick that is due after 30 ticks may still come
                // too late to be seen if the throw hurts earlier.
                for (int tick = 0; tick < 90 && Damage(1) == 0; ++tick)
                    Play(Press({tick < stickAfter ? 0 : side, 0}, tick < held ? &Input::Grab : nullptr));
                EXPECT_GT(Damage(1), 0) << stickAfter << ", " << held;
                Play(30, {});
                // The other one starts on the right, so for side -1 he has to end up across the
                // fighter.
                EXPECT_GT((X(1) - X()) * side, 0) << stickAfter << ", " << held;
            }
}

// One of these ticks is the first of the special and the last in the air.
TEST_P(ThumbsTest, TurnAllOfTheFighterAsHeLands) {
    Place(0, {0, 3}, 1);
    Play(2, {});
    const std::unique_ptr<Frame> falls = Remember();
    // Counts the fall without input. The same moment is played again below, so the count holds
    // there: if it is 20, the presses come after 20, 19, 18 and 17 ticks.
    const int landing = TicksUntil([this] { return Stands(); }, {});
    for (int early = 0; early < 4; ++early) {
        GoBackTo(*falls);
        Play(landing - early, {});
        Play(8, Press({-1, 0}, &Input::SpecialAttack));
        EXPECT_EQ(Of(0).CollisionInfo.faceDir, -1) << State() << ", pressed " << early << " ticks before the ground";
    }
}

TEST_P(ThumbsTest, DropHoweverShortlyTheyPressDown) {
    for (int held : {1, 4, 5, 12}) {
        GoTo(Where::OnPlatform, {0, 0}, 0);
        ASSERT_TRUE(Stands());
        Play(held, Press({0, -1}));
        // The ticks of the press count too. For 12 he must have left the platform by the end of
        // it, for 1 he has 11 ticks more.
        EXPECT_LE(held + TicksUntil([this] { return !Stands(); }, {}), 12) << held;
    }
}

// They press anything, and mean the way up alone.
TEST_P(ThumbsTest, ClimbFromTheLedgeWithEveryButton) {
    const EdgeGrab& ledge = *frame->GetAllEdgeGrabs().begin();
    const int toArena = ledge.Fields.FaceDir;
    // Slightly above the ledge and 0.4 outside it, facing the arena, so that he falls into its
    // reach.
    Place(0, ledge.Transform2D.Position + FixedVector2(-0.4_fp * toArena, 0.6_fp), toArena);
    TicksUntil([this] { return State() == "Hang"; }, {});
    const std::unique_ptr<Frame> hangs = Remember();
    for (auto button : {&Input::NormalAttack, &Input::SpecialAttack, &Input::Defend, &Input::Jump})
        for (int held : {3, 12}) {
            GoBackTo(*hangs);
            Play(held, Press({0, 0}, button));
            Play(100, {});
            EXPECT_TRUE(Stands()) << State() << " after " << held;
        }
}

// Whatever he was gathering for as he fell.
TEST_P(ThumbsTest, HoldASpecialOutOfTheArenaInVain) {
    for (FixedVector2 stick : {FixedVector2{0, 0}, {1, 0}, {0, -1}}) {
        GoBackTo(*atRest);
        Play(25, Press(stick, &Input::SpecialAttack));
        Of(0).Transform2D.Position = {0, -14};
        // The button stays down until he is dead and is let go while he waits, so a special that
        // was still being gathered would show after his return.
        TicksUntil([this] { return Of(0).CharacterInfo.GeneralInfo.IsDead; }, Press(stick, &Input::SpecialAttack));
        TicksUntil([this] { return !Of(0).CharacterInfo.GeneralInfo.IsDead; }, {});
        Play(3, {});
        EXPECT_EQ(State(), "Spawn") << "stick " << stick.X.ToInt() << ", " << stick.Y.ToInt();
    }
}

TEST_P(ThumbsTest, JumpAgainAsSoonAsTheyLike) {
    Place(0, {12, 16}, 1);
    Play(2, {});
    // The number of jumps is the fighter's own. Ten ticks lie between two presses, so an age of at
    // most 3 shows that this press began a new AirJump and the last one isn't just going on.
    while (CanJump(Of(0))) {
        Play(3, Press({0, 0}, &Input::Jump));
        ASSERT_EQ(State(), "AirJump");
        ASSERT_LE(Of(0).CharacterState.FramesAlive, 3);
        Play(7, {});
    }
}

TEST_P(ThumbsTest, ShootWhereTheyPoint) {
    Item& blaster = *frame->CreateItem();
    blaster.Fields.ItemSpec_ = SimAssetDB::Find<ItemSpec>("Blaster");
    // Read through the link set just above, so the order matters.
    blaster.Fields.DestroyConditions = blaster.Fields.ItemSpec()->DestroyConditions;
    frame->Signals.OnItemPickup(blaster.EntityRef(), Of(0).EntityRef());
    Play(30, {});
    const std::unique_ptr<Frame> armed = Remember();
    for (int side : {1, -1})
        for (Timing timing : Timings) {
            GoBackTo(*armed);
            // Nothing is played for -1 and 0; both then put the stick there together with the
            // button.
            Play(timing.StickBefore, Press({side, 0}));
            Play(timing.Held, Press({side, 0}, &Input::NormalAttack));
            const Attack* shot = nullptr;
            for (const Attack& attack : frame->GetAllAttacks()) shot = &attack;
            ASSERT_TRUE(shot);
            EXPECT_EQ(shot->Fields.faceDir, side) << timing.StickBefore;
        }
}

INSTANTIATE_TEST_SUITE_P(
    Fighters, ThumbsTest, testing::ValuesIn(AllFighters()), [](const auto& info) { return info.param; });

}  // namespace
}  // namespace vorlan::sim
