#pragma once

#include <atomic>

namespace vorlan {

// This program's way to any network. Journeys pull it to see what the game does without one: requests fail at once, and
// game connections fall silent.
struct Cable {
    static inline std::atomic<bool> IsPulled = false;
};

}  // namespace vorlan
