#pragma once

#include "sim/frame/SimFrameContext.h"

// Puts a match together before its first frame.
namespace vorlan::sim::SystemSetup {

// Everything that runs in a match, in its order.
void CreateSystems(SimFrameContext& context);

// What the frames of a match share; the assets have to be loaded. Throws std::invalid_argument when the match would
// break or never end.
std::shared_ptr<SimFrameContext> CreateFrameContext(RuntimeConfig config, const SimSessionConfig& session);

}  // namespace vorlan::sim::SystemSetup
