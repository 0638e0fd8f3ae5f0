#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/SceneEvent.h"

#include <glm/glm.hpp>

namespace vorlan {

// Lets lightning strike behind the arena now and then, by the light on its object.
class Storm : public Component {
public:
    glm::vec2 pause{7, 16};  // seconds from one strike to the next, at least and at most
    SceneEvent<> onStrike;

private:
    void OnFrame() override;

    float next = 5;  // seconds until the next strike
    float age = 10;  // of the last one
};

}  // namespace vorlan
