/*
 * Tints an effect with one model and one light and checks what becomes of colour and opacity.
 */
#include "match/view/spare/Colorizer.h"

#include "engine/drawing/ModelRenderer.h"
#include "engine/drawing/SceneLight.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(ColorizerTest, ColoursTheModelsAndTheLightOfAnEffect) {
    Engine engine;
    auto paint = std::make_unique<Material>();
    paint->floats = {{"_Alpha", 0.0f}};
    // Half opaque, while the tint in the scene is fully so; that shows which of the two alphas
    // survives.
    paint->colours = {{"_TintColor", {1, 1, 1, 0.5f}}};
    engine.assets.Add("effects/Paint", std::move(paint));
    engine.assets.Add("effects/Ball", std::make_unique<Model>());
    engine.ReplaceScene(ReadObjectTree(ParseJson("test", R"({"children": [{"name": "Effect",
        "components": [{"type": "Colorizer", "TintColor": [1, 0, 0, 1]}], "children": [
            {"name": "Ball", "components": [{"type": "ModelRenderer", "model": "effects/Ball", "covers": ["effects/Paint"]}]},
            {"name": "Glow", "components": [{"type": "SceneLight"}]}]}]})")));
    // One frame is enough, because the red tint differs from the zeros that Colorizer starts with.
    engine.Step();
    const SceneObject& effect = engine.ActiveScene().Child(0);
    EXPECT_EQ(effect.Find("Ball")->GetComponent<ModelRenderer>()->Cover(), glm::vec4(1, 0, 0, 0.5f));
    // The light has 0.5 too, since ChangeColor hands it the colour with the alpha of the paint.
    EXPECT_EQ(effect.Find("Glow")->GetComponent<SceneLight>()->colour, glm::vec4(1, 0, 0, 0.5f));
}

}  // namespace
}  // namespace vorlan
