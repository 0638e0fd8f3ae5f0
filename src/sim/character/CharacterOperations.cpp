/*
 * Answers questions about a character and keeps its links to other entities in order. Characters,
 * items and ledges name each other by reference, often from both sides, so a link has to be
 * changed at both ends. MigrateFrom copies the source's records first, then redirects the
 * references to it, then empties the source's own links. DropLostLinks handles the other case,
 * where the named entity no longer exists.
 */
#include "sim/character/CharacterOperations.h"

#include "sim/character/CharacterData.h"
#include "sim/character/CharacterHelper.h"
#include "sim/character/EdgeGrabs.h"
#include "sim/character/StateActions.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/CustomAnimatorGraph.h"
#include "sim/tuning/TransformPosition.h"

namespace vorlan::sim {

static void Replace(EntityRefCharacter& reference, EntityRefCharacter from, EntityRefCharacter to) {
    if (!reference.IsNone() && reference == from) reference = to;
}

// Whoever names `source` names `character` from now on.
static void MigrateReferences(Frame& frame, const Character& character, const Character& source) {
    EntityRefCharacter from = source.EntityRef(), to = character.EntityRef();
    // `character` is among them and already holds copies of the source's fields, so a reference of
    // the source to itself moves on as well.
    for (Character& other : frame.GetAllCharacters()) {
        if (&other == &source) continue;
        Replace(other.Fields.HitByLastCharacter, from, to);
        Replace(other.Fields.GrabbedByCharacter, from, to);
        Replace(other.Fields.GrabbingCharacter, from, to);
        Replace(other.Fields.AbsorbedByCharacter, from, to);
        Replace(other.Fields.AbsorbingCharacter, from, to);
        Replace(other.CharacterInfo.CharacterBotInfo.Targets.Opponent, from, to);
    }
    // The item and the ledge are looked up through `character`, so MigrateFrom must have copied
    // CharacterItemInfo and Fields before this runs.
    if (Item* item = frame.GetItem(character.CharacterItemInfo.LinkedHoldingItem))
        Replace(item->Fields.LinkedCharacter, from, to);
    if (EdgeGrab* edgeGrab = frame.GetEdgeGrab(character.Fields.LinkedEdgeGrab))
        Replace(edgeGrab->Fields.HangingCharacter, from, to);
}

BoxCorners ColliderCorners(const Character& character) {
    return CalculateBorderPoints(character.Transform2D.Position, character.DynamicBody.Shape.BoxExtents, 0);
}

bool HasSkin(const Character& character) { return character.Fields.CharacterSkinData() != nullptr; }
// These three look at the reference alone: the answer stays true for a character that is gone
// until the reference is cleared.
bool IsGrabbing(const Character& character) { return !character.Fields.GrabbingCharacter.IsNone(); }
bool IsGrabbed(const Character& character) { return !character.Fields.GrabbedByCharacter.IsNone(); }
bool IsAbsorbed(const Character& character) { return !character.Fields.AbsorbedByCharacter.IsNone(); }

bool IsBlocking(const Character& character) {
    return CharacterHelper::CheckCharacterState(character, CharacterStateType::Block);
}

bool IsJumping(const Character& character) {
    return CharacterHelper::CheckCharacterState(character, CharacterStateType::Jump) ||
           CharacterHelper::CheckCharacterState(character, CharacterStateType::JumpAir);
}

// True in the Spawn state and also after it, as long as InvurnableFromState still names Spawn as
// the source of the protection.
bool IsInvurnableFromSpawn(const Character& character) {
    return CharacterHelper::CheckCharacterState(character, CharacterStateType::Spawn) ||
           character.CharacterInfo.GeneralInfo.InvurnableFromState == CharacterStateType::Spawn;
}

bool IsValidOpponent(const Character* character, const Character* opponent) {
    if (!character || !opponent || character->Fields.TeamId == opponent->Fields.TeamId) return false;
    if (character->CharacterInfo.GeneralInfo.IsDead) return false;
    // Spawn protection rules `character` out just while it is the longer one: with
    // InvurnableFrames of 60 against the opponent's 20 the answer is false. Without spawn
    // protection the comparison doesn't matter.
    return !IsInvurnableFromSpawn(*character) || !IsLongerInvurnable(*character, *opponent);
}

bool IsLongerInvurnable(const Character& character, const Character& other) {
    if (character.CharacterInfo.GeneralInfo.InvurnableFrames > other.CharacterInfo.GeneralInfo.InvurnableFrames)
        return true;
    // Reached with equal or fewer frames. Being invulnerable at all still counts as longer when
    // the other one isn't.
    return IsInvurnable(character) && !IsInvurnable(other);
}

void SetEmpowermentAnimatorValues(Character& character, const PlayerConfig& playerConfig) {
    SetAnimatorInteger(character, "AttackEmp", playerConfig.Empowerments.Attack);
    SetAnimatorInteger(character, "DefenceEmp", playerConfig.Empowerments.Defence);
    SetAnimatorInteger(character, "AgilityEmp", playerConfig.Empowerments.Agility);
}

// The length is 0 without a current state, or when the animator has no state of that name.
Fixed GetAnimationLength(const Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    const CustomAnimatorState* played =
        state ? CharacterHelper::GetAnimatorState(character, state->StateName) : nullptr;
    return played ? played->GetLength(character.CustomAnimator) : Fixed(0);
}

// Rounding up keeps a started tick: 0.51 seconds at 60 ticks a second are 30.6 and give 31.
int32_t GetAnimationLengthInFrames(const Frame& frame, const Character& character) {
    return FixedMath::CeilToInt(GetAnimationLength(character) * frame.SimulationRate());
}

// An EndFrame of 0 is the mark of an open window, so a window can't be made to end on frame 0.
int32_t GetEndFrame(const Frame& frame, const Character& character, const FrameData& window) {
    return window.EndFrame != 0 ? int32_t(window.EndFrame) : GetAnimationLengthInFrames(frame, character);
}

void SetAnimatorFixedPoint(Character& character, std::string_view name, Fixed value) {
    SetFixedPoint(character.CustomAnimator, name, value);
}
void SetAnimatorInteger(Character& character, std::string_view name, int32_t value) {
    SetInteger(character.CustomAnimator, name, value);
}
void SetAnimatorBoolean(Character& character, std::string_view name, bool value) {
    SetBoolean(character.CustomAnimator, name, value);
}

void ApplyOffset(Character& character, int faceDir, FixedVector2 offset) {
    character.Transform2D.Position += FixedVector2{offset.X * faceDir, offset.Y};
}

void MigrateFrom(Frame& frame, Character& character, Character& source, const TransformPosition& position) {
    // Fields are copied whole, so the character's own data and skin are kept aside and put back.
    // CharacterState and CustomAnimator are not copied here and stay the character's own.
    CharacterFields own = character.Fields;
    character.Fields = source.Fields;
    character.Fields.CharacterData_ = own.CharacterData_;
    character.Fields.CharacterSkinData_ = own.CharacterSkinData_;
    character.Transform2D = source.Transform2D;
    // The source's direction is needed because the character's own CollisionInfo is replaced
    // further down. MakeRoom follows the offset so that it starts from the shifted place.
    ApplyOffset(character, source.CollisionInfo.faceDir, position.Offset);
    CharacterHelper::MakeRoom(frame, character);
    character.CharacterInfo = source.CharacterInfo;
    character.CharacterItemInfo = source.CharacterItemInfo;
    character.CollisionInfo = source.CollisionInfo;
    MigrateReferences(frame, character, source);

    // What went along is no longer the source's, which soon goes and would take it with it.
    source.CharacterItemInfo = {};
    source.Fields.LinkedEdgeGrab = {};
    source.Fields.GrabbedByCharacter = {};
    source.Fields.GrabbingCharacter = {};
    source.Fields.AbsorbedByCharacter = {};
    source.Fields.AbsorbingCharacter = {};
}

void DropLostLinks(Frame& frame, Character& character) {
    CharacterFields& fields = character.Fields;
    auto isLost = [&](EntityRefCharacter ref) { return !ref.IsNone() && !frame.GetCharacter(ref); };
    if (isLost(fields.GrabbedByCharacter)) CharacterHelper::ReleaseGrabDefender(character);
    if (isLost(fields.GrabbingCharacter)) CharacterHelper::ReleaseGrabAttacker(character);
    if (isLost(fields.HitByLastCharacter)) fields.HitByLastCharacter = {};
    // The absorbed one has its primary animation state cleared too; the absorber below loses just
    // its request.
    if (isLost(fields.AbsorbedByCharacter)) {
        fields.AbsorbedByCharacter = {};
        character.CharacterInfo.PrimaryAnimState = PrimaryAnimState::None;
        character.CharacterInfo.RequestAnimState = RequestAnimState::None;
    }
    if (isLost(fields.AbsorbingCharacter)) {
        fields.AbsorbingCharacter = {};
        character.CharacterInfo.RequestAnimState = RequestAnimState::None;
    }
    // The whole record goes, not just the link, so nothing else stays behind of an item that is
    // gone.
    if (!frame.GetItem(character.CharacterItemInfo.LinkedHoldingItem)) character.CharacterItemInfo = {};
    if (!frame.GetAttack(character.CharacterState.LinkedAttack)) character.CharacterState.LinkedAttack = {};
}

}  // namespace vorlan::sim
