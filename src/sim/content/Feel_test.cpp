#include "sim/character/CharacterData.h"
#include "sim/content/ShippedContent.h"
#include "sim/frame/PlayerInput.h"
#include "sim/tuning/CharacterStateData.h"

#include <cstdio>
#include <functional>

// How the fight feels in the hands: scripted presses against somebody who only stands there.
namespace vorlan::sim {
namespace {

struct Limit {
    const char* What;
    double Least, Most;
};
// Ticks, units and units a second. What fast games of the kind have in common.
constexpr Limit Jump{"a jump, from the press to the ground", 35, 52};
constexpr Limit Hop{"a hop", 22, 38};
constexpr Limit Crossing{"a run across the ruin's deck", 80, 116};
constexpr Limit Turn{"a run turned round, until it is as fast again", 1, 10};
constexpr Limit Roll{"the way of a roll", 1.5, 3.5};
constexpr Limit Drift{"the way of a heavy blow, with the stick held back", -0.2, 1.2};
constexpr Limit Reel{"the way of somebody dizzy who wants to run", 0, 0.1};
constexpr Limit Combo{"jabs of a combo that land, of three", 3, 3};
constexpr Limit Smash{"a heavy blow, from the press to the hit", 8, 20};

class FeelTest : public ShippedContent, public testing::WithParamInterface<const char*> {
protected:
    FeelTest() {
        setup = PrepareMatch({.Mode = "time", .Players = {GetParam(), "Spartacus"}, .Items = false});
        frame = StartMatch(setup);
        while (frame->Global().GameState.Phase != GamePhase::Gameplay) Play({});
        Stand(-4, 6);
    }

    static void Expect(const Limit& limit, double measured) {
        std::printf("%-10s %-55s %.2f\n", GetParam(), limit.What, measured);
        EXPECT_GE(measured, limit.Least) << limit.What;
        EXPECT_LE(measured, limit.Most) << limit.What;
    }

    void Play(const Input& input) {
        const int tick = frame->Number + 1;
        SimTickInput all{.Tick = tick, .Seats = {{.Input = WriteInput(input)}, {.Input = WriteInput({})}}};
        if (tick == 1)
            for (int seat : {0, 1}) all.Seats[size_t(seat)].Payload = setup.PlayerPayload(seat);
        frame->Simulate(all, true);
        frame->Reset();
    }
    int TicksUntil(const std::function<bool()>& condition, const Input& input) {
        int ticks = 0;
        for (; ticks < 600 && !condition(); ++ticks) Play(input);
        return ticks;
    }

    Character& Of(int seat) {
        for (Character& character : frame->GetAllCharacters())
            if (character.Fields.Player.Seat() == seat) return character;
        throw std::logic_error("the seat has no fighter");
    }
    double X() { return Of(0).Transform2D.Position.X.ToDouble(); }
    bool Stands() { return Of(0).CollisionInfo.below; }
    std::string_view State() { return Of(0).CharacterState.CurrentState()->StateName; }

    // Both wait on the deck, facing each other.
    void Stand(double one, double other) {
        for (int i = 0; i < 90; ++i) Play({});  // until nobody flies any more
        for (int seat : {0, 1}) {
            Character& fighter = Of(seat);
            fighter.Transform2D.Position = {Fixed::FromFloat(float(seat == 0 ? one : other)), 0.95_fp};
            fighter.CollisionInfo.faceDir = seat == 0 ? 1 : -1;
            fighter.CharacterInfo.GeneralInfo.Velocity = {0, 0};
            fighter.CharacterInfo.GeneralInfo.TotalDamage = 0;
        }
        for (int i = 0; i < 20; ++i) Play({});
        ASSERT_EQ(State(), "Idle");
    }
    static Input Press(FixedVector2 stick, SimButton Input::* button = nullptr) {
        Input input{};
        input.Directional = stick;
        if (button) input.*button = true;
        return input;
    }

