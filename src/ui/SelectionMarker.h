#pragma once

#include "engine/controls/Selectable.h"

namespace vorlan {

class Rectangle;

// The player's triangle, as over his head in a match: it hops above what his keys or his controller have selected, and
// flies to his next choice.
class SelectionMarker : public Component {
public:
    Ref<Rectangle> pin;
    float height = 6;    // of a hop, in units
    float depth = 19;    // of its tip in the control: above that may stand something else
    float pause = 0.8f;  // from one to the next

private:
    void OnLateFrame() override;

    Ref<Selectable> marked;
    glm::vec2 start{0};  // where it flies from, in pixels
    glm::vec2 place{0};
    double time = 0;  // since it left
};

}  // namespace vorlan
