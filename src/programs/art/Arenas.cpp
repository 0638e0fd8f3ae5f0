#include "programs/art/Arenas.h"

#include "base/Files.h"
#include "base/Json.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

namespace vorlan::art {
namespace {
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

Ground ReadGround(const std::filesystem::path& file) {
    constexpr int Deck = 8, Above = 10;  // layers
    auto text = ReadTextFile(file);
    if (!text) throw std::runtime_error("there is no " + file.string());
    JsonDocument document = ParseJson(file.filename().string(), std::move(*text));
    JsonPlace list(document);
    JsonPlace colliders = list.At(0).At("StaticColliders");
    Ground ground;
    auto number = [](const JsonPlace& place, size_t index) { return float(place.At(index).Number()); };
    for (size_t i = 0; i < colliders.Array().size(); ++i) {
        JsonPlace collider = colliders.At(i);
        const int layer = int(collider.At("Layer").Number());
        if (layer != Deck && layer != Above) continue;
        if (collider.Has("Points")) {
            std::vector<vec2> points;
            for (size_t k = 0; k < collider.At("Points").Array().size(); ++k) {
                JsonPlace point = collider.At("Points").At(k);
                points.emplace_back(number(point, 0), number(point, 1));
            }
            const float bottom = std::ranges::min(points, {}, &vec2::y).y;
            std::erase_if(points, [&](vec2 point) { return point.y == bottom; });
            std::ranges::sort(points, {}, [](vec2 point) { return std::abs(point.x); });
            if (points.size() >= 2) ground.ramps.push_back(std::move(points));
            continue;
        }
        JsonPlace position = collider.At("Position"), extents = collider.At("Extents");
        const float x = number(position, 0), half = number(extents, 0);
        const Platform platform{number(position, 1) + number(extents, 1), x - half, x + half};
        ground.platforms.insert(layer == Deck ? ground.platforms.begin() : ground.platforms.end(), platform);
    }
    if (ground.platforms.empty()) list.Fail("there is nothing to stand on");
    return ground;
}

float Chance(int n) {
    float s = std::sin(float(n) * 12.9898f) * 43758.5453f;
    return s - std::floor(s);
}
Part Block(int colour, vec3 at, vec3 half, float tint = 1, vec3 turn = vec3(0)) {
    return Box(0, colour, at, half, at.z < -2.5f || half.y < .06f ? 0 : .035f, turn).Tinted(tint);
}

// A row of blocks of uneven width and shade: cheap masonry and planks.
void Row(Parts& out, int colour, float left, float right, float top, float height, float z, float depth, float width,
    int seed, float spread = .07f) {
    int n = std::max(1, int(std::round((right - left) / width)));
    float x = left;
    float total = 0;
    std::vector<float> w;
    for (int i = 0; i < n; ++i) {
        w.push_back(.75f + .5f * Chance(seed + i));
        total += w.back();
    }
    for (int i = 0; i < n; ++i) {
        float step = w[size_t(i)] / total * (right - left);
        out.push_back(Block(colour, {x + step / 2, top - height / 2, z}, {step / 2 - .008f, height / 2, depth},
            1 + spread * (Chance(seed + i + 50) * 2 - 1)));
        x += step;
    }
}
void Leaves(Parts& out, vec3 at, float size, int seed) {
    for (int i = 0; i < 5; ++i) {
        Part p = Ball(0, i % 2 ? LeafLight : Leaf,
            at + vec3((Chance(seed + i) - .5f) * 2.2f, Chance(seed + i + 9) * .5f - .1f,
                     (Chance(seed + i + 20) - .5f) * .5f) *
                     size,
            vec3(.55f, .42f, .45f) * size * (.7f + .5f * Chance(seed + i + 30)))
                     .Segments(7, 4);
        out.push_back(p);
    }
}
void Column(Parts& out, vec3 foot, float height, float r, bool whole, int seed) {
    out.push_back(Block(Bright, foot + vec3(0, .12f, 0), {r * 1.55f, .12f, r * 1.55f}));
    int drums = int(height / .85f) + 1;
    float h = height / float(drums);
    for (int i = 0; i < drums; ++i) {
        float y = .24f + h * float(i), k = 1 - .05f * float(i);
        Part d = Loft(0, Stone, foot + vec3((Chance(seed + i) - .5f) * .05f, y, 0),
            {{{0, .01f, 0}, r * k * .93f, r * k * .93f}, {{0, .06f, 0}, r * k, r * k},
                {{0, h - .05f, 0}, r * k * .97f, r * k * .97f}, {{0, h, 0}, r * k * .9f, r * k * .9f}},
            {0, Chance(seed + i) * 40, !whole && i == drums - 1 ? 5.f : 0.f})
                     .Segments(12, 3);
        d.tint = .95f + .1f * Chance(seed + i + 5);
        out.push_back(d);
    }
    if (whole) {
        out.push_back(Block(Bright, foot + vec3(0, .30f + height, 0), {r * 1.35f, .09f, r * 1.35f}));
        out.push_back(Block(Bright, foot + vec3(0, .46f + height, 0), {r * 1.65f, .09f, r * 1.65f}));
    } else
        out.push_back(Loft(0, Dark, foot + vec3(0, .22f + height, 0),
            {{{0, 0, 0}, r * .85f, r * .85f}, {{.05f, .22f, 0}, r * .55f, r * .5f}, {{.1f, .34f, 0}, r * .1f, r * .1f}})
                .Segments(7, 3)
                .Dented(.14f));
}
Part HangingRock(vec3 top, float rx, float rz, float deep, int colour, float tilt = 0) {
    return Loft(0, colour, top,
        {{{tilt, -deep, 0}, .05f, .05f}, {{tilt * .8f, -deep * .72f, 0}, rx * .26f, rz * .32f},
            {{tilt * .5f, -deep * .42f, 0}, rx * .58f, rz * .62f}, {{tilt * .2f, -deep * .16f, 0}, rx * .88f, rz * .9f},
            {{0, 0, 0}, rx, rz}})
        .Segments(13, 5)
        .Dented(.22f * std::min(1.f, deep));
}
void Lantern(Parts& out, vec3 at, float s) {
    out.push_back(Loft(0, Lamp, at,
        {{{0, -.24f * s, 0}, .12f * s, .12f * s}, {{0, -.17f * s, 0}, .20f * s, .20f * s},
            {{0, 0, 0}, .235f * s, .235f * s}, {{0, .17f * s, 0}, .20f * s, .20f * s},
            {{0, .24f * s, 0}, .12f * s, .12f * s}})
            .Segments(10, 5));
    for (float y : {-.255f, .255f})
        out.push_back(Block(Lacquer, at + vec3(0, y * s, 0), {.125f * s, .035f * s, .125f * s}, .7f));
    out.push_back(
        Tube(0, Dark, at, {{{0, .28f * s, 0}, .014f, .014f}, {{0, .62f * s, 0}, .014f, .014f}}).Segments(5, 1));
    out.push_back(
        Loft(0, Trim, at, {{{0, -.50f * s, 0}, .035f * s, .035f * s}, {{0, -.28f * s, 0}, .02f * s, .02f * s}})
            .Segments(6, 1));
}

Arena MakeRuin(const Ground& ground) {
    Arena a{};
    a.name = "ruin";
    Parts& p = a.parts;
    const float end = ground.platforms[0].right, wide = end / 5.6f;
    // deck: paving, bright lip, golden line, carved frieze, rock below
    Row(p, Stone, .1f - end, end - .1f, 0, .30f, -.62f, .66f, 1.1f, 3);
    Row(p, Bright, -end, end, .0f, .30f, .70f, .66f, 1.2f, 40, .04f);
    p.push_back(Block(Trim, {0, -.36f, .60f}, {end - .18f, .055f, .70f}, 1));
    Row(p, Dark, .4f - end, end - .4f, -.40f, .46f, .0f, 1.18f, .85f, 90);
    const int stones = int((end - .8f) / .8f);
    for (int i = -stones; i <= stones; ++i) {
        const bool isPlain = (i + stones) % 2;
        p.push_back(Block(isPlain ? Stone : Trim, {.8f * float(i), -.63f, 1.17f},
            {isPlain ? .20f : .12f, isPlain ? .13f : .12f, .05f}, 1, {0, 0, isPlain ? 0.f : 45.f}));
    }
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
        Leaves(p, {mid + (i == 2 ? .9f : -.9f), q.height - .22f, .62f}, .26f, int(i) * 7);
    }
    // ivy and grass soften the lip but never cover the walking line
    for (int i = 0; i < int(end * 1.6f); ++i) {
        float x = .5f - end + 1.25f * float(i) + Chance(i) * .5f;
        if (Chance(i + 3) < .7f) {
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
    Row(p, Dark, -6.2f * wide, 6.2f * wide, -.25f, .5f, -3.6f, 1.0f, 1.5f, 120);
    p.push_back(HangingRock({0, -.7f, -3.6f}, 6.0f * wide, 1.0f, 2.2f * wide, RockDark));
    Column(p, behind(-5.2f, -.25f, -3.4f), 5.6f, .46f, true, 1);
    Column(p, behind(-3.5f, -.25f, -3.4f), 5.6f, .46f, true, 12);
    Column(p, behind(5.3f, -.25f, -3.4f), 4.6f, .46f, false, 23);
    Column(p, behind(3.7f, -.25f, -3.6f), 1.9f, .46f, false, 34);
    p.push_back(Block(Bright, behind(-4.5f, 6.2f, -3.4f), {2.2f, .26f, .65f}, 1, {0, 0, -1.5f}));
    p.push_back(Block(Stone, behind(-4.35f, 6.62f, -3.4f), {1.75f, .2f, .6f}, 1, {0, 0, -1.5f}));
    Leaves(p, behind(-3.2f, 5.9f, -2.8f), .5f, 77);
    Leaves(p, behind(5.3f, -.1f, -2.7f), .6f, 87);
    Leaves(p, behind(-5.9f, -.1f, -2.7f), .65f, 97);
    Leaves(p, behind(2.9f, -.15f, -2.8f), .45f, 107);
    a.wind[Leaf] = a.wind[LeafLight] = .035f;
    a.palette = {{{.93f, .84f, .72f, 0}, {1.f, .95f, .84f, 0}, {.72f, .62f, .60f, 0}, {.66f, .52f, .50f, 0},
        {.54f, .42f, .48f, 0}, {.30f, .62f, .34f, 0}, {.56f, .80f, .36f, 0}, {.98f, .72f, .26f, .5f},
        {.5f, .3f, .2f, 0}, {.8f, .2f, .2f, 0}, {1, .8f, .4f, 2}, {1, 1, 1, 0}}};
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

Arena MakeShrine(const Ground& ground) {
    Arena a{};
    a.name = "shrine";
    Parts& p = a.parts;
    const float end = ground.platforms[0].right, wide = end / 5.4f;
    for (int r = 0; r < 4; ++r) {
        Row(p, Wood, -end, end, 0, .18f, -1.08f + .66f * float(r), .325f, 1.9f, r * 31, .12f);
    }
    p.push_back(Block(Lacquer, {0, -.10f, 1.40f}, {end, .115f, .10f}, 1.1f));
    p.push_back(Block(Trim, {0, .0f, 1.41f}, {end, .028f, .11f}, 1));
    p.push_back(Block(Lacquer, {0, -.46f, 1.12f}, {end - .4f, .15f, .14f}, .78f));
    p.push_back(Block(Dark, {0, -.30f, 0}, {end - .3f, .14f, 1.15f}, 1));
    for (const std::vector<vec2>& ramp : ground.ramps) {  // the deck's ends sweep up like a roof
        const vec2 outer = ramp.back(), middle = (ramp.front() + outer) / 2.f;
        const float side = outer.x > 0 ? 1.f : -1.f;
        vec3 turn(0);
        for (size_t i = 1; i < ramp.size(); ++i) {
            const vec2 at = (ramp[i - 1] + ramp[i]) / 2.f, way = ramp[i] - ramp[i - 1];
            const float half = glm::length(way) / 2 + .02f;
            turn.z = glm::degrees(std::atan2(way.y * side, way.x * side));
            for (int r = 0; r < 4; ++r) {
                p.push_back(Block(Wood, {at.x, at.y - .09f, -1.08f + .66f * float(r)}, {half, .09f, .318f},
                    1 + .1f * (Chance(r + int(side) * 7) - .5f), turn));
            }
            p.push_back(Block(Lacquer, {at.x, at.y - .10f, 1.40f}, {half, .115f, .10f}, 1.1f, turn));
            p.push_back(Block(Trim, {at.x, at.y, 1.41f}, {half, .028f, .11f}, 1, turn));
            p.push_back(Block(Dark, {at.x, at.y - .32f, 0}, {half - .1f, .13f, 1.1f}, 1, turn));
        }
        p.push_back(Block(Lacquer, {outer.x, outer.y - .08f, 0}, {.13f, .17f, 1.5f}, 1.1f, turn));
        p.push_back(Block(Trim, {outer.x, outer.y - .06f, 1.50f}, {.16f, .19f, .05f}, 1, turn));
        p.push_back(
            Block(Lacquer, {middle.x - side * .3f, middle.y - 1.0f, .5f}, {.10f, .95f, .10f}, .6f, {0, 0, side * -38}));
        Lantern(p, vec3(outer.x - side * .35f, outer.y - .75f, 1.30f), .72f);
    }
    const int beams = int((end - .6f) / 1.2f);
    for (int i = -beams; i <= beams; ++i) {  // beam ends with golden caps
        float x = 1.2f * float(i);
        p.push_back(Block(Wood, {x, -.30f, .7f}, {.12f, .12f, .76f}, .8f));
        p.push_back(Block(Trim, {x, -.30f, 1.47f}, {.135f, .135f, .03f}));
        if ((i + beams) % 2) {
            p.push_back(Block(Lacquer, {x, -1.15f, .55f}, {.13f, .75f, .13f}, .66f));
            p.push_back(Block(Lacquer, {x - .42f, -.85f, .55f}, {.07f, .55f, .07f}, .55f, {0, 0, 42}));
            p.push_back(Block(Lacquer, {x + .42f, -.85f, .55f}, {.07f, .55f, .07f}, .55f, {0, 0, -42}));
        } else {
            Lantern(p, {x, -1.02f, 1.30f}, .72f);
        }
    }
    p.push_back(HangingRock({0, -1.5f, -.2f}, 4.9f * wide, 1.2f, 2.3f * wide, Rock, -.4f));
    p.push_back(HangingRock({-2.6f * wide, -1.6f, .4f}, 1.8f * wide, .8f, 2.0f * wide, RockDark));
    p.push_back(HangingRock({2.9f * wide, -1.6f, .4f}, 1.6f * wide, .8f, 1.7f * wide, RockDark));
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
        p.push_back(Loft(0, Lacquer, {s * 3.15f * wide, -.5f, -3.4f},
            {{{0, 0, 0}, .36f, .36f}, {{0, .5f, 0}, .34f, .34f}, {{-s * .26f, 5.0f, 0}, .27f, .27f}})
                .Segments(12, 3));
        p.push_back(Loft(0, Dark, {s * 3.15f * wide, -.5f, -3.4f},
            {{{0, 0, 0}, .45f, .45f}, {{0, .55f, 0}, .42f, .42f}, {{0, .62f, 0}, .36f, .36f}})
                .Segments(12, 3));
        Lantern(p, {s * 2.1f * wide, 3.4f, -3.1f}, 1.15f);
        // stone lamps at the ends of the deck
        vec3 l(s * (end - .6f), 0, -1.75f);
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
    beam(Lacquer, 4.35f, 3.55f * wide, .22f, 0, .95f);
    beam(Lacquer, 5.45f, 4.4f * wide, .30f, .5f, 1);
    beam(Dark, 5.83f, 4.75f * wide, .18f, .6f, 1);
    p.push_back(Block(Lacquer, {0, 4.9f, -3.4f}, {.24f, .42f, .16f}));
    p.push_back(Block(Trim, {0, 4.9f, -3.22f}, {.34f, .31f, .06f}));
    for (int i = 0; i < 7; ++i)
        p.push_back(Plate(0, Paper, {-1.5f + .5f * float(i), 4.02f - .10f * std::sin(float(i) / 6 * 3.14f), -3.1f},
            {{-.08f, 0}, {.08f, 0}, {.08f, -.16f}, {.13f, -.16f}, {.10f, -.38f}, {-.04f, -.38f}, {-.02f, -.18f},
                {-.08f, -.18f}},
            .02f));
    Row(p, Dark, -5.4f * wide, 5.4f * wide, -.35f, .4f, -3.3f, .8f, 1.3f, 60);
    p.push_back(HangingRock({0, -.7f, -3.4f}, 5.4f * wide, 1.0f, 2.3f * wide, RockDark));
    a.wind[Paper] = .05f;
    a.hasLightning = true;
    a.palette = {{{.46f, .44f, .60f, 0}, {.7f, .68f, .8f, 0}, {.30f, .29f, .46f, 0}, {.34f, .31f, .52f, 0},
        {.25f, .23f, .42f, 0}, {.2f, .4f, .4f, 0}, {.3f, .5f, .5f, 0}, {1.f, .74f, .30f, .6f}, {.74f, .48f, .36f, 0},
        {.86f, .20f, .24f, .2f}, {1.f, .66f, .26f, 2}, {.93f, .90f, .98f, 0}}};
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
    vec3 face = mix(vec3(1., .97, .86), vec3(.87, .86, .90), smoothstep(.46, .60, fbm(p * 7. + 3.))); c = mix(c, face, smoothstep(.140, .136, d));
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
}  // namespace

std::vector<Arena> MakeArenas(const std::filesystem::path& folder) {
    return {MakeRuin(ReadGround(folder / "ruin.json")), MakeShrine(ReadGround(folder / "shrine.json"))};
}

}  // namespace vorlan::art
