/*
 * Builds a small scene with a camera and a picture and checks that both share one texture, which
 * follows the screen when its sides are swapped.
 */
#include "match/view/spare/CameraRenderTexture.h"

#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(CameraRenderTextureTest, HasTheSizeOfTheScreenAlsoAfterThatWasTurned) {
    Engine engine;
    engine.ReplaceScene(
        ReadObjectTree(ParseJson("test", R"({"components": [{"type": "ScreenResolutionManager"}], "children": [
        {"name": "Camera", "components": [{"type": "Camera"}]},
        {"name": "Picture", "components": [{"type": "Rectangle"}, {"type": "RawImage"},
            {"type": "CameraRenderTexture", "sourceCamera": "Camera", "targetImage": "Picture"}]}]})")));
    engine.Step();
    // A reference to the image's own field, so after the resize it gives the new texture and not
    // the first one.
    const Ref<Texture>& picture = FindFirst<RawImage>()->texture;
    EXPECT_EQ(FindFirst<Camera>()->target.Get(), picture.Get());
    EXPECT_EQ(picture->width, 1280);
    std::swap(engine.screen.width, engine.screen.height);
    engine.Step();
    EXPECT_EQ(picture->width, 720);
    EXPECT_EQ(picture->height, 1280);
}

}  // namespace
}  // namespace vorlan
