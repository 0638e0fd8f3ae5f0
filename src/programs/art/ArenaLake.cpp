/*
 * Builds the lake arena: a painted deck, slabs carried by lotus blossoms, a long snake swimming
 * behind them, crags with pines, and a sky given as shader text. MakeLake takes the deck's half
 * width from the first platform and hands one list of parts to the Add functions, which only
 * append to it. The snake's body and head follow the curve of SpineOfSnake, while the mist in
 * front is placed by fixed numbers that fit its lowest bend. Some colour slots get new names and
 * meanings here, and the palette and wind set in MakeLake have to agree with them.
 */
#include "programs/art/ArenaParts.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace vorlan::art::arenas {

// Second names for slots of ArenaColour, not new slots. A part drawn in Dark or RockDark in this
// arena therefore takes the colour and the wind of Fin or Mist, and a Lantern would come out in
// the colours of the snake.
static constexpr int Scales = Wood, Belly = Lacquer, Eye = Lamp, Petal = Paper, Fin = Dark, Mist = RockDark;

// A lotus that carries something: petals in two rings.
static void AddBlossom(Parts& p, vec3 at, float wide, float deep) {
    // The back ring has 7 petals and the front ring 6, shifted by half a step so that they fill
    // the gaps.
    for (int row = 0; row < 2; ++row)
        for (int i = 0; i < 7 - row; ++i) {
            // Runs from -1 to 1 in the back ring and from -.83 to .83 in the front one. Its square
            // lifts the outer petals and moves them back: the middle one sits .52 of deep below
            // the origin, the outermost .22.
            const float way = (float(i) + .5f * float(row)) / 3 - 1;
            p.push_back(Ball(0, Petal,
                at + vec3(way * wide * (row ? .56f : .72f), -deep * (.52f - .30f * way * way),
                         .42f - .3f * way * way + .12f * float(row)),
                {wide * .21f, deep * .62f, .12f}, {0, 0, way * 52})
                    .Segments(7, 5)
                    .Tinted(row ? 1.08f : .9f));
        }
    // Closes the blossom from below, where the petals would otherwise end in the open.
    p.push_back(Ball(0, Leaf, at + vec3(0, -deep * .95f, .1f), {wide * .34f, deep * .26f, .3f}).Segments(8, 4));
}

// Flat clouds of needles on a bent trunk.
static void AddPine(Parts& p, vec3 foot, float s, float lean) {
    // The trunk is Rock tinted down, because the Wood slot holds the snake's scales here and moves
    // with them.
    p.push_back(Tube(0, Rock, foot,
        {{{0, 0, 0}, .17f * s, .17f * s}, {{lean * .5f * s, .8f * s, 0}, .13f * s, .13f * s},
            {{lean * .1f * s, 1.6f * s, 0}, .10f * s, .10f * s}, {{lean * .9f * s, 2.5f * s, 0}, .06f * s, .06f * s}})
            .Segments(7, 6)
            .Tinted(.7f));
    // The needle clouds change sides from one to the next. Going up they shrink from 1.02 to .54
    // in half width and draw in towards the trunk, the last one at 2.64 s, just over the trunk's
    // end at 2.5 s.
    for (int i = 0; i < 5; ++i) {
        const float side = i % 2 ? -1.f : 1.f;
        p.push_back(Ball(0, i % 2 ? Leaf : LeafLight,
            foot + vec3(lean * .5f + side * (.58f - .09f * float(i)), 1.2f + .36f * float(i), .1f * side) * s,
            vec3(1.02f - .12f * float(i), .30f, .55f) * s)
                .Segments(9, 5));
    }
}

