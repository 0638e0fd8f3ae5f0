/*
 * Drives matches of two players tick by tick and compares the damage, the knockback and the states
 * they lead to with numbers worked out from the tuning assets. A test calls Begin once, brings the
 * fighters together with Meet and Approach, presses buttons and waits with Until or UntilHurt for
 * what comes of it. Each of these goes through Play, which adds the input to `played` and
 * simulates it. TearDown hands that list to RunSyncTest, so a test must not change the frame by
 * hand: the replay would know nothing of it.
 */
#include "sim/character/CharacterData.h"
#include "sim/character/Holds.h"
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimAssetDB.h"
#include "sim/kernel/SyncTest.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/KnockbackConfiguration.h"
#include "sim/tuning/PointsData.h"

#include <gtest/gtest.h>

#include <cmath>
#include <set>

using namespace vorlan;
using namespace vorlan::sim;

// Two fighters on the ruin go through the ways of hitting and being hit. Everything happens through their players'
// buttons, which are written down: in the end the whole duel is played again, with rollbacks.
class DuelTest : public testing::Test {
protected:
    // Loads the content together with the test's own JSON file and alters two assets while the
    // list still belongs to this function, since Init takes it over. The assets then serve every
    // test of the suite.
    static void SetUpTestSuite() {
        const std::filesystem::path content = VORLAN_CONTENT;
        AssetList assets = LoadContent(content, {content.parent_path() / "src/sim/content/Duel_test.json"});
        for (auto& asset : assets) {
            if (asset->Guid == "JugglerProperties")
                static_cast<PlayerData&>(*asset).Form.clear();  // so he can be chosen
            // The one point left lies at x = -2.5, beside the place at x = -3 to which Meet sends
            // the first fighter, so the item tests can pick the item up from there.
            if (asset->Guid == "ruinItems") static_cast<PointsData&>(*asset).Points = {{.Position = {-2.5_fp, 2}}};
        }
        SimAssetDB::Init(std::move(assets));
    }
    static void TearDownTestSuite() { SimAssetDB::Dispose(); }

    // To be called once in a test: `played` isn't emptied, so a second duel would count its ticks
    // on from the first and get no payloads. The request asks for no items, and a test that wants
    // one names it here.
    void Begin(const char* one, const char* two, const char* item = nullptr) {
        setup = PrepareMatch({.Mode = "time", .Players = {one, two}, .Items = false});
        setup.RuntimeConfig.GameConfig.ItemSpawnFrequency = ItemSpawnFrequency::Insane;
        if (item) setup.RuntimeConfig.GameConfig.EnabledItems.emplace_back(item);
        made = setup.FrameMaker()();
        made->Start();
        frame = static_cast<Frame*>(made.get());
        // Brings the players in. Play looks the first fighter up after its tick, so he has to
        // exist after this one already.
        Play({}, {});
    }

    // Runs after a failed ASSERT too, which leaves the test's body but not the fixture, and then
    // replays what was played until there.
    void TearDown() override {
        const SyncTestResult again = RunSyncTest({.NewFrame = setup.FrameMaker(),
            .Input = [&](int tick) { return played[size_t(tick - 1)]; },
            .WrongInput =
                [&](int tick) {
                    // A wrong guess for both seats, which a rollback has to undo. The stick goes
                    // through -1, 0 and 1, and the button changes with each tick: tick 4 gives 4 %
                    // 3 - 1 = 0 and a normal attack, tick 5 gives 1 and a jump.
                    SimTickInput wrong = played[size_t(tick - 1)];
                    for (SimSeatInput& seat : wrong.Seats) {
                        seat.Input =
                            WriteInput(Hold({tick % 3 - 1, 0}, tick % 2 ? &Input::Jump : &Input::NormalAttack));
                        // Not even the guess for tick 1 has a payload, so the players' data comes
                        // with the real input alone.
                        seat.Payload.clear();
                    }
                    return wrong;
                },
            .Ticks = int(played.size())});
        EXPECT_TRUE(again.Passed()) << again.Tick << ": " << again.Difference;
    }

