// The skeleton all fighters share, and the recipe and colours of each fighter.
#pragma once
#include "programs/art/Shape.h"
#include <array>
#include <string>

namespace vorlan::art {
using glm::vec3, glm::vec4;
enum Bone {
    Hips,
    Chest,
    Head,
    ArmL,
    ForearmL,
    HandL,
    ArmR,
    ForearmR,
    HandR,
    ThighL,
    ShinL,
    FootL,
    ThighR,
    ShinR,
    FootR,
    Prop,
    CapeTop,
    CapeEnd,
    WingL,
    WingR,
    EyesOpen,
    EyesShut,
    MouthShut,
    MouthOpen,
    BoneCount
};  // the last four only switch parts of the face on and off
int ParentOf(int bone);
int MirrorOf(int bone);

enum Colour { Skin, Blush, Hair, Cloth, Cloth2, Accent, Metal, Leather, White, Ink, Glow, Pale, ColourCount };
using Palette = std::array<vec4, ColourCount>;  // rgb as seen on screen; a: 0 matt, .5 satin, 1 metal, 2 glowing

struct Build {
    float legs = 1, arms = 1, shoulders = 1, bulk = 1, scale = 1;
};
enum Who { Spartacus, Thor, Anubis, Cupid, SmallCreature, LargeCreature, FighterCount };
struct Fighter {
    std::string name;
    Build build;
    float crown;  // from the neck to the top of crest, hair or ears
    std::vector<Part> parts;
    std::array<Palette, 2> palettes;
    std::vector<vec3> joints;
};
const Fighter& GetFighter(int who);
}  // namespace vorlan::art
