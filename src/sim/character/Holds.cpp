/*
 * Ties a held character to its holder, keeps it in place and lets both go again. A hit sets the
 * links and the held one's reaction, and stores the offset in its KnockbackInfo; from then on the
 * Execute functions read it there each tick, until time runs out or something releases the hold. A
 * grab by hand and an absorb are named on both sides, but a remote grab only on the held side.
 * Code that ends holds therefore can't rely on the holder's own field and searches the characters
 * as well.
 */
#include "sim/character/Holds.h"

#include "sim/character/CharacterBody.h"
#include "sim/character/CharacterStatus.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/AttackData.h"

namespace vorlan::sim {

// These four look only at the link. One to a character that has left still counts, until
// ReleaseLostHolds clears it.
bool IsGrabbing(const Character& character) { return !character.Fields.GrabbingCharacter.IsNone(); }
bool IsGrabbed(const Character& character) { return !character.Fields.GrabbedByCharacter.IsNone(); }
bool IsAbsorbing(const Character& character) { return !character.Fields.AbsorbingCharacter.IsNone(); }
bool IsAbsorbed(const Character& character) { return !character.Fields.AbsorbedByCharacter.IsNone(); }

// From `start`, where there is room for a body, as far towards the offset as walls allow.
static void HoldAt(const Frame& frame, Character& held, FixedVector2 start, FixedVector2 offset) {
    // The shove has to begin at a free place, so the body is first set there, even if it stood
    // elsewhere.
    held.Transform2D.Position = start;
    MakeRoom(frame, held);  // it may be taller than its holder
    Shove(frame, held, offset);
}

static void HoldBeside(
    const Frame& frame, Character& held, const Character& holder, FixedVector2 offset, int32_t faceDir) {
    // Starting from the holder's own place keeps the held one on the same side of a wall. The
    // offset is mirrored with the direction: (0.8, 0.1) at -1 becomes (-0.8, 0.1).
    HoldAt(frame, held, holder.Transform2D.Position, {offset.X * faceDir, offset.Y});
}

static void BecomeHeld(Character& defender, PrimaryAnimState reaction) {
    defender.CharacterInfo.PrimaryAnimState = reaction;
    // Drops what the character had asked for, so that the request doesn't outlast the moment of
    // being caught.
    defender.CharacterInfo.RequestAnimState = RequestAnimState::None;
}

void OnHitGrab(const Frame& frame, Character& defender, const Attack& attack, Character& attacker) {
    const FixedVector2 holdOffset = attack.Fields.AttackData()->Grab.HoldOffset;
    // The defender looks against the attack, and so towards the one who grabs it. The hold below
    // uses the opposite sign, which is the attack's direction again.
    defender.CollisionInfo.faceDir = attack.Fields.faceDir == -1 ? 1 : -1;
    defender.CharacterInfo.GrabInfo.RemoteGrab = false;
    BecomeHeld(defender, PrimaryAnimState::Grabbed);
    attacker.CharacterInfo.RequestAnimState = RequestAnimState::GrabHold;
    attacker.Fields.GrabbingCharacter = defender.EntityRef();
    defender.Fields.GrabbedByCharacter = attacker.EntityRef();
    HoldBeside(frame, defender, attacker, holdOffset, -defender.CollisionInfo.faceDir);
    // Kept with the defender, because ExecuteGrabLogic places it anew each tick and has no attack
    // to ask.
    defender.CharacterInfo.KnockbackInfo.Direction = attack.Fields.faceDir;
    defender.CharacterInfo.KnockbackInfo.HoldOffset = holdOffset;
}

void OnHitRemoteGrab(const Frame& frame, Character& defender, const Attack& attack, Character& attacker) {
    if (attacker.CharacterInfo.GeneralInfo.IsDead) return;  // his shot has outlived him
    defender.CollisionInfo.faceDir = attack.Fields.faceDir == -1 ? 1 : -1;
    defender.CharacterInfo.GrabInfo.RemoteGrab = true;
    BecomeHeld(defender, PrimaryAnimState::Grabbed);
    // The attacker's GrabbingCharacter is left alone on purpose of the rule that it names only a
    // character in hand; ReleaseHolds tells the two kinds apart by it.
    defender.Fields.GrabbedByCharacter = attacker.EntityRef();
    // Pulled from where it stands, so that no wall comes between.
    const FixedVector2 offset = attack.Fields.AttackData()->Grab.HoldOffset;
    // The offset counts against the attack's direction here. An attack at (3, 1) going right with
    // offset (0.5, 0) pulls to (2.5, 1); a defender at (4, 1) is shoved by (-1.5, 0).
    const FixedVector2 target =
        attack.Transform2D.Position + FixedVector2{offset.X * defender.CollisionInfo.faceDir, offset.Y};
    const FixedVector2 position = defender.Transform2D.Position;
    HoldAt(frame, defender, position, target - position);
}

void OnHitAbsorb(Frame& frame, Character& defender, const Attack& attack, Character& attacker) {
    const AbsorbAttackData& absorb = attack.Fields.AttackData()->Absorb;
    // This has to come first: it resets the reaction and links of the defender's older absorbs,
    // and would undo the new hold if it ran after it.
    ReleaseAbsorbs(frame, defender);
    BecomeHeld(defender, PrimaryAnimState::Absorbed);
    defender.Fields.AbsorbedByCharacter = attacker.EntityRef();
    attacker.Fields.AbsorbingCharacter = defender.EntityRef();
    defender.CharacterInfo.AbsorbInfo = {.CurrentFrames = 0, .TotalFrames = absorb.DurationInFrames};
    defender.CharacterInfo.KnockbackInfo.HoldOffset = absorb.HoldOffset;
    // The defender's own attack ends with it being swallowed.
    frame.DestroyAttack(frame.GetAttack(defender.CharacterState.LinkedAttack));
}

void PushBack(const Frame& frame, Character& character, Fixed upwards) {
    constexpr Fixed Distance = 0.65_fp;
    Shove(frame, character, {-Distance * character.CollisionInfo.faceDir, upwards});
}

void ExecuteGrabLogic(Frame& frame, Character& character) {
    constexpr int32_t LongestInHand = 90;
    Character* grabber = frame.GetCharacter(character.Fields.GrabbedByCharacter);
    if (!grabber) return;
    const CharacterGrabInfo& grab = character.CharacterInfo.GrabInfo;
    if (grab.RemoteGrab) {
        // Only the held side is released, since the grabber never named it. This begins at 96
        // frames, while a hold by hand ends at 91, the first count above 90.
        if (grab.GrabbedFrames >= LongestGrab) ReleaseGrabDefender(character);
        return;
    }
    if (grab.GrabbedFrames > LongestInHand) {
        // Both are free before they are pushed. They face each other, so stepping back from where
        // each looks drives them apart.
        ReleaseGrabBoth(*grabber, character);
        PushBack(frame, *grabber, 0);
        PushBack(frame, character, 0.25_fp);
        return;
    }
    const CharacterKnockbackInfo& hold = character.CharacterInfo.KnockbackInfo;
    // Uses the direction stored at the grab, not where the grabber looks now, so the held one
    // stays on the same side.
    character.CollisionInfo.faceDir = -hold.Direction;
    HoldBeside(frame, character, *grabber, hold.HoldOffset, hold.Direction);
}

void ExecuteAbsorbLogic(Frame& frame, Character& character) {
    Character* absorber = frame.GetCharacter(character.Fields.AbsorbedByCharacter);
    if (!absorber) return;
    const CharacterAbsorbInfo& absorb = character.CharacterInfo.AbsorbInfo;
    // Returns after the release, so that a freed character isn't put back beside its absorber.
    if (absorb.CurrentFrames >= absorb.TotalFrames) {
        ReleaseAbsorbBoth(character, *absorber);
        return;
    }
    // Unlike a grab, this follows the absorber's present facing, so the held one changes sides
    // when the absorber turns.
    HoldBeside(
        frame, character, *absorber, character.CharacterInfo.KnockbackInfo.HoldOffset, absorber->CollisionInfo.faceDir);
}

void ReleaseGrabBoth(Character& attacker, Character& defender) {
    ReleaseGrabAttacker(attacker);
    // Somebody else may have taken the defender in the meantime. Then only the attacker lets go,
    // and the newer hold stays whole.
    const bool isStillHis = defender.Fields.GrabbedByCharacter == attacker.EntityRef();
    if (isStillHis) ReleaseGrabDefender(defender);
}

// The held one comes first here, the other way round than in ReleaseGrabBoth. Both have the same
// type, so the compiler won't notice a swap.
void ReleaseAbsorbBoth(Character& defender, Character& attacker) {
    defender.CharacterInfo.RequestAnimState = RequestAnimState::None;
    defender.CharacterInfo.PrimaryAnimState = PrimaryAnimState::None;
    attacker.CharacterInfo.RequestAnimState = RequestAnimState::None;
    defender.Fields.AbsorbedByCharacter = EntityRefCharacter::None();
    attacker.Fields.AbsorbingCharacter = EntityRefCharacter::None();
}

void ReleaseGrabDefender(Character& defender) {
    defender.CharacterInfo.PrimaryAnimState = PrimaryAnimState::None;
    defender.CharacterInfo.RequestAnimState = RequestAnimState::None;
    defender.Fields.GrabbedByCharacter = EntityRefCharacter::None();
}

void ReleaseGrabAttacker(Character& attacker) {
    attacker.CharacterInfo.RequestAnimState = RequestAnimState::GrabRelease;
    attacker.Fields.GrabbingCharacter = EntityRefCharacter::None();
}

void ReleaseGrabbed(Frame& frame, Character& defender) {
    if (!IsGrabbed(defender)) return;
    // Looked up before the release, which clears the link it is found by.
    Character* grabber = frame.GetCharacter(defender.Fields.GrabbedByCharacter);
    ReleaseGrabDefender(defender);
    // A grabber that is gone, holds from afar or has somebody else in hand has nothing to let go
    // of.
    if (!grabber || grabber->Fields.GrabbingCharacter != EntityRefCharacter(defender.EntityRef())) return;
    const bool throws = CheckCharacterState(*grabber, CharacterStateType::Throw);
    // Only the link is cleared for a throw; a request for GrabRelease would take its place.
    if (throws) grabber->Fields.GrabbingCharacter = EntityRefCharacter::None();
    else ReleaseGrabAttacker(*grabber);  // hit by somebody else, or by a shot that came back to them
}

void ReleaseAbsorbs(Frame& frame, Character& character) {
    if (Character* absorber = frame.GetCharacter(character.Fields.AbsorbedByCharacter))
        ReleaseAbsorbBoth(character, *absorber);
    const EntityRefCharacter self = character.EntityRef();
    // Several can be absorbed at once, while AbsorbingCharacter names just the latest, so the held
    // ones are found by their own links.
    for (Character& other : frame.GetAllCharacters())
        if (other.Fields.AbsorbedByCharacter == self) ReleaseAbsorbBoth(other, character);
    character.Fields.AbsorbingCharacter = EntityRefCharacter::None();
}

void ReleaseHolds(Frame& frame, Character& character) {
    ReleaseAbsorbs(frame, character);
    const EntityRefCharacter self = character.EntityRef();
    if (Character* grabber = frame.GetCharacter(character.Fields.GrabbedByCharacter)) {
        const bool isInHand = grabber->Fields.GrabbingCharacter == self;  // and not held from afar
        if (isInHand) ReleaseGrabBoth(*grabber, character);
        else ReleaseGrabDefender(character);
    }
    // Finds those held from afar too, which GrabbingCharacter doesn't name.
    for (Character& other : frame.GetAllCharacters())
        if (other.Fields.GrabbedByCharacter == self) ReleaseGrabBoth(character, other);
    character.Fields.GrabbingCharacter = EntityRefCharacter::None();
    character.Fields.GrabbedByCharacter = EntityRefCharacter::None();
}

void ReleaseLostHolds(const Frame& frame, Character& character) {
    CharacterFields& fields = character.Fields;
    // An empty link is not lost; a lost one still names a character that the frame no longer
    // finds. With the other side gone, the functions that release both can't be used.
    const auto isLost = [&](EntityRefCharacter other) { return !other.IsNone() && !frame.GetCharacter(other); };
    if (isLost(fields.GrabbedByCharacter)) ReleaseGrabDefender(character);
    if (isLost(fields.GrabbingCharacter)) ReleaseGrabAttacker(character);
    if (isLost(fields.AbsorbedByCharacter)) {
        fields.AbsorbedByCharacter = EntityRefCharacter::None();
        character.CharacterInfo.PrimaryAnimState = PrimaryAnimState::None;
        character.CharacterInfo.RequestAnimState = RequestAnimState::None;
    }
    if (isLost(fields.AbsorbingCharacter)) {
        fields.AbsorbingCharacter = EntityRefCharacter::None();
        character.CharacterInfo.RequestAnimState = RequestAnimState::None;
    }
}

}  // namespace vorlan::sim
