/*
 * Picks the light for a camera: one on the camera's own object, or else the first running one that
 * belongs to no camera. Either search may end with null, for which Renderer::Draw has its
 * daylight.
 */
#include "engine/drawing/SceneLight.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

namespace vorlan {

// Of the public fields only lightning isn't named here.
VORLAN_COMPONENT(SceneLight, Component,
    (keyDirection, colour, shadowStrength, shade, bounce, rimDirection, rimColour, rimStrength, hasFog, fogColour,
        fogDensity, warmth, contrast, vignette, saturation, sky, struckSky),
    ())

// Those beside a camera are for that one alone.
SceneLight* SceneLight::Current() {
    // Where several would do, the first in the engine's list wins, so their order matters.
    for (SceneLight* light : Engine::Current().Running<SceneLight>())
        if (!light->Object().GetComponent<Camera>()) return light;
    return nullptr;
}

SceneLight* SceneLight::For(const Camera& camera) {
    auto* own = camera.Object().GetComponent<SceneLight>();
    return own ? own : Current();
}

}  // namespace vorlan
