/*
 * Searches a frame for characters in impossible situations and puts the first one found into
 * words. FindLooseLinks works only while the game is being played; for each character it asks
 * FindLooseHold about grabs and states without a way out, then FindLooseThing about items and
 * ledges, both of which answer null when nothing is wrong. FindBuried compares bodies with the
 * ground of the map and doesn't ask for the game state. The frame is only read.
 */
#include "sim/combat/CharacterChecks.h"

#include "sim/character/CharacterStatus.h"
#include "sim/character/Holds.h"
#include "sim/kernel/SimPhysics2D.h"

#include <algorithm>

namespace vorlan::sim {

// A link that leads to no character gives null, which counts as out of play.
static bool IsInPlay(const Character* character) { return character && !character->CharacterInfo.GeneralInfo.IsDead; }

// Whether the character goes on holding, or hanging, and can do nothing about it.
static bool IsStuckIn(
    const Character& character, CharacterStateType state, std::initializer_list<RequestAnimState> answered) {
    // `answered` holds the requests that don't count as being stuck. With None among them, a
    // character that asks for nothing is merely idle; without it, asking for nothing is already a
    // fault.
    const CustomAnimator& animator = character.CustomAnimator;
    const bool isLeaving =
        animator.current_state_id != character.CharacterState.LastStateId || animator.transition_duration > 0;
    return CheckCharacterState(character, state) && IsInPlay(&character) && !isLeaving &&
           !character.CharacterInfo.IsInPrimary() &&
           std::ranges::count(answered, character.CharacterInfo.RequestAnimState) == 0;
}

static const char* FindLooseHold(const Frame& frame, const Character& character) {
    const CharacterFields& fields = character.Fields;
    const EntityRefCharacter self = character.EntityRef();
    const Character* grabbed = frame.GetCharacter(fields.GrabbingCharacter);
    const Character* grabber = frame.GetCharacter(fields.GrabbedByCharacter);
    const Character* absorber = frame.GetCharacter(fields.AbsorbedByCharacter);
    // A remote grab is left out, as its grabber needn't point back at the one held.
    const bool isHeldByHand = IsGrabbed(character) && !character.CharacterInfo.GrabInfo.RemoteGrab;

    if (IsGrabbing(character) && (!IsInPlay(grabbed) || grabbed->Fields.GrabbedByCharacter != self))
        return "grabs somebody who isn't grabbed by it";
    if (IsGrabbed(character) && !IsInPlay(grabber)) return "is grabbed by nobody in play";
    // Relies on the check before it, which has already returned if there is no grabber.
    if (isHeldByHand && grabber->Fields.GrabbingCharacter != self) return "is grabbed by somebody with empty hands";
    if (IsAbsorbed(character) && !IsInPlay(absorber)) return "is absorbed by nobody in play";
    if (!IsInPlay(&character) && (IsGrabbing(character) || IsGrabbed(character) || IsAbsorbed(character)))
        return "holds or is held while dead";
    if (IsGrabbed(character) && character.CharacterInfo.GrabInfo.GrabbedFrames > LongestGrab)
        return "is grabbed without an end";
    if (!IsGrabbing(character) && IsStuckIn(character, CharacterStateType::GrabHold, {RequestAnimState::GrabRelease}))
        return "holds nobody without an end";
    // Whoever counts as stuck here does hold somebody, since the check above has caught those with
    // nobody. None is therefore allowed: he may just be waiting.
    if (IsStuckIn(character, CharacterStateType::GrabHold,
            {RequestAnimState::None, RequestAnimState::Block, RequestAnimState::GrabRelease,
                RequestAnimState::ThrowForward, RequestAnimState::ThrowBackward}))
        return "can't throw whom it holds";
    // With no ledge linked, waiting is a fault too, and Jump is the one request accepted.
    if (character.Fields.LinkedEdgeGrab.IsNone() &&
        IsStuckIn(character, CharacterStateType::Hang, {RequestAnimState::Jump}))
        return "hangs on nothing";
    if (IsStuckIn(character, CharacterStateType::Hang,
            {RequestAnimState::None, RequestAnimState::Jump, RequestAnimState::EdgeGrab}))
        return "can't leave its ledge";
    if (IsStuckIn(character, CharacterStateType::Walk, {RequestAnimState::None}))
        return "asks for what a runner can't do, and can do nothing else";
    return nullptr;
}

static const char* FindLooseThing(const Frame& frame, const Character& character) {
    const EntityRefCharacter self = character.EntityRef();
    if (character.CharacterItemInfo.IsHoldingItem()) {
        // The link has to hold from both sides: the character names the item and the item names
        // the character.
        const Item* item = frame.GetItem(character.CharacterItemInfo.LinkedHoldingItem);
        if (!item || item->Fields.LinkedCharacter != self) return "carries an item that isn't its own";
        if (!IsInPlay(&character)) return "carries an item while dead";
    }
    // The same from the side of the ledge: one that names this character must be the one he names
    // himself, and he must be in play.
    for (const EdgeGrab& edge : frame.GetAllEdgeGrabs())
        if (edge.Fields.HangingCharacter == self &&
            (!IsInPlay(&character) || character.Fields.LinkedEdgeGrab != edge.EntityRef()))
            return "keeps a ledge on which it doesn't hang";
    return nullptr;
}

std::string FindLooseLinks(const Frame& frame) {
    if (!frame.Global().GameState.IsPlaying()) return {};
    for (const Character& character : frame.GetAllCharacters()) {
        const char* fault = FindLooseHold(frame, character);
        if (!fault) fault = FindLooseThing(frame, character);
        if (fault)
            return Format("Tick {0}: {1} in slot {2} {3}",
                {frame.Number, frame.GetPlayerConfig(character).UserName, character.EntityRef()._index, fault});
    }
    return {};
}

std::string FindBuried(const Frame& frame) {
    for (const Character& character : frame.GetAllCharacters()) {
        if (!IsInPlay(&character) || character.CharacterInfo.GeneralInfo.IsGameOver) continue;
        SimShapeConfig core = character.DynamicBody.Shape;
        // The extents reach from the middle to the edge, so a body with 0.9 in Y is tested with
        // 0.78 and may sink 0.12 before it counts. This changes a copy; the real body keeps its
        // shape.
        core.BoxExtents -= FixedVector2{0.12_fp, 0.12_fp};  // feet dip into a slope, those of giants the deepest
        for (const SimStaticCollider& collider : frame.Map()->StaticColliders)
            if (collider.Layer == SimLayer::Ground &&
                SimPhysics2D::Overlap(character.Transform2D.Position, core, collider))
                return Format(
                    "Tick {0}: slot {1} is inside solid ground", {frame.Number, character.EntityRef()._index});
    }
    return {};
}

}  // namespace vorlan::sim