    // Goes by the seat and not by the order in the frame, and throws for an empty seat, so that a
    // test fails there instead of going on with nobody.
    Character& Of(int seat) {
        for (Character& character : frame->GetAllCharacters())
            if (character.Fields.Player == SimPlayerRef::FromSeat(seat)) return character;
        throw std::logic_error("the seat has no fighter");
    }
    Character& One() { return Of(0); }
    Character& Two() { return Of(1); }

    static const AttackData& AttackOf(const std::string& state) {
        return *SimAssetDB::Find<CharacterStateData>(state)->AttackData.Instance();
    }
    static Fixed DamageOf(const Character& fighter) { return fighter.CharacterInfo.GeneralInfo.TotalDamage; }

    // The fighter was just hit: `before` is what he had suffered until then, `charge` what a charge multiplies.
    static void ExpectBlow(const Character& fighter, Fixed before, const AttackData& attack, double charge = 1) {
        const KnockbackConfiguration& rules = *SimAssetDB::Find<KnockbackConfiguration>("KnockbackConfiguration");
        // The knockback is reckoned from the damage after the blow. With 20 suffered before, a
        // blow of 10 and no charge, `damage` is 30 and the product below 300; with a charge of 1.5
        // the blow is 15, the damage 35 and the product 525.
        const double blow = attack.Force.Value.ToDouble() * charge, damage = before.ToDouble() + blow;
        EXPECT_NEAR(DamageOf(fighter).ToDouble(), damage, 0.001) << attack.Guid;

        const double weight = fighter.Fields.CharacterData()->General.Weight.ToDouble();
        const double grown =
            (damage / rules.CurrentDamageDivider.ToDouble() + damage * blow / rules.AttackDamageDivider.ToDouble()) *
            rules.WeightDivideOn.ToDouble() / (weight + rules.WeightAdd.ToDouble());
        // The attack's own scale and base come after the global ones, and the base last, so it
        // counts in full whatever the damage and the weight are. The simulation reckons in Fixed
        // and this in double, hence the tolerance.
        const double power = (grown * rules.GlobalScaling.ToDouble() + rules.GloballAdd.ToDouble()) *
                                 attack.Force.KnockbackScale.ToDouble() +
                             attack.Force.KnockbackBase.ToDouble();
        EXPECT_NEAR(fighter.CharacterInfo.KnockbackInfo.Power.ToDouble(), power, 0.05) << attack.Guid;
        EXPECT_EQ(fighter.CharacterInfo.KnockbackInfo.AttackDegree, attack.Force.KnockBackDegree) << attack.Guid;
    }
    // Both wait until the fighter is hurt.
    bool UntilHurt(const Character& fighter, const Input& one = {}, const Input& two = {}) {
        // Read at the call: a blow that has landed during the Press before it doesn't count, and
        // the wait would go on for a further one.
        const Fixed before = DamageOf(fighter);
        return Until([&] { return DamageOf(fighter) > before; }, one, two);
    }

    // Empty while the fighter has no state. The view points to the state's own name, and Play
    // makes a string of it before keeping it.
    static std::string_view StateOf(const Character& fighter) {
        const CharacterStateData* state = fighter.CharacterState.CurrentState();
        return state ? std::string_view(state->StateName) : "";
    }
    // Meet and Approach wait for this, so that the next press begins a move at once instead of
    // falling into one that still goes on.
    static bool IsFree(const Character& fighter) {
        const std::string_view state = StateOf(fighter);
        return fighter.CollisionInfo.below && (state == "Idle" || state == "Run") &&
               !fighter.CharacterInfo.RespawnInfo.IsRespawning;
    }
    static bool IsProtected(const Character& fighter) { return fighter.CharacterInfo.GeneralInfo.InvurnableFrames > 0; }

    // The button is a pointer to a member of Input, so that one function serves for all of them;
    // with null only the stick is held.
    static Input Hold(FixedVector2 stick, SimButton Input::* button = nullptr) {
        Input input{};
        input.Directional = stick;
        if (button) input.*button = true;
        return input;
    }
    static Input Hold(SimButton Input::* button) { return Hold({0, 0}, button); }

