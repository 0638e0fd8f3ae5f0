#pragma once

#include "engine/objects/Rectangle.h"

namespace vorlan {

// Grows until it holds all that lies below it. It never shrinks.
class ChildSizeFitter : public Component {
public:
    bool resetToOriginalPosition = false;  // grows to all sides alike and stays in its place
    glm::vec2 paddingHorizontal{0};        // at the right, at the left
    glm::vec2 paddingVertical{0};          // at the top, at the bottom

    void FitToChildren();
    void CheckForChanges();  // and all fitters above
    glm::vec2 GetTopLeftCornerPosition() const { return {low.x, high.y}; }

private:
    void OnStart() override { FitToChildren(); }

    glm::vec2 low{100000};
    glm::vec2 high{-100000};
};

}  // namespace vorlan
