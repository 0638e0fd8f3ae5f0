/*
 * Builds an arena as a list of parts with a painted sky: a snowy deck, smaller platforms hung on
 * chains, and the head of a stone wolf behind them. Three local helpers make rising teeth, hanging
 * teeth or icicles, and chains, and add them to the same list as the direct calls. The first
 * platform gives the deck its width and must exist; each further one gets its own slab, icicles
 * and chains. Paired pieces come from loops over s = -1 and 1, which mirror their x and their
 * lean.
 */
#include "programs/art/ArenaParts.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace vorlan::art::arenas {

Arena MakeFang(const Ground& ground) {
    // The shared colour slots under the names of what they show here. Changing one slot in the
    // palette changes all that is drawn with it.
    constexpr int Ice = Leaf, IceLight = LeafLight, Bone = Wood, Flag = Lacquer, Snow = Paper;
    Arena a{};
    a.name = "fang";
    Parts& p = a.parts;
    // The deck runs from -end to end, so the first platform has to be centred on x = 0; its left
    // edge isn't read.
    const float end = ground.platforms[0].right;
    // A tooth from a broad root to a thin tip. The lean grows faster than the height, which makes
    // it a curve: with high 3.1 and lean -.95 the middle ring is 2.11 up but only .43 aside, and
    // the tip has the full .95.
    auto rising = [&](int colour, vec3 root, float high, float r, float lean, float tint = 1) {
        p.push_back(Loft(0, colour, root,
            {{{0, 0, 0}, r, r * .8f}, {{lean * .12f, high * .3f, 0}, r * .86f, r * .7f},
                {{lean * .45f, high * .68f, 0}, r * .5f, r * .42f}, {{lean, high, 0}, .015f, .015f}})
                .Segments(8, 3)
                .Tinted(tint));
    };
    // The same curve downwards. Its rings are listed from the tip up, so that their heights ascend
    // as they do in `rising`.
    auto hanging = [&](int colour, vec3 root, float deep, float r, float lean, float tint = 1) {
        p.push_back(Loft(0, colour, root,
            {{{lean, -deep, 0}, .015f, .015f}, {{lean * .45f, -deep * .62f, 0}, r * .5f, r * .42f},
                {{lean * .12f, -deep * .25f, 0}, r * .86f, r * .7f}, {{0, 0, 0}, r, r * .8f}})
                .Segments(8, 3)
                .Tinted(tint));
    };
    // Strings links from one point to the other, with one on each end. The pitch of about 1.45
    // link is shorter than a link, so neighbours reach into each other. The points must lie at
    // least that pitch apart, or `count` is 0 and the position divides by it.
    auto chain = [&](vec3 from, vec3 to, float link) {
        const vec3 way = to - from, along = glm::normalize(way);
        const int count = int(glm::length(way) / (link * 1.45f));
        std::vector<Ring> loop;
        // Ten steps of .62832 make a full turn, so the eleventh ring lies on the first and closes
        // the oval. Its long axis is y.
        for (int k = 0; k <= 10; ++k) {
            const float turn = float(k) * .62832f;
            loop.push_back({{0, std::cos(turn) * link, std::sin(turn) * link * .62f}, link * .2f, link * .2f});
        }
        for (int i = 0; i <= count; ++i) {  // every other link stands across
            // The two angles are 1.57 apart, about a quarter turn.
            const float side = i % 2 ? 1.2f : -.37f;
            // The direction of the chain, turned back by `side` about the y axis. Tilting the
            // link's y axis onto it and then turning by `side` brings that axis back onto the
            // chain, so the two kinds of links differ just in their twist. This holds when the
            // angles are applied about z, then x, then y.
            const vec3 up(along.x * std::cos(side) - along.z * std::sin(side), along.y,
                along.x * std::sin(side) + along.z * std::cos(side));
            const vec3 turn(std::atan2(up.z, up.y), side, -std::asin(up.x));
            p.push_back(
                Tube(0, Trim, from + way * (float(i) / float(count)), loop, glm::degrees(turn)).Segments(5, 10));
        }
    };
    // deck: slabs under trodden snow, golden line, black stone with runes, a row of icicles below
    Row(p, Stone, .1f - end, end - .1f, 0, .28f, -.62f, .66f, 1.3f, 5, .08f);
    Row(p, Bright, -end, end, .0f, .26f, .70f, .66f, 1.5f, 44, .03f);
    p.push_back(Block(Trim, {0, -.32f, .60f}, {end - .12f, .055f, .72f}));
    Row(p, Dark, .3f - end, end - .3f, -.36f, .56f, .0f, 1.2f, 1.05f, 91, .10f);
    for (int i = -3; i <= 3; ++i) {
        // For negative odd numbers i % 2 is -1, which still counts as true, so the slant
        // alternates across the middle.
        const float x = 1.25f * float(i), lean = i % 2 ? 32.f : -32.f;
        p.push_back(Block(Trim, {x, -.64f, 1.2f}, {.032f, .18f, .04f}));
        p.push_back(Block(Trim, {x + .07f, -.58f, 1.2f}, {.028f, .11f, .04f}, 1, {0, 0, lean}));
    }
    for (int i = 0; i < 17; ++i) {
        // Seventeen icicles from one end to the other, with the ninth at x = 0. `mid` is 1 there
        // and falls outwards, which makes the row longer in the middle.
        const float x = (float(i) / 8 - 1) * (end - .45f), mid = 1 - std::abs(x) / end;
        hanging(i % 3 ? Ice : IceLight, {x, -.88f, .95f - .2f * Chance(i)}, .45f + .75f * Chance(i + 4) + .3f * mid,
            .13f + .07f * Chance(i + 9), 0);
    }
    p.push_back(HangingRock({.2f, -.85f, -.2f}, end * .92f, 1.1f, 3.0f, Rock, .4f));
    p.push_back(HangingRock({-end * .5f, -.9f, .2f}, end * .36f, .75f, 2.3f, RockDark, .4f));
    p.push_back(HangingRock({end * .52f, -.9f, .2f}, end * .34f, .75f, 2.0f, RockDark, -.4f));
    for (float s : {-1.f, 1.f}) {  // ends: iron-bound corner stones, a tusk below, a canine behind
        p.push_back(Block(Bright, {s * (end - .10f), -.16f, 0}, {.20f, .21f, 1.42f}, 1.02f));
        p.push_back(Block(Trim, {s * (end - .08f), -.17f, 1.40f}, {.13f, .13f, .05f}, 1, {0, 0, 45}));
        // The lean has the opposite sign of s, so tusks and canines bend inwards on both sides.
        hanging(Bone, {s * (end - .45f), -.5f, .6f}, 1.9f, .36f, -s * .9f);
        rising(Bone, {s * (end - .15f), -.3f, -1.9f}, 3.1f, .46f, -s * .95f);
        rising(Bone, {s * (end - 1.1f), -.2f, -2.1f}, 1.35f, .30f, -s * .22f, .95f);
        // Smaller towards the middle: .85, .73 and .61 high.
        for (int i = 0; i < 3; ++i)
            rising(
                Bone, {s * (end - 2.75f - .8f * float(i)), -.2f, -2.2f}, .85f - .12f * float(i), .23f, -s * .08f, .92f);
    }
    // Starts at 1 because platform 0 is the deck.
    for (size_t i = 1; i < ground.platforms.size(); ++i) {  // hangs from the upper jaw by what is left of the fetter
        const Platform& q = ground.platforms[i];
        const float mid = (q.left + q.right) / 2, half = (q.right - q.left) / 2;
        Row(p, Bright, q.left, q.right, q.height, .19f, 0, .70f, .9f, int(i) * 17, .03f);
        p.push_back(Block(Trim, {mid, q.height - .225f, 0}, {half * .96f, .04f, .66f}));
        p.push_back(Block(Dark, {mid, q.height - .33f, 0}, {half * .88f, .08f, .56f}));
        for (int k = -3; k <= 3; ++k)
            hanging(k % 2 ? Ice : IceLight, {mid + float(k) * half * .25f, q.height - .4f, .35f},
                .3f + .3f * Chance(k + 8), .09f, 0);
        // The upper ends are fixed near the roots of the wolf's teeth. The way back from -.62 to
        // -2.9 alone has room for 8 links of this size, so the chain is long enough at whatever
        // height the platform hangs.
        for (float s : {-1.f, 1.f})
            chain({mid + s * half * .86f, q.height + .05f, -.62f}, {mid + s * 1.05f, 4.1f, -2.9f}, .19f);
    }
    // the wolf, hewn from the mountain: brow, snout, ears, mane; two rows of teeth
    const vec3 wolf(0, 5.2f, -4.4f);
    // The head is placed relative to `wolf`, but the platforms' chains and the fetter end at fixed
    // points and have to be moved along with it.
    p.push_back(Ball(0, Rock, wolf + vec3(0, .35f, -.5f), {2.5f, 1.55f, 1.2f}).Segments(12, 7).Dented(.16f));
    p.push_back(Loft(0, Rock, wolf + vec3(0, -1.35f, 1.0f),
        {{{0, 0, .15f}, 1.05f, .75f}, {{0, .5f, .1f}, 1.22f, .9f}, {{0, 1.1f, -.2f}, .95f, .8f},
            {{0, 2.0f, -.7f}, .55f, .5f}})
            .Segments(9, 4)
            .Dented(.06f)
            .Tinted(1.15f));
    p.push_back(Ball(0, Dark, wolf + vec3(0, -.45f, 1.85f), {.42f, .26f, .25f}).Segments(8, 5).Tinted(.7f));
    p.push_back(Ball(0, Snow, wolf + vec3(0, 1.50f, -.3f), {1.75f, .46f, .9f}).Segments(11, 6).Dented(.10f));
    for (float s : {-1.f, 1.f}) {
        p.push_back(
            Ball(0, Snow, wolf + vec3(s * 1.25f, .86f, .72f), {.86f, .13f, .34f}, {0, 0, s * 24}).Segments(8, 4));
        p.push_back(Loft(0, Rock, wolf + vec3(s * 1.55f, 1.1f, -.4f),
            {{{0, 0, 0}, .85f, .5f}, {{s * .25f, .9f, 0}, .55f, .34f}, {{s * .55f, 2.1f, 0}, .03f, .03f}})
                .Segments(7, 3)
                .Dented(.05f));
        // Tilted by the same 24 degrees as the snow above, so that the snow lies along the brow.
        p.push_back(Block(RockDark, wolf + vec3(s * 1.15f, .62f, .72f), {.95f, .20f, .35f}, .9f, {0, 0, s * 24}));
        // The outline is mirrored by changing signs within the points, not by flipping each x.
        // Both eyes slope down towards the snout, and their points still run the same way round.
        p.push_back(Plate(0, Lamp, wolf + vec3(s * 1.12f, .27f, .82f),
            {{-.42f, s * -.14f}, {s * -.05f, -.17f}, {.42f, s * .14f}, {s * .02f, .12f}}, .08f));
        // Five tufts on each side, fanned from 72 to 136 degrees, so the upper ones point outwards
        // and the lowest ones down.
        for (int i = 0; i < 5; ++i)  // mane
            p.push_back(
                Loft(0, i % 2 ? RockDark : Rock, wolf + vec3(s * (2.0f - .12f * float(i)), .9f - .5f * float(i), -.5f),
                    {{{0, 0, 0}, .55f, .4f}, {{s * .2f, .9f, 0}, .36f, .3f}, {{s * .3f, 1.9f, 0}, .02f, .02f}},
                    {0, 0, s * -(72.f + 16 * float(i))})
                    .Segments(6, 3));
        hanging(Bone, wolf + vec3(s * .86f, -1.15f, 1.45f), 1.5f, .27f, -s * .12f, 1.05f);
        hanging(Bone, wolf + vec3(s * .35f, -1.25f, 1.75f), .55f, .16f, 0);
        // fire bowls
        const vec3 bowl(s * (end - 1.9f), 0, -1.75f);
        p.push_back(Loft(0, Dark, bowl,
            {{{0, 0, 0}, .22f, .22f}, {{0, .1f, 0}, .09f, .09f}, {{0, .5f, 0}, .09f, .09f}, {{0, .62f, 0}, .30f, .30f},
                {{0, .80f, 0}, .36f, .36f}})
                .Segments(8, 4));
        // The flame starts at .78, just below the rim at .80, so no gap shows between them.
        p.push_back(Loft(0, Lamp, bowl + vec3(0, .78f, 0),
            {{{0, 0, 0}, .27f, .27f}, {{.03f, .22f, 0}, .22f, .22f}, {{-.03f, .52f, 0}, .02f, .02f}})
                .Segments(7, 3));
        p.push_back(Plate(0, Flag, {s * (end - .9f), -.62f, 1.24f},
            {{-.24f, .25f}, {.24f, .25f}, {.22f, -.5f}, {.08f, -.36f}, {-.02f, -.8f}, {-.12f, -.42f}, {-.22f, -.6f}},
            .02f));
    }
    for (int i = -3; i <= 3; ++i)  // drifts between the teeth
        p.push_back(
            Ball(0, Snow, {1.35f * float(i), -.12f, -1.95f}, {.95f, .20f + .16f * Chance(i + 3), .5f}).Segments(9, 4));
    for (float s : {-1.f, 1.f}) {  // the fetter runs from his neck to mountains out of view
        // Points of the right half, mirrored for the left one below.
        const std::array<vec3, 6> way = {vec3(1.5f, 3.5f, -5.1f), vec3(4.2f, 3.3f, -5.2f), vec3(7.2f, 3.9f, -5.3f),
            vec3(10.4f, 5.3f, -5.4f), vec3(14.f, 7.7f, -5.5f), vec3(20.f, 13.f, -5.6f)};
        // Each stretch starts where the one before ended. The first is 2.71 long and the pitch
        // .667, which gives 4 steps and so 5 links.
        for (size_t i = 1; i < way.size(); ++i) chain(way[i - 1] * vec3(s, 1, 1), way[i] * vec3(s, 1, 1), .46f);
    }
    // Wind is set by colour slot, so anything else painted with Flag would get it too.
    a.wind[Flag] = .05f;
    a.palette = {{{.50f, .60f, .68f, 0}, {.88f, .97f, 1.f, 0}, {.20f, .25f, .36f, 0}, {.27f, .34f, .46f, 0},
        {.18f, .23f, .34f, 0}, {.52f, .82f, .88f, .5f}, {.76f, .95f, .97f, .5f}, {.98f, .72f, .26f, .5f},
        {.93f, .89f, .76f, 0}, {.80f, .17f, .22f, 0}, {1.f, .46f, .12f, 2}, {.82f, .94f, .96f, 0}}};
    // Shader code that takes `hash` and `noise` from its surroundings. `paint` works from back to
    // front, each layer covering those before it: sky and stars, three curtains of light, the far
    // range, the nearer one, then water and floes. In `range` the weights .66, .26 and .08 add up
    // to 1, so with a hash from 0 to 1 the ridge stays between foot and foot + high, for the far
    // range .25 to .52. Slopes are lit by comparing the height with the one a little further
    // right.
    a.sky = R"(
float slope(float x, float s) { float k = floor(x); return mix(hash(vec2(k, s)), hash(vec2(k + 1., s)), x - k); }  // straight from peak to peak
vec3 range(vec3 c, vec2 p, float s, float foot, float high, float wide, vec3 rock, vec3 snow) {
    float x = p.x * wide + s * 7.3, top = foot + high * (.66 * slope(x, s) + .26 * slope(x * 2.7, s) + .08 * slope(x * 7.9, s)), deep = top - p.y;
    float lit = step(slope(x + .05 + deep * 1.4, s) + .35 * slope((x + deep) * 2.7 + .1, s), slope(x + deep * 1.4, s) + .35 * slope((x + deep) * 2.7, s));
    vec3 face = mix(rock, snow, .22 + .50 * lit + .28 * step(deep, high * (.10 + .16 * slope(x * 11., s))));
    return mix(c, mix(c, face, smoothstep(foot - .04, foot + high * .55, p.y) * .85 + .15), step(p.y, top));
}
vec3 paint(vec2 p) {
    vec3 c = mix(vec3(.66, .88, .80), vec3(.16, .46, .52), smoothstep(.24, .56, p.y)); c = mix(c, vec3(.04, .13, .26), smoothstep(.46, 1.0, p.y));
    c += step(.9986, hash(floor(p * 330.))) * smoothstep(.45, 1., p.y) * .7;
    for (int i = 0; i < 3; ++i) {  // northern lights: folded curtains, sharp below, fading upwards
        float n = float(i), bend = p.x * (2.3 + .6 * n) + n * 2.1, foot = .47 + .15 * n + .085 * sin(bend) + .022 * sin(p.x * 8.3 + n * 5.), up = p.y - foot;
        float fold = .30 + .70 * smoothstep(.2, .8, noise(vec2(p.x * (13. + 4. * n) + .3 * sin(bend), n * 7.)));
        float ends = smoothstep(.10, .58, noise(vec2(p.x * 2.1 + n * 3.3, n + 2.)));
        float light = (smoothstep(-.016, .006, up) * .72 + smoothstep(-.13, .02, up) * .28) * exp(-max(up, 0.) * (5.6 - .5 * n)) * fold * ends;
        c = mix(c, mix(vec3(.56, .96, .76), vec3(.16, .54, .70), smoothstep(.0, .24, up)), light * (.88 - .08 * n));
    }
    c = range(c, p, 3., .25, .27, 4.2, vec3(.22, .46, .54), vec3(.66, .88, .86));
    c = range(c, p, 8., .13, .25, 3.1, vec3(.15, .35, .45), vec3(.52, .78, .80));
    c = mix(c, mix(vec3(.26, .52, .60), vec3(.60, .86, .82), smoothstep(.02, .165, p.y)), smoothstep(.165, .160, p.y));
    c = mix(c, vec3(.80, .96, .92), smoothstep(.165, .160, p.y) * step(.72, noise(vec2(p.x * 9., p.y * 75.))) * .6);  // floes
    return c;
})";
    return a;
}

}  // namespace vorlan::art::arenas