    void Play(const Input& one, const Input& two) {
        // Ticks count from 1 and `played` from 0, so the input of a tick is at `tick - 1`, where
        // TearDown looks for it.
        const int tick = int(played.size()) + 1;
        SimTickInput input{.Tick = tick, .Seats = {{.Input = WriteInput(one)}, {.Input = WriteInput(two)}}};
        // The players' data goes in with the first tick. It is kept in `played` like the buttons,
        // so the replay gets it as well.
        if (tick == 1)
            for (int seat : {0, 1}) input.Seats[size_t(seat)].Payload = setup.PlayerPayload(seat);
        played.push_back(input);
        frame->Simulate(played.back(), true);
        // Keeps every state the first fighter is seen in, for tests that ask afterwards whether a
        // short move ever came.
        statesOfOne.insert(std::string(StateOf(One())));
    }
    // False when it doesn't come to that within twenty seconds.
    bool Until(auto&& condition, const Input& one, const Input& two) {
        // What holds already costs no tick. After the last of the 1200 ticks the condition isn't
        // asked again.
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
            if (IsFree(One()) && isNear && faces && One().CharacterInfo.GeneralInfo.Velocity.X == 0) return true;
            // Steps back first when there is no room to turn towards him.
            const bool forward = !isNear || (std::abs(way) > 0.9 && !faces);
            // Take a distance of 1.2 with the second to the right. At 3 units the stick goes to 1,
            // towards him; at 1 unit with the back to him it goes to 1 too, which turns the first
            // round; at 0.5 with the back to him it goes to -1, until more than 0.9 lies between
            // them. Near and facing him, the first lets go of the stick and comes to a stop, so
            // that the distance still holds when a button follows.
            Play(isNear && faces ? Input{} : Hold({(way > 0) == forward ? 1 : -1, 0}), two);
        }
        return false;
    }
    // One tick down and one up, so that the next Press is a new one to the game. `two` is held
    // through both ticks.
    void Press(SimButton Input::* button, FixedVector2 stick = {0, 0}, const Input& two = {}) {
        Play(Hold(stick, button), two);
        Play({}, two);
    }
    // Both stand in the middle of the arena and can be hit.
    bool Meet() {
        // Being ready and being in place have to fall on the same tick: who is driven off or comes
        // back into the arena meanwhile is walked to his place again. They end about 4 units
        // apart, give or take 0.6, with the first on the left.
        auto isReady = [&] { return IsFree(One()) && IsFree(Two()) && !IsProtected(One()) && !IsProtected(Two()); };
        auto towards = [](const Character& fighter, double x) {
            const double way = x - fighter.Transform2D.Position.X.ToDouble();
            return std::abs(way) < 0.3 ? Input{} : Hold({way > 0 ? 1 : -1, 0});
        };
        for (int i = 0; i < 1200; ++i) {
            const Input one = towards(One(), -3), two = towards(Two(), 1);
            if (isReady() && one.Directional.X == 0 && two.Directional.X == 0) return true;
            Play(one, two);
        }
        return false;
    }

    // Kept for the whole test, because TearDown has new frames made from it.
    MatchSetup setup;
    // Owns the duel; `frame` is the same object under its real type and goes when this does.
    std::unique_ptr<SimFrameBase> made;
    Frame* frame = nullptr;
    std::vector<SimTickInput> played;
    std::set<std::string> statesOfOne;
};

