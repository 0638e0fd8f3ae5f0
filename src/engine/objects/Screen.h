#pragma once

#include <glm/glm.hpp>

namespace vorlan {

// What the game is drawn on, in pixels. The window follows when these are set, and sets them when a player resizes it.
struct Screen {
    int width = 1280;
    int height = 720;
    bool isFullScreen = false;

    // What round corners and cameras take from its sides. Whoever knows the device, or plays one, sets it.
    struct Insets {
        int left = 0, bottom = 0, right = 0, top = 0;
    } insets;
    glm::vec2 ClearSize() const {  // without them
        return {width - insets.left - insets.right, height - insets.bottom - insets.top};
    }
};

}  // namespace vorlan
