/*
 * Draws a mesh flat on the canvas, stretched so that its bounds fill the object's rectangle.
 * PartOf turns a point into its share of one area, and that share is then laid out in the other;
 * painting and both vertex transforms rest on this. Depth doesn't reach the painter as a
 * coordinate, so FarthestFirst turns it into the order of the triangles.
 */
#include "ui/spare/CanvasMesh.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

#include <algorithm>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(CanvasMesh, Graphic, (Mesh), ())

namespace {

struct Area {
    glm::vec2 low, size;
};

}  // namespace

// An area without width holds everything at its left.
static glm::vec2 PartOf(const Area& area, glm::vec2 point) {
    // The choice is made for each axis, so a flat axis yields 0 instead of the result of dividing
    // by zero.
    return glm::mix((point - area.low) / area.size, glm::vec2(0), glm::equal(area.size, glm::vec2(0)));
}

static Area BoundsOf(const Model& mesh) {
    glm::vec2 low(INFINITY), high(-INFINITY);
    for (const ModelVertex& vertex : mesh.vertices) {
        low = glm::min(low, glm::vec2(vertex.position));
        high = glm::max(high, glm::vec2(vertex.position));
    }
    // Without vertices low and high are still infinite and must not get into the sums.
    return mesh.vertices.empty() ? Area{{0, 0}, {0, 0}} : Area{low, high - low};
}

static Area AreaOf(const SceneObject& object) {
    const Rectangle* rectangle = object.GetRectangle();
    return rectangle ? Area{rectangle->Min(), rectangle->Size()} : Area{{0, 0}, {0, 0}};
}

glm::vec3 CanvasMesh::TransformVertex(glm::vec3 point) const {
    if (!Mesh) return point;
    const Area area = AreaOf(Object());
    // For bounds from 0 to 2 and a rectangle from -50 to 50, the coordinate 1 is a share of 0.5
    // and lands at 0.
    return Object().transform.ToWorld(glm::vec3(area.low + PartOf(BoundsOf(*Mesh), point) * area.size, 0));
}

glm::vec3 CanvasMesh::InverseTransformVertex(glm::vec3 point) const {
    if (!Mesh) return point;
    const Area bounds = BoundsOf(*Mesh);
    // The depth was lost on the way into the world, so the point comes back with z 0.
    return glm::vec3(bounds.low + PartOf(AreaOf(Object()), Object().transform.ToLocal(point)) * bounds.size, 0);
}

glm::vec4 CanvasMesh::ColourOf(size_t slot) const {
    const Material* material = slot < materials.size() ? materials[slot].get() : nullptr;
    // Opacity comes from "_Alpha"; the alpha of "_Color" is ignored. A slot without a material
    // takes the plain colour.
    return material ? colour * glm::vec4(glm::vec3(material->Colour("_Color")), material->Float("_Alpha")) : colour;
}

// What is nearer to the viewer covers the rest.
static std::vector<uint32_t> FarthestFirst(const Model& mesh) {
    std::vector<std::pair<float, size_t>> triangles;  // how near it is, and its first index
    for (size_t first = 0; first + 2 < mesh.indices.size(); first += 3) {
        float nearness = 0;
        // A smaller z is nearer. Triangles whose z add up to 6 and 3 get -6 and -3, so the first
        // is painted before the second; equal ones keep the mesh's order through their index.
        for (size_t i = first; i < first + 3; ++i) nearness -= mesh.vertices[mesh.indices[i]].position.z;
        triangles.emplace_back(nearness, first);
    }
    std::ranges::sort(triangles);
    std::vector<uint32_t> indices;
    for (const auto& [nearness, first] : triangles)
        for (size_t i = first; i < first + 3; ++i) indices.push_back(mesh.indices[i]);
    return indices;
}

void CanvasMesh::AddLook(Look& look) const {
    look.Add(colour, Mesh.Get());
    // The mixed colours are added too, so that a change in a material alters the look.
    for (size_t slot = 0; slot < materials.size(); ++slot) look.Add(ColourOf(slot));
}

void CanvasMesh::Paint(CanvasPainter& painter) const {
    if (!Mesh) return;
    const Area bounds = BoundsOf(*Mesh), area = AreaOf(Object());
    std::vector<PaintVertex> vertices;
    for (const ModelVertex& vertex : Mesh->vertices)
        vertices.push_back(
            {area.low + PartOf(bounds, vertex.position) * area.size, GlyphAtlas::White, ColourOf(vertex.slot)});
    painter.Triangles(painter.Glyphs().texture, vertices, FarthestFirst(*Mesh));
}

}  // namespace vorlan
