#pragma once

#include "engine/objects/Component.h"

#include <glm/glm.hpp>

namespace vorlan {

class UIRotator : public Component {
public:
    float RotationSpeed = 0;  // degrees a second
    glm::vec3 direction{0, 0, 1};

private:
    void OnFrame() override;
};

// Turns as long as somebody has to wait.
class LoadingSpinner : public Component {
public:
    float rotateSpeed = 200;  // degrees a second
    bool clockwise = true;

private:
    void OnFrame() override;
};

}  // namespace vorlan
