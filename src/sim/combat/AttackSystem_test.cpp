/*
 * Exercises attacks from tuning data to damage: when their boxes open, whom a touch hurts, how
 * projectiles turn back or bounce, and whom a grab, an arrow or an absorb picks. Tests register
 * their data first, then call Start, then add fighters and strike. Ticks runs the attack system
 * alone, so most contacts are handed in through Touch or the signals. Where the choice between
 * several victims matters, PhysicsSystem runs instead and finds the contacts itself.
 */
#include "sim/combat/AttackSystem.h"

#include "sim/character/Holds.h"
#include "sim/combat/AttackController.h"
#include "sim/combat/AttackPrediction.h"
#include "sim/combat/CombatArena.h"
#include "sim/frame/PhysicsSystem.h"

#include <utility>

namespace vorlan::sim {
namespace {

// Ticks builds a new AttackSystem for each step, so whatever an attack remembers from one tick to
// the next has to live in the frame and not in the system.
struct AttackSystemTest : CombatArena {
    void Ticks(int count) {
        for (int i = 0; i < count; ++i) AttackSystem().Update(*frame);
    }
};

TEST_F(AttackSystemTest, BoxesOpenChangeTheHitAndClose) {
    AttackData& data = AddAttack("Combo", AttackType::Melee, 3);
    AttackBoxData first{}, second{};
    first.FrameData = {4, 7};
    second.FrameData = {9, 11};
    second.NewForce.Enabled = true;
    second.NewForce.Force.Value = 8;
    second.Advanced.EmptyHitCharacters = true;
    data.AttackBox = {first, second};
    data.Event.NoFreezeFrames = true;
    Start();
    Character& fighter = AddFighter(0, 0);
    Character& victim = AddFighter(1, 1);
    Attack& attack = Strike(fighter, "Combo");
    std::string phases;
    // Each character stands for one tick. The window {4, 7} shows as x on ticks 4, 5 and 6, and
    // {9, 11} on ticks 9 and 10, so the end of a window is exclusive. After the twelfth tick the
    // attack is gone.
    while (attack.IsLive()) {
        Ticks(1);
        phases += attack.Fields.phase == AttackPhase::enabled ? 'x' : '.';
        // Touching on each tick, open or closed, makes the total count as well: 3 from the first
        // box and 8 from the second give 11, so repeated touches within one window hurt only once.
        Touch(attack, victim);
    }
    EXPECT_EQ(phases, "...xxx..xx..");
    EXPECT_EQ(victim.CharacterInfo.GeneralInfo.TotalDamage, Fixed(11));
}

// The spark deals 3 and sets off a follower worth 8. Blast shares the spark's hit group and must
// spare the victim, leaving 3; Flame has a group of its own and adds its 8, making 11.
TEST_F(AttackSystemTest, WhatAHitSetsFreeSparesWhomItsGroupHasHit) {
    for (const char* follower : {"Blast", "Flame"}) {
        AttackData& spark = AddAttack(std::string("To") + follower, AttackType::Melee, 3);
        spark.General.HitGroup = CooldownExecutionType::SpecialSide;
        spark.Event.CreateAttackOnHit = follower;
        spark.Event.NoFreezeFrames = true;
        AddAttack(follower, AttackType::Melee, 8).General.HitGroup =
            follower == std::string("Blast") ? CooldownExecutionType::SpecialSide : CooldownExecutionType::AirUp;
    }
    Start();
    Character& fighter = AddFighter(0, 0);
    Character& victim = AddFighter(1, 1);
    auto damageOf = [&](const char* spark) {
        // The victim is shared by both calls; without this reset the second would read 14 instead
        // of 11.
        victim.CharacterInfo.GeneralInfo.TotalDamage = 0;
        Touch(Strike(fighter, spark), victim);
        Ticks(1);
        // The follower was created by the hit, so there is no reference to it here; going through
        // all attacks reaches it.
        for (Attack& attack : frame->GetAllAttacks()) Touch(attack, victim);
        return victim.CharacterInfo.GeneralInfo.TotalDamage;
    };
    EXPECT_EQ(damageOf("ToBlast"), Fixed(3));
    EXPECT_EQ(damageOf("ToFlame"), Fixed(11));
}

TEST_F(AttackSystemTest, ReflectedProjectilesComeBack) {
    AddAttack("Arrow", AttackType::Projectile, 6).AttackBox[0].Velocity = {13, 0};
    AttackData& mirror = AddAttack("Mirror", AttackType::Reflector, 0);
    mirror.Reflector.reflectTypes = {ReflectorTypes::Projectile};
    Start();
    Character& archer = AddFighter(0, 0);
    Character& guard = AddFighter(5, 1);
    Attack& arrow = Strike(archer, "Arrow");
    Attack& shield = Strike(guard, "Mirror");
    Ticks(1);
    EXPECT_EQ(arrow.DynamicBody.Velocity.X, Fixed(13));
    frame->Signals.OnTriggerDynamicAttackAttack(arrow, shield, SimDynamicCollisionInfo{});
    // The same contact is reported twice on purpose. If each report turned the arrow, it would fly
    // at 13 again instead of -13.
    frame->Signals.OnTriggerDynamicAttackAttack(arrow, shield, SimDynamicCollisionInfo{});
    Ticks(1);
    EXPECT_EQ(arrow.DynamicBody.Velocity.X, Fixed(-13));
    // A reflected arrow can hurt the one who shot it, and the hit is credited to the guard who
    // sent it back.
    Touch(arrow, archer);
    EXPECT_EQ(archer.CharacterInfo.GeneralInfo.TotalDamage, Fixed(6));
    EXPECT_EQ(archer.Fields.HitByLastCharacter, guard.EntityRef());
}

TEST_F(AttackSystemTest, WhatTakesOnlyOneTakesTheNearest) {
    AddAttack("Clasp", AttackType::Grab, 0);
    AddAttack("Arrow", AttackType::Projectile, 6).Event.DestroyOnHit = true;
    AddAttack("Gulp", AttackType::Absorb, 0);
    Start();
    Character& fighter = AddFighter(0, 0);
    Character &one = AddFighter(1, 1), &other = AddFighter(1, 2);
    // Each victim takes a turn at 0.6 while the other stands at 0.9, so picking simply the first
    // one added would fail on the second pass.
    for (Character* near : {&one, &other}) {
        for (Character* victim : {&one, &other}) victim->Transform2D.Position.X = victim == near ? 0.6_fp : 0.9_fp;
        Strike(fighter, "Arrow");
        PhysicsSystem().Update(*frame);
        // The exchange reads the damage and clears it in one step, so the next pass starts from 0.
        for (Character* victim : {&one, &other})
            EXPECT_EQ(std::exchange(victim->CharacterInfo.GeneralInfo.TotalDamage, 0), Fixed(victim == near ? 6 : 0));
        Attack& clasp = Strike(fighter, "Clasp");
        PhysicsSystem().Update(*frame);
        EXPECT_EQ(fighter.Fields.GrabbingCharacter, near->EntityRef());
        // The hold is undone and the grab removed before the next strike, so that both victims are
        // free to be absorbed.
        ReleaseHolds(*frame, *near);
        frame->DestroyAttack(&clasp);
        Attack& gulp = Strike(fighter, "Gulp");
        PhysicsSystem().Update(*frame);
        for (Character* victim : {&one, &other}) {
            EXPECT_EQ(victim->Fields.AbsorbedByCharacter, fighter.EntityRef()) << "a sack has room for all";
            ReleaseHolds(*frame, *victim);
        }
        frame->DestroyAttack(&gulp);
    }
}

TEST_F(AttackSystemTest, AFallingProjectileBouncesAndNeverSinksIn) {
    AttackData& ball = AddAttack("Ball", AttackType::Projectile, 6);
    ball.Transform.ShapeConfig = SimShapeConfig::Box({0.25_fp, 0.25_fp});
    ball.Transform.Position.Offset = {0, 2};
    ball.AttackBox[0].FrameData = {0, 0};
    ball.AttackBox[0].Velocity = {3, 0};
    // Longer than the 200 ticks of the loop, so the ball is still there whenever it is read.
    ball.General.OverwriteDurationInFrames = 300;
    ball.Physics = {.Enabled = true,
        .CollisionMaskVertical = SimLayerMask::Of({SimLayer::Ground}),
        .CollisionMaskHorizontal = SimLayerMask::Of({SimLayer::Ground}),
        .Gravity = -20,
        .BounceEnabled = true,
        .BounceVelocityY = 6};
    Start();
    Character& thrower = AddFighter(0, 0);
    Attack& attack = Strike(thrower, "Ball");
    int bounces = 0;
    for (int tick = 0; tick < 200; ++tick) {
        // Has to be read before the tick, because the turn from falling to rising happens within
        // it.
        const bool wasFalling = attack.Fields.Velocity.Y < 0;
        Ticks(1);
        if (wasFalling && attack.Fields.Velocity.Y > 0) {
            ++bounces;
            EXPECT_EQ(attack.Fields.Velocity.Y, Fixed(6));
        }
        // The ball's centre comes to 0.25 above the ground when it touches; the 0.03 is the depth
        // tolerated for a single tick.
        ASSERT_GE(attack.Transform2D.Position.Y, 0.25_fp - 0.03_fp);
    }
    EXPECT_GE(bounces, 4);
    // The last argument decides whether the vertical motion is left out: with true only the box's
    // own velocity of (3, 0) remains.
    EXPECT_NE(PredictVelocityFrame(*frame, attack, thrower, false).Y, 0);
    EXPECT_EQ(PredictVelocityFrame(*frame, attack, thrower, true), FixedVector2(3, 0));
}

TEST_F(AttackSystemTest, DodgesAreToldOnlyOfAttacksThatCouldHit) {
    AddAttack("Blow", AttackType::Melee, 15);
    PlayerModifierConfiguration& perk = Add<PlayerModifierConfiguration>("Reflexes");
    perk.Trigger = CharacterModifierTrigger::OnDodged;
    // Leaves room for more than one, so a modifier granted for a wrong touch would show in the
    // count instead of being capped.
    perk.MaxActiveCount = 5;
    perk.Modifier.Enabled = true;
    perk.Modifier.Modifier.FramesAlive = 60;
    Start();
    Character& attacker = AddFighter(0, 0);
    Character& dodger = AddFighter(1, 1);
    PlayerConfig config;
    config.Modifiers = {"Reflexes"};
    dodger.Fields.PlayerConfigId = frame->AddPlayerConfigData(config);
    Enter(dodger, CharacterStateType::DodgeForward);
    dodger.CharacterInfo.GeneralInfo.InvurnableFrames = 5;
    dodger.Fields.TeamId = 0;
    // Neither a teammate's blow nor the dodger's own counts as dodged. Only the third touch, after
    // he is back on team 1, grants the modifier, and the invulnerable frames keep his damage at 0.
    Touch(Strike(attacker, "Blow"), dodger);
    Touch(Strike(dodger, "Blow"), dodger);
    EXPECT_EQ(dodger.CharacterModifierInfo.PlayerModifiersCount, 0);
    dodger.Fields.TeamId = 1;
    Touch(Strike(attacker, "Blow"), dodger);
    EXPECT_EQ(dodger.CharacterModifierInfo.PlayerModifiersCount, 1);
    EXPECT_EQ(dodger.CharacterInfo.GeneralInfo.TotalDamage, Fixed(0));
}

}  // namespace
}  // namespace vorlan::sim
