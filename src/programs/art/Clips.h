#pragma once

#include "programs/art/Fighters.h"

#include <filesystem>
#include <string>
#include <vector>

namespace vorlan::art {

// A snap comes early and overshoots by about a tenth; who is flung comes at the last moment, and fast.
enum Arrival { Soft, Snap, Steady, Fling };
struct Key {
    float at;  // seconds
    Pose pose;
    Arrival arrival = Soft;
};

struct Clip {
    std::string name;
    std::vector<Key> keys;

    float Length() const { return keys.back().at; }
    Pose Sample(float seconds) const;
};

// A clip for every state in the fighter's file and in that of the common states, as long as the state and with the blow
// in the ticks in which the simulation strikes.
std::vector<Clip> MakeClips(const Fighter& fighter, const std::filesystem::path& content);

}  // namespace vorlan::art