TEST_F(DuelTest, BlowsShieldsThrowsAndACounter) {
    Begin("Spartacus", "Thor");
    CharacterInfo& hurt = Two().CharacterInfo;

    // Jabs, one out of the other
    ASSERT_TRUE(Meet() && Approach(1.2));
    Press(&Input::NormalAttack);
    ASSERT_TRUE(UntilHurt(Two()));
    ExpectBlow(Two(), 0, AttackOf("Spartacus/Jab1"));
    // Eighty ticks with the button down on every other one, so that a press falls wherever one jab
    // can lead to the next.
    for (int i = 0; i < 40; ++i) Press(&Input::NormalAttack);
    for (const char* jab : {"Jab1", "Jab2", "Jab3"}) EXPECT_TRUE(statesOfOne.contains(jab)) << jab;

    ASSERT_TRUE(Meet() && Approach(1.5));
    Fixed before = DamageOf(Two());
    Press(&Input::HeavyAttack);
    ASSERT_TRUE(UntilHurt(Two()));
    ExpectBlow(Two(), before, AttackOf("Spartacus/HeavyForward"));

    // A spear from afar
    ASSERT_TRUE(Meet() && Approach(4));
    before = DamageOf(Two());
    Press(&Input::SpecialAttack);
    ASSERT_TRUE(UntilHurt(Two()));
    ExpectBlow(Two(), before, AttackOf("Spartacus/Special"));

    // A shield wears under blows, and breaks
    const Input shield = Hold(&Input::Defend);
    ASSERT_TRUE(Meet());
    before = DamageOf(Two());
    Fixed worn = 0;
    for (int i = 0; i < 6 && StateOf(Two()) != "Dizzy"; ++i) {
        ASSERT_TRUE(Approach(1.5, shield));
        Press(&Input::HeavyAttack, {0, 0}, shield);
        // The condition also measures. `last` is the shield after the tick before, so `worn`
        // becomes the greatest loss within one tick: from 50 to 49.9 by fading is 0.1, from 49.9
        // to 30 by a blow is 19.9, and 19.9 stays.
        Until(
            [&, last = hurt.GeneralInfo.ShieldAmount]() mutable {
                worn = FixedMath::Max(worn, last - hurt.GeneralInfo.ShieldAmount);
                last = hurt.GeneralInfo.ShieldAmount;
                return IsFree(One()) || StateOf(Two()) == "Dizzy";
            },
            {}, shield);
    }
    const ForceAttackData& heavy = AttackOf("Spartacus/HeavyForward").Force;
    // A shield that is held up also fades, and in the tick of the blow `worn` may hold both
    // losses. A sixtieth of what fades in a second is therefore allowed on top.
    const double fadedInATick = Two().Fields.CharacterData()->Shield.FadePerSecond.ToDouble() / 60;
    EXPECT_NEAR(worn.ToDouble(), (heavy.Value * heavy.AttackShieldMultiplier).ToDouble(), fadedInATick + 0.01);
    EXPECT_EQ(StateOf(Two()), "Dizzy");
    // Nothing has come through, not even with the blow that broke the shield, so `before` still
    // holds for the throw below.
    EXPECT_EQ(DamageOf(Two()), before);

    // Held and thrown
    ASSERT_TRUE(Approach(1.1));
    Press(&Input::Grab);
    ASSERT_TRUE(Until([&] { return IsGrabbed(Two()) && StateOf(One()) == "GrabHold"; }, {}, {}));
    Press(&Input::NormalAttack);
    ASSERT_TRUE(UntilHurt(Two()));
    ExpectBlow(Two(), before, AttackOf("common/ThrowForward"));
    EXPECT_TRUE(One().Fields.GrabbingCharacter.IsNone());

    // Struck while he waits behind his shield, the first strikes back
    ASSERT_TRUE(Meet() && Approach(1.3));
    before = DamageOf(Two());
    // The press takes two ticks and the wait four, so the second strikes on the seventh tick, when
    // the first is already on his guard.
    Press(&Input::SpecialAttack, {0, -1});
    for (int i = 0; i < 4; ++i) Play({}, {});
    Play({}, Hold(&Input::NormalAttack));
    ASSERT_TRUE(UntilHurt(Two()));
    ExpectBlow(Two(), before, AttackOf("Spartacus/ShieldStrike"));
    EXPECT_EQ(DamageOf(One()), Fixed(0));

    // Out of the arena, with the credit for it, and back
    for (int i = 0; i < 30 && !hurt.GeneralInfo.IsDead; ++i) {
        ASSERT_TRUE(Meet() && Approach(1.5));
        Press(&Input::HeavyAttack);
        // Ends with his death or when both are free again, whichever comes first, so a blow that
        // doesn't carry him out is followed by another.
        Until([&] { return hurt.GeneralInfo.IsDead || (IsFree(One()) && IsFree(Two())); }, {}, {});
    }
    EXPECT_TRUE(hurt.GeneralInfo.IsDead);
    // Every death has to be credited to the first, who drove him out, and not count as a fall of
    // his own.
    EXPECT_EQ(One().CharacterInfo.GeneralInfo.TotalKills, hurt.GeneralInfo.TotalDeaths);
    EXPECT_TRUE(Until([&] { return !hurt.GeneralInfo.IsDead; }, {}, {}));
    EXPECT_EQ(DamageOf(Two()), Fixed(0));
    EXPECT_TRUE(Until([&] { return StateOf(Two()) == "Spawn"; }, {}, {}));
}

