/*
 * Builds the two horned creatures from one shared list of shapes, so a change to that list shows
 * in both. Each maker fills in name, build and colours first, then has the parts made from the
 * build it has just stored. The size flag alters the fists and one number of the face; the other
 * differences come from build and colours. Neither creature is given a carry or moves here.
 */
#include "programs/art/Fighters.h"

namespace vorlan::art {

// ---- Creatures: horned, toothy, without weapons; the large one is all fists ----
static Parts CreatureParts(const Build& b, bool isLarge) {
    // Scales the fists and also the place of the pale knuckles, so these stay at the front as the
    // fist grows: .10 * 1.75 = .175 out on the large creature, .125 on the small one.
    const float fist = isLarge ? 1.75f : 1.25f;
    Parts teeth;
    for (int i = 0; i < 4; ++i) {
        // Four teeth stand .05 apart, from x -.075 to .075. i % 3 is zero for 0 and 3, so the
        // outer two rise to .06 as fangs and the inner two only to .035.
        teeth.push_back(Loft(Head, White, {-.075f + .05f * float(i), .085f, .20f},
            {{{0, -.01f, 0}, .020f, .016f}, {{0, i % 3 ? .035f : .06f, .01f}, .003f, .003f}})
                .Segments(5, 2)
                .Line(.4f));
    }
    return Join({Body(b, {Skin, Skin, Skin, Skin, Skin}), teeth,
        Face({.225f, .082f, .200f, isLarge ? .72f : 1.15f, 24, 1.7f, Hair, {0, .080f, .205f}, 1.15f}),
        {
            Ball(Head, Skin, {0, .215f, 0}, {.235f, .215f, .215f}, {}, .9f).Segments(12, 8),
            Ball(Head, Skin, {0, .085f, .05f}, {.20f, .085f, .17f}, {}, .8f).Segments(10, 6),  // underbite
            Loft(Head, Pale, {.15f, .37f, .02f},
                {{{0, -.04f, 0}, .065f, .06f}, {{.05f, .08f, 0}, .050f, .046f}, {{.07f, .20f, .03f}, .028f, .026f},
                    {{.05f, .29f, .07f}, .003f, .003f}})
                .Segments(7, 4)
                .Mirrored(),
            Ball(Chest, Hair, {0, .26f, -.06f}, {.26f * b.shoulders, .14f, .17f}).Segments(10, 6),
            Ball(Hips, Cloth, {0, -.06f, 0}, {.20f * b.bulk, .13f, .17f * b.bulk}, {}, .8f).Segments(10, 5),
            Ball(HandL, Skin, {0, -.07f, .01f}, vec3(.11f, .12f, .12f) * fist, {}, .75f).Segments(8, 6).Mirrored(),
            Ball(HandL, Pale, {0, -.10f * fist, .10f * fist}, vec3(.07f, .03f, .03f) * fist).Segments(6, 4).Mirrored(),
            Tube(Hips, Skin, {0, .02f, -.10f},
                {{{0, .04f, .02f}, .03f, .03f}, {{0, -.04f, -.14f}, .045f, .045f}, {{0, -.02f, -.30f}, .03f, .03f},
                    {{0, .08f, -.42f}, .05f, .05f}, {{0, .14f, -.46f}, .004f, .004f}})
                .Segments(6, 4),
        }});
}

Fighter MakeSmallCreature() {
    Fighter f = {"small_creature", {.62f, .9f, 1.0f, 1.05f, .72f}, .62f, {},
        {{{Rgb(0x7a4fc4), Rgb(0xb884f0), Rgb(0x3a2378), Rgb(0x2a1d4a), Rgb(0x2a1d4a), Rgb(0xff6a3d, .5f),
              Rgb(0xb0a0d0, 1), Rgb(0x3a2378), Rgb(0xfff6e0), Rgb(0x1c1230), Rgb(0xffe05a, 2), Rgb(0xf2dfc0)},
            {Rgb(0x3fa06a), Rgb(0x8ae0a0), Rgb(0x1d5a44), Rgb(0x16362e), Rgb(0x16362e), Rgb(0xffb03d, .5f),
                Rgb(0xa0c0b0, 1), Rgb(0x1d5a44), Rgb(0xfff6e0), Rgb(0x10251f), Rgb(0xffe05a, 2), Rgb(0xf2dfc0)}}}};
    // Has to follow the initialiser: widths such as the hips' .20 * bulk are read from f.build.
    f.parts = CreatureParts(f.build, false);
    return f;
}

Fighter MakeLargeCreature() {
    Fighter f = {"large_creature", {.85f, 1.2f, 1.45f, 1.5f, 1.25f}, .62f, {},
        {{{Rgb(0xc2503a), Rgb(0xf08a5a), Rgb(0x5a1c2c), Rgb(0x3a1624), Rgb(0x3a1624), Rgb(0xffc03d, .5f),
              Rgb(0xd0a0a0, 1), Rgb(0x5a1c2c), Rgb(0xfff6e0), Rgb(0x280f1a), Rgb(0xfff05a, 2), Rgb(0xf2dfc0)},
            {Rgb(0x4a74b8), Rgb(0x8ab4f0), Rgb(0x1f3468), Rgb(0x162444), Rgb(0x162444), Rgb(0x5af0ff, .5f),
                Rgb(0xa0b0d0, 1), Rgb(0x1f3468), Rgb(0xfff6e0), Rgb(0x0f1a30), Rgb(0x9ff0ff, 2), Rgb(0xf2dfc0)}}}};
    f.parts = CreatureParts(f.build, true);
    return f;
}

}  // namespace vorlan::art
