#include "sim/character/CharacterData.h"
#include "sim/character/CharacterOperations.h"
#include "sim/character/CharacterStateData.h"
#include "sim/combat/AttackData.h"
#include "sim/combat/KnockbackConfiguration.h"
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimAssetDB.h"
#include "sim/kernel/SyncTest.h"

#include <gtest/gtest.h>

#include <cmath>
#include <set>

using namespace vorlan;
using namespace vorlan::sim;

// Two fighters on the ruin go through the ways of hitting and being hit. Everything happens through their players'
// buttons, which are written down: in the end the whole duel is played again, with rollbacks.
class DuelTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        RegisterSimulationAssets();
        SimAssetDB::Init(LoadContent(VORLAN_CONTENT));
    }
    static void TearDownTestSuite() { SimAssetDB::Dispose(); }

    DuelTest() { Play({}, {}); }

    Character& Of(int seat) {
        for (Character& character : frame->GetAllCharacters())
            if (character.Fields.Player == SimPlayerRef::FromSeat(seat)) return character;
        throw std::logic_error("the seat has no fighter");
    }
    Character& One() { return Of(0); }
    Character& Two() { return Of(1); }

    static std::string_view StateOf(const Character& fighter) {
        const CharacterStateData* state = fighter.CharacterState.CurrentState();
        return state ? std::string_view(state->StateName) : "";
    }
    static bool IsFree(const Character& fighter) {
        const std::string_view state = StateOf(fighter);
        return fighter.CollisionInfo.below && (state == "Idle" || state == "Run") &&
               !fighter.CharacterInfo.RespawnInfo.IsRespawning;
    }
    static bool IsProtected(const Character& fighter) { return fighter.CharacterInfo.GeneralInfo.InvurnableFrames > 0; }

    static Input Hold(FixedVector2 stick, SimButton Input::* button = nullptr) {
        Input input{};
        input.Directional = stick;
        if (button) input.*button = true;
        return input;
    }
    static Input Hold(SimButton Input::* button) { return Hold({0, 0}, button); }

    void Play(const Input& one, const Input& two) {
        const int tick = int(played.size()) + 1;
        SimTickInput input{.Tick = tick, .Seats = {{.Input = WriteInput(one)}, {.Input = WriteInput(two)}}};
        if (tick == 1)
            for (int seat : {0, 1}) input.Seats[size_t(seat)].Payload = setup.PlayerPayload(seat);
        played.push_back(input);
        frame->Simulate(played.back(), true);
        statesOfOne.insert(std::string(StateOf(One())));
    }
    // False when it doesn't come to that within twenty seconds.
    bool Until(auto&& condition, const Input& one, const Input& two) {
        for (int i = 0; i < 1200; ++i) {
            if (condition()) return true;
            Play(one, two);
        }
        return false;
    }
    // The first comes as near to the second as this, and faces him.
    bool Approach(double distance, const Input& two = {}) {
        for (int i = 0; i < 1200; ++i) {
            const double way = (Two().Transform2D.Position.X - One().Transform2D.Position.X).ToDouble();
            const bool faces = (way > 0) == (One().CollisionInfo.faceDir > 0);
            const bool isNear = std::abs(way) <= distance;
            if (IsFree(One()) && isNear && faces && One().CharacterInfo.GeneralInfo.Velocity.X == Fixed(0)) return true;
            // Steps back first when there is no room to turn towards him.
            const bool forward = !isNear || (std::abs(way) > 0.9 && !faces);
            Play(isNear && faces ? Input{} : Hold({(way > 0) == forward ? 1 : -1, 0}), two);
        }
        return false;
    }
    void Press(SimButton Input::* button, FixedVector2 stick = {0, 0}, const Input& two = {}) {
        Play(Hold(stick, button), two);
        Play({}, two);
    }
    // Both stand in the middle of the arena and can be hit.
    bool Meet() {
        auto isReady = [&] { return IsFree(One()) && IsFree(Two()) && !IsProtected(One()) && !IsProtected(Two()); };
        auto towards = [](const Character& fighter, double x) {
            const double way = x - fighter.Transform2D.Position.X.ToDouble();
            return std::abs(way) < 0.3 ? Input{} : Hold({way > 0 ? 1 : -1, 0});
        };
        for (int i = 0; i < 1200; ++i) {
            const Input one = towards(One(), -3), two = towards(Two(), 1);
            if (isReady() && one.Directional.X == Fixed(0) && two.Directional.X == Fixed(0)) return true;
            Play(one, two);
        }
        return false;
    }

    MatchSetup setup = PrepareMatch({.Mode = "time", .Players = {"Spartacus", "Thor"}, .Items = false});
    std::unique_ptr<SimFrameBase> made = [this] {
        auto made = setup.FrameMaker()();
        made->Start();
        return made;
    }();
    Frame* frame = static_cast<Frame*>(made.get());
    std::vector<SimTickInput> played;
    std::set<std::string> statesOfOne;
};

