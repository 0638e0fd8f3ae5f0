/*
 * Makes up one player's input for a tick from a generator seeded anew on each call, so nothing is
 * kept between calls.
 */
#include "sim/content/RandomPresses.h"

#include "sim/kernel/SimRNG.h"

namespace vorlan::sim {

Input RandomPresses(int seed, int seat, int tick) {
    constexpr int TicksHeld = 9;
    SimRNG rng{};
    // The division holds the presses: ticks 0 to 8 share a seed, and 9 starts the next.
    rng.Seed(seed * 7919 + seat * 104729 + tick / TicksHeld);
    rng.NextInt(0, 2);
    Input input{};
    int32_t x = rng.NextInt(-1, 2), y = rng.NextInt(-1, 2);
    input.Directional = {x, y};
    for (SimButton* button :
        {&input.Jump, &input.SpecialAttack, &input.NormalAttack, &input.Defend, &input.Grab, &input.HeavyAttack})
        if (rng.NextInt(0, 6) == 0) *button = true;
    return input;
}

}  // namespace vorlan::sim
