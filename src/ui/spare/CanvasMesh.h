#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Model.h"

#include <memory>
#include <vector>

namespace vorlan {

// Any shape, stretched over its rectangle: a mesh as it looks from the front.
class CanvasMesh : public Graphic {
public:
    Ref<Model> Mesh;
    std::vector<std::shared_ptr<Material>> materials;  // by the mesh's slots; without them all of it has one colour

    glm::vec3 TransformVertex(glm::vec3 point) const;         // from the mesh into the world
    glm::vec3 InverseTransformVertex(glm::vec3 point) const;  // and back

    void Paint(CanvasPainter& painter) const override;
    void AddLook(Look& look) const override;

private:
    glm::vec4 ColourOf(size_t slot) const;
};

}  // namespace vorlan
