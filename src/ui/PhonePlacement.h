#pragma once

#include "engine/objects/Component.h"

#include <glm/glm.hpp>

namespace vorlan {

// Has its object somewhere else on phones, where thumbs lie over the lower half of the screen.
class PhonePlacement : public Component {
public:
    glm::vec2 anchor{0.5f, 1};  // both anchors, and the pivot
    glm::vec3 anchoredPosition{0};

private:
    void OnCreate() override;
};

}  // namespace vorlan
