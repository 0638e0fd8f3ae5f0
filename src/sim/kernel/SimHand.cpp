/*
 * Turns a player's inputs, which may come in bursts or late, into one input per tick without
 * losing a tap. `GoOn` files a press that was let go before a tick showed it, and `Show` slips it
 * in while it is less than 60 ticks old.
 */
#include "sim/kernel/SimHand.h"

#include <utility>

namespace vorlan::sim {

static uint8_t ButtonsOf(const SimSeatInput& input) { return input.Input.empty() ? 0 : input.Input.back(); }

void SimHand::GoOn(int32_t tick, const SimSeatInput& input) {
    const uint8_t down = ButtonsOf(input), fresh = down & ~ButtonsOf(newest), released = unseen & ~down;
    // Has to come before `pressed` is replaced: if one button is let go as another goes down, the
    // missed press keeps the input it was made with.
    if (released != 0) (missed[tick] = pressed).Input.back() = released;
    if (fresh != 0) pressed = input;
    unseen = (unseen & down) | fresh;
    newest = input;
    isNew = true;
}

SimSeatInput SimHand::Show(int32_t tick) {
    constexpr int32_t LongestDelay = 60;  // in ticks. Nobody expects a press that comes later
    if (!std::exchange(isNew, false) && !HasFlag(newest.Flags, SimInputFlags::Repeatable)) newest = {};
    SimSeatInput input = newest;
    const uint8_t pressedAgain = ButtonsOf(input) & unseen & shown;  // so it has to be up for a tick first
    if (pressedAgain != 0) input.Input.back() &= ~pressedAgain;
    const uint8_t down = ButtonsOf(input), fresh = down & ~shown;
    unseen &= ~fresh;
    missed.erase(missed.begin(), missed.upper_bound(tick - LongestDelay));
    const auto late = missed.begin();
    // A missed press waits until its buttons are up both now and in the last tick, or it would
    // look like one long hold.
    const bool mayFollow = late != missed.end() && fresh == 0 && (ButtonsOf(late->second) & (down | shown)) == 0;
    if (mayFollow) {
        input.Input = std::move(late->second.Input);
        input.Input.back() |= down;
        missed.erase(late);
    }
    shown = ButtonsOf(input);
    return input;
}

}  // namespace vorlan::sim
