/*
 * Runs the clock of the attacks and turns their contacts into hits, heals, grabs, dodges and
 * reflections. Update counts the frame, takes up the box of the moment, sets the phase and lets
 * AttackController move the attack; the trigger handlers act only on attacks whose phase is
 * enabled. A contact with a character is sorted by the kind of attack, then ValidHit,
 * IsBehindAnother and IsFendedOff may drop it, and what is left goes to SendOnHit. The list of hit
 * entities in the attack keeps a contact that lasts from counting on every tick.
 */
#include "sim/combat/AttackSystem.h"

#include "sim/character/CharacterAnimator.h"
#include "sim/character/Holds.h"
#include "sim/character/Invulnerability.h"
#include "sim/character/PlayerModifiers.h"
#include "sim/combat/AttackController.h"
#include "sim/combat/CharacterAttack.h"
#include "sim/combat/HitLists.h"
#include "sim/combat/Shields.h"
#include "sim/frame/SimMethods.h"
#include "sim/kernel/SimPhysics2D.h"
#include "sim/tuning/AttackData.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

namespace vorlan::sim {

// What changes on the first frame of a hit box.
static void StartBox(Frame& frame, Attack& attack, const Character& owner) {
    const AttackBoxData& box = attack.AttackBoxData;
    AttackInfo& info = attack.Fields.AttackInfo;
    // These values stay in the attack after the box closes, until a later box brings new ones.
    if (box.NewForce.Enabled) {
        const AttackForceData& force = box.NewForce.Force;
        info.Damage = force.Value;
        info.KnockbackScale = force.KnockbackScale;
        info.KnockbackBase = force.KnockbackBase;
        info.KnockbackSet = force.KnockbackSet;
        if (force.KnockBackDegree != 0) info.KnockBackDegree = force.KnockBackDegree;
    }
    if (box.NewEvent.Enabled) {
        info.NoFreezeFrames = box.NewEvent.NoFreezeFrames;
        info.NoKnockBack = box.NewEvent.NoKnockBack;
    }
    if (box.NewOffset.Enabled)
        ApplyOffset(attack, owner.Transform2D, owner.CollisionInfo.faceDir, box.NewOffset.Offset);
    if (box.NewSize.Enabled) attack.DynamicBody.ChangeShape(SimShapeConfig::Box(box.NewSize.Size));
    if (box.Random.Enabled) {
        info.Damage = RandomBiasedLowerRange(frame, box.Random.FromDamage, box.Random.ToDamage);
        // A draw of 5 with a ToDamage of 10 halves the box.
        const Fixed size = info.Damage / box.Random.ToDamage;  // the stronger, the larger
        // Starts from the shape in the data, so sizes do not pile up from box to box; it also
        // replaces the NewSize set above.
        SimShapeConfig shape = attack.Fields.AttackData()->GetShapeConfig();
        shape.BoxExtents *= size;
        attack.DynamicBody.ChangeShape(shape);
    }
    // With the list empty, the new box can hit the same characters again.
    if (box.Advanced.EmptyHitCharacters) EmptyHitCharacters(attack.Fields.HittedEntities);
}

static void UpdateAttack(Frame& frame, Attack& attack, const Character& owner) {
    AttackFields& fields = attack.Fields;
    const AttackData& data = *fields.AttackData();
    fields.FramesAlive += 1;
    // With a duration of 20, frame 20 is still played and frame 21 ends the attack.
    if (fields.FramesAlive > data.GetMaximumDuration()) frame.DestroyAttack(&attack);
    AttackController::FindAttackBoxData(attack);
    const AttackBoxData& box = attack.AttackBoxData;
    const bool isActive = box.Enabled && box.FrameData.Execute(fields.FramesAlive);
    fields.phase = isActive ? AttackPhase::enabled : AttackPhase::disabled;
    // Equality lets this happen once for a box. One that is taken up after its StartFrame, as an
    // overlapping box held on until then, opens without these changes.
    if (isActive && fields.FramesAlive == box.FrameData.StartFrame) StartBox(frame, attack, owner);
    AttackController::Update(frame, attack, owner);
}

void AttackSystem::Update(Frame& frame) {
    if (!frame.Global().GameState.IsPlaying()) return;
    const bool globalFreeze = frame.Global().FreezeFrameData.IsFreezing();
    for (Attack& attack : frame.GetAllAttacks()) {
        const Character* owner = frame.GetCharacter(attack.Fields.Source);
        // A frozen attack does not count its frames, and only its body is stopped: Fields.Velocity
        // keeps the flight for the time after. The freeze is asked first, so an attack without an
        // owner goes only when a global freeze is over.
        if (globalFreeze || (owner && owner->CharacterInfo.FreezeFrameData.IsFreezing()))
            attack.DynamicBody.Velocity = FixedVector2::Zero();
        else if (!owner || !attack.Fields.AttackData()) frame.DestroyAttack(&attack);
        else UpdateAttack(frame, attack, *owner);
    }
}

static bool AreOpponents(const Frame& frame, const Character& a, const Character& b) {
    return a.Fields.TeamId != b.Fields.TeamId || frame.RuntimeConfig().GameConfig.FriendlyFire;
}

// Whether the attack could reach the defender at all, whatever protects it now.
static bool IsTarget(const Frame& frame, const Attack& attack, const Character& attacker, const Character& defender) {
    const bool isItsPrey = defender.Fields.AbsorbedByCharacter == attack.Fields.Source;
    if (attack.Fields.AttackData()->IsAbsorbShoot() && !isItsPrey) return false;
    // A character with a DestroyOnFrame is about to go, like one whom a successor has replaced,
    // and takes no more hits. The test for a state also covers OnDodge, which uses the state
    // without asking.
    return &attacker != &defender && defender.CharacterState.CurrentState() &&
           defender.CharacterInfo.DestroyOnFrame == 0 && AreOpponents(frame, attacker, defender) &&
           !AlreadyHit(attack.Fields.HittedEntities, defender);
}

// Whether it passes through the defender.
static bool IsIntangible(const Character& defender, AttackType type) {
    const CharacterIntangibleStateInfo& window = defender.CharacterInfo.IntangibleStateInfo;
    if (!window.IsFullyActive(defender.CharacterState.FramesAlive)) return false;
    // Types that come from afar go by one flag and those at close quarters by the other; types
    // that are not listed pass through whenever the window is active.
    switch (type) {
        case AttackType::Projectile:
        case AttackType::RemoteGrab:
            return window.Projectile;
        case AttackType::Melee:
        case AttackType::Grab:
        case AttackType::Absorb:
        case AttackType::AbsorbShoot:
            return window.Melee;
        default:
            return true;
    }
}

static bool ValidHit(const Frame& frame, const Attack& attack, const Character& attacker, const Character& defender) {
    if (!IsTarget(frame, attack, attacker, defender) || IsInvurnable(defender)) return false;
    const AttackType type = attack.Fields.AttackData()->General.HitType;
    if (IsIntangible(defender, type)) return false;
    const bool takesHold = type == AttackType::Grab || type == AttackType::RemoteGrab || type == AttackType::Absorb;
    // Whoever is held already cannot be seized a second time, though he can still be struck.
    return !takesHold || !(IsGrabbed(defender) || IsAbsorbed(defender));
}

static bool IsSeizure(const Attack& attack) {
    return attack.Fields.AttackData()->IsGrab() || attack.Fields.AttackData()->IsAbsorb();
}

static bool CanSeize(const Character& character) {
    return !IsGrabbing(character) && !character.CharacterInfo.IsInPrimary();
}

static bool IsHitting(const Frame& frame, const Attack& attack, const Character& attacker, const Character& defender) {
    // Tests the overlap itself, as it is also asked about characters other than the one in the
    // contact.
    return attack.Fields.phase == AttackPhase::enabled && attack.Fields.AttackData()->General.IsAttackState() &&
           SimPhysics2D::Overlap(attack.Transform2D.Position, attack.DynamicBody.Shape, defender.Transform2D.Position,
               defender.DynamicBody.Shape) &&
           ValidHit(frame, attack, attacker, defender);
}

// What takes only one takes whoever is nearest to its owner, and not the one who came into the match last.
static bool IsBehindAnother(
    const Frame& frame, const Attack& attack, const Character& attacker, const Character& defender) {
    const AttackData& data = *attack.Fields.AttackData();
    if (!data.IsGrab() && !data.Event.DestroyOnHit) return false;
    const auto distanceTo = [&](const Character& character) {
        return FixedVector2::Distance(attacker.Transform2D.Position, character.Transform2D.Position);
    };
    for (const Character& other : frame.GetAllCharacters())
        if (other.DynamicBody.IsActive() && distanceTo(other) < distanceTo(defender) &&
            IsHitting(frame, attack, attacker, other))
            return true;
    return false;
}

// Nobody seizes whoever strikes him on the same tick. Two that reach for each other push each other away, or they would
// stand there and grab for as long as both press.
static bool IsFendedOff(Frame& frame, Attack& attack, Character& attacker, Character& defender) {
    if (!IsSeizure(attack)) return false;
    if (!CanSeize(attacker)) return true;
    Attack* answer = frame.GetAttack(defender.CharacterState.LinkedAttack);
    // The answer must land on this same tick, and a defender who already grabs somebody fends
    // nothing off.
    if (!answer || !CanSeize(defender) || !IsHitting(frame, *answer, defender, attacker)) return false;
    // A blow beats a seizure: only the seizure fails here, and the blow lands through its own
    // contact.
    if (!IsSeizure(*answer)) return true;
    // Each is told the direction of the other's attack, read before both are destroyed.
    frame.Events.CharacterBlocked(attacker.EntityRef(), answer->Fields.faceDir);
    frame.Events.CharacterBlocked(defender.EntityRef(), attack.Fields.faceDir);
    frame.DestroyAttack(&attack);
    frame.DestroyAttack(answer);
    PushBack(frame, attacker);
    PushBack(frame, defender);
    return true;
}

// Damage after the charge, the attribute points and the modifiers of both.
static Fixed ResolveDamage(
    const Frame& frame, const Attack& attack, const Character& attacker, const Character& defender) {
    const AttackData& data = *attack.Fields.AttackData();
    Fixed damage = attack.Fields.AttackInfo.Damage;
    if (damage <= 0) return damage;
    if (attack.Fields.ActiveCharge) damage *= attack.Fields.ChargeMultipliers.damageMultiplier;

    const PlayerAttributesConfiguration& attributes = *frame.RuntimeConfig().AttributesConfiguration();
    const Fixed defence =
        attributes.Defence.Damage.Calculate(damage, GetAttributePoints(defender, data, false), attributes.MaxPoints);
    // The larger the defence value, the less is left: 10 damage against 12.5 gives 10 * 0.8, which
    // is 8.
    if (defence != 0) damage = damage * (damage / defence);
    const Fixed strength =
        attributes.Attack.Damage.Calculate(damage, GetAttributePoints(attacker, data, true), attributes.MaxPoints);
    // Comes to strength itself, apart from fixed-point rounding: 8 with a strength of 10 is 1.25 *
    // 8, so 10.
    if (damage != 0) damage = (strength / damage) * damage;
    if (damage <= 0) return damage;
    // Modifiers are added flat, after the points, and cannot turn damage into healing: 10 + 3 - 15
    // gives 0.
    damage += GetAttackDamageModifier(attacker, data) - GetDefendDamageModifier(defender, data);
    return FixedMath::Max(damage, 0);
}

// The attack that a hit sets free. One of the same group hits nobody whom the group has hit.
static void CreateFollower(Frame& frame, const Attack& attack, Character& attacker, const AttackData& next) {
    Attack* follower =
        CreateAttack(frame, attacker, next, attack.Transform2D, attack.Fields.faceDir, AttackOrigin::Other);
    // The copy includes the defender just hit, as SendOnHit lists him before it comes here.
    // Without a group the follower starts with its own list.
    const CooldownExecutionType group = attack.Fields.AttackData()->General.HitGroup;
    if (follower && group != CooldownExecutionType::None && group == next.General.HitGroup)
        follower->Fields.HittedEntities = attack.Fields.HittedEntities;
}

static void SendOnHit(Frame& frame, Attack& attack, Character& attacker, Character& defender) {
    const AttackData& data = *attack.Fields.AttackData();
    AddHittedCharacter(frame, attack.Fields.HittedEntities, defender);
    // A copy, so that the damage worked out for this defender does not become the base for the
    // next one.
    AttackInfo hit = attack.Fields.AttackInfo;
    hit.KnockBackDegree = AttackController::GetKnockbackDegree(attack);
    hit.Damage = ResolveDamage(frame, attack, attacker, defender);

    if (data.Event.RequestAnimStateOnHit != RequestAnimState::None) {
        attacker.CharacterInfo.RequestAnimState = data.Event.RequestAnimStateOnHit;
        TellAnimator(attacker, data.Event.RequestAnimStateOnHit);
    }
    if (const AttackData* next = data.Event.CreateAttackOnHit.Instance())
        CreateFollower(frame, attack, attacker, *next);
    // The signal still gets the attack, so it is destroyed only afterwards.
    frame.Signals.OnHit(hit, defender, attack);
    if (data.Event.DestroyOnHit) frame.DestroyAttack(&attack);
}

static void HealCharacter(Frame& frame, Attack& attack, Character& character) {
    // Heals once for each character, however long he stands in the area.
    if (AlreadyHit(attack.Fields.HittedEntities, character)) return;
    Fixed& percentage = character.CharacterInfo.GeneralInfo.TotalDamage;
    const Fixed healing = attack.Fields.AttackInfo.Damage;
    // Healing of 30 at a percentage of 20 leaves 0, while the event below still reports 30.
    percentage = FixedMath::Max(percentage - healing, 0);
    frame.Events.CharacterPercentageChange(character.EntityRef(), healing, FixedVector2::Zero(), 0, true, true);
    frame.Signals.OnHeal(character);
    AddHittedCharacter(frame, attack.Fields.HittedEntities, character);
}

// An attack that would have hit met somebody who got out of its way.
static void OnDodge(Frame& frame, Attack& attack, Character& attacker, Character& defender) {
    const CharacterStateData& state = *defender.CharacterState.CurrentState();
    if (state.IsDodge()) {
        ActivatePlayerModifier(frame, defender, &attacker, CharacterModifierTrigger::OnDodged);
        ActivatePlayerModifier(frame, attacker, &defender, CharacterModifierTrigger::OnAttackWasDodgedOrBlocked);
        ActivatePlayerModifier(frame, attacker, &defender, CharacterModifierTrigger::OnAttackWasDodged);
        ActivatePlayerModifier(frame, defender, &attacker,
            state.IsAirDodge() ? CharacterModifierTrigger::OnAirDodged : CharacterModifierTrigger::OnGroundDodged);
    }
    if (!IsInvurnable(defender)) return;
    frame.Signals.OnCharacterDodged(defender.EntityRef());
    if (state.IsSpecialAttack()) SetAttackBlocked(frame, defender, attack, attacker);
}

static bool ReflectsCharacter(
    const Frame& frame, const Attack& attack, const Character& owner, const Character& character) {
    // Does not ask ValidHit, so neither an invulnerable nor an intangible state prevents it.
    return &owner != &character && attack.Fields.AttackData()->Reflector.Reflects(ReflectorTypes::Character) &&
           !AlreadyHit(attack.Fields.HittedEntities, character) && AreOpponents(frame, owner, character);
}

void AttackSystem::OnTriggerDynamicAttackCharacter(
    Frame& frame, Attack& attack, Character& defender, SimDynamicCollisionInfo) {
    Character* attacker = frame.GetCharacter(attack.Fields.Source);
    // Bodies may touch while no box is open; such contacts do nothing.
    if (!attacker || attack.Fields.phase != AttackPhase::enabled) return;
    const AttackData& data = *attack.Fields.AttackData();
    if (data.IsHeal()) {
        if (attacker == &defender) HealCharacter(frame, attack, defender);
    } else if (data.IsHealArea()) {
        if (attacker->Fields.TeamId == defender.Fields.TeamId) HealCharacter(frame, attack, defender);
    } else if (data.IsReflector()) {
        if (ReflectsCharacter(frame, attack, *attacker, defender)) {
            // Turned before the hit is sent, so a follower created by it already goes the new way.
            attack.Fields.faceDir = -attack.Fields.faceDir;
            SendOnHit(frame, attack, *attacker, defender);
        }
        // A character reflected just above is in the list by now, so he is not hit twice.
        if (ValidHit(frame, attack, *attacker, defender)) SendOnHit(frame, attack, *attacker, defender);
    } else if (attack.AttackBoxData.Advanced.HomingTarget == HomingTarget::Owner && attacker == &defender &&
               defender.CharacterState.CurrentState()) {
        frame.DestroyAttack(&attack);  // it has come back
    } else if (ValidHit(frame, attack, *attacker, defender)) {
        // Gives up without marking the defender, so the attack can reach him on a later tick.
        if (IsBehindAnother(frame, attack, *attacker, defender)) return;
        if (!IsFendedOff(frame, attack, *attacker, defender)) SendOnHit(frame, attack, *attacker, defender);
    } else if (IsTarget(frame, attack, *attacker, defender)) {
        OnDodge(frame, attack, *attacker, defender);
    }
}

static bool ReflectsAttack(const Frame& frame, const Attack& reflector, const Attack& other) {
    const Character* owner = frame.GetCharacter(reflector.Fields.Source);
    const Character* attacker = frame.GetCharacter(other.Fields.Source);
    if (!owner || !attacker || owner == attacker) return false;
    const AttackData& data = *reflector.Fields.AttackData();
    const AttackData& otherData = *other.Fields.AttackData();
    const bool isItsKind = (otherData.IsMelee() && data.Reflector.Reflects(ReflectorTypes::Melee)) ||
                           (otherData.IsProjectile() && data.Reflector.Reflects(ReflectorTypes::Projectile));
    return data.IsReflector() && isItsKind && !AlreadyHit(reflector.Fields.HittedEntities, other) &&
           AreOpponents(frame, *owner, *attacker);
}

// The other attack turns round, starts anew and belongs to the reflector's owner.
static void Reflect(const Frame& frame, Attack& reflector, Attack& other) {
    AddHittedAttack(frame, reflector.Fields.HittedEntities, other);
    other.Fields.faceDir = -other.Fields.faceDir;
    // Counts for attacks whose next velocity builds on the last; the others follow faceDir.
    other.Fields.Velocity.X = -other.Fields.Velocity.X;
    other.Fields.FramesAlive = 0;
    // From here on it can hit its former owner, and it moves by the values of the new one.
    other.Fields.Source = reflector.Fields.Source;
}

void AttackSystem::OnTriggerDynamicAttackAttack(Frame& frame, Attack& source, Attack& other, SimDynamicCollisionInfo) {
    if (source.Fields.phase != AttackPhase::enabled || other.Fields.phase != AttackPhase::enabled) return;
    // Either of the two can be the reflector. Once the first test has turned one round, both have
    // the same owner and the second fails.
    if (ReflectsAttack(frame, source, other)) Reflect(frame, source, other);
    if (ReflectsAttack(frame, other, source)) Reflect(frame, other, source);
}

}  // namespace vorlan::sim
