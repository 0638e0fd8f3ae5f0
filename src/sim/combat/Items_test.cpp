/*
 * Checks the item rules by stepping the item system alone, tick by tick, in a small arena. Two
 * items cover the main paths: the Blaster is fired from the hand by a press, and the Mine is
 * placed and then fires by itself. Both shoot the same attack with a delay of three frames, so the
 * tests can count the exact tick on which it appears.
 */
#include "sim/combat/Items.h"

#include "sim/combat/CombatArena.h"
#include "sim/frame/PlayerInput.h"

namespace vorlan::sim {
namespace {

// Start is called by the tests themselves, as they differ in the items they enable. The numbers
// set here fix the frames that the tests expect.
struct ItemsTest : CombatArena {
    ItemsTest() {
        ItemConfiguration& configuration = Add<ItemConfiguration>("Items");
        configuration.Gravity = 360;
        configuration.SpawnFrequencyBrackets = {{ItemSpawnFrequency::Low, "low", {5, 10}}};
        Add<PointsData>("ItemPoints").Points = {{.Position = {3, 4}}};
        AddAttack("Rocket", AttackType::Projectile, 7).General.CreateOnFrame = 3;
        Spec("Blaster", ItemType::Shoot, ItemTrigger::Input);
        Spec("Mine", ItemType::Place, ItemTrigger::SelfExecuting).Cooldown = 0.5_fp;
    }
    ItemSpec& Spec(std::string guid, ItemType type, ItemTrigger trigger) {
        ItemSpec& spec = Add<ItemSpec>(std::move(guid));
        spec.Type = type;
        spec.Trigger = trigger;
        spec.SpawnChance = 5;
        spec.AttackData = "Rocket";
        // The activated Blaster stays with its holder, while the Mine stays where it was put.
        spec.UseCharacterPosWhenActivated = type == ItemType::Shoot;
        spec.DestroyConditions = {.TimeIdle = 12, .TimeAfterPickup = 20, .Executions = 1};
        spec.ShapeConfig.Physics = SimShapeConfig::Box({0.35_fp, 0.35_fp});
        return spec;
    }
    // Skips the random spawn and goes through the pickup signal, so links, state and cooldown are
    // those of a real pickup.
    Item& Give(Character& character, std::string_view guid) {
        Item& item = *frame->CreateItem();
        const ItemSpec& spec = *SimAssetDB::Find<ItemSpec>(guid);
        item.Fields.ItemSpec_.Set(&spec);
        item.Fields.DestroyConditions = spec.DestroyConditions;
        item.DynamicBody.Initialise(spec.ShapeConfig.Physics, 1);
        frame->Signals.OnItemPickup(item.EntityRef(), character.EntityRef());
        // Takes back the request that the pickup made, so that a test sees only what comes later.
        character.CharacterInfo.RequestAnimState = RequestAnimState::None;
        return item;
    }
    void Ticks(int count) {
        for (int i = 0; i < count; ++i) {
            // The number goes up first, so Update sees the new frame. No other system runs, and
            // nothing else changes between ticks.
            ++frame->Number;
            ItemSystem().Update(*frame);
        }
    }
    int CountAttacks() {
        int count = 0;
        for ([[maybe_unused]] const Attack& attack : frame->GetAllAttacks()) ++count;
        return count;
    }
};

// The default start frame of 600 plus 5 to 10 seconds at 60 ticks gives 900 to 1199.
TEST_F(ItemsTest, TheFirstAppearsInItsBracketAndFreezesDelayIt) {
    Start({"Blaster", "Mine"});
    const int32_t& next = frame->Global().ItemData.FrameNextItemSpawn;
    Ticks(600);
    EXPECT_GE(next, 900);
    EXPECT_LT(next, 1200);
    const int32_t planned = next;
    // Nothing in Ticks counts the freeze down, so it lasts for all 30 ticks and moves the plan by
    // as many.
    frame->Global().FreezeFrameData.TotalFrames = 1;
    Ticks(30);
    EXPECT_EQ(next, planned + 30);
}

// The first update is on frame 5001, far beyond the start frame, with no plan yet; a plan has to
// be made and to lie ahead.
TEST_F(ItemsTest, AMatchThatBeginsLateHasThemToo) {
    Start({"Blaster"});
    frame->Number = 5000;
    Ticks(1);
    EXPECT_GT(frame->Global().ItemData.FrameNextItemSpawn, 5001);
}

TEST_F(ItemsTest, AHeldItemFiresAfterItsDelayAndEnds) {
    Start({"Blaster"});
    Character& fighter = AddFighter(0, 0);
    Item& item = Give(fighter, "Blaster");
    EXPECT_TRUE(UseItem(*frame, fighter, ItemTrigger::Input)) << "it still cools down, but the press is used up";
    EXPECT_EQ(item.Fields.State, ItemState::Hold);
    Ticks(1);
    // This use takes the delay from 3 to 2. Two ticks bring it to 0 without an attack, the third
    // creates it, and the fourth removes the item, which has no executions left.
    UseItem(*frame, fighter, ItemTrigger::Input);
    Ticks(2);
    EXPECT_EQ(CountAttacks(), 0);
    Ticks(1);
    EXPECT_EQ(CountAttacks(), 1);
    Ticks(1);
    EXPECT_FALSE(item.IsLive());
}

TEST_F(ItemsTest, APlacedItemFiresByItselfAndLeavesItsOwnerAlone) {
    Start({"Mine"});
    Character& fighter = AddFighter(0, 0);
    Item& item = Give(fighter, "Mine");
    Ticks(1);
    UseItem(*frame, fighter, ItemTrigger::Input);
    EXPECT_FALSE(fighter.CharacterItemInfo.IsHoldingItem());
    fighter.CharacterInfo.RequestAnimState = RequestAnimState::Jump;
    // The cooldown of half a second is 30 ticks, so after 29 no shot has been spent. Tick 30
    // shoots and takes the delay to 2, ticks 31 and 32 bring it to 0, and the attack comes on tick
    // 33.
    Ticks(29);
    EXPECT_EQ(item.Fields.DestroyConditions.Executions, 1);
    Ticks(4);
    EXPECT_EQ(CountAttacks(), 1);
    EXPECT_EQ(fighter.CharacterInfo.RequestAnimState, RequestAnimState::Jump);

    Item& orphan = Give(fighter, "Mine");
    Ticks(1);
    UseItem(*frame, fighter, ItemTrigger::Input);
    // The mine still names its owner, and a link that leads to nobody ends it on the next tick.
    frame->DestroyCharacter(&fighter);
    Ticks(1);
    EXPECT_FALSE(orphan.IsLive());
}

TEST_F(ItemsTest, ADroppedItemForgetsItsShot) {
    Start({"Blaster"});
    Character& fighter = AddFighter(0, 0);
    Item& item = Give(fighter, "Blaster");
    Ticks(1);
    // Leaves a shot waiting with 2 frames to go, which the drop has to clear.
    UseItem(*frame, fighter, ItemTrigger::Input);
    Drop(*frame, item);
    EXPECT_TRUE(item.Fields.LinkedCharacter.IsNone());
    EXPECT_EQ(item.Fields.State, ItemState::Idle);
    EXPECT_FALSE(item.Fields.ItemAttackSpawnData.IsWaiting());
}

TEST_F(ItemsTest, OnlyAFreshPressOfFreeHandsPicksUp) {
    Start({"Blaster"});
    Character& fighter = AddFighter(0, 0);
    fighter.CharacterInfo.CharacterBotInfo.IsBot = true;
    Item& item = *frame->CreateItem();
    item.Fields.ItemSpec_.Set(SimAssetDB::Find<ItemSpec>("Blaster"));
    SimButton& button = fighter.CharacterInfo.CharacterBotInfo.BotInput.NormalAttack;
    const EntityRefCharacter held = AddFighter(1, 1).EntityRef(), nobody = EntityRefCharacter::None();
    // The case that succeeds comes last, because afterwards the hand is full and would refuse for
    // that reason alone. The first fails for a button that is merely held down, the second for
    // hands that hold a fighter.
    for (auto [pressed, grabbing, isPickedUp] :
        {std::tuple(Held(), nobody, false), {SimButton(true), held, false}, {SimButton(true), nobody, true}}) {
        button = pressed;
        fighter.Fields.GrabbingCharacter = grabbing;
        frame->Signals.OnTriggerDynamicCharacterItem(fighter, item, SimDynamicCollisionInfo{});
        EXPECT_EQ(fighter.CharacterItemInfo.IsHoldingItem(), isPickedUp);
    }
}

}  // namespace
}  // namespace vorlan::sim
