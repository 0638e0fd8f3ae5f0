#pragma once

#include "engine/canvas/CanvasPainter.h"
#include "engine/objects/Component.h"
#include "engine/pictures/Sprite.h"

namespace vorlan {

// A sprite that stands in the scene, where its object is. A hundred of its pixels are one unit.
class SpriteRenderer : public Component {
public:
    Ref<Sprite> sprite;
    glm::vec4 colour{1};

    void Paint(CanvasPainter& painter) const;
};

}  // namespace vorlan
