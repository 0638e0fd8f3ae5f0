#pragma once

#include "programs/art/Fighters.h"

#include <filesystem>

namespace vorlan::art {

struct Arena {
    const char* name;
    std::vector<Part> parts;
    Palette palette;
    std::array<float, ColourCount> wind;  // how far it moves each colour, in units
    bool hasLightning;
    const char* sky;  // shader text of vec3 paint(vec2 p), p.x 0..1.78, p.y 0..1
};

// Built round the platforms that the arenas' own files describe.
std::vector<Arena> MakeArenas(const std::filesystem::path& arenaFolder);

}  // namespace vorlan::art
