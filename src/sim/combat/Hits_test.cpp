/*
 * Checks how hits work out in damage, knockback, freezing, shields, counters and holds. HitsArena
 * registers the attacks and starts the arena, and HitsTest adds two fighters on opposing teams.
 * The tests create an attack with Strike, bring it into contact with Touch, and read the result
 * from the fighters' fields. A fresh Strike is needed for a second hit, because one attack reaches
 * the same fighter once.
 */
#include "sim/combat/Hits.h"

#include "sim/combat/CombatArena.h"

namespace vorlan::sim {
namespace {

struct HitsArena : CombatArena {
    HitsArena() {
        AddAttack("Blow", AttackType::Melee, 15);
        AddAttack("Arrow", AttackType::Projectile, 15);
        AddAttack("Hold", AttackType::Grab, 0).Grab.HoldOffset = {0.9_fp, 0};
        AddAttack("Swallow", AttackType::Absorb, 0).Absorb.DurationInFrames = 100;
        Start();
    }
};

// The reference hurt is the defender's own CharacterInfo, so it shows changes at once and must be
// declared after defender.
struct HitsTest : HitsArena {
    Character& attacker = AddFighter(0, 0);
    Character& defender = AddFighter(1, 1);
    CharacterInfo& hurt = defender.CharacterInfo;
};

// The total goes from 50 to 65 before the power is computed. The power exceeds 80, so the defender
// flies instead of flinching, and it ends up facing the attacker.
TEST_F(HitsTest, LaunchesByPercentageDamageAndWeight) {
    hurt.GeneralInfo.TotalDamage = 50;
    Touch(Strike(attacker, "Blow"), defender);
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, Fixed(65));
    // Comparing the raw value demands the same result to the last bit, so even a reordered
    // multiplication can fail here.
    EXPECT_EQ(hurt.KnockbackInfo.Power, Fixed::FromRaw(5999191));  // 91.54
    EXPECT_EQ(hurt.StunnedInfo.StunnedFrames, 36);
    EXPECT_EQ(hurt.PrimaryAnimState, PrimaryAnimState::KnockbackStart);
    EXPECT_EQ(hurt.KnockbackInfo.Direction, 1);
    EXPECT_EQ(defender.CollisionInfo.faceDir, -1);
    EXPECT_EQ(defender.Fields.HitByLastCharacter, attacker.EntityRef());
}

TEST_F(HitsTest, FreezesBothOnlyWhenBodiesMeet) {
    hurt.FreezeFrameData.TotalFrames = 2;
    Touch(Strike(attacker, "Arrow"), defender);
    EXPECT_EQ(hurt.FreezeFrameData.TotalFrames, 9);  // the root of 15, 0.3 for each point and 1.5
    EXPECT_EQ(attacker.CharacterInfo.FreezeFrameData.TotalFrames, 0);
    // The new freeze would be 9 frames, so the 20 already running must survive.
    attacker.CharacterInfo.FreezeFrameData.TotalFrames = 20;
    Touch(Strike(attacker, "Blow"), defender);
    EXPECT_EQ(attacker.CharacterInfo.FreezeFrameData.TotalFrames, 20);
}

// Three contacts with one blow must leave 15 damage and not 45, and neither a team mate nor the
// attacker himself may be hurt.
TEST_F(HitsTest, HitsEverybodyOnceAndNoTeamMates) {
    Character& friendOfAttacker = AddFighter(1, 0);
    Attack& blow = Strike(attacker, "Blow");
    for (int contact = 0; contact < 3; ++contact) {
        Touch(blow, defender);
        Touch(blow, friendOfAttacker);
        Touch(blow, attacker);
    }
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, Fixed(15));
    EXPECT_EQ(friendOfAttacker.CharacterInfo.GeneralInfo.TotalDamage, Fixed(0));
    EXPECT_EQ(attacker.CharacterInfo.GeneralInfo.TotalDamage, Fixed(0));
}

