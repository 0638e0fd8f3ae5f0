/*
 * Ties two characters together when a grab or an absorb hits, keeps the held one in place tick by
 * tick, and unties them again. The OnHit functions store the link together with the offset and
 * direction, and the Execute functions read these back later to place the held character or to end
 * the hold on a frame count. The Release functions work from the links alone, so they also serve
 * when a hold is cut short. A grab in the hand is linked on both characters, while a remote grab
 * is written on the defender's side only.
 */
#include "sim/combat/Holds.h"

#include "sim/character/CharacterHelper.h"
#include "sim/character/CharacterOperations.h"
#include "sim/tuning/AttackData.h"

namespace vorlan::sim {

// Beside its holder, on the side of `faceDir`.
static void HoldAt(const Frame& frame, Character& held, const Character& holder, FixedVector2 offset, int32_t faceDir) {
    // Only X is mirrored: an offset of {2, 1} with faceDir -1 puts the held one at {-2, 1} from
    // the holder.
    CharacterHelper::HoldAt(frame, held, holder.Transform2D.Position, {offset.X * faceDir, offset.Y});
}

// A request still pending from before the hit is dropped, so that it can't follow the new held
// state.
static void BecomeHeld(Character& defender, PrimaryAnimState reaction) {
    defender.CharacterInfo.PrimaryAnimState = reaction;
    defender.CharacterInfo.RequestAnimState = RequestAnimState::None;
}

void OnHitGrab(const Frame& frame, Character& defender, const Attack& attack, Character& attacker) {
    // Two that grab each other on the same tick: the first one has the other.
    if (IsGrabbing(attacker) || IsGrabbed(attacker)) return;
    const FixedVector2 holdOffset = attack.Fields.AttackData()->Grab.HoldOffset;
    // The defender is turned against the attack: an attack with faceDir 1 leaves it facing -1,
    // towards the one who grabs.
    defender.CollisionInfo.faceDir = attack.Fields.faceDir == -1 ? 1 : -1;
    defender.CharacterInfo.GrabInfo.RemoteGrab = false;
    BecomeHeld(defender, PrimaryAnimState::Grabbed);
    attacker.CharacterInfo.RequestAnimState = RequestAnimState::GrabHold;
    attacker.Fields.GrabbingCharacter = defender.EntityRef();
    defender.Fields.GrabbedByCharacter = attacker.EntityRef();
    HoldAt(frame, defender, attacker, holdOffset, -defender.CollisionInfo.faceDir);
    // Direction and offset are kept on the defender because the attack isn't at hand in later
    // ticks; ExecuteGrabLogic places it from these two values.
    defender.CharacterInfo.KnockbackInfo.Direction = attack.Fields.faceDir;
    defender.CharacterInfo.KnockbackInfo.HoldOffset = holdOffset;
}

// The attacker's GrabbingCharacter is left as it is. ReleaseGrabbed and ReleaseHolds compare that
// link to tell a remote grab from one in the hand.
void OnHitRemoteGrab(const Frame& frame, Character& defender, const Attack& attack, Character& attacker) {
    defender.CollisionInfo.faceDir = attack.Fields.faceDir == -1 ? 1 : -1;
    defender.CharacterInfo.GrabInfo.RemoteGrab = true;
    BecomeHeld(defender, PrimaryAnimState::Grabbed);
    defender.Fields.GrabbedByCharacter = attacker.EntityRef();
    // Pulled from where it stands, so that no wall comes between.
    const FixedVector2 offset = attack.Fields.AttackData()->Grab.HoldOffset;
    // X is measured along the defender's new facing, which is against the attack. With the attack
    // at x 10 and faceDir 1, an offset of 2 gives a target of x 8.
    const FixedVector2 target =
        attack.Transform2D.Position + FixedVector2{offset.X * defender.CollisionInfo.faceDir, offset.Y};
    const FixedVector2 position = defender.Transform2D.Position;
    CharacterHelper::HoldAt(frame, defender, position, target - position);
}

void OnHitAbsorb(Frame& frame, Character& defender, const Attack& attack, Character& attacker) {
    const AbsorbAttackData& absorb = attack.Fields.AttackData()->Absorb;
    // Must come before the new link is written: it follows AbsorbedByCharacter, and would
    // otherwise end the very hold that begins here.
    ReleaseAbsorbs(frame, defender);
    BecomeHeld(defender, PrimaryAnimState::Absorbed);
    defender.Fields.AbsorbedByCharacter = attacker.EntityRef();
    attacker.Fields.AbsorbingCharacter = defender.EntityRef();
    defender.CharacterInfo.AbsorbInfo = {.CurrentFrames = 0, .TotalFrames = absorb.DurationInFrames};
    defender.CharacterInfo.KnockbackInfo.HoldOffset = absorb.HoldOffset;
    frame.DestroyAttack(frame.GetAttack(defender.CharacterState.LinkedAttack));
}

// GrabbedFrames is only read here. A hold in the hand still lasts at 90 and ends at 91, for both
// sides; a remote one ends at 96, for the defender alone, and its position isn't touched
// meanwhile.
void ExecuteGrabLogic(Frame& frame, Character& character) {
    Character* grabber = frame.GetCharacter(character.Fields.GrabbedByCharacter);
    if (!grabber) return;
    const CharacterGrabInfo& grab = character.CharacterInfo.GrabInfo;
    if (grab.RemoteGrab) {
        if (grab.GrabbedFrames >= 96) CharacterHelper::ReleaseGrabDefender(character);
        return;
    }
    if (grab.GrabbedFrames > 90) {
        CharacterHelper::ReleaseGrabBoth(frame, *grabber, character, true);
        return;
    }
    const CharacterKnockbackInfo& hold = character.CharacterInfo.KnockbackInfo;
    character.CollisionInfo.faceDir = -hold.Direction;
    // Uses the direction stored at the hit, so a grabber that turns round doesn't swing the held
    // one to its other side.
    HoldAt(frame, character, *grabber, hold.HoldOffset, hold.Direction);
}

void ExecuteAbsorbLogic(Frame& frame, Character& character) {
    Character* absorber = frame.GetCharacter(character.Fields.AbsorbedByCharacter);
    if (!absorber) return;
    const CharacterAbsorbInfo& absorb = character.CharacterInfo.AbsorbInfo;
    // With a total of 60 the character is held while the count is 0 to 59 and let go at 60. A
    // total of 0 ends the hold on the first call.
    if (absorb.CurrentFrames >= absorb.TotalFrames) {
        CharacterHelper::ReleaseAbsorbBoth(character, *absorber);
        return;
    }
    // Unlike a grab, this follows the absorber's present facing, so the held one changes sides
    // when the absorber turns.
    HoldAt(
        frame, character, *absorber, character.CharacterInfo.KnockbackInfo.HoldOffset, absorber->CollisionInfo.faceDir);
}

void ReleaseGrabbed(Frame& frame, Character& defender) {
    if (!IsGrabbed(defender)) return;
    Character* grabber = frame.GetCharacter(defender.Fields.GrabbedByCharacter);
    CharacterHelper::ReleaseGrabDefender(defender);
    // A grabber that holds somebody else, or that grabbed from afar, has no link to this defender
    // and must keep the one it has.
    if (!grabber || grabber->Fields.GrabbingCharacter != EntityRefCharacter(defender.EntityRef())) return;
    const bool throws = CharacterHelper::CheckCharacterState(*grabber, CharacterStateType::Throw);
    if (throws) grabber->Fields.GrabbingCharacter = EntityRefCharacter::None();
    else CharacterHelper::ReleaseGrabAttacker(*grabber);  // hit by somebody else, or by a shot that came back to them
}

void ReleaseAbsorbs(Frame& frame, Character& character) {
    if (Character* absorber = frame.GetCharacter(character.Fields.AbsorbedByCharacter))
        CharacterHelper::ReleaseAbsorbBoth(character, *absorber);
    const EntityRefCharacter self = character.EntityRef();
    // Searches by the link of the absorbed ones, since AbsorbingCharacter names just the latest: a
    // second OnHitAbsorb overwrites it while the first victim is still inside.
    for (Character& other : frame.GetAllCharacters())
        if (other.Fields.AbsorbedByCharacter == self) CharacterHelper::ReleaseAbsorbBoth(other, character);
    character.Fields.AbsorbingCharacter = EntityRefCharacter::None();
}

void ReleaseHolds(Frame& frame, Character& character) {
    ReleaseAbsorbs(frame, character);
    const EntityRefCharacter self = character.EntityRef();
    if (Character* grabber = frame.GetCharacter(character.Fields.GrabbedByCharacter)) {
        const bool isInHand = grabber->Fields.GrabbingCharacter == self;  // and not held from afar
        if (isInHand) CharacterHelper::ReleaseGrabBoth(frame, *grabber, character, false);
        else CharacterHelper::ReleaseGrabDefender(character);
    }
    // This too goes by the victims' links, and so finds those grabbed from afar, which
    // GrabbingCharacter doesn't name.
    for (Character& other : frame.GetAllCharacters())
        if (other.Fields.GrabbedByCharacter == self) CharacterHelper::ReleaseGrabBoth(frame, character, other, false);
    character.Fields.GrabbingCharacter = EntityRefCharacter::None();
    character.Fields.GrabbedByCharacter = EntityRefCharacter::None();
}

}  // namespace vorlan::sim
