#pragma once

#include "sim/records/CharacterState.h"

// What a character is doing, and what it could do next.
namespace vorlan::sim {

struct Character;
struct Input;

bool CheckCharacterState(const Character& character, CharacterStateType type);  // whether it is in one of that type
bool IsBlocking(const Character& character);
bool IsJumping(const Character& character);
bool IsClimbing(const Character& character);  // up from a ledge

bool JumpPressed(const Character& character, const Input& input);  // now, or before and still held
bool CanJump(const Character& character);
bool AsksForAttack(const Character& character);  // by a button, and hasn't begun it

// Turning round.
bool CanChangeFacedir(const Character& character);
bool CanChangeFaceDirGround(const Character& character);
bool CanChangeFaceDirAir(const Character& character);

}  // namespace vorlan::sim
