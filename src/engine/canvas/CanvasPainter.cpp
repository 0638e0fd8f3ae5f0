/*
 * Turns rectangles, outlines, closed lines and glyphs into the triangles of a CanvasPicture. Area,
 * Shape, Line and Glyph all end in Triangles, which brings their corners to the canvas, cuts them
 * at the edges of the pushed masks where needed, and lengthens the last batch or begins another.
 * Add gives each vertex its place in the world and its final colour. Place, opacity, shade, tint
 * and masks are state of the painter, so they must be set before a graphic paints, and masks are
 * popped in reverse order.
 */
#include "engine/canvas/CanvasPainter.h"

#include <glm/gtc/packing.hpp>

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace vorlan {

void CanvasPicture::Clear() {
    vertices.clear();
    indices.clear();
    batches.clear();
}

// Indices count from the first vertex of their own picture, so they move up by what is already
// here: after 4 vertices, the part's index 2 becomes 6. A batch may lengthen the last one because
// its indices follow directly upon it.
void CanvasPicture::Append(const CanvasPicture& part) {
    const auto firstVertex = uint32_t(vertices.size()), firstIndex = uint32_t(indices.size());
    vertices.insert(vertices.end(), part.vertices.begin(), part.vertices.end());
    for (uint32_t index : part.indices) indices.push_back(firstVertex + index);
    for (const Batch& batch : part.batches)
        if (!batches.empty() && batches.back().Continues(batch)) batches.back().indexCount += batch.indexCount;
        else
            batches.push_back(
                {batch.texture, firstIndex + batch.firstIndex, batch.indexCount, batch.isExact, batch.isGrey});
}

// `isInPixels` is taken from this first picture and stays, even after PaintInto has chosen
// another.
CanvasPainter::CanvasPainter(CanvasPicture& picture, GlyphAtlas& glyphs, glm::mat4 canvasToWorld, float scale)
    : picture(&picture), isInPixels(picture.isInPixels), glyphs(glyphs), canvasToWorld(canvasToWorld), scale(scale) {}

void CanvasPainter::Area(const Texture& texture, glm::vec4 corners, glm::vec4 uv, glm::vec4 colour) {
    const PaintVertex vertices[] = {
        {{corners.x, corners.y}, {uv.x, uv.w}, colour},
        {{corners.x, corners.w}, {uv.x, uv.y}, colour},
        {{corners.z, corners.w}, {uv.z, uv.y}, colour},
        {{corners.z, corners.y}, {uv.z, uv.w}, colour},
    };
    static constexpr uint32_t Indices[] = {0, 1, 2, 0, 2, 3};
    Triangles(texture, vertices, Indices);
}

// Each way is at right angles to the line between a point's two neighbours, and turned if it leads
// towards the centre, so the outline may run either way round. At the corner (0, 0) of a square of
// 10 that line is (10, -10), which gives about (-0.71, -0.71). It stays zero if the neighbours
// coincide.
std::vector<glm::vec2> CanvasPainter::Outwards(std::span<const glm::vec2> outline) const {
    const size_t count = outline.size();
    glm::vec2 centre(0);
    for (glm::vec2 point : outline) centre += point / float(count);
    std::vector<glm::vec2> ways;
    for (size_t i = 0; i < count; ++i) {
        glm::vec2 along = outline[(i + 1) % count] - outline[(i + count - 1) % count];
        glm::vec2 way(along.y, -along.x);
        if (glm::dot(way, outline[i] - centre) < 0) way = -way;
        float length = glm::length(way);
        ways.push_back(length > 0 ? way / length : way);
    }
    return ways;
}

// Each point yields a solid vertex at 2i and a faded one at 2i + 1. A fan from vertex 0 fills the
// inside, and two triangles a side make the rim, so a square takes 8 vertices and 2 + 8 triangles.
// The outline must not be empty, since its lowest point is read.
void CanvasPainter::Shape(std::span<const glm::vec2> outline, glm::vec4 top, glm::vec4 bottom) {
    auto [lowest, highest] =
        std::minmax_element(outline.begin(), outline.end(), [](auto a, auto b) { return a.y < b.y; });
    const float low = lowest->y, height = std::max(highest->y - low, 1e-6f);
    const std::vector<glm::vec2> outwards = Outwards(outline);
    const auto count = uint32_t(outline.size());
    std::vector<PaintVertex> vertices;
    std::vector<uint32_t> indices;
    for (uint32_t i = 0; i < count; ++i) {
        // Half a pixel inside the outline it is solid, half a pixel outside it has faded away.
        glm::vec2 halfPixel = outwards[i] * 0.5f / scale;
        glm::vec4 colour = glm::mix(bottom, top, (outline[i].y - low) / height);
        vertices.push_back({outline[i] - halfPixel, GlyphAtlas::White, colour});
        vertices.push_back({outline[i] + halfPixel, GlyphAtlas::White, glm::vec4(glm::vec3(colour), 0)});
        uint32_t a = 2 * i, b = 2 * ((i + 1) % count);
        if (i > 1) indices.insert(indices.end(), {0u, a - 2, a});
        indices.insert(indices.end(), {a, a + 1, b, b, a + 1, b + 1});
    }
    Triangles(glyphs.texture, vertices, indices);
}

// Four rings of vertices lie one inside the other: faded, solid, solid, faded. With a scale of 2
// and a thickness of 3 they are 0.25, -0.25, -2.75 and -3.25 units outwards from the path.
void CanvasPainter::Line(std::span<const glm::vec2> path, float thickness, glm::vec4 colour) {
    const std::vector<glm::vec2> outwards = Outwards(path);
    const glm::vec4 faded(glm::vec3(colour), 0);
    const auto count = uint32_t(path.size());
    std::vector<PaintVertex> vertices;
    std::vector<uint32_t> indices;
    for (uint32_t i = 0; i < count; ++i) {
        const float pixel = 1 / scale;
        const std::pair<float, glm::vec4> rings[] = {
            {pixel / 2, faded}, {-pixel / 2, colour}, {pixel / 2 - thickness, colour}, {-pixel / 2 - thickness, faded}};
        for (auto [distance, tint] : rings)
            vertices.push_back({path[i] + outwards[i] * distance, GlyphAtlas::White, tint});
        for (uint32_t ring = 0; ring < 3; ++ring) {
            uint32_t a = 4 * i + ring, b = 4 * ((i + 1) % count) + ring;
            indices.insert(indices.end(), {a, a + 1, b, b, a + 1, b + 1});
        }
    }
    Triangles(glyphs.texture, vertices, indices);
}

// `pen` and sizes are in pixels of the screen.
void CanvasPainter::Glyph(
    const Font& font, const ShapedGlyph& shaped, glm::vec2 pen, int pixels, int outline, glm::vec4 ink) {
    const GlyphAtlas::Glyph& glyph = glyphs.Find(font, shaped, pixels, outline);
    if (glyph.size.x <= 0) return;
    const glm::vec2 upperLeft = (pen + glyph.offset) / scale, size = glyph.size / scale;
    Area(glyphs.texture, {upperLeft.x, upperLeft.y - size.y, upperLeft.x + size.x, upperLeft.y}, glyph.area, ink);
}

uint32_t CanvasPainter::Add(const Corner& corner) {
    const glm::vec4 colour = corner.colour * tint * glm::vec4(shade, opacity);
    glm::vec3 position(canvasToWorld * glm::vec4(corner.position, 1));
    picture->vertices.push_back({position, corner.uv, glm::packUnorm4x8(glm::clamp(colour, 0.0f, 1.0f))});
    return uint32_t(picture->vertices.size() - 1);
}

void CanvasPainter::Triangles(
    const Texture& texture, std::span<const PaintVertex> vertices, std::span<const uint32_t> indices) {
    if (opacity <= 0) return;
    corners.clear();
    bool isCut = false;
    for (const PaintVertex& vertex : vertices) {
        corners.push_back({glm::vec3(toCanvas * glm::vec4(vertex.position, 0, 1)), vertex.uv, vertex.colour});
        // A single corner outside an edge or within its soft rim sends all these triangles through
        // AddClipped; otherwise they keep sharing their vertices.
        for (const Edge& edge : edges) isCut |= edge.Depth(corners.back().position) < edge.softness;
    }

    auto first = uint32_t(picture->indices.size());
    if (isCut) {
        for (size_t i = 0; i + 2 < indices.size(); i += 3)
            AddClipped({corners[indices[i]], corners[indices[i + 1]], corners[indices[i + 2]]});
    } else {
        auto base = uint32_t(picture->vertices.size());
        for (const Corner& corner : corners) Add(corner);
        for (uint32_t index : indices) picture->indices.push_back(base + index);
    }
    auto count = uint32_t(picture->indices.size()) - first;
    if (count == 0) return;
    const bool isExact = isInPixels && &texture == &glyphs.texture && IsUpright();
    const CanvasPicture::Batch batch{&texture, first, count, isExact, isGrey};
    if (!picture->batches.empty() && picture->batches.back().Continues(batch))
        picture->batches.back().indexCount += count;
    else picture->batches.push_back(batch);
}

// What of it lies so deep behind the edge.
CanvasPainter::Polygon CanvasPainter::Between(const Polygon& shape, const Edge& edge, float from, float to) {
    Polygon rest = shape;
    // The first pass keeps what is at least `from` deep, the second, with the sign turned, what is
    // at most `to`. Where a side crosses the border a corner is put in: depths of 3 and -1 give a
    // part of 0.75. As the signs differ there, the divisor can't be zero.
    for (const auto& [side, border] : {std::pair(1.0f, from), {-1.0f, to}}) {
        const Polygon whole = std::exchange(rest, {});
        for (size_t i = 0; i < whole.size(); ++i) {
            const Corner &a = whole[i], &b = whole[(i + 1) % whole.size()];
            const float depthA = side * (edge.Depth(a.position) - border);
            const float depthB = side * (edge.Depth(b.position) - border);
            if (depthA >= 0) rest.push_back(a);
            if ((depthA < 0) == (depthB < 0)) continue;
            const float part = depthA / (depthA - depthB);
            rest.push_back({glm::mix(a.position, b.position, part), glm::mix(a.uv, b.uv, part),
                glm::mix(a.colour, b.colour, part)});
        }
    }
    return rest;
}

void CanvasPainter::AddClipped(Polygon triangle) {
    std::vector<Polygon> shapes{std::move(triangle)};
    // Each edge divides each shape into its solid inside and, if the edge is soft, a rim that
    // fades. In the rim opacity is multiplied by 0 at a depth of -softness, by 0.5 on the edge
    // itself and by 1 at softness.
    for (const Edge& edge : edges) {
        constexpr float Infinite = std::numeric_limits<float>::max();
        for (const Polygon& shape : std::exchange(shapes, {})) {
            shapes.push_back(Between(shape, edge, edge.softness, Infinite));
            if (edge.softness == 0) continue;
            Polygon& rim = shapes.emplace_back(Between(shape, edge, -edge.softness, edge.softness));
            for (Corner& corner : rim)
                corner.colour.a *= std::clamp(0.5f + edge.Depth(corner.position) / (2 * edge.softness), 0.0f, 1.0f);
        }
        // An empty shape would fail at `shape[0]` below.
        std::erase_if(shapes, [](const Polygon& shape) { return shape.size() < 3; });
    }
    for (const Polygon& shape : shapes) {
        const uint32_t first = Add(shape[0]);
        for (size_t i = 1; i < shape.size(); ++i) Add(shape[i]);
        for (uint32_t i = 2; i < shape.size(); ++i)
            picture->indices.insert(picture->indices.end(), {first, first + i - 1, first + i});
    }
}

// The outline is brought to the canvas at once, so later changes of `toCanvas` don't move the
// mask. From (0, 0) to (10, 0) the inward way is (0, 1); an outline that runs with the clock would
// keep the outside instead. Edges of nested masks add up, so only what lies within all of them is
// seen.
void CanvasPainter::PushMask(std::span<const glm::vec2> outline) {
    masks.push_back(edges.size());
    for (size_t i = 0; i < outline.size(); ++i) {
        glm::vec2 a(toCanvas * glm::vec4(outline[i], 0, 1));
        glm::vec2 b(toCanvas * glm::vec4(outline[(i + 1) % outline.size()], 0, 1));
        glm::vec2 inward(a.y - b.y, b.x - a.x);
        if (const float length = glm::length(inward); length > 0) inward /= length;
        // Upright and level edges cut sharply; others fade over one pixel, half of it on each
        // side.
        const bool isSlanted = std::min(std::abs(inward.x), std::abs(inward.y)) > 0.01f;
        edges.push_back({inward, glm::dot(inward, a), isSlanted ? 0.5f / scale : 0});
    }
}

// True only if all four corners lie behind one and the same edge by more than `around`. An area
// beyond a corner of the mask may therefore count as visible.
bool CanvasPainter::IsHidden(glm::vec4 area, float around) const {
    const glm::vec2 places[] = {{area.x, area.y}, {area.x, area.w}, {area.z, area.w}, {area.z, area.y}};
    glm::vec2 onCanvas[4];
    for (int i = 0; i < 4; ++i) onCanvas[i] = toCanvas * glm::vec4(places[i], 0, 1);
    return std::ranges::any_of(edges, [&](const Edge& edge) {
        return std::ranges::all_of(onCanvas, [&](glm::vec2 place) { return edge.Depth(place) < -around; });
    });
}

Look CanvasPainter::Surroundings() const {
    Look look;
    look.Add(toCanvas, canvasToWorld, scale, opacity, shade, isInPixels, glyphs.Generation());
    // Softness is left out because it follows from `inward` and the scale, which are both in.
    for (const Edge& edge : edges) look.Add(edge.inward, edge.distance);
    return look;
}

// Needs a mask pushed before; what it kept is the number of edges that were there without it.
void CanvasPainter::PopMask() {
    edges.resize(masks.back());
    masks.pop_back();
}

}  // namespace vorlan
