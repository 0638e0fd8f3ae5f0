#pragma once

#include "base/Listeners.h"
#include "engine/objects/Component.h"

#include <glm/glm.hpp>

#include <optional>

namespace vorlan {

class Rectangle;

// A stick on the screen: a finger that touches its rectangle moves it until it lets go.
class TouchStick : public Component {
public:
    Ref<Rectangle> knob;  // follows the finger
    float range = 60;     // how far it goes, in units of the canvas

    glm::vec2 Value() const { return value; }  // each axis -1..1, at most 1 long
    Listeners<glm::vec2> PositionChanged;

private:
    void OnFrame() override;
    void OnDisable() override;
    void Move(glm::vec2 position);

    std::optional<int64_t> finger;
    glm::vec2 value{0};
};

}  // namespace vorlan
