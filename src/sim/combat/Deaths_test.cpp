/*
 * Checks deaths, kill credit, respawn timing and the end of holds by driving the simulation
 * through its signals. DeathsArena registers the attacks and the item and starts the arena, and
 * DeathsTest adds a killer and a victim on different teams. The tests build links with Touch and
 * Strike, send OnCharacterDeath, and then read the characters' fields directly, since the handlers
 * have finished by the time the signal returns.
 */
#include "sim/combat/Deaths.h"
#include "sim/character/Holds.h"

#include "sim/character/CharacterModifiers.h"
#include "sim/character/RespawnHelper.h"
#include "sim/combat/CombatArena.h"

namespace vorlan::sim {
namespace {

struct DeathsArena : CombatArena {
    DeathsArena() {
        AddAttack("Blow", AttackType::Melee, 15);
        AddAttack("Hold", AttackType::Grab, 0);
        AddAttack("Stun", AttackType::RemoteGrab, 0);
        AddAttack("Swallow", AttackType::Absorb, 0).Absorb.DurationInFrames = 100;
        Add<ItemSpec>("Bomb");
        Start();
    }
};

// The base constructor runs before these members are initialised, so the arena has started when
// the fighters are added. The reference kills is bound to killer's live counter and must be
// declared after it.
struct DeathsTest : DeathsArena {
    void Kill(const Character& character) { frame->Signals.OnCharacterDeath(character.EntityRef()); }