TEST_F(DuelTest, GoesThroughEveryWayOfHitting) {
    auto damageOf = [](const char* state) {
        return SimAssetDB::Find<CharacterStateData>(state)->AttackData->Force.Value;
    };
    CharacterInfo& hurt = Two().CharacterInfo;

    // Jabs, one out of the other
    ASSERT_TRUE(Meet() && Approach(1.2));
    for (int i = 0; i < 40; ++i) Press(&Input::NormalAttack);
    for (const char* jab : {"Jab1", "Jab2", "Jab3"}) EXPECT_TRUE(statesOfOne.contains(jab)) << jab;
    EXPECT_GE(hurt.GeneralInfo.TotalDamage, damageOf("Spartacus/Jab1"));

    // A heavy blow, with the launch worked out from its numbers
    ASSERT_TRUE(Meet() && Approach(1.5));
    const Fixed before = hurt.GeneralInfo.TotalDamage;
    Press(&Input::HeavyAttack);
    ASSERT_TRUE(Until([&] { return hurt.IsInKnockback(); }, {}, {}));
    const double blow = damageOf("Spartacus/HeavyForward").ToDouble();
    const double percentage = before.ToDouble() + blow;
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, before + damageOf("Spartacus/HeavyForward"));
    const double weight = Two().Fields.CharacterData()->General.Weight.ToDouble();
    const double scaling = SimAssetDB::Find<KnockbackConfiguration>("KnockbackConfiguration")->GlobalScaling.ToDouble();
    const double power = (percentage / 9 + percentage * blow / 22) * 240 / (weight + 140) * scaling + 16 + 24;
    EXPECT_NEAR(hurt.KnockbackInfo.Power.ToDouble(), power, 0.05);

    // A spear from afar
    ASSERT_TRUE(Meet() && Approach(4));
    const Fixed beforeSpear = hurt.GeneralInfo.TotalDamage;
    Press(&Input::SpecialAttack);
    ASSERT_TRUE(Until([&] { return hurt.GeneralInfo.TotalDamage > beforeSpear; }, {}, {}));
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, beforeSpear + damageOf("Spartacus/Special"));

    // A shield wears under blows, and breaks
    const Input shield = Hold(&Input::Defend);
    ASSERT_TRUE(Meet());
    const Fixed unhurt = hurt.GeneralInfo.TotalDamage;
    for (int i = 0; i < 6 && StateOf(Two()) != "Dizzy"; ++i) {
        ASSERT_TRUE(Approach(1.5, shield));
        Press(&Input::HeavyAttack, {0, 0}, shield);
        Until([&] { return IsFree(One()) || StateOf(Two()) == "Dizzy"; }, {}, shield);
    }
    EXPECT_EQ(StateOf(Two()), "Dizzy");
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, unhurt);

    // Held and thrown
    ASSERT_TRUE(Approach(1.1));
    Press(&Input::Grab);
    ASSERT_TRUE(Until([&] { return IsGrabbed(Two()) && StateOf(One()) == "GrabHold"; }, {}, {}));
    Press(&Input::NormalAttack);
    ASSERT_TRUE(Until([&] { return hurt.IsInKnockback(); }, {}, {}));
    EXPECT_TRUE(One().Fields.GrabbingCharacter.IsNone());
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, unhurt + damageOf("common/ThrowForward"));

    // Struck while he waits behind his shield, the first strikes back
    ASSERT_TRUE(Meet() && Approach(1.3));
    const Fixed beforeCounter = hurt.GeneralInfo.TotalDamage;
    Press(&Input::SpecialAttack, {0, -1});
    for (int i = 0; i < 4; ++i) Play({}, {});
    Play({}, Hold(&Input::NormalAttack));
    ASSERT_TRUE(Until([&] { return hurt.GeneralInfo.TotalDamage > beforeCounter; }, {}, {}));
    EXPECT_EQ(StateOf(One()), "ShieldStrike");
    EXPECT_EQ(One().CharacterInfo.GeneralInfo.TotalDamage, Fixed(0));

    // Out of the arena, with the credit for it, and back
    for (int i = 0; i < 30 && !hurt.GeneralInfo.IsDead; ++i) {
        ASSERT_TRUE(Meet() && Approach(1.5));
        Press(&Input::HeavyAttack);
        Until([&] { return hurt.GeneralInfo.IsDead || (IsFree(One()) && IsFree(Two())); }, {}, {});
    }
    EXPECT_EQ(One().CharacterInfo.GeneralInfo.TotalKills, 1);
    EXPECT_EQ(hurt.GeneralInfo.TotalDeaths, 1);
    EXPECT_TRUE(Until([&] { return !hurt.GeneralInfo.IsDead; }, {}, {}));
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, Fixed(0));
    EXPECT_TRUE(Until([&] { return StateOf(Two()) == "Spawn"; }, {}, {}));

    const SyncTestResult again = RunSyncTest({.NewFrame = setup.FrameMaker(),
        .Input = [&](int tick) { return played[size_t(tick - 1)]; },
        .WrongInput =
            [&](int tick) {
                SimTickInput wrong = played[size_t(tick - 1)];
                for (SimSeatInput& seat : wrong.Seats) {
                    seat.Input = WriteInput(Hold({tick % 3 - 1, 0}, tick % 2 ? &Input::Jump : &Input::NormalAttack));
                    seat.Payload.clear();
                }
                return wrong;
            },
        .Ticks = int(played.size())});
    EXPECT_TRUE(again.Passed()) << again.Tick << ": " << again.Difference;
}