TEST_F(HitsTest, ResistanceBearsTheHitWithoutFlight) {
    hurt.KnockbackResistanceStateInfo.Active = true;
    // A threshold equal to the blow's 15 still bears it. Lowering it to 14 below lets the next
    // blow through.
    hurt.KnockbackResistanceStateInfo.DamageThreshold = 15;
    Touch(Strike(attacker, "Blow"), defender);
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, Fixed(15));
    EXPECT_FALSE(hurt.IsInPrimary());
    hurt.KnockbackResistanceStateInfo.DamageThreshold = 14;
    Touch(Strike(attacker, "Blow"), defender);
    EXPECT_TRUE(hurt.IsInPrimary());
}

TEST_F(HitsTest, PointsOfBothSidesScaleTheDamage) {
    attacker.CharacterInfo.Attributes.Attack.DamageGround = 50;
    hurt.Attributes.Defence.DamageGround = 30;
    Attack& blow = Strike(attacker, "Blow");
    // The damage is changed on this one attack's own copy of the numbers, after Strike has made
    // it.
    blow.Fields.AttackInfo.Damage = 10;
    Touch(blow, defender);
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, Fixed::FromRaw(695544));  // 10.61
}

TEST_F(HitsTest, AChargeCountsInFull) {
    Attack& blow = Strike(attacker, "Blow");
    blow.Fields.ActiveCharge = true;
    blow.Fields.ChargeMultipliers.damageMultiplier = 2;
    Touch(blow, defender);
    // The multiplier of 2 applies to the blow's 15, giving 30.
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, Fixed(30));
}

// The first blow takes the shield from 15 to exactly 0, which stuns but does not break it. The
// second breaks it, and the third must not report a further break.
TEST_F(HitsTest, ShieldsWearAndBreakOnce) {
    Enter(defender, CharacterStateType::Block);
    hurt.GeneralInfo.ShieldAmount = 15;
    Touch(Strike(attacker, "Blow"), defender);
    EXPECT_EQ(hurt.GeneralInfo.ShieldAmount, Fixed(0));
    EXPECT_EQ(hurt.StunnedInfo.ShieldStunnedFrames, 12);
    EXPECT_EQ(hurt.RequestAnimState, RequestAnimState::None);
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, Fixed(0));

    // Empties the frame's event queue and counts the events whose Id is 3.
    auto breaks = [&] {
        int count = 0;
        for (SimEventBase* event = frame->TakeEvents(); event;) {
            count += event->Id() == 3;
            // Steps on to Tail before releasing the event, because its Tail must not be read after
            // the release.
            std::exchange(event, event->Tail)->Release();
        }
        return count;
    };
    // Throws away what the first blow queued, so the count below covers the next two blows alone.
    breaks();
    Touch(Strike(attacker, "Blow"), defender);
    Touch(Strike(attacker, "Blow"), defender);
    EXPECT_EQ(hurt.RequestAnimState, RequestAnimState::Dizzy);
    EXPECT_EQ(breaks(), 1);
}

TEST_F(HitsTest, CountersAnswerInsideTheirWindowOnly) {
    // Find returns a const asset, so the cast is needed to set the window in the asset that the
    // simulation itself reads.
    const_cast<CharacterStateData*>(SimAssetDB::Find<CharacterStateData>("SpecialAttackCounter"))->Counter = {5, 25};
    Enter(defender, CharacterStateType::SpecialAttackCounter);
    // The window's end is exclusive: at 24 the blow is countered without damage, at 25 it lands in
    // full.
    defender.CharacterState.FramesAlive = 24;
    Touch(Strike(attacker, "Blow"), defender);
    EXPECT_EQ(hurt.RequestAnimState, RequestAnimState::SpecialAttackCounter);
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, Fixed(0));
    defender.CharacterState.FramesAlive = 25;
    Touch(Strike(attacker, "Blow"), defender);
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, Fixed(15));
}

