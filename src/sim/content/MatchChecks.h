#pragma once

#include "sim/frame/RuntimeConfig.h"
#include "sim/kernel/SimSessionConfig.h"

namespace vorlan::sim {

// Why a match set up like this would break or never end; empty when nothing stands against it. Its links have to be
// resolved.
std::string FindFault(const RuntimeConfig& config, const SimSessionConfig& session);

}  // namespace vorlan::sim
