/*
 * Builds the table of small models: weapons, missiles, pickups, signs and a plinth. Each entry
 * joins a name, a list of parts and a palette. Parts name a palette slot, not a colour, so the
 * same recipe would look different under another palette. The lambdas at the top make outlines and
 * ring paths that several entries share, and the large return statement puts them together.
 * Nothing is meshed or written here; the result is plain data for a later step.
 */
#include "programs/art/Things.h"

#include <cmath>

namespace vorlan::art {

// Every part sits on bone 0, and its place is counted from the middle of the thing.
std::vector<Thing> MakeThings() {
    // The colours are borrowed from the first palette of a fighter, looked up by name. Changing
    // that palette recolours the things too: iron serves the hammer, the blaster and its shot, the
    // bomb and the bot.
    const Palette bronze = GetFighter("spartacus").palettes[0], iron = GetFighter("thor").palettes[0];
    const Palette gold = GetFighter("anubis").palettes[0], rose = GetFighter("cupid").palettes[0];
    const Palette light = GetFighter("amaterasu").palettes[0], water = GetFighter("imoogi").palettes[0];
    const Palette thunder = GetFighter("raijin").palettes[0], wind = GetFighter("fujin").palettes[0];
    const Palette noon = GetFighter("tonatiuh").palettes[0], smoke = GetFighter("djinn").palettes[0];
    // Starts with all slots at zero and fills the two that the plinth uses. A new part in another
    // slot needs its colour set here first.
    Palette marble{};
    marble[Pale] = Rgb(0xe9dcc2);
    marble[Accent] = Rgb(0xffb72e, .5f);

    // Serves both marks, whose parts use just Accent and Ink; the other slots stay zero.
    Palette sign{};
    sign[Accent] = Rgb(0xffc53a);
    sign[Ink] = Rgb(0x130e26);

    // Runs from the tip at the bottom up the left side, through the notch at (0, .15) and down the
    // right side. The halves mirror each other, so a corner moved on one side must be moved on the
    // other.
    const std::vector<vec2> heart = {{0, -.30f}, {-.26f, .0f}, {-.29f, .16f}, {-.18f, .28f}, {-.05f, .25f}, {0, .15f},
        {.05f, .25f}, {.18f, .28f}, {.29f, .16f}, {.26f, .0f}};
    // Takes the outer radius before the inner one, the reverse of Star in Shape.h. Swapped numbers
    // would still compile.
    const auto star = [](int points, float outer, float inner) {
        std::vector<vec2> outline;
        for (int i = 0; i < points * 2; ++i) {
            // Even corners lie on the outer radius, odd ones on the inner, starting straight up.
            // For star(5, .34, .15) there are 10 corners 36 degrees apart: the first at (0, .34),
            // the second near (.088, .121).
            const float angle = glm::radians(180.0f * float(i) / float(points)), radius = i % 2 ? inner : outer;
            outline.push_back(radius * vec2(std::sin(angle), std::cos(angle)));
        }
        return outline;
    };
    // Works on its own copy, since the outline is passed by value, so heart and arrow can be used
    // again at another size.
    const auto scaled = [](std::vector<vec2> outline, float size) {
        for (vec2& corner : outline) corner *= size;
        return outline;
    };
    // A gust rolls itself up at its end. It is white, and needs a dark rim before white clouds.
    const auto curl = [](float turn, bool isRim) {
        // The path comes from the left along x, turns up at .32, runs back and ends inside its own
        // loop. The radii swell to .062 in the middle and shrink to almost nothing at both ends,
        // which gives the gust its points.
        std::vector<Ring> rings = {{{-.62f, 0, 0}, .006f, .006f}, {{-.30f, .03f, 0}, .045f, .045f},
            {{.05f, .02f, 0}, .060f, .060f}, {{.26f, .08f, 0}, .062f, .062f}, {{.32f, .24f, 0}, .056f, .056f},
            {{.18f, .32f, 0}, .048f, .048f}, {{.08f, .22f, 0}, .030f, .030f}, {{.15f, .16f, 0}, .008f, .008f}};
        // The same .03 is added to every ring, not a factor: the start grows from .006 to .036, so
        // the rim stays visible even around the thin ends.
        for (Ring& ring : rings)
            if (isRim) ring.rx += .03f, ring.rz += .03f;
        // The rim is set back by .14 in z to lie behind the white. The turn goes about the long x
        // axis, so 180 hangs the loop downwards and 90 swings it out of the plane.
        return Tube(0, isRim ? Cloth : White, {0, 0, isRim ? -.14f : 0}, rings, {turn, 0, 0}).Segments(7, 5);
    };
    // Points down, with a flat top and a blunt tip .08 wide. The mark uses it twice, once enlarged
    // by 1.3.
    const std::vector<vec2> arrow = {
        {-.37f, .19f}, {-.33f, .24f}, {.33f, .24f}, {.37f, .19f}, {.04f, -.27f}, {-.04f, -.27f}};
    const auto circle = [](float radius, float thickness) {
        std::vector<Ring> rings;
        // The bound is included on purpose: 28 steps need 29 rings, and the last at 360 degrees
        // falls on the first at 0, which closes the loop. The circle lies flat in x and z; with a
        // radius of .74 ring 7 stands at (0, 0, .74).
        for (int i = 0; i <= 28; ++i) {
            const float angle = glm::radians(360.0f * float(i) / 28);
            rings.push_back({{radius * std::cos(angle), 0, radius * std::sin(angle)}, thickness, thickness});
        }
        return rings;
    };
    // Neighbouring parts overlap so that no gap shows: the shaft of the spear ends at .45, while
    // its blade starts at .42 and has its notch at .42 + .06 = .48. Layers that face the viewer
    // are told apart by z: the charm has a heart of 1.1 at -.05 behind one of .74 at 0, which
    // leaves a border. Highlights and eyes have Line(0), as an outline would swallow shapes this
    // small. The debugging box has half sides of .5 and no bevel, so it is a cube with sides of 1.
    return {
        {"spear",
            {Tube(0, Leather, {}, {{{-.75f, 0, 0}, .026f, .026f}, {{.45f, 0, 0}, .026f, .026f}}).Segments(6, 2),
                Plate(0, Metal, {.42f, 0, 0}, {{0, .075f}, {.34f, 0}, {0, -.075f}, {.06f, 0}}, .05f, .6f),
                Ball(0, Accent, {.40f, 0, 0}, {.05f, .045f, .045f}).Segments(7, 5),
                Plate(0, Cloth, {-.62f, 0, 0}, {{-.14f, .10f}, {.10f, .03f}, {.10f, -.03f}, {-.14f, -.10f}}, .02f)},
            bronze},
        {"hammer",
            {Tube(0, Leather, {}, {{{-.42f, 0, 0}, .034f, .034f}, {{.10f, 0, 0}, .034f, .034f}}).Segments(6, 2),
                Box(0, Metal, {.20f, 0, 0}, {.155f, .265f, .155f}, .045f),
                Box(0, Accent, {.20f, .175f, 0}, {.168f, .034f, .168f}, .03f),
                Box(0, Accent, {.20f, -.175f, 0}, {.168f, .034f, .168f}, .03f),
                Ball(0, Glow, {.20f, 0, .15f}, {.05f, .085f, .014f}, {0, 0, 45}, .5f).Segments(6, 5)},
            iron},
        {"scarab",
            {Ball(0, Accent, {}, {.22f, .13f, .17f}).Segments(10, 7),
                Ball(0, Metal, {.19f, .0f, 0}, {.08f, .075f, .10f}).Segments(8, 5),
                Ball(0, Glow, {.24f, .04f, .06f}, {.025f, .025f, .025f}).Segments(5, 4),
                Ball(0, Metal, {-.02f, .12f, .11f}, {.21f, .02f, .075f}, {26, 12, 14}).Segments(7, 4),
                Ball(0, Metal, {-.02f, .12f, -.11f}, {.21f, .02f, .075f}, {-26, -12, 14}).Segments(7, 4),
                Tube(0, Ink, {.26f, .02f, .05f}, {{{0, 0, 0}, .014f, .014f}, {{.10f, .05f, .02f}, .006f, .006f}})
                    .Segments(5, 2)},
            gold},
        {"arrow",
            {Tube(0, Leather, {}, {{{-.36f, 0, 0}, .016f, .016f}, {{.30f, 0, 0}, .016f, .016f}}).Segments(5, 2),
                Plate(0, Accent, {.38f, 0, 0},
                    {{.15f, 0}, {.05f, .085f}, {-.03f, .090f}, {-.07f, .045f}, {-.03f, 0}, {-.07f, -.045f},
                        {-.03f, -.090f}, {.05f, -.085f}},
                    .05f, .4f),
                Plate(0, White, {-.33f, 0, 0},
                    {{-.10f, .07f}, {.06f, .06f}, {.12f, 0}, {.06f, -.06f}, {-.10f, -.07f}, {-.04f, 0}}, .014f)},
            rose},
        {"charm",
            {Plate(0, Glow, {}, scaled(heart, .74f), .12f, .7f),
                Plate(0, Accent, {0, 0, -.05f}, scaled(heart, 1.1f), .1f)},
            rose},
        {"sun",
            {Plate(0, Accent, {0, 0, -.02f}, star(10, .36f, .25f), .07f).Segments(4, 2),
                Ball(0, Glow, {}, {.23f, .23f, .12f}).Segments(13, 8),
                Ball(0, White, {-.07f, .08f, .09f}, {.06f, .04f, .03f}).Segments(6, 4).Line(0)},
            light},
        {"ray",
            {Plate(0, Accent, {0, 0, -.03f}, star(8, .46f, .27f), .09f),
                Plate(0, Metal, {0, 0, 0}, star(8, .34f, .24f), .12f, .3f),
                Ball(0, Glow, {.03f, 0, .03f}, {.21f, .21f, .15f}).Segments(12, 8)},
            noon},
        {"wish",
            {Plate(0, Glow, {}, star(5, .34f, .15f), .12f, .6f),
                Plate(0, Accent, {-.34f, .03f, -.03f}, star(4, .13f, .05f), .05f),
                Plate(0, Skin, {-.52f, -.06f, -.03f}, star(4, .09f, .035f), .05f)},
            smoke},
        {"pearl",
            {Ball(0, Glow, {}, {.34f, .34f, .34f}).Segments(14, 10),
                Ball(0, White, {-.11f, .13f, .27f}, {.08f, .055f, .03f}, {0, 0, 40}).Segments(6, 4).Line(0),
                Tube(0, Skin, {-.12f, 0, 0},
                    {{{-.52f, 0, 0}, .01f, .01f}, {{-.26f, 0, 0}, .16f, .16f}, {{.04f, 0, 0}, .30f, .30f}})
                    .Segments(9, 3)},
            water},
        {"drum",
            {Tube(0, Cloth, {}, {{{0, 0, -.16f}, .36f, .36f}, {{0, 0, .16f}, .36f, .36f}}).Segments(15, 2),
                Ball(0, Pale, {0, 0, .16f}, {.32f, .32f, .03f}).Segments(15, 4),
                Ball(0, Pale, {0, 0, -.16f}, {.32f, .32f, .03f}).Segments(15, 4),
                Ball(0, Accent, {0, .36f, 0}, {.05f, .04f, .17f}).Segments(6, 4),
                Ball(0, Accent, {0, -.36f, 0}, {.05f, .04f, .17f}).Segments(6, 4),
                Plate(0, Ink, {0, 0, .185f}, star(3, .20f, .06f), .02f).Line(0)},
            thunder},
        {"gust", {curl(0, false), curl(180, false), curl(90, false), curl(0, true), curl(180, true)}, wind},
        {"plinth",  // for sculptures
            {Box(0, Pale, {0, -.07f, 0}, {.52f, .07f, .42f}, .03f),
                Box(0, Accent, {0, -.17f, 0}, {.48f, .035f, .39f}, .01f),
                Box(0, Pale, {0, -.32f, 0}, {.56f, .12f, .46f}, .03f)},
            marble},
        {"blaster",
            {Box(0, Metal, {.06f, .04f, 0}, {.20f, .065f, .06f}, .025f),
                Box(0, Cloth, {-.07f, -.08f, 0}, {.05f, .11f, .045f}, .02f, {0, 0, -14}),
                Tube(0, Accent, {},
                    {{{.22f, .04f, 0}, .05f, .05f}, {{.30f, .04f, 0}, .065f, .065f}, {{.36f, .04f, 0}, .05f, .05f}})
                    .Segments(9, 3),
                Ball(0, Glow, {.02f, .13f, 0}, {.10f, .035f, .04f}).Segments(8, 5)},
            iron},
        {"blaster_shot",
            {Ball(0, Glow, {}, {.22f, .075f, .075f}).Segments(9, 6),
                Ball(0, White, {.05f, 0, .02f}, {.12f, .045f, .06f}).Segments(8, 5).Line(0)},
            iron},
        {"bomb",
            {Ball(0, Ink, {}, {.21f, .21f, .21f}).Segments(13, 9),
                Ball(0, White, {-.07f, .08f, .17f}, {.045f, .03f, .02f}, {0, 0, 40}).Segments(6, 4).Line(0),
                Tube(0, Metal, {}, {{{0, .18f, 0}, .07f, .07f}, {{0, .25f, 0}, .07f, .07f}}).Segments(9, 2),
                Tube(0, Pale, {},
                    {{{0, .24f, 0}, .02f, .02f}, {{.04f, .32f, 0}, .018f, .018f}, {{.10f, .36f, 0}, .016f, .016f}})
                    .Segments(5, 3),
                Ball(0, Glow, {.12f, .38f, 0}, {.05f, .05f, .05f}).Segments(6, 5)},
            iron},
        {"heart",
            {Plate(0, Accent, {}, heart, .16f, .8f),
                Ball(0, White, {-.12f, .13f, .10f}, {.05f, .035f, .02f}, {0, 0, 40}).Segments(6, 4).Line(0)},
            rose},
        {"bot",  // the face of whoever has no player
            {Box(0, Metal, {0, -.03f, 0}, {.27f, .21f, .17f}, .07f),
                Box(0, Ink, {0, 0, .17f}, {.21f, .12f, .03f}, .02f),
                Ball(0, Glow, {.10f, 0, .20f}, {.055f, .065f, .02f}).Segments(8, 5).Line(0),
                Ball(0, Glow, {-.10f, 0, .20f}, {.055f, .065f, .02f}).Segments(8, 5).Line(0),
                Box(0, Accent, {.30f, -.03f, 0}, {.04f, .09f, .08f}, .02f),
                Box(0, Accent, {-.30f, -.03f, 0}, {.04f, .09f, .08f}, .02f),
                Tube(0, Metal, {}, {{{0, .16f, 0}, .025f, .025f}, {{0, .28f, 0}, .025f, .025f}}).Segments(6, 2),
                Ball(0, Accent, {0, .31f, 0}, {.06f, .06f, .06f}).Segments(8, 6)},
            iron},
        {"mark",  // above whom or what a lesson speaks of
            {Plate(0, Accent, {}, arrow, .16f, .4f), Plate(0, Ink, {0, 0, .08f}, scaled(arrow, 1.3f), .04f)}, sign},
        {"mark_ring", {Tube(0, Accent, {}, circle(.74f, .05f)).Segments(6, 2)}, sign},  // around his feet
        {"box", {Box(0, Accent, {}, {.5f, .5f, .5f}, 0)}, rose},                        // for debugging
    };
}

}  // namespace vorlan::art
