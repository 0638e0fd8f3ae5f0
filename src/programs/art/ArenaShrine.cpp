/*
 * Builds the shrine arena in one function: a plank deck with upswept ends, beams and lanterns
 * below it, the small platforms, a great gate behind, and a night sky as shader text. The ramps of
 * the ground become the upswept ends, so this code relies on ReadGround sorting their corners from
 * the deck outwards and keeping at least two. Pieces that touch are matched by fixed numbers,
 * while wide stretches the rocks and the gate with the deck.
 */
#include "programs/art/ArenaParts.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace vorlan::art::arenas {

Arena MakeShrine(const Ground& ground) {
    Arena a{};
    a.name = "shrine";
    Parts& p = a.parts;
    const float end = ground.platforms[0].right, wide = end / 5.4f;
    // Four rows of planks, .66 apart and .65 deep, which leaves a thin joint between them. The
    // seeds differ, so the ends of the planks don't line up from row to row.
    for (int r = 0; r < 4; ++r) Row(p, Wood, -end, end, 0, .18f, -1.08f + .66f * float(r), .325f, 1.9f, r * 31, .12f);
    p.push_back(Block(Lacquer, {0, -.10f, 1.40f}, {end, .115f, .10f}, 1.1f));
    p.push_back(Block(Trim, {0, .0f, 1.41f}, {end, .028f, .11f}, 1));
    p.push_back(Block(Lacquer, {0, -.46f, 1.12f}, {end - .4f, .15f, .14f}, .78f));
    p.push_back(Block(Dark, {0, -.30f, 0}, {end - .3f, .14f, 1.15f}, 1));
    for (const std::vector<vec2>& ramp : ground.ramps) {  // the deck's ends sweep up like a roof
        // The last corner is the outer one on either side. middle lies halfway between the ends,
        // not on the ramp itself if it bends.
        const vec2 outer = ramp.back(), middle = (ramp.front() + outer) / 2.f;
        const float side = outer.x > 0 ? 1.f : -1.f;
        // Declared outside the loop because the pieces at the end of the ramp use the angle of the
        // last stretch.
        vec3 turn(0);
        for (size_t i = 1; i < ramp.size(); ++i) {
            const vec2 at = (ramp[i - 1] + ramp[i]) / 2.f, way = ramp[i] - ramp[i - 1];
            // The extra .02 lets neighbouring stretches overlap where the ramp bends.
            const float half = glm::length(way) / 2 + .02f;
            // On the left the way points to negative x, and side turns it round so the pieces keep
            // their tops up. A left stretch of (-2, .7) becomes (2, -.7) and gives -19 degrees;
            // without side it would be 161.
            turn.z = glm::degrees(std::atan2(way.y * side, way.x * side));
            for (int r = 0; r < 4; ++r) {
                // The z values repeat those of the deck, so each row of planks runs on into the
                // ramp. The shade depends on the row and the side but not on the stretch, so a
                // plank keeps its colour across the bends.
                p.push_back(Block(Wood, {at.x, at.y - .09f, -1.08f + .66f * float(r)}, {half, .09f, .318f},
                    1 + .1f * (Chance(r + int(side) * 7) - .5f), turn));
            }
            p.push_back(Block(Lacquer, {at.x, at.y - .10f, 1.40f}, {half, .115f, .10f}, 1.1f, turn));
            p.push_back(Block(Trim, {at.x, at.y, 1.41f}, {half, .028f, .11f}, 1, turn));
            p.push_back(Block(Dark, {at.x, at.y - .32f, 0}, {half - .1f, .13f, 1.1f}, 1, turn));
        }
        p.push_back(Block(Lacquer, {outer.x, outer.y - .08f, 0}, {.13f, .17f, 1.5f}, 1.1f, turn));
        p.push_back(Block(Trim, {outer.x, outer.y - .06f, 1.50f}, {.16f, .19f, .05f}, 1, turn));
        // A strut below the middle of the ramp, leaning outwards to its upper end.
        p.push_back(
            Block(Lacquer, {middle.x - side * .3f, middle.y - 1.0f, .5f}, {.10f, .95f, .10f}, .6f, {0, 0, side * -38}));
        Lantern(p, vec3(outer.x - side * .35f, outer.y - .75f, 1.30f), .72f);
    }
    // Beams on one side of the middle, rounded down: end = 6 gives 5.4 / 1.2, so 4, the last at
    // 4.8.
    const int beams = int((end - .6f) / 1.2f);
    for (int i = -beams; i <= beams; ++i) {  // beam ends with golden caps
        float x = 1.2f * float(i);
        p.push_back(Block(Wood, {x, -.30f, .7f}, {.12f, .12f, .76f}, .8f));
        p.push_back(Block(Trim, {x, -.30f, 1.47f}, {.135f, .135f, .03f}));
        // Adding beams keeps the number from being negative and puts a lantern at both ends. Four
        // beams a side make five lanterns and four posts.
        if ((i + beams) % 2) {
            p.push_back(Block(Lacquer, {x, -1.15f, .55f}, {.13f, .75f, .13f}, .66f));
            // The two braces lean away from the post at the top, like a Y under the deck.
            p.push_back(Block(Lacquer, {x - .42f, -.85f, .55f}, {.07f, .55f, .07f}, .55f, {0, 0, 42}));
            p.push_back(Block(Lacquer, {x + .42f, -.85f, .55f}, {.07f, .55f, .07f}, .55f, {0, 0, -42}));
        } else {
            Lantern(p, {x, -1.02f, 1.30f}, .72f);
        }
    }
    p.push_back(HangingRock({0, -1.5f, -.2f}, 4.9f * wide, 1.2f, 2.3f * wide, Rock, -.4f));
    p.push_back(HangingRock({-2.6f * wide, -1.6f, .4f}, 1.8f * wide, .8f, 2.0f * wide, RockDark));
    p.push_back(HangingRock({2.9f * wide, -1.6f, .4f}, 1.6f * wide, .8f, 1.7f * wide, RockDark));
    // Platform 0 is the deck and is done already. The planks are cut .05 short at both ends, where
    // the golden caps sit.
    for (size_t i = 1; i < ground.platforms.size(); ++i) {
        auto& q = ground.platforms[i];
        float mid = (q.left + q.right) / 2, half = (q.right - q.left) / 2;
        Row(p, Wood, q.left + .05f, q.right - .05f, q.height, .14f, 0, .70f, .42f, int(i) * 13, .10f);
        p.push_back(Block(Lacquer, {mid, q.height - .09f, .72f}, {half, .085f, .06f}, 1.1f));
        p.push_back(Block(Trim, {mid, q.height - .01f, .73f}, {half, .022f, .065f}, 1));
        for (float s : {-1.f, 1.f}) {
            p.push_back(Block(Trim, {mid + s * half, q.height - .085f, .72f}, {.06f, .12f, .10f}));
            Lantern(p, {mid + s * half * .66f, q.height - .62f, .45f}, .55f);
        }
    }
    // great gate behind: leaning pillars, two beams, the upper one swept up at its ends
    for (float s : {-1.f, 1.f}) {
        // The pillars lean inwards by .26 and end at -.5 + 5 = 4.5, inside the lower beam, which
        // reaches 4.57.
        p.push_back(Loft(0, Lacquer, {s * 3.15f * wide, -.5f, -3.4f},
            {{{0, 0, 0}, .36f, .36f}, {{0, .5f, 0}, .34f, .34f}, {{-s * .26f, 5.0f, 0}, .27f, .27f}})
                .Segments(12, 3));
        p.push_back(Loft(0, Dark, {s * 3.15f * wide, -.5f, -3.4f},
            {{{0, 0, 0}, .45f, .45f}, {{0, .55f, 0}, .42f, .42f}, {{0, .62f, 0}, .36f, .36f}})
                .Segments(12, 3));
        Lantern(p, {s * 2.1f * wide, 3.4f, -3.1f}, 1.15f);
        // stone lamps at the ends of the deck
        vec3 l(s * (end - .6f), 0, -1.75f);
        // The pieces of the lamp overlap a little: the foot ends at .22 and the shaft starts at
        // .15, the shaft ends at .95 and the plate starts at .91, and so on up to the roof at
        // 1.36. A change to one height has to be carried through those above.
        p.push_back(Block(Dark, l + vec3(0, .1f, 0), {.30f, .12f, .30f}));
        p.push_back(Block(Dark, l + vec3(0, .55f, 0), {.13f, .40f, .13f}));
        p.push_back(Block(Dark, l + vec3(0, .98f, 0), {.28f, .07f, .28f}));
        p.push_back(Block(Lamp, l + vec3(0, 1.20f, 0), {.19f, .17f, .19f}, 1));
        p.push_back(Loft(0, Dark, l + vec3(0, 1.36f, 0),
            {{{0, 0, 0}, .40f, .40f}, {{0, .06f, 0}, .38f, .38f}, {{0, .20f, 0}, .12f, .12f},
                {{0, .34f, 0}, .02f, .02f}},
            {0, 0, 0}, .5f)
                .Segments(8, 4));
    }
    // Bends a beam by the cube of the distance from its middle, so it stays nearly level and rises
    // only towards the ends: half way out it has an eighth of lift. The 13 rings match the 12
    // segments.
    auto beam = [&](int colour, float y, float half, float r, float lift, float tint) {
        std::vector<Ring> g;
        for (int i = -6; i <= 6; ++i) {
            float x = float(i) / 6;
            g.push_back({{x * half, lift * x * x * std::abs(x), 0}, r * 1.1f, r});
        }
        Part b = Tube(0, colour, {0, y, -3.4f}, g).Segments(8, 12);
        b.square = .4f;
        b.tint = tint;
        p.push_back(b);
    };
    // The lower beam is straight. The dark one rests on the upper beam, a little longer and with a
    // little more lift, so it stands out at the ends.
    beam(Lacquer, 4.35f, 3.55f * wide, .22f, 0, .95f);
    beam(Lacquer, 5.45f, 4.4f * wide, .30f, .5f, 1);
    beam(Dark, 5.83f, 4.75f * wide, .18f, .6f, 1);
    // This block joins the beams: it runs from 4.48 to 5.32, into the lower one, which ends at
    // 4.57, and into the upper one, which starts at 5.15.
    p.push_back(Block(Lacquer, {0, 4.9f, -3.4f}, {.24f, .42f, .16f}));
    p.push_back(Block(Trim, {0, 4.9f, -3.22f}, {.34f, .31f, .06f}));
    // Seven paper strips in a shallow curve, the middle one .10 lower than the outer two. The
    // corners go round the outline in order and make its zigzag.
    for (int i = 0; i < 7; ++i)
        p.push_back(Plate(0, Paper, {-1.5f + .5f * float(i), 4.02f - .10f * std::sin(float(i) / 6 * 3.14f), -3.1f},
            {{-.08f, 0}, {.08f, 0}, {.08f, -.16f}, {.13f, -.16f}, {.10f, -.38f}, {-.04f, -.38f}, {-.02f, -.18f},
                {-.08f, -.18f}},
            .02f));
    Row(p, Dark, -5.4f * wide, 5.4f * wide, -.35f, .4f, -3.3f, .8f, 1.3f, 60);
    p.push_back(HangingRock({0, -.7f, -3.4f}, 5.4f * wide, 1.0f, 2.3f * wide, RockDark));
    // Only the paper strips move in the wind here.
    a.wind[Paper] = .05f;
    // The bolt is drawn by the STRUCK part of the sky below, so the same text gives the sky with
    // and without it.
    a.hasLightning = true;
    // One entry for each ArenaColour, in the order of the enum.
    a.palette = {{{.46f, .44f, .60f, 0}, {.7f, .68f, .8f, 0}, {.30f, .29f, .46f, 0}, {.34f, .31f, .52f, 0},
        {.25f, .23f, .42f, 0}, {.2f, .4f, .4f, 0}, {.3f, .5f, .5f, 0}, {1.f, .74f, .30f, .6f}, {.74f, .48f, .36f, 0},
        {.86f, .20f, .24f, .2f}, {1.f, .66f, .26f, 2}, {.93f, .90f, .98f, 0}}};
    // Painted from back to front, each step covering the last. The bolt comes after the moon but
    // before the nearer clouds and the ridges, which hide its foot. The pagodas stand between the
    // two ridges, and the last bank covers the lowest lights. zigzag joins random heights at whole
    // numbers by straight lines, which gives the bolt sharp bends without gaps.
    a.sky = R"(
float zigzag(float x) { float i = floor(x); return mix(hash(vec2(i, 4)), hash(vec2(i + 1., 4)), x - i); }
float ridge(float x, float s, float h) { return h * (noise(vec2(x * 3., s)) + .45 * noise(vec2(x * 8., s)) + .2 * noise(vec2(x * 21., s))); }
float pagoda(vec2 p, vec2 at, float s) {
    vec2 q = (p - at) / s; q.x = abs(q.x); float m = step(q.x, .04) * step(q.y, 2.35) * step(0., q.y);
    for (int i = 0; i < 4; ++i) { float w = .62 - .11 * float(i), y = q.y - .48 * float(i) - .32; m = max(m, step(q.x, w * .62) * step(abs(y + .16), .17)); m = max(m, step(q.x, w * 1.15) * step(0., y - .30 * pow(q.x / w, 3.) * .35) * step(y, .17 - .17 * pow(q.x / w, .7) + .10 * pow(q.x / w, 4.))); }
    return m;
}
vec3 paint(vec2 p) {
    vec2 moon = vec2(1.36, .76); float d = length(p - moon);
    vec3 c = mix(vec3(.62, .34, .58), vec3(.25, .21, .52), smoothstep(.12, .55, p.y)); c = mix(c, vec3(.07, .08, .26), smoothstep(.45, 1.05, p.y));
    c += step(.9985, hash(floor(p * 330.))) * smoothstep(.4, 1., p.y) * .6;
    c = bank(c, p, 3.3, .74, .26, .12, moon, vec3(.10, .10, .30), vec3(.30, .31, .62), .75);
    c += vec3(.40, .48, .80) * .60 * exp(-3.4 * d);
    vec3 face = mix(vec3(1., .97, .86), vec3(.87, .86, .90), .7 * smoothstep(.36, .74, fbm(p * 24. + 3.))); c = mix(c, face, smoothstep(.140, .136, d));
#ifdef STRUCK
    float y = clamp((.95 - p.y) / .55, 0., 1.), jag = .10 * (zigzag(p.y * 13.) - .5) + .035 * (zigzag(p.y * 41.) - .5), fork = .02 + .30 * (.74 - p.y) + .07 * (zigzag(p.y * 17. + 5.) - .5);  // lightning
    float e = abs(p.x - (.36 - .10 * y + jag)), e2 = abs(p.x - (.335 + fork)), thin = .0062 * (1. - .75 * y);
    c += vec3(.50, .46, .98) * (.50 * exp(-e * 14.) * smoothstep(.30, .55, p.y)); c = mix(c, vec3(.98, .97, 1.), max(smoothstep(thin, thin * .6, e) * step(.40, p.y), smoothstep(.0030, .0016, e2) * step(.52, p.y) * step(p.y, .74)));
#endif
    c = bank(c, p, 8.2, .34, .36, .10, moon, vec3(.17, .15, .39), vec3(.45, .42, .76), .85);
    c = mix(c, mix(vec3(.33, .24, .52), vec3(.50, .33, .58), smoothstep(.5, .2, p.y)), step(p.y, .30 + ridge(p.x, 3., .17)));
    c = mix(c, vec3(.25, .19, .45), pagoda(p, vec2(.20, .33), .088)); c = mix(c, vec3(.28, .21, .47), pagoda(p, vec2(1.60, .33), .066));
    c = mix(c, mix(vec3(.22, .16, .41), vec3(.46, .28, .53), smoothstep(.42, .12, p.y)), step(p.y, .21 + ridge(p.x + 4., 9., .19)));
    for (int i = 0; i < 26; ++i) { vec2 l = vec2(hash(vec2(i, 1)) * 1.78, .13 + .22 * hash(vec2(i, 2))); float s = .003 + .004 * hash(vec2(i, 3)); c += vec3(1., .58, .22) * (smoothstep(s, s * .5, length(p - l)) * .8 + .22 * exp(-length(p - l) * 60.)); }
    c = bank(c, p, 6.6, .00, .24, .12, moon, vec3(.19, .14, .38), vec3(.50, .38, .68), .95);
    return c;
})";
    return a;
}

}  // namespace vorlan::art::arenas
