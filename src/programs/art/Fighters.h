#pragma once

#include "programs/art/Poses.h"

#include <array>
#include <map>
#include <string>

// The recipe and colours of each fighter, and the ways in which he moves unlike others.
namespace vorlan::art {

enum Colour { Skin, Blush, Hair, Cloth, Cloth2, Accent, Metal, Leather, White, Ink, Glow, Pale, ColourCount };
using Palette = std::array<vec4, ColourCount>;  // rgb as seen on screen; a: 0 matt, .5 satin, 1 metal, 2 glowing

struct Build {
    float legs = 1, arms = 1, shoulders = 1, bulk = 1, scale = 1;
};
struct Fighter {
    std::string name;  // of his files
    Build build;
    float crown;  // from the neck to the top of crest, hair or ears
    std::vector<Part> parts;
    std::array<Palette, 2> palettes;
    std::vector<vec3> joints;
    Pose (*carry)(Pose) = nullptr;      // weapon and head in a way of his own
    std::map<std::string, Blow> moves;  // by state, where he doesn't do as the others do
};
const std::vector<Fighter>& AllFighters();  // and creatures
const Fighter& GetFighter(std::string_view name);

// What is left as it is has the colour of the everyday palette. 0 leaves it, too.
struct ColourChange {
    uint32_t skin, hair, cloth, cloth2, accent, metal;
};
Palette ChangedPaletteOf(const Fighter& fighter, const ColourChange& change);
std::vector<Palette> PalettesOf(const Fighter& fighter);  // those a player may choose from, the everyday one first

// A whole other look.
struct Costume {
    const char* name;
    ColourChange colours;
    std::vector<Part> worn;
};
const std::vector<Costume>& CostumesOf(const Fighter& fighter);

using Parts = std::vector<Part>;
struct Dress {
    int torso = Skin, arm = Skin, hand = Skin, leg = Skin, foot = Leather;
};
struct Look {
    float eyeY = .215f, eyeX = .088f, eyeZ = .192f, size = 1, tilt = 14, brow = 1;
    int browColour = Hair;
    vec3 mouth{.01f, .095f, .200f};
    float mouthSize = 1;
};
std::vector<vec3> JointsOf(const Build& b);
Parts Body(const Build& b, Dress d);
Parts Face(Look l);
Part Ears(float y = .20f);
Parts Join(std::initializer_list<Parts> all);
vec4 Rgb(uint32_t hex, float gloss = 0);
Fighter MakeSpartacus();
Fighter MakeThor();
Fighter MakeAnubis();
Fighter MakeCupid();
Fighter MakeSmallCreature();
Fighter MakeLargeCreature();
Fighter MakeWukongJunior();
Fighter MakeDjinn();
Fighter MakeAmaterasu();
Fighter MakeFenrir();
Fighter MakeImoogi();
Fighter MakeTonatiuh();
Fighter MakeAthena();
Fighter MakeRaijin();
Fighter MakeFujin();
Fighter MakeImoogiDragon();
Fighter MakeOwl();

}  // namespace vorlan::art
