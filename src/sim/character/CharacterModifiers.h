#pragma once

#include "sim/frame/Frame.h"

// Changes to a character that last for a while. Each tick all that run are merged into the one that others read.
namespace vorlan::sim {

struct CharacterStateModifiers;

// Starts the effects of a modifier. False when it is disabled.
bool PlayEffects(Frame& frame, const CharacterModifierData& data, const Character& character);

// Gives the modifier to the character. False when it is disabled.
bool Activate(Frame& frame, const CharacterModifierData& data, Character& character);
bool Process(Frame& frame, const CharacterStateModifiers& modifiers, Character& target);  // not to a state on cooldown

void AddModifier(Character& character, const CharacterModifier& modifier);

// Ends the modifiers for which `ends` holds and merges those that go on, perks first.
void ExecuteAllModifiers(Frame& frame, Character& character, bool (*ends)(const CharacterModifier&));
void SubtractModifiersFramesAlive(Character& character);

// Ends everything. The merged modifier keeps its values until the next merge.
void DeactivateAllModifiers(Frame& frame, Character& character);

void MergeModifier(const Frame& frame, CharacterModifier& merged, const CharacterModifier& modifier);

}  // namespace vorlan::sim
