/*
 * Runs the shared update, then takes the tick's time off the clock.
 */
#include "sim/rules/VersusGameMode.h"

#include "sim/frame/Frame.h"

namespace vorlan::sim {

void VersusGameMode::Update(Frame& frame) const {
    AbstractGameMode::Update(frame);
    frame.Global().GameState.TimeLeft -= frame.DeltaTime();
}

}  // namespace vorlan::sim
