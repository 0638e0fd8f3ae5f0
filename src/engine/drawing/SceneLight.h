#pragma once

#include "engine/objects/Component.h"
#include "engine/pictures/Texture.h"

#include <glm/glm.hpp>

namespace vorlan {

class Camera;

// The light of a scene and what lies behind it. Directions point to where the light comes from.
class SceneLight : public Component {
public:
    glm::vec3 keyDirection{0.5f, 0.8f, -0.62f};
    glm::vec4 colour{1.06f, 1.01f, 0.93f, 1};
    float shadowStrength = 0.42f;
    glm::vec3 shade{0.60f, 0.58f, 0.80f};   // colours in the shade are multiplied by it
    glm::vec3 bounce{0.20f, 0.14f, 0.10f};  // from below
    glm::vec3 rimDirection{0.75f, 0.45f, 0.5f};
    glm::vec3 rimColour{1.0f, 0.90f, 0.66f};
    float rimStrength = 0.62f;
    bool hasFog = true;
    glm::vec3 fogColour{0.74f, 0.86f, 0.96f};
    float fogDensity = 0.26f;
    float warmth = 0.5f, contrast = 0.12f, vignette = 0.34f, saturation = 1.1f;
    Ref<Texture> sky;
    Ref<Texture> struckSky;  // takes its place while lightning strikes
    float lightning = 0;     // 0..1

    static SceneLight* Current();
    static SceneLight* For(const Camera& camera);  // beside it, or else the current one
};

}  // namespace vorlan