// Pale granite, a golden line, painted boards with lotus roundels, and rock below.
static void AddLakeDeck(Parts& p, float end) {
    // The deck is drawn with its top at height 0 and from -end to end, so the first platform has
    // to be level with 0 and centred on it. The two rows meet at z = .04: -.62 + .66 and .70 -
    // .66.
    Row(p, Stone, .1f - end, end - .1f, 0, .30f, -.62f, .66f, 1.5f, 7);
    Row(p, Bright, -end, end, .0f, .27f, .70f, .66f, 1.7f, 48, .03f);
    p.push_back(Block(Trim, {0, -.33f, .60f}, {end - .12f, .055f, .72f}));
    p.push_back(Block(Leaf, {0, -.61f, 0}, {end - .3f, .22f, 1.18f}, .85f));
    // Counts the boards on one side of the middle, rounded down to stay on the deck: for end = 5.6
    // this is 5.1 / .95, so 5, and the last board is at 4.75.
    const int tiles = int((end - .5f) / .95f);
    for (int i = -tiles; i <= tiles; ++i) {
        const float x = .95f * float(i);
        // Also true for negative odd numbers, where the remainder is -1. The middle board always
        // gets a roundel and both halves match.
        if (i % 2) {
            p.push_back(Block(LeafLight, {x, -.61f, 1.17f}, {.30f, .10f, .04f}, .95f));
            continue;
        }
        // Five petals a fifth of a turn apart, 1.2566 being 2 pi / 5, the first one pointing up.
        for (int k = 0; k < 5; ++k)
            p.push_back(Ball(0, Petal,
                {x + .125f * std::sin(float(k) * 1.2566f), -.61f + .125f * std::cos(float(k) * 1.2566f), 1.19f},
                {.085f, .085f, .05f})
                    .Segments(6, 4));
        p.push_back(Ball(0, Trim, {x, -.61f, 1.23f}, {.065f, .065f, .04f}).Segments(6, 4));
    }
    p.push_back(HangingRock({-.4f, -.82f, -.1f}, end * .93f, 1.15f, 3.4f, Rock, .5f));
    // The darker rocks are Rock tinted to .82, since RockDark is the mist in this arena and sways.
    p.push_back(HangingRock({-end * .55f, -.88f, .35f}, end * .30f, .8f, 2.7f, Rock, -.2f).Tinted(.82f));
    p.push_back(HangingRock({end * .48f, -.88f, .35f}, end * .33f, .8f, 3.0f, Rock, .2f).Tinted(.82f));
    for (float s : {-1.f, 1.f}) {
        p.push_back(Block(Bright, {s * (end - .08f), -.16f, 0}, {.22f, .23f, 1.42f}, 1.02f));
        p.push_back(Block(Trim, {s * (end - .05f), -.16f, 1.40f}, {.12f, .12f, .05f}, 1, {0, 0, 45}));
        Leaves(p, {s * (end - 1.2f), -.95f, 1.2f}, .34f, 5);
        Leaves(p, {s * (end - 4.6f), -.95f, 1.2f}, .30f, 15);
    }
}

// Starts at 1 because platform 0 is the deck. Everything hangs below q.height, so the top of the
// slab is just where the simulation has it.
static void AddSlabsOnBlossoms(Parts& p, const Ground& ground) {
    for (size_t i = 1; i < ground.platforms.size(); ++i) {
        const Platform& q = ground.platforms[i];
        const float mid = (q.left + q.right) / 2, half = (q.right - q.left) / 2;
        // The seed depends on the index, which gives each slab its own pattern of blocks.
        Row(p, Bright, q.left, q.right, q.height, .19f, 0, .70f, 1.0f, int(i) * 17, .03f);
        p.push_back(Block(Trim, {mid, q.height - .225f, 0}, {half * .96f, .04f, .66f}));
        AddBlossom(p, {mid, q.height - .26f, 0}, half * .95f, .52f);
    }
}

// x grows evenly from -16 to 6.5, a sine makes the bends, and the cubed term lifts little but the
// neck: .19 at t = .5, 1.5 at t = 1. The curve must also hold slightly outside 0 to 1, as
// AboveSnake samples it .01 to either side.
static vec3 SpineOfSnake(float t) {  // 0 at the tail, 1 at the neck
    const float x = -16.f + 22.5f * t;
    return vec3(x, 1.3f + 2.3f * std::sin(x * .5f + 5.2f) + 1.5f * t * t * t, -4.6f + .5f * std::sin(x * .31f));
}

// Takes the direction of the spine from two close points and turns it a quarter to the left in the
// xy plane. x grows by .45 between the points, so the vector is never zero when normalized and
// always points upwards.
static vec3 AboveSnake(float t) {
    const vec3 way = SpineOfSnake(t + .01f) - SpineOfSnake(t - .01f);
    return glm::normalize(vec3(-way.y, way.x, 0));
}

