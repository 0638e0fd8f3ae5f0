#pragma once

#include "engine/objects/Component.h"

#include <glm/glm.hpp>

namespace vorlan {

// Tints an effect: all its materials that can be tinted, and its light. A model can be where one of its covers has a
// "_TintColor", as far as that is opaque.
class Colorizer : public Component {
public:
    glm::vec4 TintColor{0};

    static void ChangeColor(SceneObject& object, glm::vec4 colour);  // opacities stay

private:
    void OnFrame() override;

    glm::vec4 oldColor{0};
};

}  // namespace vorlan
