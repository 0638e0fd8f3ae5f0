/*
 * Puts fighters into a small arena, drives them through single state changes or calls one function
 * directly, and checks the fields left behind. Most tests fill the records by hand first, so a
 * change meets exactly the requests, links and timers that the case needs. Some cases run two
 * changes on the same fighters, and there the second starts from what the first one left. Nothing
 * passes from one test to another, because the fixture is built and started anew for each.
 */
#include "sim/character/CharacterStateManager.h"
#include "sim/character/Holds.h"
#include "sim/character/StateActions.h"
#include "sim/character/Transformation.h"

#include "sim/character/FighterArena.h"
#include "sim/tuning/TransformPosition.h"

namespace vorlan::sim {
namespace {

class CharacterStateManagerTest : public FighterArena {
protected:
    void SetUp() override { StartOn({ArenaBox({0, -2}, {10, 2})}); }
};

TEST_F(CharacterStateManagerTest, ACharacterCanHoldAChargeForItsTimeAndReleaseIt) {
    Character& fighter = AddFighterAt(0, 0.9);
    Change(fighter, CharacterStateType::SpecialAttackCharge);
    fighter.CharacterInfo.FramesCharging = 180;  // 3 seconds, of which 2 count
    Change(fighter, CharacterStateType::SpecialAttack);
    // The charge belongs to the attack, so it has to be active once the attack has begun and not
    // merely while charging.
    EXPECT_TRUE(fighter.CharacterState.ActiveCharge);
    EXPECT_EQ(fighter.CharacterState.ChargeMultipliers.damageMultiplier, Fixed(2));
    // Entering the attack a second time must keep the charge. Only the later change to None, which
    // is no special attack, ends it.
    Change(fighter, CharacterStateType::SpecialAttack);  // begins anew
    EXPECT_TRUE(fighter.CharacterState.ActiveCharge);
    Change(fighter, CharacterStateType::None);
    EXPECT_FALSE(fighter.CharacterState.ActiveCharge);
}

TEST_F(CharacterStateManagerTest, PlainStatesForgetSomeRequests) {
    Character& fighter = AddFighterAt(0, 0.9);
    for (auto [request, survives] :
        {std::pair(RequestAnimState::Jump, true), std::pair(RequestAnimState::Block, false)}) {
        // Set afresh in each round, because the change itself may clear it. Jump has to outlive
        // the change and Block must not.
        fighter.CharacterInfo.RequestAnimState = request;
        Change(fighter, CharacterStateType::None);
        EXPECT_EQ(fighter.CharacterInfo.RequestAnimState == request, survives) << EnumName(request);
    }
}

TEST_F(CharacterStateManagerTest, LettingGoFreesOnlyWhomTheCharacterStillHolds) {
    Character& holder = AddFighterAt(0, 0.9);
    Character& held = AddFighterAt(1, 0.9);
    Character& other = AddFighterAt(2, 0.9);
    // In the first round the victim's link points back to the holder, so letting go frees it. In
    // the second it points to somebody else, and the holder may then clear only its own link.
    for (Character* owner : {&holder, &other}) {
        Change(holder, CharacterStateType::GrabHold);
        // The links are written after GrabHold has begun, so that state starts with empty hands
        // here and only the change to None meets them.
        holder.Fields.GrabbingCharacter = held.EntityRef();
        held.Fields.GrabbedByCharacter = owner->EntityRef();
        held.CharacterInfo.PrimaryAnimState = PrimaryAnimState::Grabbed;
        Change(holder, CharacterStateType::None);
        EXPECT_FALSE(IsGrabbing(holder));
        EXPECT_EQ(IsGrabbed(held), owner == &other);
    }
}

TEST_F(CharacterStateManagerTest, HandsThatCloseOnNobodyOpenAgain) {
    Character& fighter = AddFighterAt(0, 0.9);
    fighter.CharacterInfo.RequestAnimState = RequestAnimState::GrabHold;
    // GrabbingCharacter was never set, so the state finds no victim and must replace the pending
    // GrabHold request with a release.
    Change(fighter, CharacterStateType::GrabHold);  // somebody has hit the victim free meanwhile
    EXPECT_EQ(fighter.CharacterInfo.RequestAnimState, RequestAnimState::GrabRelease);
}

TEST_F(CharacterStateManagerTest, ACooldownEndsOnItsTick) {
    Character& fighter = AddFighterAt(0, 0.9);
    const CharacterData& data = *fighter.Fields.CharacterData();
    frame->Number = 100;
    data.RecordCooldown(*frame, fighter, CooldownExecutionType::SpecialUp);
    data.RecordCooldown(*frame, fighter, CooldownExecutionType::AirUp);  // has none
    // Only SpecialUp leaves a record. An action without a cooldown must not take up an entry.
    EXPECT_EQ(fighter.CollisionInfo.CooldownExecutionsCount, 1);
    frame->Number = 129;
    EXPECT_TRUE(data.IsOnCooldown(*frame, fighter, CooldownExecutionType::SpecialUp));
    // Recorded on tick 100, the cooldown still holds on 129 and is over on 130, so it lasts 30
    // ticks with the last one excluded. Nothing but this query runs before the count is read, so
    // asking also removes the expired record.
    frame->Number = 130;
    EXPECT_FALSE(data.IsOnCooldown(*frame, fighter, CooldownExecutionType::SpecialUp));
    EXPECT_EQ(fighter.CollisionInfo.CooldownExecutionsCount, 0);
}

TEST_F(CharacterStateManagerTest, ASuccessorTakesOverPlaceDamageAndWhatOthersKnow) {
    Character& old = AddFighterAt(3, 0.9);
    Character& opponent = AddFighterAt(0, 0.9);
    Character& successor = AddFighterAt(-5, 5);
    Item* item = frame->CreateItem();
    item->Fields.LinkedCharacter = old.EntityRef();
    old.CharacterItemInfo.LinkedHoldingItem = item->EntityRef();
    old.CharacterInfo.GeneralInfo.TotalDamage = 42;
    old.CollisionInfo.faceDir = -1;
    opponent.Fields.HitByLastCharacter = old.EntityRef();
    // The bomb is linked from its own side only, unlike the item in the hand, so the successor
    // must also inherit items that the old character's record doesn't name.
    Item* bomb = frame->CreateItem();
    bomb->Fields.LinkedCharacter = old.EntityRef();
    Attack *shot = frame->CreateAttack(), *blow = frame->CreateAttack();
    shot->Fields.Source = old.EntityRef();
    blow->Fields.Source = opponent.EntityRef();
    blow->Fields.HittedEntities.HittedCharacters = {1, {EntityRefCharacter(old.EntityRef())}};

    TransformPosition position{};
    // The offset is mirrored by the old character's facing: 3 + 1 * -1 = 2 across and 0.9 + 0.5 =
    // 1.4 up. The successor's own starting place counts for nothing.
    position.Offset = {1, 0.5_fp};
    MigrateFrom(*frame, successor, old, position);
    EXPECT_NEAR(X(successor), 2, 0.001);
    EXPECT_NEAR(Y(successor), 1.4, 0.001);
    EXPECT_EQ(successor.CharacterInfo.GeneralInfo.TotalDamage, Fixed(42));
    EXPECT_EQ(opponent.Fields.HitByLastCharacter, successor.EntityRef());
    EXPECT_EQ(item->Fields.LinkedCharacter, successor.EntityRef());
    EXPECT_EQ(bomb->Fields.LinkedCharacter, successor.EntityRef());
    EXPECT_EQ(shot->Fields.Source, successor.EntityRef());
    EXPECT_EQ(blow->Fields.HittedEntities.HittedCharacters.HittedCharacters[0], successor.EntityRef());
    EXPECT_FALSE(old.CharacterItemInfo.IsHoldingItem());
}

TEST_F(CharacterStateManagerTest, AStateMovesTheCharacterAsItsWindowSays) {
    Character& fighter = AddFighterAt(0, 0.9);
    fighter.CollisionInfo.faceDir = -1;
    fighter.CharacterModifierInfo = {};
    CharacterMovementStateInfo& window = fighter.CharacterInfo.MovementStateInfo;
    window.Velocity = {4, 3};
    Input stick{};
    stick.Directional = {1, 0};
    auto velocity = [&] { return GetStateVelocity(*frame, fighter, stick, {0, 0}, -1); };
    EXPECT_EQ(velocity(), (FixedVector2{-4, 3}));
    // The window alone gives 4 * -1 = -4. With InfluenceX the stick, held to the right, adds 4 *
    // 0.7 = 2.8, which leaves -1.2.
    window.InfluenceX = true;
    EXPECT_NEAR(velocity().X.ToDouble(), -4 + 4 * 0.7, 0.001);
}

}  // namespace
}  // namespace vorlan::sim
