#pragma once

#include "sim/frame/Frame.h"

#include <string>

namespace vorlan::sim {

// Between two ticks: what holds another without being known to it, or holds on to somebody who is out of the match.
// Empty when all is well. Tests and tools ask this of matches that anybody may have played.
std::string FindLooseLinks(const Frame& frame);

}  // namespace vorlan::sim
