#pragma once

#include "engine/canvas/GlyphAtlas.h"
#include "engine/canvas/Look.h"

#include <glm/glm.hpp>

#include <cstdint>
#include <span>
#include <vector>

namespace vorlan {

// What the renderer draws of a canvas: triangles in the order in which they cover each other, blended by opacity, their
// colour multiplied by that of the texture.
struct CanvasPicture {
    struct Vertex {
        glm::vec3 position;  // in the world; for a canvas on the screen in pixels from its lower left corner
        glm::vec2 uv;        // from the texture's upper left corner, 0..1
        uint32_t colour;     // a byte each, red lowest
    };
    struct Batch {
        const Texture* texture;
        uint32_t firstIndex;
        uint32_t indexCount;
        bool isExact;  // each pixel of the texture covers one of the screen, as in upright text
        bool isGrey;

        bool Continues(const Batch& next) const {
            return texture == next.texture && isExact == next.isExact && isGrey == next.isGrey;
        }
    };
    bool isInPixels = false;  // its positions are
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Batch> batches;
    uint64_t look = 0;  // another one whenever it has changed

    void Clear();
    void Append(const CanvasPicture& part);
};

struct PaintVertex {
    glm::vec2 position;  // on the plane of the graphic, from its pivot
    glm::vec2 uv;
    glm::vec4 colour;
};

// Graphics paint themselves with it. It carries what they inherit from the objects above: place, opacity, shade and masks.
class CanvasPainter {
public:
    CanvasPainter(CanvasPicture& picture, GlyphAtlas& glyphs, glm::mat4 canvasToWorld, float scale);

    // Corners as min x, min y, max x, max y; `uv` as left, top, right, bottom.
    void Area(const Texture& texture, glm::vec4 corners, glm::vec4 uv, glm::vec4 colour);
    // A convex shape of one colour, or running from one to another between its highest and its lowest point, with
    // smooth edges.
    void Shape(std::span<const glm::vec2> outline, glm::vec4 top, glm::vec4 bottom);
    void Line(std::span<const glm::vec2> closedPath, float thickness, glm::vec4 colour);  // inside the path
    void Glyph(const Font& font, const ShapedGlyph& glyph, glm::vec2 pen, int pixels, int outline, glm::vec4 ink);
    void Triangles(const Texture& texture, std::span<const PaintVertex> vertices, std::span<const uint32_t> indices);

    // What is painted from now on belongs to another picture.
    void PaintInto(CanvasPicture& other) { picture = &other; }

    GlyphAtlas& Glyphs() { return glyphs; }
    float Scale() const { return scale; }  // pixels of the screen in one unit of the canvas

    glm::mat4 toCanvas{1};    // from the plane of the current graphic
    bool IsUpright() const {  // and as large as it was made
        return toCanvas[0] == glm::vec4(1, 0, 0, 0) && toCanvas[1] == glm::vec4(0, 1, 0, 0);
    }
    float opacity = 1;
    glm::vec3 shade{1};
    glm::vec4 tint{1};
    bool isGrey = false;
    void PushMask(std::span<const glm::vec2> outline);  // convex, against the clock, on the current graphic's plane
    void PopMask();
    bool HasMask() const { return !masks.empty(); }
    // Whether the masks hide an area of the current plane with so much around it. Corners as for Area.
    bool IsHidden(glm::vec4 corners, float around) const;
    Look Surroundings() const;  // all that a graphic inherits

private:
    struct Edge {
        glm::vec2 inward;
        float distance;
        float softness;  // so far in and out a slanted one fades, or it would look ragged
        float Depth(glm::vec2 point) const { return glm::dot(inward, point) - distance; }
    };
    struct Corner {
        glm::vec3 position;
        glm::vec2 uv;
        glm::vec4 colour;
    };
    using Polygon = std::vector<Corner>;  // convex
    static Polygon Between(const Polygon& shape, const Edge& edge, float from, float to);
    std::vector<glm::vec2> Outwards(std::span<const glm::vec2> outline) const;  // one unit long, for each point
    uint32_t Add(const Corner& corner);
    void AddClipped(Polygon triangle);

    CanvasPicture* picture;
    const bool isInPixels;
    GlyphAtlas& glyphs;
    glm::mat4 canvasToWorld;
    float scale;
    std::vector<Edge> edges;  // of all masks around the current graphic
    std::vector<size_t> masks;
    std::vector<Corner> corners;
};

}  // namespace vorlan
