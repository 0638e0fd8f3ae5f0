/*
 * Builds the list of things that a fighter can wear or hold: each entry has a name, a list of
 * parts and a palette borrowed from one of the fighters. Small helpers make rings, bands and rows
 * of parts, and MakeGear joins their lists with a local operator+. Parts name only colour slots,
 * so the palette at the end of an entry decides how they look. Places are relative to the joint a
 * thing hangs on, with y up and z forward: what is worn on the back has a negative z, and what is
 * held stretches along z.
 */
#include "programs/art/Things.h"

#include <cmath>

namespace vorlan::art {

// Parts in a circle, each turned outwards.
static std::vector<Part> Around(int count, float radius, Part part) {
    std::vector<Part> ring;
    // Kept apart because part.at is overwritten in each round; without this copy each part would
    // start from the place of the last one.
    const vec3 at = part.at;
    for (int i = 0; i < count; ++i) {
        // Angle 0 is straight ahead on z. With a count of 5 the steps are 72 degrees, so the
        // second part lies .95 of the radius to the side and .31 ahead.
        const float angle = 2 * float(M_PI) * float(i) / float(count);
        part.at = at + vec3(std::sin(angle), 0, std::cos(angle)) * radius;
        // Only the turn about y is replaced; a tilt about x or z given with the part stays. Turns
        // are in degrees, while sin and cos above take radians.
        part.turn.y = glm::degrees(angle);
        ring.push_back(part);
    }
    return ring;
}

static std::vector<Part> operator+(std::vector<Part> parts, const std::vector<Part>& more) {
    parts.insert(parts.end(), more.begin(), more.end());
    return parts;
}

// The edges are cut off: the radius is full but for the last .01 at either end, where it narrows
// by .02. The height is counted from the middle, so .045 gives a band .09 tall. It must be more
// than .01, or the two middle rings would change places.
static Part Band(int colour, float radius, float height) {
    return Loft(0, colour, {},
        {{{0, -height, 0}, radius - .02f, radius - .02f}, {{0, -height + .01f, 0}, radius, radius},
            {{0, height - .01f, 0}, radius, radius}, {{0, height, 0}, radius - .02f, radius - .02f}})
        .Segments(16, 3);
}

// Of a cane, one every hand's breadth.
static std::vector<Part> Knots() {
    std::vector<Part> knots;
    // They are .26 apart and stay short of both ends of the cane, which runs from -.62 to .72.
    // Their radius of .042 is more than the cane's .030 to .034, so they stand out from it.
    for (float at : {-.60f, -.34f, -.08f, .18f, .44f, .70f})
        knots.push_back(
            Tube(0, Skin, {0, 0, at}, {{{0, 0, -.012f}, .042f, .042f}, {{0, 0, .012f}, .042f, .042f}}).Segments(7, 2));
    return knots;
}

// Scales on a dome, with a thick rim.
static std::vector<Part> TurtleShell() {
    const vec3 middle(0, .10f, -.19f), size(.25f, .30f, .15f);
    std::vector<Ring> rim;
    // One ring more than there are steps: the seventeenth falls on the first again, which closes
    // the rim.
    for (int i = 0; i <= 16; ++i) {
        const float angle = 2 * float(M_PI) * float(i) / 16;
        rim.push_back({vec3(std::cos(angle) * size.x, std::sin(angle) * size.y, 0), .036f, .036f});
    }
    std::vector<Part> shell{Ball(0, Skin, middle, size).Segments(14, 9), Tube(0, Pale, middle, rim).Segments(6, 16)};
    for (int i = 0; i <= 6; ++i) {
        // Six scales stand 60 degrees apart; the seventh has a reach of 0 and sits in the middle.
        const float angle = float(M_PI) / 3 * float(i), reach = i < 6 ? .60f : 0;
        // A direction of length 1 that points backwards, so that times size it ends on the surface
        // of the dome. For i = 0 it is (.6, 0, -.8), which puts the scale at (.15, .10, -.31).
        const vec3 way(std::cos(angle) * reach, std::sin(angle) * reach, -std::sqrt(1 - reach * reach));
        // The further from the middle, the more a scale is tilted, 24 degrees at i = 0, so that it
        // follows the curve.
        shell.push_back(Ball(0, Skin, middle + way * size, {.078f, .088f, .026f}, {way.y * 40, -way.x * 40, 0}, .7f)
                .Segments(6, 4)
                .Tinted(.72f));
    }
    return shell;
}

// What hangs on a joint looks forward, away from the fighter's back, as he does.
std::vector<Thing> MakeGear() {
    const Palette bronze = GetFighter("spartacus").palettes[0], iron = GetFighter("thor").palettes[1];
    const Palette gold = GetFighter("anubis").palettes[0], rose = GetFighter("cupid").palettes[0];
    const Palette river = GetFighter("imoogi").palettes[0], night = GetFighter("amaterasu").palettes[1];

    // Folded like a fan: the upper feathers are the longest.
    auto wings = [] {
        std::vector<Part> feathers;
        for (float side : {1.f, -1.f}) {
            for (int i = 0; i < 4; ++i) {
                // From the top down the lengths are .62, .53, .44 and .35, and the angles 52, 22,
                // -8 and -38 degrees.
                const float length = .62f - .09f * float(i), rise = 52 - 30 * float(i);
                // The sign of side flips the outline and both turns, which makes the other wing.
                // Each feather lies .012 further back than the one above, so that no two share a
                // plane.
                feathers.push_back(Plate(0, i % 2 ? Pale : White, {side * .05f, .12f, -.17f - .012f * float(i)},
                    {{0, .05f}, {side * length * .8f, .11f}, {side * length, .02f}, {side * length * .85f, -.07f},
                        {0, -.05f}},
                    .016f, .1f, {0, side * 20, side * rise}));
            }
        }
        return feathers;
    };
    // Rings with equal counts start at the same angle, so each jewel of the crown sits below a
    // spike. Outlines of blades and leaves are drawn upwards and turned 90 degrees about x to run
    // along z: the tip of the spear ends at .60 + .40 = 1.0.
    return {
        {"crown",
            std::vector{Band(Accent, .205f, .045f), Ball(0, Cloth, {0, .03f, 0}, {.18f, .07f, .18f}).Segments(12, 5)} +
                Around(7, .185f,
                    Loft(0, Accent, {0, .03f, 0}, {{{0, 0, 0}, .056f, .02f}, {{0, .13f, .02f}, .006f, .006f}})
                        .Segments(5, 2)) +
                Around(7, .205f, Ball(0, Glow, {0, 0, 0}, {.024f, .028f, .014f}).Segments(6, 4).Line(.5f)),
            bronze},
        {"horns",
            {Band(Leather, .225f, .035f), Ball(0, Metal, {0, .02f, .215f}, {.05f, .05f, .02f}),
                Tube(0, White, {.20f, 0, 0},
                    {{{0, 0, 0}, .055f, .055f}, {{.12f, .03f, 0}, .050f, .050f}, {{.19f, .12f, .01f}, .036f, .036f},
                        {{.19f, .24f, .03f}, .006f, .006f}})
                    .Segments(8, 6)
                    .Mirrored()},
            iron},
        {"flowers",
            std::vector{Band(Hair, .215f, .022f)} +
                Around(5, .215f, Ball(0, Cloth, {0, .01f, 0}, {.062f, .055f, .045f}).Segments(8, 5)) +
                Around(5, .238f, Ball(0, Accent, {0, .01f, 0}, {.024f, .022f, .024f}).Segments(6, 4).Line(.5f)),
            rose},
        {"sunglasses",
            {Ball(0, Ink, {.096f, 0, 0}, {.086f, .068f, .020f}, {0, 18, 0}, .75f).Segments(10, 6).Mirrored(),
                Ball(0, White, {.074f, .020f, .022f}, {.020f, .012f, .006f}, {0, 18, 30})
                    .Segments(6, 3)
                    .Mirrored()
                    .Line(0),
                Tube(0, Accent, {0, .022f, .012f}, {{{-.04f, 0, 0}, .014f, .014f}, {{.04f, 0, 0}, .014f, .014f}})
                    .Segments(5, 2),
                Tube(0, Accent, {},
                    {{{.168f, .022f, -.02f}, .014f, .014f}, {{.236f, .024f, -.10f}, .014f, .014f},
                        {{.246f, .010f, -.26f}, .012f, .012f}})
                    .Segments(5, 3)
                    .Mirrored()},
            bronze},
        {"golden_spear",
            {Tube(0, Metal, {}, {{{0, 0, -.70f}, .026f, .026f}, {{0, 0, .62f}, .026f, .026f}}).Segments(6, 2),
                Plate(0, Accent, {0, 0, .60f}, {{-.085f, 0}, {0, .40f}, {.085f, 0}, {0, -.07f}}, .05f, .6f, {90, 0, 0}),
                Plate(0, Accent, {0, 0, .56f}, {{-.16f, .16f}, {-.05f, -.02f}, {.05f, -.02f}, {.16f, .16f}, {0, .05f}},
                    .04f, .4f, {90, 0, 0}),
                Ball(0, Glow, {0, 0, .56f}, {.05f, .05f, .05f}).Segments(7, 5)},
            gold},
        {"frost_hammer",
            {Tube(0, Leather, {}, {{{0, 0, -.17f}, .034f, .034f}, {{0, 0, .34f}, .034f, .034f}}).Segments(6, 2),
                Ball(0, Metal, {0, 0, -.19f}, {.05f, .05f, .04f}), Box(0, Pale, {0, 0, .42f}, {.13f, .22f, .13f}, .06f),
                Box(0, Glow, {0, .24f, .42f}, {.10f, .05f, .10f}, .05f),
                Box(0, Glow, {0, -.24f, .42f}, {.10f, .05f, .10f}, .05f)},
            iron},
        {"bamboo",
            std::vector{
                Tube(0, Cloth2, {}, {{{0, 0, -.62f}, .034f, .034f}, {{0, 0, .72f}, .030f, .030f}}).Segments(7, 2),
                Plate(
                    0, Skin, {0, 0, .50f}, {{0, 0}, {.055f, .11f}, {0, .30f}, {-.055f, .11f}}, .02f, .3f, {90, 0, 42}),
                Plate(0, Skin, {0, 0, .38f}, {{0, 0}, {.050f, .10f}, {0, .26f}, {-.050f, .10f}}, .02f, .3f,
                    {90, 0, -48})} +
                Knots(),
            river},
        {"night_mirror",
            {Plate(0, Metal, {0, 0, .30f}, Star(8, .270f, .270f), .045f, .1f, {35, 90, 0}),
                Plate(0, Cloth, {0, 0, .30f}, Star(8, .222f, .222f), .070f, .1f, {35, 90, 0}).Line(.5f),
                Plate(0, Glow, {0, 0, .30f}, Star(4, .055f, .165f), .100f, .2f, {35, 90, 0}).Line(.5f),
                Tube(0, Leather, {}, {{{0, 0, -.13f}, .030f, .030f}, {{0, 0, .10f}, .034f, .034f}}).Segments(6, 2),
                Ball(0, Metal, {0, 0, -.14f}, {.044f, .044f, .038f}).Segments(6, 5)},
            night},
        {"turtle_shell", TurtleShell(), river},
        {"paper_wings", wings() + std::vector{Ball(0, Accent, {0, .12f, -.17f}, {.08f, .10f, .05f})}, bronze},
        {"banner",
            {Tube(0, Leather, {}, {{{0, -.20f, -.20f}, .02f, .02f}, {{0, .86f, -.24f}, .02f, .02f}}).Segments(6, 2),
                Ball(0, Accent, {0, .90f, -.24f}, {.045f, .06f, .045f}).Segments(7, 5),
                Plate(0, Cloth, {0, .80f, -.24f},
                    {{-.22f, 0}, {-.22f, -.46f}, {-.11f, -.38f}, {0, -.50f}, {.11f, -.38f}, {.22f, -.46f}, {.22f, 0}},
                    .02f),
                Box(0, Accent, {0, .80f, -.24f}, {.25f, .022f, .022f}, .01f)},
            bronze},
    };
}

}  // namespace vorlan::art
