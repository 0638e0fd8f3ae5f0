#pragma once

#include "sim/frame/EntityManifoldFilter.h"
#include "sim/frame/Globals.h"
#include "sim/frame/RuntimeConfig.h"
#include "sim/frame/Signals.h"
#include "sim/kernel/FixedVector3.h"
#include "sim/kernel/SimSessionConfig.h"

#include <concepts>
#include <functional>
#include <memory>

namespace vorlan::sim {

// How the rooms below the bots reach them. Without it nobody steers.
struct BotControl {
    // A bot of this difficulty, else of the match's, takes the character over.
    void (*Setup)(Frame&, Character&, AssetRefBotDifficultyConfiguration) = [](Frame&, Character&,
                                                                                AssetRefBotDifficultyConfiguration) {};
    // Decides on the character's input of this tick.
    void (*Update)(Frame&, Character&) = [](Frame&, Character&) {};
};

// What the player sees of the arena: a circle around X and Z.
struct SimPredictionArea {
    FixedVector3 Center;
    Fixed Radius;
};

// What all frames of a match share and none changes.
struct SimFrameContext {
    sim::RuntimeConfig RuntimeConfig;
    SimSessionConfig SessionConfig;

    // The widest blackboard of any bot.
    int32_t BlackboardDataSize = 0;
    int32_t BlackboardByteSize = 0;

    // Asked about every record that a player sends, and about every state.
    std::function<bool(const PlayerConfig&)> AcceptsPlayer;
    std::function<bool(const SimFrameContext&, const Globals&, const Entities&)> CanContinueFrom;

    // Whoever knows it may move it between ticks. Predicted ones then spare themselves the bodies elsewhere. Without it
    // all move.
    std::shared_ptr<const SimPredictionArea> PredictionArea;

    BotControl Bots;

    // In the order in which they run.
    std::vector<std::unique_ptr<SimSystemBase>> Systems;
    SignalTable Signals;
    const EntityManifoldFilter* ManifoldFilter = nullptr;  // one of the systems; without it all contacts count

    template <class System, class... Arguments>
    void AddSystem(Arguments&&... arguments) {
        auto system = std::make_unique<System>(std::forward<Arguments>(arguments)...);
        Signals.Add(*system, int32_t(Systems.size()));
        if constexpr (std::derived_from<System, EntityManifoldFilter>)
            if (!ManifoldFilter) ManifoldFilter = system.get();
        Systems.push_back(std::move(system));
    }
};

}  // namespace vorlan::sim
