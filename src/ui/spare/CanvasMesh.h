#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/drawing/Model.h"

namespace vorlan {

// Any shape, stretched over its rectangle: a mesh as it looks from the front.
class CanvasMesh : public Graphic {
public:
    Ref<Model> Mesh;

    glm::vec3 TransformVertex(glm::vec3 point) const;         // from the mesh into the world
    glm::vec3 InverseTransformVertex(glm::vec3 point) const;  // and back

    void Paint(CanvasPainter& painter) const override;
    void AddLook(Look& look) const override { look.Add(colour, Mesh.Get()); }
};

}  // namespace vorlan