    MatchSetup setup;
    std::unique_ptr<Frame> frame;
};

TEST_P(FeelTest, Jumps) {
    Stand(-2.5, 6);  // nothing above him that he could reach
    for (bool isHop : {false, true}) {
        const int press = isHop ? 2 : 20;
        int ticks = 0;
        for (bool hasLeft = false; ticks < 200 && !(hasLeft && Stands()); ++ticks) {
            Play(ticks < press ? Press({0, 0}, &Input::Jump) : Input{});
            hasLeft |= !Stands();
        }
        Expect(isHop ? Hop : Jump, ticks);
        for (int i = 0; i < 60; ++i) Play({});
    }
}

TEST_P(FeelTest, RunsTurnsAndRolls) {
    Of(1).Transform2D.Position = {0, 4.45_fp + 1.1_fp};  // out of the way, on the upper platform
    Stand(-7.2, 7.5);
    Of(1).DynamicBody.Enabled = false;
    const int ticks = TicksUntil([this] { return X() > 0; }, Press({1, 0}));
    Expect(Crossing, ticks * 16 / 7.2);
    const Fixed speed = Of(0).CharacterInfo.GeneralInfo.Velocity.X;
    Expect(Turn, TicksUntil([&] { return Of(0).CharacterInfo.GeneralInfo.Velocity.X <= -speed; }, Press({-1, 0})));
    Stand(0, 7.5);
    const double before = X();
    Play(Press({1, 0}, &Input::Defend));
    for (int i = 0; i < 40; ++i) Play({});
    Expect(Roll, X() - before);
}

TEST_P(FeelTest, StandsFirmWhileHeStrikes) {
    Stand(-4, -2.6);
    const double before = X();
    const Fixed unhurt = Of(1).CharacterInfo.GeneralInfo.TotalDamage;
    for (int i = 0; i < 3; ++i) Play(Press({1, 0}, &Input::HeavyAttack));
    int hitAfter = 0;
    for (int i = 4; i < 60; ++i) {
        Play(Press({-1, 0}));
        if (State() != "HeavyForward") break;
        EXPECT_EQ(Of(0).CollisionInfo.faceDir, 1);
        if (hitAfter == 0 && Of(1).CharacterInfo.GeneralInfo.TotalDamage > unhurt) hitAfter = i;
    }
    Expect(Drift, X() - before);
    Expect(Smash, hitAfter);
}

TEST_P(FeelTest, ReelsWhereHeStands) {
    Of(0).CharacterInfo.RequestAnimState = RequestAnimState::Dizzy;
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
        Fixed damage = 0;
        for (int i = 0; i < 90; ++i) {
            Play(i % 6 < 3 && State() != "Jab3" ? Press({0, 0}, &Input::NormalAttack) : Input{});
            const Fixed now = Of(1).CharacterInfo.GeneralInfo.TotalDamage;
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
    std::string_view Move;
};
const Talent Talents[] = {{"Spartacus", {.Attack = 1}, {1, 0}, &Input::HeavyAttack, "HeavyTwice"},
    {"Spartacus", {.Defence = 1}, {1, 0}, &Input::SpecialAttack, "ChargeUnstopped"},
    {"Spartacus", {.Agility = 1}, {0, 1}, &Input::SpecialAttack, "HighLeap"},
    {"Thor", {.Attack = 1}, {1, 0}, &Input::HeavyAttack, "HeavyThunder"},
    {"Thor", {.Defence = 1}, {0, -1}, &Input::SpecialAttack, "HealingThunder"},
    {"Thor", {.Agility = 1}, {1, 0}, &Input::SpecialAttack, "LongCharge"},
    {"Anubis", {.Attack = 1}, {0, 0}, &Input::SpecialAttack, "LoyalScarab"},
    {"Anubis", {.Defence = 1}, {0, -1}, &Input::SpecialAttack, "HealingSand"},
    {"Anubis", {.Agility = 1}, {1, 0}, &Input::SpecialAttack, "LongWhirl"},
    {"Cupid", {.Attack = 1}, {0, -1}, &Input::SpecialAttack, "LongCharm"},
    {"Cupid", {.Defence = 1}, {0, 0}, &Input::NormalAttack, "ThirstyWhirl"},
    {"Cupid", {.Agility = 1}, {1, 0}, &Input::SpecialAttack, "LongDart"}};

TEST_P(FeelTest, TalentsUnlockMovesOfHisOwn) {
    for (const Talent& talent : Talents) {
        if (talent.Fighter != GetParam()) continue;
        for (bool hasIt : {false, true}) {
            setup.Players[0].PlayerConfig.Empowerments = hasIt ? talent.Earned : PlayerEmpowerments{};
            frame = StartMatch(setup);
            while (frame->Global().GameState.Phase != GamePhase::Gameplay) Play({});
            Stand(-4, 6);
            for (int i = 0; i < 12 && talent.Move == "ThirstyWhirl"; ++i) Play(Press({0, 0}, &Input::Jump));
            for (int i = 0; i < 4; ++i) Play(Press(talent.Stick, talent.Button));
            EXPECT_EQ(State() == talent.Move, hasIt) << talent.Move << ", but " << State();
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Fighters, FeelTest, testing::Values("Spartacus", "Thor", "Anubis", "Cupid"),
    [](const auto& info) { return std::string(info.param); });

}  // namespace
}  // namespace vorlan::sim
