#include "engine/drawing/SceneLight.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

namespace vorlan {

VORLAN_COMPONENT(SceneLight, Component,
    (keyDirection, colour, shadowStrength, shade, bounce, rimDirection, rimColour, rimStrength, hasFog, fogColour,
        fogDensity, warmth, contrast, vignette, saturation, sky, struckSky),
    ())

SceneLight* SceneLight::Current() {
    const std::vector<SceneLight*> lights = Engine::Current().Running<SceneLight>();
    return lights.empty() ? nullptr : lights.front();
}

SceneLight* SceneLight::For(const Camera& camera) {
    for (SceneLight* light : Engine::Current().Running<SceneLight>())
        if (light->Object().layer == camera.Object().layer) return light;
    return Current();
}

}  // namespace vorlan
