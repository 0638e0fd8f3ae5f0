#pragma once

#include <string>

namespace vorlan::sim {
class Frame;
}

namespace vorlan {

// Says that a match was won because everybody else has left it; empty where it was fought to its end.
std::string WhoHasLeft(const sim::Frame& frame);
// What decided a match whose end doesn't show it; empty after a last knock-out.
std::string WhatDecided(const sim::Frame& frame);

}  // namespace vorlan