// Works only together with the turn {-90, 0, -90} given to the tube. A point (x, y, z) is stored
// as (z, x, y); -90 degrees about z makes it (x, -z, y), and -90 about x brings back (x, y, z).
// Change one and the other must follow.
static vec3 Across(vec3 at) { return vec3(at.z, at.x, at.y); }  // tubes twist where they run along x

// It swims through the mist behind, by the wind that moves its colours.
static void AddBodyOfSnake(Parts& p) {
    std::vector<Ring> body, belly;
    constexpr int Joints = 72;
    for (int i = 0; i <= Joints; ++i) {
        // The radius is .06 at the tail, about .85 a little past the middle and .66 at the neck.
        // The min stops the square root from growing further once t passes 1 / 1.9.
        const float t = float(i) / Joints, r = .06f + .86f * std::sqrt(std::min(1.f, t * 1.9f)) * (1 - .30f * t * t);
        body.push_back({Across(SpineOfSnake(t)), r, r});
        // The belly lies inside the scales and shows only underneath: it is lowered by .34 r and
        // .74 r high, so it reaches 1.08 r down where the scales end at r.
        belly.push_back({Across(SpineOfSnake(t) - AboveSnake(t) * (r * .34f)), r * .98f, r * .74f});
    }
    p.push_back(Tube(0, Scales, {}, body, {-90, 0, -90}).Segments(14, Joints));
    p.push_back(Tube(0, Belly, {}, belly, {-90, 0, -90}).Segments(12, Joints));
    // Leaves out the thin tip of the tail and the last joint, where the head begins. Odd joints
    // get a fin on the back, even ones a dark patch on the side that faces the front.
    for (int i = 4; i < Joints; ++i) {
        const float t = float(i) / Joints, r = body[size_t(i)].rx;
        const vec3 up = AboveSnake(t);
        // The angle that turns the y axis onto up, so fins and patches stand square to the spine.
        // With up = (0, 1) it is 0.
        const float turn = glm::degrees(std::atan2(-up.x, up.y));
        if (i % 2)
            p.push_back(Plate(0, Fin, SpineOfSnake(t) + up * r * .88f,
                {{-.34f, -.06f}, {.24f, -.06f}, {-.34f, .62f * (.3f + r)}}, .1f, 0, {0, 0, turn}));
        else
            p.push_back(Ball(
                0, Scales, SpineOfSnake(t) + up * r * .35f + vec3(0, 0, r * .86f), {.13f, .20f, .08f}, {0, 0, turn})
                    .Segments(6, 4)
                    .Tinted(.7f));
    }
}

static void AddHeadOfSnake(Parts& p) {
    // Every part of the head is placed from this point, which hangs on the end of the spine, so
    // head and body move together when the curve is changed.
    const vec3 head = SpineOfSnake(1) + vec3(.45f, .30f, .2f);
    p.push_back(Ball(0, Scales, head, {1.15f, .80f, .85f}, {0, 0, -8}).Segments(14, 9));
    p.push_back(Ball(0, Scales, head + vec3(1.15f, -.20f, .1f), {.95f, .42f, .60f}, {0, 0, -10}).Segments(12, 8));
    p.push_back(Ball(0, Scales, head + vec3(1.80f, .0f, .30f), {.22f, .17f, .24f}).Segments(8, 5).Tinted(1.15f));
    p.push_back(Ball(0, Belly, head + vec3(.80f, -.66f, .08f), {1.10f, .24f, .52f}, {0, 0, -14}).Segments(11, 6));
    // Eye, pupil and brow are on the front side only, each reaching out of the head towards
    // positive z.
    p.push_back(Ball(0, Eye, head + vec3(.50f, .24f, .78f), {.22f, .17f, .10f}, {0, 0, -20}).Segments(9, 6));
    p.push_back(
        Ball(0, Scales, head + vec3(.55f, .23f, .87f), {.06f, .14f, .04f}, {0, 0, -8}).Segments(6, 4).Tinted(.25f));
    p.push_back(
        Ball(0, Scales, head + vec3(.44f, .42f, .66f), {.40f, .13f, .22f}, {0, 0, -20}).Segments(9, 5).Tinted(.72f));
    for (int i = 0; i < 3; ++i)  // fangs
        p.push_back(Loft(0, Belly, head + vec3(1.0f + .34f * float(i), -.42f + .03f * float(i), .52f - .08f * float(i)),
            {{{0, -.24f, 0}, .01f, .01f}, {{0, 0, 0}, .07f, .06f}})
                .Segments(5, 1)
                .Tinted(1.25f));
    for (float s : {-1.f, 1.f}) {  // the horns of a dragon to be, whiskers
        p.push_back(Loft(0, Fin, head + vec3(-.30f, .55f, .38f * s),
            {{{0, 0, 0}, .17f, .15f}, {{-.30f, .55f, 0}, .13f, .11f}, {{-.95f, .95f, 0}, .09f, .08f},
                {{-1.55f, 1.6f, 0}, .015f, .015f}})
                .Segments(7, 4));
        std::vector<Ring> whisker;
        // The sine starts at 0, which keeps the root on the snout. The radius falls from .065 to
        // .005 at the tenth joint; one more joint would make it negative.
        for (int i = 0; i <= 10; ++i) {
            const float x = .17f * float(i);
            whisker.push_back({Across({x, .28f * std::sin(x * 3.2f) - .1f * x, .25f * x * s}), .065f - .006f * float(i),
                .065f - .006f * float(i)});
        }
        p.push_back(Tube(0, Fin, head + vec3(1.75f, -.16f, .32f * s), whisker, {-90, 0, -90}).Segments(5, 10));
    }
    // Each lock is turned 11 degrees further than the one above, from 62 to 128, so they fan out
    // backwards. The remainder staggers them.
    for (int i = 0; i < 7; ++i)  // mane
        p.push_back(
            Loft(0, Fin, head + vec3(-.45f - .12f * float(i % 2), .62f - .24f * float(i), .35f + .07f * float(i)),
                {{{0, 0, 0}, .24f, .15f}, {{-.1f, .5f, 0}, .17f, .1f}, {{-.05f, 1.15f, 0}, .015f, .015f}},
                {0, 0, 62 + 11 * float(i)})
                .Segments(6, 3));
}

