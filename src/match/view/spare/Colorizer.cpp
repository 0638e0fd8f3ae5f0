/*
 * Passes a changed TintColor on to the materials and the light below its object. A colour equal to
 * the last one costs nothing, and as that starts at all zeros, an untouched TintColor leaves the
 * effect alone.
 */
#include "match/view/spare/Colorizer.h"

#include "engine/drawing/ModelRenderer.h"
#include "engine/drawing/SceneLight.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(Colorizer, Component, (TintColor), ())

void Colorizer::OnFrame() {
    if (TintColor == oldColor) return;
    ChangeColor(Object(), TintColor);
    oldColor = TintColor;
}

void Colorizer::ChangeColor(SceneObject& object, glm::vec4 colour) {
    constexpr const char* Tint = "_TintColor";
    for (auto* renderer : object.GetComponentsInChildren<ModelRenderer>(true)) {
        for (const auto& material : renderer->Materials()) {
            if (!material || !material->HasProperty(Tint)) continue;
            colour.a = material->Colour(Tint).a;
            material->SetColour(Tint, colour);
        }
    }
    // Takes the alpha of the last material tinted above, or the given one if there was none.
    if (auto* light = object.GetComponentInChildren<SceneLight>(true)) light->colour = colour;
}

}  // namespace vorlan