    Character& killer = AddFighter(0, 0);
    Character& victim = AddFighter(1, 1);
    const int32_t& kills = killer.CharacterInfo.GeneralInfo.TotalKills;
};

// The second signal finds IsDead set and returns early, so the kill and the death are counted
// once.
TEST_F(DeathsTest, TheLastAttackerGetsTheKillOnce) {
    Touch(Strike(killer, "Blow"), victim);
    Kill(victim);
    Kill(victim);  // a second knock-out collider on the same tick
    EXPECT_EQ(kills, 1);
    EXPECT_EQ(victim.CharacterInfo.GeneralInfo.TotalDeaths, 1);
    EXPECT_EQ(victim.CharacterInfo.GeneralInfo.Lifes, 2);
    EXPECT_TRUE(victim.Fields.HitByLastCharacter.IsNone());
    EXPECT_FALSE(victim.DynamicBody.Enabled);
}

// The first half puts both fighters on one team. The second gives the creature an owner, which is
// enough to deny the kill even though the teams differ.
TEST_F(DeathsTest, FriendsAndSummonedCreaturesCountNothing) {
    victim.Fields.HitByLastCharacter = killer.EntityRef();
    victim.Fields.TeamId = killer.Fields.TeamId;
    Kill(victim);
    EXPECT_EQ(kills, 0);

    Character& owner = AddFighter(2, 2);
    Character& creature = AddFighter(2, 2);
    creature.CreatureInfo = {true, owner.EntityRef()};
    creature.Fields.HitByLastCharacter = killer.EntityRef();
    Kill(creature);
    EXPECT_EQ(kills, 0);
    // The creature had no removal frame, so its death sets one to the current frame plus 120.
    EXPECT_GT(creature.CharacterInfo.DestroyOnFrame, 0) << "nobody else may remove it";
}

TEST_F(DeathsTest, WaitsOutTheDelayAndIsPlacedBefore) {
    Kill(victim);
    const CharacterRespawnInfo& respawn = victim.CharacterInfo.RespawnInfo;
    int ticks = 0, placedAfter = 0;
    // The limit of 1000 ticks turns a respawn that never comes into a failed expectation instead
    // of an endless loop.
    while (respawn.IsRespawning && ticks < 1000) {
        CheckRespawns(*frame, victim);
        ++ticks;
        // The tick has already been counted here, so placedAfter starts from one and zero can mean
        // not placed yet.
        if (respawn.IsOnSpawnPosition && placedAfter == 0) placedAfter = ticks;
    }
    // A tick is a little less than a sixtieth of a second.
    EXPECT_EQ(placedAfter, 92);
    // After 91 subtractions the delay is below half a second, so tick 92 places the victim; after
    // 121 it is used up, and tick 122 signals the respawn.
    EXPECT_EQ(ticks, 122);
    EXPECT_FALSE(victim.CharacterInfo.GeneralInfo.IsDead);
    EXPECT_EQ(victim.Transform2D.Position, (FixedVector2{0, 2}));
}

// The doubled size is set before the respawn. Running the modifiers afterwards must not shift the
// position, as a leftover change of size could.
TEST_F(DeathsTest, WhoDiedGrownComesBackOnTheGround) {
    victim.CharacterModifierInfo.ActiveModifier.Size = {true, 2};
    RespawnCharacter(*frame, victim);
    const FixedVector2 place = victim.Transform2D.Position;
    ExecuteAllModifiers(*frame, victim, [](const CharacterModifier&) { return true; });
    EXPECT_EQ(victim.Transform2D.Position, place);
}

// The victim is in the middle of a chain: held by the killer, holding a third fighter absorbed,
// and carrying an item. Its death has to undo both directions.
TEST_F(DeathsTest, EndsEveryHoldAndLink) {
    Character& third = AddFighter(2, 2);
    Touch(Strike(killer, "Hold"), victim);
    Touch(Strike(victim, "Swallow"), third);
    Item& item = *frame->CreateItem();
    item.Fields.ItemSpec_.Set(SimAssetDB::Find<ItemSpec>("Bomb"));
    frame->Signals.OnItemPickup(item.EntityRef(), victim.EntityRef());
    Kill(victim);
    EXPECT_TRUE(killer.Fields.GrabbingCharacter.IsNone());
    EXPECT_TRUE(third.Fields.AbsorbedByCharacter.IsNone());
    EXPECT_EQ(third.CharacterInfo.PrimaryAnimState, PrimaryAnimState::None);
    for (EntityRefCharacter link : {victim.Fields.GrabbedByCharacter, victim.Fields.AbsorbingCharacter})
        EXPECT_TRUE(link.IsNone());
    EXPECT_FALSE(item.IsLive());
}

// A remote grab gives the holder no release animation to play, so his request must stay None after
// the victim dies.
TEST_F(DeathsTest, WhoHeldSomebodyFromAfarHasNothingToLetGo) {
    Touch(Strike(killer, "Stun"), victim);
    Kill(victim);
    EXPECT_TRUE(victim.Fields.GrabbedByCharacter.IsNone());
    EXPECT_EQ(killer.CharacterInfo.RequestAnimState, RequestAnimState::None) << "he could do nothing else";
}

// The shot is made while its owner lives and touches the victim only after his death, when no new
// hold may begin.
TEST_F(DeathsTest, ShotsOfTheDeadHoldNobody) {
    Attack& shot = Strike(killer, "Stun");
    Kill(killer);
    Touch(shot, victim);
    EXPECT_TRUE(victim.Fields.GrabbedByCharacter.IsNone());
}

// The counter is set by hand to pin the limit: at 90 the hold still stands, at 91 it ends on both
// sides.
TEST_F(DeathsTest, HoldsEndByThemselves) {
    Touch(Strike(killer, "Hold"), victim);
    victim.CharacterInfo.GrabInfo.GrabbedFrames = 90;
    ExecuteGrabLogic(*frame, victim);
    EXPECT_EQ(victim.Fields.GrabbedByCharacter, killer.EntityRef());
    victim.CharacterInfo.GrabInfo.GrabbedFrames = 91;
    ExecuteGrabLogic(*frame, victim);
    EXPECT_TRUE(victim.Fields.GrabbedByCharacter.IsNone());
    EXPECT_TRUE(killer.Fields.GrabbingCharacter.IsNone());
    EXPECT_LT(killer.Transform2D.Position.X, victim.Transform2D.Position.X - 1) << "they are pushed apart";
}

}  // namespace
}  // namespace vorlan::sim