static void AddMist(Parts& p) {  // where the snake dives
    // The spine is lowest near x = -1, at about 1.3 - 2.3 + .45 = -.55. The balls lie between -.55
    // and -.20 in height and in front of the body, so they need moving if the curve is.
    for (int i = 0; i < 12; ++i)
        p.push_back(Ball(0, Mist, {-6.f + 1.05f * float(i), -.55f + .35f * Chance(i + 2), -3.1f - .4f * Chance(i)},
            vec3(1.15f, .58f, .45f) * (.75f + .5f * Chance(i + 7)))
                .Segments(10, 5));
}

static void AddCragsWithPines(Parts& p, float end) {
    for (float s : {-1.f, 1.f}) {
        // The left crag stands closer to the deck and is a unit taller than the right one.
        const float x = s * (end + (s < 0 ? 1.4f : 2.6f));
        p.push_back(Loft(0, Rock, {x, -3.4f, -3.3f},
            {{{0, 0, 0}, 1.5f, 1.0f}, {{.1f, 1.6f, 0}, 1.2f, .9f}, {{-.1f, 3.2f, 0}, 1.25f, .9f},
                {{.05f, s < 0 ? 5.2f : 4.2f, 0}, .85f, .7f}, {{0, s < 0 ? 5.6f : 4.6f, 0}, .3f, .3f}})
                .Segments(10, 6)
                .Dented(.16f));
        // The foot is sunk .2 into the rock: the left crag ends at -3.4 + 5.6 = 2.2 and its pine
        // starts at 2.0, the right one at 1.2 and 1.0. The lean is towards the middle on both
        // sides.
        AddPine(p, {x, s < 0 ? 2.0f : 1.0f, -3.2f}, 1.15f, -s * .8f);
        Leaves(p, {x - s * 1.0f, -.2f, -2.7f}, .5f, int(s) + 30);
    }
}