// With the grab's button up again, still down, or another one pressed.
TEST_F(DuelTest, ThrowsWhereTheStickIsHeld) {
    Begin("Spartacus", "Thor");
    // Null leaves the stick alone. The normal attack outweighs the stick: it throws forward
    // although the stick is held backwards.
    for (auto [button, thrown] : {std::pair<SimButton Input::*, const char*>(nullptr, "common/ThrowBackward"),
             {&Input::Grab, "common/ThrowBackward"}, {&Input::NormalAttack, "common/ThrowForward"}}) {
        ASSERT_TRUE(Meet() && Approach(1.1));
        const Fixed before = DamageOf(Two());
        Press(&Input::Grab);
        // Read once before the throw, so that the stick stays on one side even if the thrower
        // turns round.
        const int towards = One().CollisionInfo.faceDir;
        // Grab is down again through this wait, so that in the second case it stays down without a
        // gap when the stick comes in, while in the first it goes up on that very tick.
        ASSERT_TRUE(Until([&] { return IsGrabbed(Two()); }, Hold(&Input::Grab), {}));
        ASSERT_TRUE(Until([&] { return !IsGrabbed(Two()); }, Hold({-towards, 0}, button), {}));
        ExpectBlow(Two(), before, AttackOf(thrown));
    }
}

TEST_F(DuelTest, ASpearComesBackFromAMirror) {
    Begin("Spartacus", "Juggler");
    ASSERT_TRUE(Meet() && Approach(4));
    // Both press on the same tick: the spear has about 4 units to fly, which leaves the mirror
    // time to be up.
    Play(Hold(&Input::SpecialAttack), Hold({0, 1}, &Input::SpecialAttack));
    ASSERT_TRUE(UntilHurt(One()));
    ExpectBlow(One(), 0, AttackOf("Spartacus/Special"));
    // The spear comes back to the left, where the first stands, and drives him on that way. The
    // credit for it goes to the one with the mirror, not to the one who threw.
    EXPECT_EQ(One().CharacterInfo.KnockbackInfo.Direction, -1);
    EXPECT_EQ(One().Fields.HitByLastCharacter, EntityRefCharacter(Two().EntityRef()));
    EXPECT_EQ(DamageOf(Two()), Fixed(0));
}

TEST_F(DuelTest, WhoIsSwallowedIsSpatOutOrGetsFree) {
    Begin("Juggler", "Thor");
    for (bool spits : {false, true}) {
        ASSERT_TRUE(Meet() && Approach(1.2));
        Play(Hold(&Input::SpecialAttack), {});
        ASSERT_TRUE(Until([&] { return IsAbsorbed(Two()); }, {}, {}));
        for (int i = 0; i < 20; ++i) Play({}, Hold(&Input::HeavyAttack));  // nothing that he could do about it
        EXPECT_TRUE(IsAbsorbed(Two()));
        if (spits) Press(&Input::SpecialAttack);
        // In the first round nobody presses anything here, and he has to get free by himself.
        ASSERT_TRUE(Until([&] { return !IsAbsorbed(Two()); }, {}, {}));
        EXPECT_TRUE(One().Fields.AbsorbingCharacter.IsNone());
        // Nothing was suffered before in the second round either, since the first round ends
        // without damage.
        if (spits) ExpectBlow(Two(), 0, AttackOf("Juggler/Spit"));
        else EXPECT_EQ(DamageOf(Two()), Fixed(0));
    }
    EXPECT_EQ(DamageOf(One()), Fixed(0));
}

