/*
 * Rebuilds the match from its recorded configuration and session, then feeds it the recorded ticks
 * in order until the game state is no longer playing.
 */
#include "match/judge/WinningTeam.h"

#include "sim/content/SystemSetup.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/frame/Frame.h"

#include <stdexcept>

namespace vorlan {

std::optional<int> WinningTeam(const sim::SimReplay& match) try {
    const auto config = sim::RuntimeConfig::FromByteArray(match.RuntimeConfig);
    if (!config) return std::nullopt;
    sim::Frame frame(sim::SystemSetup::CreateFrameContext(*config, match.Session));
    frame.Start();
    const sim::GameState& state = frame.Global().GameState;
    for (const sim::SimTickInput& input : match.Ticks) {
        frame.Simulate(input, true);
        frame.Reset();
        // Asked after each tick, so inputs recorded beyond the end are not simulated.
        if (!state.IsPlaying()) return state.GameType()->GetWinningTeam(frame).TeamId;
    }
    return std::nullopt;
} catch (const std::invalid_argument&) { return std::nullopt; }

}  // namespace vorlan