// Painted from back to front, each step covering the last: sky, sun, clouds, three rows of hills,
// lake, cranes. In peaks a hill can be wider than its cell, so the neighbours on both sides are
// tried too. The text uses hash, noise and bank as given.
static constexpr const char* SkyOverLake = R"(
vec3 peaks(vec3 c, vec2 p, float s, float foot, float high, float wide, vec3 tone, vec3 mist) {  // steep round hills, their feet in mist
    float x = p.x * wide + s * 5.1, top = 0.;
    for (int i = -1; i <= 1; ++i) { float k = floor(x) + float(i), m = k + .5 + (hash(vec2(k, s)) - .5) * .6, h = .35 + .65 * hash(vec2(k, s + 3.)), d = abs(x - m) / (.42 + .35 * hash(vec2(k, s + 6.))); top = max(top, h * (1. - pow(min(d, 1.), 2.4))); }
    top = foot + high * (top + .05 * noise(vec2(p.x * 34., s)));
    vec3 face = mix(tone, mix(tone, vec3(1., .86, .76), .30), step(.52, noise(vec2(p.x * wide * 3. + p.y * 4., s))));
    return mix(c, mix(mist, face, smoothstep(foot - .02, foot + high * .75, p.y)), step(p.y, top));
}
float crane(vec2 p, vec2 at, float s) { vec2 q = (p - at) / s; float wing = abs(q.y - .42 * pow(abs(q.x), .7) + .30 * q.x * q.x); return step(abs(q.x), 1.) * step(wing, .10 * (1. - abs(q.x)) + .015); }
vec3 paint(vec2 p) {
    vec2 sun = vec2(.70, .60); float d = length(p - sun);
    vec3 c = mix(vec3(1., .90, .74), vec3(1., .74, .64), smoothstep(.30, .62, p.y)); c = mix(c, vec3(.84, .50, .60), smoothstep(.55, 1.05, p.y));
    c += vec3(.9, .55, .25) * .30 * exp(-3.6 * d); c = mix(c, vec3(1., .97, .86), smoothstep(.152, .148, d));
    c = bank(c, p, 4.3, .70, .20, .085, sun, vec3(.91, .62, .63), vec3(.99, .80, .71), .95);
    const vec3 mist = vec3(1., .90, .80);
    c = peaks(c, p, 2., .38, .34, 5.2, vec3(.90, .66, .68), mist); c = peaks(c, p, 7., .30, .34, 3.9, vec3(.78, .55, .64), mist);
    c = bank(c, p, 6.1, .27, .12, .06, sun, vec3(.95, .76, .74), vec3(1., .94, .86), .8);
    c = peaks(c, p, 11., .20, .30, 3.0, vec3(.64, .46, .60), mist);
    float lake = smoothstep(.205, .200, p.y); c = mix(c, mix(vec3(.62, .62, .70), vec3(1., .86, .76), smoothstep(.0, .20, p.y)), lake);
    c = mix(c, vec3(1., .97, .88), lake * step(.58, noise(vec2(p.x * 6., p.y * 90.)) + .35 * exp(-abs(p.x - sun.x) * 7.) - .08));
    for (int i = 0; i < 6; ++i) c = mix(c, vec3(1., .99, .96), crane(p, vec2(1.02 + .075 * float(i), .74 + .045 * abs(float(i) - 2.)), .026));
    return c;
})";

// Reads platforms[0] without a check; ReadGround has already refused a ground without platforms.
Arena MakeLake(const Ground& ground) {
    const float end = ground.platforms[0].right;
    Arena a{};
    a.name = "lake";
    AddLakeDeck(a.parts, end);
    AddSlabsOnBlossoms(a.parts, ground);
    AddBodyOfSnake(a.parts);
    AddHeadOfSnake(a.parts);
    AddMist(a.parts);
    AddCragsWithPines(a.parts, end);
    a.wind[Leaf] = a.wind[LeafLight] = .03f;
    a.wind[Mist] = .10f;
    // One value for all the colours of the snake, so that no part of it is moved by a different
    // strength than the rest.
    a.wind[Scales] = a.wind[Belly] = a.wind[Eye] = a.wind[Fin] = .25f;
    // In the order of ArenaColour, so the names at the top decide what an entry means: the third
    // is the orange of the fins, the fifth the pink mist, the ninth the scales.
    a.palette = {{{.86f, .84f, .80f, 0}, {1.f, .97f, .90f, 0}, {.98f, .62f, .22f, 0}, {.56f, .46f, .54f, 0},
        {.98f, .72f, .70f, 0}, {.13f, .47f, .40f, 0}, {.34f, .66f, .48f, 0}, {.98f, .72f, .26f, .5f},
        {.02f, .40f, .44f, 0}, {.72f, .84f, .58f, 0}, {1.f, .72f, .20f, 2}, {.89f, .42f, .55f, 0}}};
    a.sky = SkyOverLake;
    return a;
}

}  // namespace vorlan::art::arenas
