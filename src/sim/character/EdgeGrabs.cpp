/*
 * Links characters to ledges from the first touch until they let go. RequestEdgeGrab only records
 * the wish and the character's link to the ledge; the ledge names its holder once
 * HandleEdgegrabState sees the Hang state. In between, the two sides disagree, and HoldsEdge
 * accepts that as long as the request is pending. A ledge has one holder at a time, and a newcomer
 * pushes the old one off.
 */
#include "sim/character/EdgeGrabs.h"

#include "sim/character/CharacterData.h"
#include "sim/character/Invulnerability.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/MapConfig.h"

namespace vorlan::sim {

// The corner that the hands hold.
static FixedVector2 ClosestTopOfEdgeGrab(const EdgeGrab& edgeGrab) {
    // The corner lies on the side that FaceDir points to. A ledge at {10, 2} with Size {0.5, 0.5}
    // and FaceDir -1 gives {9.5, 2.5}.
    FixedVector2 size = edgeGrab.Fields.Size;
    return edgeGrab.Transform2D.Position + FixedVector2{edgeGrab.Fields.FaceDir == -1 ? -size.X : size.X, size.Y};
}

// Only asks for the jump and leaves the link alone. The link goes when the jump reaches
// HandleEdgegrabState, or when HoldsEdge finds another holder on the ledge.
static void PushOff(Character& holder) {
    holder.CharacterInfo.RequestAnimState = RequestAnimState::Jump;
    holder.CollisionInfo.edgeGrabTimer = 0;
}

static void Hang(Frame& frame, Character& character, EdgeGrab& edgeGrab) {
    Character* holder = frame.GetCharacter(edgeGrab.Fields.HangingCharacter);
    if (holder && holder != &character) PushOff(*holder);

    const EdgeConfiguration& config = *frame.RuntimeConfig().GameData->EdgeConfiguration;
    Fixed& cooldown = character.CharacterInfo.GeneralInfo.InvurnableCooldown;
    // Invulnerability is granted only when the cooldown is below 0, and exactly 0 still withholds
    // it. Restarting it here keeps repeated grabs from granting it each time.
    if (cooldown < 0) {
        SetInvurnableAfterEdgeGrab(frame, character, config.InvulnerableTime);
        cooldown = config.InvulnerableCooldown;
    }
    edgeGrab.Fields.HangingCharacter = character.EntityRef();
    FixedVector2 offset = character.Fields.CharacterData()->Transform.EdgeGrabOffset;
    // The body hangs on the outer side and below the corner. With FaceDir 1, a corner at {10, 2}
    // and an offset of {0.3, 1}, it is placed at {9.7, 1}.
    character.Transform2D.Position =
        ClosestTopOfEdgeGrab(edgeGrab) + FixedVector2{offset.X * -edgeGrab.Fields.FaceDir, -offset.Y};
    character.CollisionInfo.ClearAllAirStateExecution();
}

const EdgeGrabInfoData& GetConfig(const Frame& frame, const EdgeGrab& edgeGrab) {
    return frame.RuntimeConfig().MapConfig->EdgeGrabData->Locations.at(size_t(edgeGrab.Fields.LocationIndex));
}

bool RequestEdgeGrab(Character& character, EdgeGrab& edgeGrab) {
    CharacterInfo& info = character.CharacterInfo;
    if (info.IsInPrimary() || !character.CollisionInfo.canEdgeGrab()) return false;
    // A stick at -1 against a FaceDir of 1 gives -1 and refuses the ledge, while a centred stick
    // gives 0 and doesn't. A ledge that somebody else holds isn't refused, since Hang deals with
    // that.
    bool pointsAway = info.RawInput.Directional.X * edgeGrab.Fields.FaceDir < 0;
    if (pointsAway || edgeGrab.Fields.HangingCharacter == character.EntityRef()) return false;

    info.RequestAnimState = RequestAnimState::EdgeGrab;
    character.Fields.LinkedEdgeGrab = edgeGrab.EntityRef();
    character.CollisionInfo.faceDir = edgeGrab.Fields.FaceDir;
    return true;
}

void HandleEdgegrabState(Frame& frame, Character& character, const CharacterStateData& state) {
    EdgeGrab* edgeGrab = frame.GetEdgeGrab(character.Fields.LinkedEdgeGrab);
    if (!edgeGrab) return;
    if (state.StateType == CharacterStateType::Hang) Hang(frame, character, *edgeGrab);

    bool jumps = state.StateType == CharacterStateType::Jump || state.StateType == CharacterStateType::JumpAir;
    // Checked after Hang, so a character that is in a primary state while it begins to hang lets
    // go at once.
    if (jumps || character.CharacterInfo.IsInPrimary()) ReleaseEdge(frame, character);
}

bool HoldsEdge(Frame& frame, Character& character) {
    if (character.Fields.LinkedEdgeGrab.IsNone()) return false;
    const EdgeGrab* edgeGrab = frame.GetEdgeGrab(character.Fields.LinkedEdgeGrab);
    // While the grab is only requested the ledge doesn't name the character yet, so without this
    // the fresh link would be dropped.
    bool isAwaited = character.CharacterInfo.RequestAnimState == RequestAnimState::EdgeGrab;
    if (edgeGrab && (isAwaited || edgeGrab->Fields.HangingCharacter == character.EntityRef())) return true;
    character.Fields.LinkedEdgeGrab = EntityRefEdgeGrab::None();
    return false;
}

void ReleaseEdge(Frame& frame, Character& character) {
    if (character.Fields.LinkedEdgeGrab.IsNone()) return;
    EdgeGrab* edgeGrab = frame.GetEdgeGrab(character.Fields.LinkedEdgeGrab);
    // After a push-off the ledge already names the new holder, who must not be cleared by the old
    // one letting go.
    if (edgeGrab && edgeGrab->Fields.HangingCharacter == character.EntityRef())
        edgeGrab->Fields.HangingCharacter = EntityRefCharacter::None();
    character.Fields.LinkedEdgeGrab = EntityRefEdgeGrab::None();
    character.CollisionInfo.edgeGrabTimer = 0;
}

bool IsOverTheEdge(const Frame& frame, FixedVector2 place) {
    // FaceDir points into the arena. For a ledge at 10 with FaceDir -1, a place at 11 gives 1 * -1
    // = -1 and is outside; a place exactly at 10 isn't. Without ledges no place is.
    for (const EdgeGrab& ledge : frame.GetAllEdgeGrabs())
        if ((place.X - ledge.Transform2D.Position.X) * ledge.Fields.FaceDir < 0) return true;
    return false;
}

}  // namespace vorlan::sim
