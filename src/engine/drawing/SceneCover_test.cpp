/*
 * Checks that a cover stretched over a canvas counts as closed, and that either a small shift or a
 * slightly faded group above it opens it again.
 */
#include "engine/drawing/SceneCover.h"

#include "engine/canvas/Canvas.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"

#include <gtest/gtest.h>

namespace vorlan {
namespace {

TEST(SceneCoverTest, IsClosedOnlyWhileNothingOfTheSceneShows) {
    Engine engine;
    SceneObject& canvas = NewObject("Canvas");
    canvas.AddComponent<Rectangle>();
    canvas.AddComponent<Canvas>();
    auto& group = canvas.AddComponent<CanvasGroup>();
    SceneObject& ground = NewObject("Ground", &canvas);
    auto& place = ground.AddComponent<Rectangle>();
    place.anchorMin = {0, 0};
    place.anchorMax = {1, 1};
    // With its anchors in the canvas's corners and nothing added to its size, the ground is just
    // as large as the canvas.
    place.sizeDelta = {0, 0};
    const auto& cover = ground.AddComponent<SceneCover>();
    engine.Step();
    EXPECT_TRUE(cover.IsClosed());
    // Uncovers a strip at the left, wider than the half pixel that IsClosed forgives. There is no
    // further Step, so the change has to count at once.
    place.anchoredPosition.x = 3;  // it slides in
    EXPECT_FALSE(cover.IsClosed());
    // Put back first, so that only the alpha can be what opens the cover next.
    place.anchoredPosition.x = 0;
    group.alpha = 0.9f;
    EXPECT_FALSE(cover.IsClosed());
}

}  // namespace
}  // namespace vorlan