TEST_F(HitsTest, AThirdFighterFreesGrabberAndGrabbed) {
    Character& third = AddFighter(2, 2);
    Touch(Strike(attacker, "Hold"), defender);
    EXPECT_EQ(defender.Fields.GrabbedByCharacter, attacker.EntityRef());
    EXPECT_EQ(attacker.CharacterInfo.RequestAnimState, RequestAnimState::GrabHold);
    // The grabbed fighter is moved to the HoldOffset of 0.9 that HitsArena gave the attack.
    EXPECT_EQ(defender.Transform2D.Position.X, 0.9_fp);

    Touch(Strike(attacker, "Hold"), third);  // both hands are full
    EXPECT_TRUE(third.Fields.GrabbedByCharacter.IsNone());

    // The blow launches the defender, and Launch releases the grab first, which clears the link on
    // both fighters and asks the grabber for his release animation.
    Touch(Strike(third, "Blow"), defender);
    EXPECT_TRUE(defender.Fields.GrabbedByCharacter.IsNone());
    EXPECT_TRUE(attacker.Fields.GrabbingCharacter.IsNone());
    EXPECT_EQ(attacker.CharacterInfo.RequestAnimState, RequestAnimState::GrabRelease);
    EXPECT_TRUE(hurt.IsInKnockback());
}

TEST_F(HitsTest, AThrowEndsTheHoldWithoutLettingGo) {
    Touch(Strike(attacker, "Hold"), defender);
    Enter(attacker, CharacterStateType::Throw);
    // The grab left GrabHold in this field. Clearing it shows whether the throw asks for anything,
    // and it must not.
    attacker.CharacterInfo.RequestAnimState = RequestAnimState::None;
    Touch(Strike(attacker, "Blow"), defender);
    EXPECT_TRUE(attacker.Fields.GrabbingCharacter.IsNone());
    EXPECT_EQ(attacker.CharacterInfo.RequestAnimState, RequestAnimState::None);
}

TEST_F(HitsTest, AShotOfItsOwnOpensTheGrabbersHands) {
    // The blow is made before the hold begins and lands while the attacker is not throwing. Unlike
    // a throw, it therefore ends in GrabRelease.
    Attack& shot = Strike(attacker, "Blow");
    Touch(Strike(attacker, "Hold"), defender);
    Touch(shot, defender);
    EXPECT_TRUE(attacker.Fields.GrabbingCharacter.IsNone());
    EXPECT_EQ(attacker.CharacterInfo.RequestAnimState, RequestAnimState::GrabRelease);
}

TEST_F(HitsTest, HittingAnAbsorberFreesItsPrey) {
    Character& third = AddFighter(2, 2);
    Touch(Strike(attacker, "Swallow"), defender);
    EXPECT_EQ(hurt.PrimaryAnimState, PrimaryAnimState::Absorbed);
    EXPECT_EQ(attacker.Fields.AbsorbingCharacter, defender.EntityRef());
    // Here the absorber is the one launched, and the release before the launch frees the fighter
    // he had swallowed.
    Touch(Strike(third, "Blow"), attacker);
    EXPECT_TRUE(defender.Fields.AbsorbedByCharacter.IsNone());
    EXPECT_TRUE(attacker.Fields.AbsorbingCharacter.IsNone());
    EXPECT_EQ(hurt.PrimaryAnimState, PrimaryAnimState::None);
}

TEST_F(HitsTest, AnAttackWhoseOwnerIsGoneEnds) {
    Attack& arrow = Strike(attacker, "Arrow");
    frame->DestroyCharacter(&attacker);
    Touch(arrow, defender);
    // Sends the hit directly as well, so the missing owner is tested both through a contact and
    // through the signal.
    frame->Signals.OnHit(arrow.Fields.AttackInfo, defender, arrow);
    EXPECT_EQ(hurt.GeneralInfo.TotalDamage, Fixed(0));
    EXPECT_FALSE(arrow.IsLive());
}

}  // namespace
}  // namespace vorlan::sim
