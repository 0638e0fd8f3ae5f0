/*
 * Starts and ends the effects attached to a character's current state, by raising signals instead
 * of playing them itself. The plural functions go through the effects of the skin and the state;
 * the singular ones decide for a single effect from its frames and the list of executed effects.
 * HasExited serves both sides, so an effect that would already be over isn't started.
 * StopExecutedEffects works from the list, whatever the frame.
 */
#include "sim/character/StateEffects.h"

#include "sim/character/CharacterAnimator.h"
#include "sim/frame/Frame.h"
#include "sim/tuning/CharacterSkinData.h"
#include "sim/tuning/CharacterStateData.h"

namespace vorlan::sim {

// Whether the effect's time within the state is over. What ends with its state ends with the clip, too.
static bool HasExited(const Frame& frame, const Character& character, const CharacterEffectData& data) {
    // With an end at 40 and a clip of 30 frames, an effect with resetWhenEnd is over at 30, one
    // without at 40. With no end frame the clip decides, and a length of 0 means not over. Callers
    // must check the configuration for null first, as it is read here.
    int32_t framesAlive = character.CharacterState.FramesAlive;
    if (data.FrameData.EndFrame != 0 && framesAlive >= data.FrameData.EndFrame) return true;
    if (data.FrameData.EndFrame != 0 && !data.EffectConfig->resetWhenEnd) return false;
    int32_t length = GetAnimationLengthInFrames(frame, character);
    return length > 0 && framesAlive >= length;
}

template <class Run>
static void ForEachEffect(const Character& character, const Run& run) {
    const CharacterStateData* state = character.CharacterState.CurrentState();
    if (!state) return;
    const CharacterSkinData* skin = character.Fields.CharacterSkinData();
    const CharacterSkinStateOverride* own = skin ? skin->GetStateOverride(*state) : nullptr;
    if (own && own->Effects.OverrideEffects)
        for (const CharacterEffectData& effect : own->Effects.Effects) run(effect);
    for (const CharacterEffectData& effect : state->effects) run(effect);
}

void ExecuteEffectThatNeedsExecuting(Frame& frame, Character& character, const CharacterEffectData& data) {
    const CharacterState& state = character.CharacterState;
    const EffectConfig* effect = data.EffectConfig.Instance();
    // With the list full nothing more starts, as an effect missing from it could not be ended by
    // the functions below.
    bool isFull = size_t(state.ExecutedEffectsCount) == state.ExecutedEffects.size();
    if (!effect || isFull || !data.FrameData.Execute(state.FramesAlive) || state.HasExecutedEffect(effect)) return;
    if (!HasExited(frame, character, data)) frame.Signals.OnCharacterEffect(character.EntityRef(), effect);
}

void ExecuteEffectThatNeedsExiting(Frame& frame, Character& character, const CharacterEffectData& data) {
    const EffectConfig* effect = data.EffectConfig.Instance();
    if (!effect || !character.CharacterState.HasExecutedEffect(effect)) return;
    if (HasExited(frame, character, data)) frame.Signals.OnCharacterEffectExit(character.EntityRef(), effect);
}

void ExecuteEffectsThatNeedsExecuting(Frame& frame, Character& character) {
    ForEachEffect(character, [&](const auto& effect) { ExecuteEffectThatNeedsExecuting(frame, character, effect); });
}

void ExecuteEffectsThatNeedsExiting(Frame& frame, Character& character) {
    ForEachEffect(character, [&](const auto& effect) { ExecuteEffectThatNeedsExiting(frame, character, effect); });
}

void StopExecutedEffects(Frame& frame, Character& character) {
    auto running = character.CharacterState.ExecutedEffects;  // stopping one takes it off the list
    // References without an asset are passed over. Effects without resetWhenEnd may outlast the
    // state and get no exit signal here.
    for (AssetRefEffectConfig reference : running)
        if (const EffectConfig* effect = reference.Asset(); effect && effect->resetWhenEnd)
            frame.Signals.OnCharacterEffectExit(character.EntityRef(), effect);
}

}  // namespace vorlan::sim
