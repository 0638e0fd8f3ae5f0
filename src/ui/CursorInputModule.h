#pragma once

#include "engine/objects/Component.h"

#include <glm/glm.hpp>

namespace vorlan {

class Rectangle;

// A pointer that a controller moves over the screen, for menus that a selection can't reach. To everything else it is a
// mouse.
class CursorInputModule : public Component {
public:
    bool isVisible = false;
    Ref<Rectangle> cursor;
    float cursorSpeed = 500;  // units a second

private:
    void OnFrame() override;
    void SetPressed(bool value);

    glm::vec2 place{-1};  // in pixels; nowhere yet
    bool isPressed = false;
};

}  // namespace vorlan
