/*
 * Reads from a collider file what fighters can stand on, and holds the building pieces the arenas
 * share. ReadGround turns boxes into platforms and polygons into ramps, in an order the arenas
 * rely on. The pieces append parts to a list or return one, and take their unevenness from Chance,
 * so the same seeds give the same arena each time.
 */
#include "programs/art/ArenaParts.h"

#include "base/Files.h"
#include "base/Json.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace vorlan::art::arenas {

// Takes the first entry of the list in the file and its colliders on two layers. Throws if the
// file can't be read.
Ground ReadGround(const std::filesystem::path& file) {
    constexpr int Deck = 8, Above = 10;  // layers
    auto text = ReadTextFile(file);
    if (!text) throw std::runtime_error("there is no " + file.string());
    JsonDocument document = ParseJson(file.filename().string(), std::move(*text));
    JsonPlace list(document), arena = list.At(0), colliders = arena.At("StaticColliders");
    Ground ground;
    auto number = [](const JsonPlace& place, size_t index) { return float(place.At(index).Number()); };
    for (size_t i = 0; i < colliders.Array().size(); ++i) {
        JsonPlace collider = colliders.At(i);
        const int layer = int(collider.At("Layer").Number());
        if (layer != Deck && layer != Above) continue;
        if (collider.Has("Points")) {
            std::vector<vec2> points;
            JsonPlace corners = collider.At("Points");
            for (size_t k = 0; k < corners.Array().size(); ++k) {
                JsonPlace point = corners.At(k);
                points.emplace_back(number(point, 0), number(point, 1));
            }
            // Keeps only the upper edge of the polygon: all corners at the lowest height go. The
            // exact comparison works because bottom is copied from one of them. Corners (6, 0),
            // (8, .7), (8, -1), (6, -1) leave (6, 0) and (8, .7). At least one corner is needed.
            const float bottom = std::ranges::min(points, {}, &vec2::y).y;
            std::erase_if(points, [&](vec2 point) { return point.y == bottom; });
            // Sorting by distance from the middle puts the inner corner first on either side,
            // which MakeShrine needs for front and back.
            std::ranges::sort(points, {}, [](vec2 point) { return std::abs(point.x); });
            // A single corner gives no stretch to walk on.
            if (points.size() >= 2) ground.ramps.push_back(std::move(points));
            continue;
        }
        JsonPlace position = collider.At("Position"), extents = collider.At("Extents");
        const float x = number(position, 0), half = number(extents, 0);
        // Extents are half sizes: a box at (0, -1) with extents (6, 1) has its top at 0 and runs
        // from -6 to 6.
        const Platform platform{number(position, 1) + number(extents, 1), x - half, x + half};
        // The deck goes to the front wherever it stands in the file, as the arenas take
        // platforms[0] for it and start their loops over the others at 1.
        ground.platforms.insert(layer == Deck ? ground.platforms.begin() : ground.platforms.end(), platform);
    }
    if (ground.platforms.empty()) list.Fail("there is nothing to stand on");
    return ground;
}

float Chance(int n) {
    float s = std::sin(float(n) * 12.9898f) * 43758.5453f;
    // floor and not a cast, so negative values also land in 0 to 1: -2.3 gives .7.
    return s - std::floor(s);
}
Part Block(int colour, vec3 at, vec3 half, float tint, vec3 turn) {
    // Blocks far behind or under .06 in half height get 0 in place of .035, which would take up
    // most of so thin a block.
    return Box(0, colour, at, half, at.z < -2.5f || half.y < .06f ? 0 : .035f, turn).Tinted(tint);
}

// height is the full height below top, but depth is half the depth, as it goes to Block unchanged.
void Row(Parts& out, int colour, float left, float right, float top, float height, float z, float depth, float width,
    int seed, float spread) {
    // At least one block, so a short span isn't left empty and total can't be 0.
    int n = std::max(1, int(std::round((right - left) / width)));
    float x = left;
    float total = 0;
    std::vector<float> w;
    for (int i = 0; i < n; ++i) {
        w.push_back(.75f + .5f * Chance(seed + i));
        total += w.back();
    }
    for (int i = 0; i < n; ++i) {
        // The weights, .75 to 1.25, are scaled to fill left to right exactly. Each block is then
        // cut by .008 on both sides, which leaves a joint of .016.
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
    // Keeps each drum below .85: a height of 5.6 gives 7 drums of .8. Each is 5 percent of r
    // thinner than the one below, so k would reach 0 at the 21st.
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
    // The drums end at .24 + height. A whole column gets two slabs up to height + .55, a broken
    // one a dented stump that starts .02 inside the last, tilted drum.
    if (whole) {
        out.push_back(Block(Bright, foot + vec3(0, .30f + height, 0), {r * 1.35f, .09f, r * 1.35f}));
        out.push_back(Block(Bright, foot + vec3(0, .46f + height, 0), {r * 1.65f, .09f, r * 1.65f}));
    } else
        out.push_back(Loft(0, Dark, foot + vec3(0, .22f + height, 0),
            {{{0, 0, 0}, r * .85f, r * .85f}, {{.05f, .22f, 0}, r * .55f, r * .5f}, {{.1f, .34f, 0}, r * .1f, r * .1f}})
                .Segments(7, 3)
                .Dented(.14f));
}
// The tilt moves the tip sideways and fades to nothing at the top, so the rock stays joined where
// it hangs. Rocks less than 1 deep get smaller dents.
Part HangingRock(vec3 top, float rx, float rz, float deep, int colour, float tilt) {
    return Loft(0, colour, top,
        {{{tilt, -deep, 0}, .05f, .05f}, {{tilt * .8f, -deep * .72f, 0}, rx * .26f, rz * .32f},
            {{tilt * .5f, -deep * .42f, 0}, rx * .58f, rz * .62f}, {{tilt * .2f, -deep * .16f, 0}, rx * .88f, rz * .9f},
            {{0, 0, 0}, rx, rz}})
        .Segments(13, 5)
        .Dented(.22f * std::min(1.f, deep));
}
// at is the middle of the body; the cord ends .62 s above it and the tassel .50 s below. The
// cord's thickness doesn't grow with s.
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

}  // namespace vorlan::art::arenas
