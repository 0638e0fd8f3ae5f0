#pragma once

#include "base/Describe.h"
#include "engine/objects/Component.h"
#include "engine/objects/Layers.h"
#include "engine/pictures/Texture.h"

#include <glm/glm.hpp>

namespace vorlan {

// A texture that cameras draw into, for pictures of fighters in menus.
class RenderTexture : public Texture {
public:
    RenderTexture(int newWidth, int newHeight) { Resize(newWidth, newHeight); }
    void Resize(int newWidth, int newHeight) {
        width = newWidth;
        height = newHeight;
        ++revision;
    }
};

enum class CameraClear { Sky, Colour, Nothing };
VORLAN_DESCRIBE_ENUM(CameraClear, Sky, Colour, Nothing)

// Looks along its object's z. Cameras with a higher order draw over those with a lower one.
class Camera : public Component {
public:
    float fieldOfView = 25.5f;  // from bottom to top, in degrees
    float nearPlane = 1;
    float farPlane = 60;
    int order = 0;
    LayerMask layers;
    CameraClear clear = CameraClear::Sky;
    glm::vec4 background{0, 0, 0, 0};
    Ref<RenderTexture> target;  // the screen without one

    static Camera* Main();  // the first one that draws on the screen

    glm::vec2 PixelSize() const;
    glm::mat4 ToClip() const;
    float HeightInView(float distance) const;  // of the world, where it is so far away
    // x and y from the lower left corner, z the distance; behind the camera z is negative.
    glm::vec3 WorldToViewport(glm::vec3 point) const;  // 0..1
    glm::vec3 WorldToScreen(glm::vec3 point) const;    // in pixels
};

}  // namespace vorlan
