#pragma once

// Effects that players see and hear, while a character is in a state.
namespace vorlan::sim {

class Frame;
struct Character;
struct CharacterEffectData;

// Starts what is due of the state's effects and of the skin's, each once for a time in the state.
void ExecuteEffectsThatNeedsExecuting(Frame& frame, Character& character);
void ExecuteEffectThatNeedsExecuting(Frame& frame, Character& character, const CharacterEffectData& effect);
void ExecuteEffectsThatNeedsExiting(Frame& frame, Character& character);
void ExecuteEffectThatNeedsExiting(Frame& frame, Character& character, const CharacterEffectData& effect);
void StopExecutedEffects(Frame& frame, Character& character);

}  // namespace vorlan::sim
