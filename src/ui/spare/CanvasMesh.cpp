#include "ui/spare/CanvasMesh.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

VORLAN_COMPONENT(CanvasMesh, Graphic, (Mesh), ())

namespace {

struct Area {
    glm::vec2 low, size;
};

}  // namespace

// An area without width holds everything at its left.
static glm::vec2 PartOf(const Area& area, glm::vec2 point) {
    return glm::mix((point - area.low) / area.size, glm::vec2(0), glm::equal(area.size, glm::vec2(0)));
}

static Area BoundsOf(const Model& mesh) {
    glm::vec2 low(INFINITY), high(-INFINITY);
    for (const ModelVertex& vertex : mesh.vertices) {
        low = glm::min(low, glm::vec2(vertex.position));
        high = glm::max(high, glm::vec2(vertex.position));
    }
    return mesh.vertices.empty() ? Area{{0, 0}, {0, 0}} : Area{low, high - low};
}

static Area AreaOf(const SceneObject& object) {
    const Rectangle* rectangle = object.GetRectangle();
    return rectangle ? Area{rectangle->Min(), rectangle->Size()} : Area{{0, 0}, {0, 0}};
}

glm::vec3 CanvasMesh::TransformVertex(glm::vec3 point) const {
    if (!Mesh) return point;
    const Area area = AreaOf(Object());
    return Object().transform.ToWorld(glm::vec3(area.low + PartOf(BoundsOf(*Mesh), point) * area.size, 0));
}

glm::vec3 CanvasMesh::InverseTransformVertex(glm::vec3 point) const {
    if (!Mesh) return point;
    const Area bounds = BoundsOf(*Mesh);
    return glm::vec3(bounds.low + PartOf(AreaOf(Object()), Object().transform.ToLocal(point)) * bounds.size, 0);
}

void CanvasMesh::Paint(CanvasPainter& painter) const {
    if (!Mesh) return;
    const Area bounds = BoundsOf(*Mesh), area = AreaOf(Object());
    std::vector<PaintVertex> vertices;
    for (const ModelVertex& vertex : Mesh->vertices)
        vertices.push_back({area.low + PartOf(bounds, vertex.position) * area.size, GlyphAtlas::White, colour});
    painter.Triangles(painter.Glyphs().texture, vertices, Mesh->indices);
}

}  // namespace vorlan
