#pragma once

#include "sim/kernel/Fixed.h"
#include "sim/records/References.h"

// What a bot sees coming.
namespace vorlan::sim {

class Frame;
struct Attack;
struct Character;

struct PredictedHit {
    int32_t Frame = 0;  // 0 for none
    const sim::Attack* Attack = nullptr;
};

// The first enemy attack near the character that will hit it within so many ticks.
PredictedHit PredictProjectileHit(Frame& frame, Character& character, int32_t ticksAhead, Fixed radius);

// Whoever is in this state attacks, or gathers for it.
bool IsBlow(const CharacterStateData* state);

// Whether a fighter's blow may still hit, or is over while he can't do anything else yet.
enum class BlowPhase { None, Coming, Spent };
BlowPhase PhaseOf(const Character& fighter);

// Until he can do something else.
int32_t TicksLeft(const Frame& frame, const Character& fighter);

// An enemy this near who is attacking, or about to.
const Character* FindCloseAttacker(const Frame& frame, const Character& character, Fixed range);

// Ticks from the press until the planned reaction to a hit helps.
int32_t GetReactionStartupFrames(const Character& bot);

}  // namespace vorlan::sim
