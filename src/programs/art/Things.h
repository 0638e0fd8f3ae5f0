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
std::vector<Thing> MakeGear();  // what fighters wear, from the joint that it hangs on

}  // namespace vorlan::art
