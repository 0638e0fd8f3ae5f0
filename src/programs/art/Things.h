#pragma once

#include "programs/art/Fighters.h"

namespace vorlan::art {

// Things that are thrown, shot or lie about. They point to the right, their middle at the origin.
struct Thing {
    const char* name;
    std::vector<Part> parts;
    Palette palette;
};

std::vector<Thing> MakeThings();

}  // namespace vorlan::art
