/*
 * Tests attribute curves and sums, modifiers that run out after some ticks, and perks set off by
 * hits. Modifiers are built with Faster and handed over with Activate; each Merge then stands for
 * one tick, combining what is active into ActiveModifier before it counts the remaining ticks
 * down. A modifier of one tick therefore still shows after the first Merge and is gone after the
 * second.
 */
#include "sim/character/CharacterModifiers.h"

#include "sim/character/PlayerModifiers.h"
#include "sim/combat/CombatArena.h"
#include "sim/records/PlayerAttributeSums.h"

namespace vorlan::sim {
namespace {

TEST(PlayerAttributesTest, CurvesRoundInTheirOrder) {
    struct Case {
        PlayerAttributeType Type;
        double Base, AtNone, AtAll, Points, Expected;
    };
    // Points run from 0 to 100 and are held within that range, so 140 counts as 100 and -5 as 0.
    // FlatFlat adds: 10 + 25 * 40 / 100 = 20. ScalingScaling multiplies: halfway between 1 and 2
    // it gives 10 * 1.5 = 15. ScalingFlat at full points adds the difference: 10 + (26 - 1) = 35.
    for (const Case& c : {Case{PlayerAttributeType::FlatFlat, 10, 0, 25, 40, 20},
             Case{PlayerAttributeType::FlatFlat, 10, 0, 25, 140, 35},
             Case{PlayerAttributeType::FlatFlat, 10, 0, 25, -5, 10},
             Case{PlayerAttributeType::FlatFlat, 10, 0, 5, 50, 12.4993896484375},
             Case{PlayerAttributeType::ScalingScaling, 10, 1, 2, 50, 15},
             Case{PlayerAttributeType::ScalingScaling, 10, 2, 1, 50, 15},
             Case{PlayerAttributeType::ScalingFlat, 10, 1, 26, 100, 35},
             Case{PlayerAttributeType::ScalingFlat, 10, 1, 5, 100, 13.99932861328125}}) {
        auto fixed = [](double value) { return Fixed::FromFloat(float(value)); };
        PlayerAttributeConfiguration curve{c.Type, fixed(c.AtNone), fixed(c.AtAll)};
        // Compares exactly, although two results fall just short of 12.5 and 14. Those are traces
        // of fixed-point steps, so the same formula calculated in another order may fail here.
        EXPECT_EQ(curve.Calculate(fixed(c.Base), fixed(c.Points), 100).ToDouble(), c.Expected);
    }
}

TEST(PlayerAttributesTest, SetsAddUpAndAreNamedForTheScreens) {
    PlayerAttributes two = AllAttributes(1) + AllAttributes(1);
    EXPECT_EQ(Average(two), Fixed(2));
    EXPECT_EQ(Average(two - two), Fixed(0));
    auto entries = AsDictionary(two.Defence);
    ASSERT_EQ(entries.size(), 9u);
    // Checks the position as well as the name, so reordering the entries fails too.
    EXPECT_EQ(entries[0], std::pair(std::string("damage_ground"), 2.0));
    EXPECT_EQ(entries[6].first, "shield_strength");
}

struct ModifiersTest : CombatArena {
    static bool HasEnded(const CharacterModifier& modifier) { return modifier.LastFrameAlive(); }
    void Merge(Character& character) {
        ExecuteAllModifiers(*frame, character, HasEnded);
        SubtractModifiersFramesAlive(character);
    }
    static CharacterModifierData Faster(Fixed factor, int ticks) {
        CharacterModifierData data;
        data.Enabled = true;
        data.Modifier.FramesAlive = ticks;
        data.Modifier.Speed = {true, factor};
        return data;
    }
};

TEST_F(ModifiersTest, RunTheirTicksAndMultiplyUpToTheCap) {
    Start();
    Character& fighter = AddFighter(0, 0);
    const CharacterModifier& active = fighter.CharacterModifierInfo.ActiveModifier;
    Activate(*frame, Faster(1.5_fp, 3), fighter);
    Activate(*frame, Faster(2, 1), fighter);
    Merge(fighter);
    // 1.5 * 2 would be 3, but the cap holds it at 2.5. The factor of 2 lasts one tick, so 1.5
    // remains for the next two, and then 1.
    EXPECT_EQ(active.Speed.GetValue(), 2.5_fp);
    Merge(fighter);
    EXPECT_EQ(active.Speed.GetValue(), 1.5_fp);
    Merge(fighter);
    EXPECT_EQ(active.Speed.GetValue(), 1.5_fp);
    Merge(fighter);
    EXPECT_EQ(active.Speed.GetValue(), Fixed(1));
}

TEST_F(ModifiersTest, A21stIsRefused) {
    Start();
    // Has to exist before the modifiers are added, to catch the message about the last one.
    LogCapture log;
    Character& fighter = AddFighter(0, 0);
    for (int i = 0; i < 21; ++i) Activate(*frame, Faster(1, 3), fighter);
    EXPECT_EQ(fighter.CharacterModifierInfo.ModifiersCount, 20);
    EXPECT_NE(log.text.find("refused"), std::string::npos);
}

TEST_F(ModifiersTest, BodiesGrowFromTheirFeetAndStayTriggers) {
    Start();
    Character& fighter = AddFighter(0, 0);
    CharacterModifierData large = Faster(1, 1);
    large.Modifier.Size = {true, 2};
    Activate(*frame, large, fighter);
    Merge(fighter);
    // Twice the size doubles the extents from 0.9 to 1.8, and the middle rises by the same 0.9, so
    // the feet stay at 0.
    EXPECT_EQ(fighter.Transform2D.Position.Y, 0.9_fp * 2);
    EXPECT_EQ(fighter.DynamicBody.Shape.BoxExtents.Y, 0.9_fp * 2);
    // Trigger and layer must survive the change of shape.
    EXPECT_TRUE(fighter.DynamicBody.IsTrigger);
    EXPECT_EQ(fighter.DynamicBody.Layer, SimLayer::Character);
    Merge(fighter);
    // The size has run out, so the body shrinks back and its middle comes down again.
    EXPECT_EQ(fighter.Transform2D.Position.Y, 0.9_fp);
}

TEST_F(ModifiersTest, PerksStackToTheirLimitThenRenewTheOldest) {
    PlayerModifierConfiguration& perk = Add<PlayerModifierConfiguration>("Rage");
    perk.Trigger = CharacterModifierTrigger::OnHit;
    perk.TriggerThreshold = 10;
    perk.MaxActiveCount = 2;
    perk.Modifier = Faster(1.25_fp, 10);
    Start();
    Character& fighter = AddFighter(0, 0);
    PlayerConfig config;
    config.Modifiers = {"Rage"};
    // The fighter gets his perks through the player configuration, which names them.
    fighter.Fields.PlayerConfigId = frame->AddPlayerConfigData(config);
    auto hit = [&](Fixed damage) {
        ActivatePlayerModifier(*frame, fighter, nullptr, CharacterModifierTrigger::OnHit, damage);
    };
    // Just below the threshold nothing happens, while a hit of exactly 10 is enough.
    hit(Fixed::FromFloat(9.99f));
    EXPECT_EQ(fighter.CharacterModifierInfo.PlayerModifiersCount, 0);
    hit(10);
    Merge(fighter);
    hit(10);
    Merge(fighter);
    EXPECT_EQ(fighter.CharacterModifierInfo.ActiveModifier.Speed.GetValue(), 1.25_fp * 1.25_fp);
    hit(10);
    const auto& instances = fighter.CharacterModifierInfo.PlayerModifiers[0].FramesAlives;
    // The first instance has gone from 10 to 8 in two merges and the second from 10 to 9. The
    // third hit finds both places taken and sets the older one back to 10; the 9 stays, and no
    // third instance appears.
    EXPECT_EQ(instances[0], 10);
    EXPECT_EQ(instances[1], 9);
    EXPECT_EQ(instances[2], 0);
}

}  // namespace
}  // namespace vorlan::sim
