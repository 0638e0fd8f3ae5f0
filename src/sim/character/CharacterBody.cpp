/*
 * Looks after a character's physical body: its box, the layers it collides with and direct changes
 * to its position. The masks are worked out on each call from the current state and the
 * character's data, so they follow a change of state at once. Size and position are read from the
 * body and transform as they are at that moment.
 */
#include "sim/character/CharacterBody.h"

#include "sim/character/CharacterData.h"
#include "sim/character/CharacterStatus.h"
#include "sim/character/RayCastController.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/CharacterStateData.h"

namespace vorlan::sim {

void InitialiseDynamicBody(Character& character) {
    character.DynamicBody.Initialise(character.Fields.CharacterData()->Transform.ShapeConfig, 1);
    // Set after Initialise, so they hold whatever it leaves in the body.
    character.DynamicBody.IsTrigger = true;
    character.DynamicBody.Layer = SimLayer::Character;
}

void ResetDynamicBodySize(Frame& frame, Character& character) {
    // Builds the body again from the character's data instead of scaling the present one back, so
    // the result doesn't depend on how often or how far it was resized.
    InitialiseDynamicBody(character);
    // Or the next merge would shrink the body once more, down into the floor.
    character.CharacterModifierInfo.ActiveModifier = {};
    frame.Events.CharacterSizeModified(character.EntityRef(), 1);
}

BoxCorners ColliderCorners(const Character& character) {
    return CalculateBorderPoints(character.Transform2D.Position, character.DynamicBody.Shape.BoxExtents, 0);
}

// Characters push each other only while they stand, and neither dodge nor reel.
static bool IsInGroundCollisionOnlyState(const Character& character) {
    // True means ground only: a character who was in the air, by belowOld, passes through the
    // others.
    return character.CharacterInfo.IsInPrimary() || CheckCharacterState(character, CharacterStateType::DodgeForward) ||
           CheckCharacterState(character, CharacterStateType::DodgeBackward) || !character.CollisionInfo.belowOld;
}

SimLayerMask GetLayerMaskHorizontal(const Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    // The first rule that applies wins: the state's own mask, then ground only, then the
    // character's own mask, then the default. A state with its own mask thus collides with
    // characters even in the air, if the mask says so.
    if (state && state->Collision.Enabled) return state->Collision.CollisionMaskHorizontal;
    if (IsInGroundCollisionOnlyState(character)) return SimLayerMask::Of({SimLayer::Ground});
    const CollisionCharacterData& own = character.Fields.CharacterData()->Collision;
    return own.Enabled ? own.CollisionMaskHorizontal : SimLayerMask::Of({SimLayer::Ground, SimLayer::Character});
}

SimLayerMask GetLayerMaskVertical(const Character& character) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (state && state->Collision.Enabled) return state->Collision.CollisionMaskVertical;
    // Platforms appear only in this default, not in the horizontal one, so by default they stop
    // vertical movement but not sideways movement.
    return SimLayerMask::Of({SimLayer::Ground, SimLayer::Platform});
}

bool IsCollidingWithCharacters(const Character& character) {
    return GetLayerMaskHorizontal(character).Contains(SimLayerMask::Of({SimLayer::Character}));
}

void ApplyOffset(Character& character, int faceDir, FixedVector2 offset) {
    // Only X is mirrored: an offset of (2, 1) with a faceDir of -1 moves by (-2, 1). Nothing is
    // checked for collisions on the way.
    character.Transform2D.Position += FixedVector2{offset.X * faceDir, offset.Y};
}

void MakeRoom(const Frame& frame, Character& character) {
    RayCastController::MakeRoom(frame, character.Transform2D.Position, character.DynamicBody.Shape.BoxExtents);
}

// Unlike in ApplyOffset, the offset isn't mirrored, so the caller has to allow for the facing
// direction.
void Shove(const Frame& frame, Character& character, FixedVector2 offset) {
    RayCastController::Shove(frame, character.Transform2D.Position, character.DynamicBody.Shape.BoxExtents, offset);
}

}  // namespace vorlan::sim
