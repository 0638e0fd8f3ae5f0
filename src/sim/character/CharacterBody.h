#pragma once

#include "sim/kernel/SimLayerMask.h"
#include "sim/records/ControllerInfo.h"

// A character's body: how large it is, what it collides with, and where there is room for it.
namespace vorlan::sim {

class Frame;
struct Character;

void InitialiseDynamicBody(Character& character);
void ResetDynamicBodySize(Frame& frame, Character& character);
BoxCorners ColliderCorners(const Character& character);

SimLayerMask GetLayerMaskHorizontal(const Character& character);
SimLayerMask GetLayerMaskVertical(const Character& character);
bool IsCollidingWithCharacters(const Character& character);

// Moves by `offset`, sideways in the direction `faceDir`.
void ApplyOffset(Character& character, int faceDir, FixedVector2 offset);
// Moves a character that is too large for its place out of walls, ceiling and floor.
void MakeRoom(const Frame& frame, Character& character);
// Moves it as far as walls allow.
void Shove(const Frame& frame, Character& character, FixedVector2 offset);

}  // namespace vorlan::sim
