#pragma once

#include "sim/kernel/SimLayerMask.h"
#include "sim/records/CharacterState.h"

#include <string_view>

// Tests and changes on one character.
namespace vorlan::sim {

class Frame;
struct Character;
struct CustomAnimatorState;
struct Input;

namespace CharacterHelper {

bool CheckCharacterState(const Character& character, CharacterStateType type);

// States of the character's animator graph; none when there is no such state.
const CustomAnimatorState* GetAnimatorState(const Character& character, int32_t id);
const CustomAnimatorState* GetAnimatorState(const Character& character, std::string_view name);
const CustomAnimatorState* GetCurrentAnimatorState(const Character& character);

bool JumpPressed(const Character& character, const Input& input);  // now, or before and still held
bool CanJump(const Character& character);
bool CanChangeFacedir(const Character& character);
bool CanChangeFaceDirGround(const Character& character);
bool CanChangeFaceDirAir(const Character& character);

SimLayerMask GetLayerMaskHorizontal(const Character& character);
SimLayerMask GetLayerMaskVertical(const Character& character);
bool IsCollidingWithCharacters(const Character& character);

void InitialiseDynamicBody(Character& character);
void ResetDynamicBodySize(Frame& frame, Character& character);

// Moves a character that is too large for its place out of walls, ceiling and floor.
void MakeRoom(const Frame& frame, Character& character);

// Puts a held character beside its holder, as near as walls allow.
void HoldAt(const Frame& frame, Character& held, FixedVector2 holder, FixedVector2 offset);

// A hold ends. After a timeout the two are pushed apart, as far as walls let them.
void ReleaseGrabBoth(const Frame& frame, Character& attacker, Character& defender, bool timeoutRelease);
void ReleaseGrabDefender(Character& defender);
void ReleaseGrabAttacker(Character& attacker);
void ReleaseAbsorbBoth(Character& defender, Character& attacker);

}  // namespace CharacterHelper
}  // namespace vorlan::sim
