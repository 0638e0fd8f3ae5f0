#pragma once

#include "programs/art/Arenas.h"

// What arenas are built of.
namespace vorlan::art::arenas {

using Parts = std::vector<Part>;
enum ArenaColour { Stone, Bright, Dark, Rock, RockDark, Leaf, LeafLight, Trim, Wood, Lacquer, Lamp, Paper };

// What the simulation lets fighters stand on.
struct Platform {
    float height, left, right;
};
struct Ground {
    std::vector<Platform> platforms;       // the deck first
    std::vector<std::vector<vec2>> ramps;  // the corners of the way from the deck's end outwards
};
Ground ReadGround(const std::filesystem::path& file);

float Chance(int n);  // 0 to 1, the same for the same number
Part Block(int colour, vec3 at, vec3 half, float tint = 1, vec3 turn = vec3(0));
// Blocks of uneven width and shade: cheap masonry and planks.
void Row(Parts& out, int colour, float left, float right, float top, float height, float z, float depth, float width,
    int seed, float spread = .07f);
void Leaves(Parts& out, vec3 at, float size, int seed);
void Column(Parts& out, vec3 foot, float height, float r, bool whole, int seed);
Part HangingRock(vec3 top, float rx, float rz, float deep, int colour, float tilt = 0);
void Lantern(Parts& out, vec3 at, float s);

Arena MakeRuin(const Ground& ground);
Arena MakeShrine(const Ground& ground);
Arena MakeFang(const Ground& ground);
Arena MakeLake(const Ground& ground);

}  // namespace vorlan::art::arenas