TEST_F(DuelTest, AChargedBlowHurtsMoreTheLongerItWasHeld) {
    Begin("Juggler", "Thor");
    ASSERT_TRUE(Meet() && Approach(1.3));
    constexpr int Ticks = 90;
    for (int i = 0; i < Ticks; ++i) Play(Hold({0, -1}, &Input::SpecialAttack), {});
    EXPECT_EQ(StateOf(One()), "Charge");
    // The first tick of this wait lets the button go, and the blow with it.
    ASSERT_TRUE(UntilHurt(Two()));
    constexpr double MoreInASecond = 0.5;
    // Ninety ticks are a second and a half, so the force is multiplied by 1 + 0.5 * 90 / 60 =
    // 1.75.
    ExpectBlow(Two(), 0, AttackOf("Juggler/Strike"), 1 + MoreInASecond * Ticks / 60);
}

// Before he can, and let go by then.
TEST_F(DuelTest, AShotGoesWhereTheStickWasWhenItWasAskedFor) {
    Begin("Spartacus", "Thor", "Blaster");
    ASSERT_TRUE(Until([&] { return frame->GetAllItems().begin() != frame->GetAllItems().end(); }, {}, {}));
    ASSERT_TRUE(Meet());
    Press(&Input::NormalAttack);
    ASSERT_TRUE(One().CharacterItemInfo.IsHoldingItem() && Approach(3));
    const int towards = One().CollisionInfo.faceDir;
    // Turns his back on the second, so that a shot which went where he looks would miss.
    Press(nullptr, {-towards, 0});
    Press(&Input::SpecialAttack, {0, 1});
    ASSERT_TRUE(Until([&] { return StateOf(One()) == "Land"; }, {}, {}));
    for (int i = 0; i < 3; ++i) Play(Hold({towards, 0}, &Input::NormalAttack), {});
    // He hasn't turned yet, for the landing still goes on. From here on nothing is pressed, so a
    // hit can come only from the press that was kept, together with its stick.
    EXPECT_EQ(One().CollisionInfo.faceDir, -towards);
    EXPECT_TRUE(UntilHurt(Two()));
}

struct ItemInHand {
    const char* Item;
    const char* Attack;
    // How near he goes before he uses the item, as given to Approach.
    double Reach;
};

class ItemDuelTest : public DuelTest, public testing::WithParamInterface<ItemInHand> {};

TEST_P(ItemDuelTest, HitsWhenItIsUsed) {
    Begin("Spartacus", "Thor", GetParam().Item);
    ASSERT_TRUE(Until([&] { return frame->GetAllItems().begin() != frame->GetAllItems().end(); }, {}, {}));
    ASSERT_TRUE(Meet());
    // The same button picks the item up here and uses it below, so he must have it in hand before
    // he sets out.
    Press(&Input::NormalAttack);
    EXPECT_TRUE(One().CharacterItemInfo.IsHoldingItem());
    ASSERT_TRUE(Approach(GetParam().Reach));
    Press(&Input::NormalAttack);
    ASSERT_TRUE(UntilHurt(Two()));
    // Found under its own name and not through a state as in AttackOf, since the blow comes from
    // the item.
    ExpectBlow(Two(), 0, *SimAssetDB::Find<AttackData>(GetParam().Attack));
}

// The items' names become the names of the tests, so they have to differ and may hold nothing but
// letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Items, ItemDuelTest,
    testing::Values(ItemInHand{"Blaster", "BlasterShot", 3}, ItemInHand{"Bomb", "BombBlast", 1}),
    [](const auto& info) { return std::string(info.param.Item); });
