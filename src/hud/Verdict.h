#pragma once

#include <string>

namespace vorlan::sim {
class Frame;
}

namespace vorlan {

// Says that everybody else has left a match, and is empty while others are there or bots that belong to it.
std::string WhoHasLeft(const sim::Frame& frame);
// What decided a match whose end doesn't show it; empty after a last knock-out.
std::string WhatDecided(const sim::Frame& frame);

}  // namespace vorlan
