#pragma once

#include "programs/art/Fighters.h"

namespace vorlan::art {

struct Platform {  // what fighters can stand on
    float height, left, right, depth;
};
struct Arena {
    const char* name;
    std::vector<Part> parts;
    Palette palette;
    std::vector<Platform> platforms;
    const char* sky;  // shader text of vec3 paint(vec2 p), p.x 0..1.78, p.y 0..1
};

constexpr int ArenaCount = 2;
const Arena& GetArena(int which);

}  // namespace vorlan::art
