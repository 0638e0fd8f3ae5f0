/*
 * Puts two views on one camera and closes them one after the other. The camera must go on for the
 * view that is left, and rest after the second.
 */
#include "ui/CameraView.h"

#include "engine/canvas/Image.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(CameraViewTest, CameraOfTwoScreensRestsOnlyWhenBothAreClosed) {
    Engine engine;
    auto& camera = NewObject("Camera").AddComponent<Camera>();
    SceneObject& canvas = NewObject("Canvas");
    canvas.AddComponent<Rectangle>();
    canvas.AddComponent<Canvas>();
    auto addScreen = [&](const char* name) -> SceneObject& {
        SceneObject& screen = NewObject(name, &canvas);
        screen.AddComponent<Rectangle>();
        screen.AddComponent<RawImage>();
        screen.AddComponent<CameraView>().camera = camera;
        return screen;
    };
    SceneObject &list = addScreen("List"), &page = addScreen("Page");
    engine.Step();
    list.SetActive(false);
    // Closing the list has switched the camera off. It takes this step for the page's view to
    // switch it on again and make its own texture the target.
    engine.Step();
    EXPECT_TRUE(camera.IsEnabled());
    EXPECT_EQ(page.GetComponent<RawImage>()->texture, camera.target);
    page.SetActive(false);
    engine.Step();
    EXPECT_FALSE(camera.IsEnabled());
}

}  // namespace
}  // namespace vorlan
