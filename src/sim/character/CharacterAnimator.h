#pragma once

#include "sim/records/CustomAnimator.h"

#include <string_view>

// A character's animator, which decides what comes after the current state. It knows of the character what it is told.
namespace vorlan::sim {

class Frame;
struct Character;
struct CustomAnimatorState;
struct FrameData;
struct Input;
struct PlayerConfig;

// States of its graph; none when there is no such state.
const CustomAnimatorState* GetAnimatorState(const Character& character, int32_t id);
const CustomAnimatorState* GetAnimatorState(const Character& character, std::string_view name);
const CustomAnimatorState* GetCurrentAnimatorState(const Character& character);

// How long the character's current state takes: seconds, and ticks rounded up.
Fixed GetAnimationLength(const Character& character);
int32_t GetAnimationLengthInFrames(const Frame& frame, const Character& character);
// The last frame of a window, which is that of the state when the window is open.
int32_t GetEndFrame(const Frame& frame, const Character& character, const FrameData& window);

void SetEmpowermentAnimatorValues(Character& character, const PlayerConfig& playerConfig);  // once, at the start
void UpdateAnimatorValues(const Input& input, Character& character);  // at the end of the character's tick
// What happens to it before or after that can't wait for the next one.
void TellAnimator(Character& character, RequestAnimState request);
void TellAnimator(Character& character, PrimaryAnimState reaction);

}  // namespace vorlan::sim
