#pragma once

namespace vorlan {

// What the game is drawn on, in pixels. The window follows when these are set, and sets them when a player resizes it.
struct Screen {
    int width = 1280;
    int height = 720;
    bool isFullScreen = false;
};

}  // namespace vorlan
