/*
 * Compares the screen's size with that of the frame before and calls OnScreenSizeChange when width
 * or height differs.
 */
#include "match/view/spare/ScreenResolutionManager.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

#include <utility>

namespace vorlan {

VORLAN_COMPONENT(ScreenResolutionManager, Component, (), ())

static glm::ivec2 ScreenSize() { return {Engine::Current().screen.width, Engine::Current().screen.height}; }

void ScreenResolutionManager::OnCreate() {
    instance = this;
    // Taken here so that the first frame doesn't report a change from 0 by 0.
    lastScreenSize = ScreenSize();
}

void ScreenResolutionManager::OnFrame() {
    const glm::ivec2 size = ScreenSize();
    if (std::exchange(lastScreenSize, size) != size) OnScreenSizeChange(size.x, size.y);
}

}  // namespace vorlan
