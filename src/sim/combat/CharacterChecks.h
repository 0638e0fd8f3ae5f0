#pragma once

#include "sim/frame/Frame.h"

#include <string>

namespace vorlan::sim {

// Between two ticks of a match: who holds another that doesn't know of it, holds on to somebody who is out of the match,
// or waits for something that never comes. Empty when all is well. Tests and tools ask this of matches that anybody may
// have played.
std::string FindLooseLinks(const Frame& frame);

// Which fighter stands or moves inside solid ground.
std::string FindBuried(const Frame& frame);

}  // namespace vorlan::sim
