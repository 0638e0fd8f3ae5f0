/*
 * Builds the ruin arena in one function: a paved deck with a frieze and hanging rock, the small
 * platforms, ivy along the lip, a terrace with columns behind, and the sky as shader text. What
 * fighters stand on comes from the ground it is given, and the scenery is stretched to fit through
 * wide. Parts are only appended, so their order carries no dependency, but many heights are fixed
 * numbers that fit each other.
 */
#include "programs/art/ArenaParts.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace vorlan::art::arenas {

Arena MakeRuin(const Ground& ground) {
    Arena a{};
    a.name = "ruin";
    Parts& p = a.parts;
    // The rocks and the terrace are laid out for a deck of half width 5.6, and wide stretches them
    // for others. The deck is taken as centred, with its top at 0.
    const float end = ground.platforms[0].right, wide = end / 5.6f;
    // deck: paving, bright lip, golden line, carved frieze, rock below
    Row(p, Stone, .1f - end, end - .1f, 0, .30f, -.62f, .66f, 1.1f, 3);
    Row(p, Bright, -end, end, .0f, .30f, .70f, .66f, 1.2f, 40, .04f);
    p.push_back(Block(Trim, {0, -.36f, .60f}, {end - .18f, .055f, .70f}, 1));
    Row(p, Dark, .4f - end, end - .4f, -.40f, .46f, .0f, 1.18f, .85f, 90);
    // Stones on one side of the middle, rounded down to stay on the deck: end = 6 gives 5.2 / .8,
    // so 6, the last at 4.8.
    const int stones = int((end - .8f) / .8f);
    for (int i = -stones; i <= stones; ++i) {
        // Adding stones keeps the number from being negative and makes both ends golden diamonds,
        // whatever the count.
        const bool isPlain = (i + stones) % 2;
        p.push_back(Block(isPlain ? Stone : Trim, {.8f * float(i), -.63f, 1.17f},
            {isPlain ? .20f : .12f, isPlain ? .13f : .12f, .05f}, 1, {0, 0, isPlain ? 0.f : 45.f}));
    }
    // The rocks start above -.86, where the dark course ends, or just below it. They overlap, so
    // their tops form one mass.
    p.push_back(HangingRock({-.4f, -.80f, -.1f}, 5.0f * wide, 1.15f, 2.7f * wide, Rock, .5f));
    p.push_back(HangingRock({-3.1f * wide, -.9f, .35f}, 1.7f * wide, .8f, 2.1f * wide, RockDark, -.2f));
    p.push_back(HangingRock({2.7f * wide, -.9f, .35f}, 1.9f * wide, .8f, 2.5f * wide, RockDark, .2f));
    p.push_back(HangingRock({.2f, -.9f, .55f}, 1.3f * wide, .7f, 1.7f * wide, Rock));
    for (float s : {-1.f, 1.f}) {  // corner stones mark where the ground ends
        p.push_back(Block(Bright, {s * (end - .08f), -.17f, .0f}, {.20f, .24f, 1.42f}, 1.03f));
        p.push_back(Block(Trim, {s * (end - .04f), -.17f, 1.38f}, {.10f, .10f, .06f}, 1, {0, 0, 45}));
    }
    // small platforms
    for (size_t i = 1; i < ground.platforms.size(); ++i) {
        auto& q = ground.platforms[i];
        float mid = (q.left + q.right) / 2, half = (q.right - q.left) / 2;
        Row(p, Bright, q.left, q.right, q.height, .20f, 0, .72f, .62f, int(i) * 17, .04f);
        p.push_back(Block(Trim, {mid, q.height - .235f, 0}, {half * .95f, .04f, .66f}, 1));
        p.push_back(HangingRock({mid, q.height - .27f, 0}, half * .82f, .5f, .62f, Rock, .1f));
        // The leaves hang on the left of a platform, except on the second small one, where they
        // are on the right.
        Leaves(p, {mid + (i == 2 ? .9f : -.9f), q.height - .22f, .62f}, .26f, int(i) * 7);
    }
    // ivy and grass soften the lip but never cover the walking line
    for (int i = 0; i < int(end * 1.6f); ++i) {
        float x = .5f - end + 1.25f * float(i) + Chance(i) * .5f;
        // About three places in ten stay bare.
        if (Chance(i + 3) < .7f) {
            // The largest clump has size .36 and reaches at most -.46 + .14 + .18, about -.13, so
            // it stays under the walking line at 0. Raise it or enlarge it only within that
            // margin.
            Leaves(p, {x, -.46f, 1.30f}, .24f + .12f * Chance(i), i * 5);
            for (int k = 0; k < 4; ++k)
                p.push_back(Ball(0, k % 2 ? Leaf : LeafLight,
                    {x + .10f * std::sin(float(k) * 2.f + x), -.66f - .17f * float(k), 1.30f - .02f * float(k)},
                    vec3(.10f, .12f, .05f) * (1 - .13f * float(k)))
                        .Segments(6, 4));
        }
    }
    // ruin on a terrace behind, faded by haze
    auto behind = [&](float x, float y, float z) { return vec3(x * wide, y, z); };
    // The terrace's top, -.25, is also the foot of all the columns and has to move with them.
    // behind stretches only x, so heights and thicknesses stay the same on a wider deck.
    Row(p, Dark, -6.2f * wide, 6.2f * wide, -.25f, .5f, -3.6f, 1.0f, 1.5f, 120);
    p.push_back(HangingRock({0, -.7f, -3.6f}, 6.0f * wide, 1.0f, 2.2f * wide, RockDark));
    Column(p, behind(-5.2f, -.25f, -3.4f), 5.6f, .46f, true, 1);
    Column(p, behind(-3.5f, -.25f, -3.4f), 5.6f, .46f, true, 12);
    Column(p, behind(5.3f, -.25f, -3.4f), 4.6f, .46f, false, 23);
    Column(p, behind(3.7f, -.25f, -3.6f), 1.9f, .46f, false, 34);
    // The whole columns end at -.25 + 5.6 + .55 = 5.9 and the underside of this beam is at 5.94
    // before its tilt. Its half length isn't scaled, so it reaches the right column only while
    // wide is below 2.2.
    p.push_back(Block(Bright, behind(-4.5f, 6.2f, -3.4f), {2.2f, .26f, .65f}, 1, {0, 0, -1.5f}));
    p.push_back(Block(Stone, behind(-4.35f, 6.62f, -3.4f), {1.75f, .2f, .6f}, 1, {0, 0, -1.5f}));
    Leaves(p, behind(-3.2f, 5.9f, -2.8f), .5f, 77);
    Leaves(p, behind(5.3f, -.1f, -2.7f), .6f, 87);
    Leaves(p, behind(-5.9f, -.1f, -2.7f), .65f, 97);
    Leaves(p, behind(2.9f, -.15f, -2.8f), .45f, 107);
    // The ruin moves only its two leaf colours.
    a.wind[Leaf] = a.wind[LeafLight] = .035f;
    // One entry for each ArenaColour, in the order of the enum. Wood, Lacquer, Lamp and Paper have
    // entries too, though nothing here is drawn in them.
    a.palette = {{{.93f, .84f, .72f, 0}, {1.f, .95f, .84f, 0}, {.72f, .62f, .60f, 0}, {.66f, .52f, .50f, 0},
        {.54f, .42f, .48f, 0}, {.30f, .62f, .34f, 0}, {.56f, .80f, .36f, 0}, {.98f, .72f, .26f, .5f},
        {.5f, .3f, .2f, 0}, {.8f, .2f, .2f, 0}, {1, .8f, .4f, 2}, {1, 1, 1, 0}}};
    // Painted from back to front: sky, rays and sun, then cloud banks with the islands between the
    // first and the second, so that nearer clouds cover them. The islands are mixed in at little
    // more than half strength, which lets them fade into the haze. The max with .001 avoids a
    // division by zero at the centre of the sun.
    a.sky = R"(
float island(vec2 p, vec2 at, float s) {  // far floating ruin: flat top, torn underside, columns
    vec2 q = (p - at) / s; float under = -.55 * (1. - abs(q.x)) * (.75 + .5 * noise(vec2(q.x * 5., 3.)));
    float land = step(abs(q.x), 1.) * step(q.y, 0.) * smoothstep(under - .01, under + .02, q.y), c = 0.;
    for (int i = 0; i < 5; ++i) { float x = -.66 + .3 * float(i), h = .34 + .42 * hash(vec2(i, at.x)); c = max(c, step(abs(q.x - x), .045) * step(0., q.y) * step(q.y, h)); }
    c = max(c, step(abs(q.x + .36), .40) * step(abs(q.y - .72), .045) * step(.45, hash(at))); return max(land, c);
}
vec3 paint(vec2 p) {
    vec2 sun = vec2(1.30, .735), way = (p - sun) / max(length(p - sun), .001); float d = length(p - sun);
    vec3 c = mix(vec3(1., .91, .76), vec3(.56, .85, .95), smoothstep(.22, .56, p.y)); c = mix(c, vec3(.08, .45, .88), smoothstep(.46, 1.04, p.y + .14 * (sun.x - p.x)));
    float ray = noise(way * 5.) * .55 + noise(way * 13. + 4.) * .45;
    c += vec3(1., .80, .48) * (.42 * exp(-4.6 * d) + .20 * smoothstep(.42, .72, ray) * exp(-2.0 * d)); c = mix(c, vec3(1., .985, .90), smoothstep(.062, .057, d));
    const vec3 lit = vec3(1., .975, .92);
    c = bank(c, p, 2.7, .30, .42, .085, sun, vec3(.62, .79, .94), lit, .62); c = mix(c, vec3(.84, .93, .97), .25 * smoothstep(.60, .2, p.y));
    c = mix(c, vec3(.53, .71, .88), island(p, vec2(.40, .575), .11) * .62); c = mix(c, vec3(.58, .75, .90), island(p, vec2(.96, .52), .06) * .55); c = mix(c, vec3(.50, .69, .87), island(p, vec2(1.62, .50), .09) * .55);
    c = bank(c, p, 5.1, .17, .40, .115, sun, vec3(.66, .78, .94), lit, .92); c = mix(c, vec3(.97, .93, .90), .14);
    c = bank(c, p, 9.4, .02, .26, .14, sun, vec3(.73, .77, .93), vec3(1., .965, .90), 1.);
    return c;
})";
    return a;
}

}  // namespace vorlan::art::arenas
