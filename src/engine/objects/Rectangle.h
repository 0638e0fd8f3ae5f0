#pragma once

#include "engine/objects/Component.h"

#include <glm/glm.hpp>

#include <array>

namespace vorlan {

// An area on a canvas, y pointing up. Anchors are parts (0..1) of the parent's rectangle: where both are equal the
// rectangle keeps its size and hangs on that point, where they differ it stretches with its parent.
class Rectangle : public Component {
public:
    glm::vec2 anchorMin{0.5f};
    glm::vec2 anchorMax{0.5f};
    glm::vec2 pivot{0.5f};          // the point of the rectangle that it is placed, turned and scaled by
    glm::vec3 anchoredPosition{0};  // of the pivot, from the anchors
    glm::vec2 sizeDelta{100, 100};  // size beyond that of the anchors' area
    bool isOutOfSight = false;      // a scroll view shows nothing of it now: whatever is in it can wait

    glm::vec2 Size() const;
    void SetSize(glm::vec2 size);
    glm::vec2 Min() const { return -pivot * Size(); }  // lower left corner, seen from the pivot
    glm::vec3 LocalPosition() const;
    void SetLocalPosition(glm::vec3 position);

    std::array<glm::vec3, 4> WorldCorners() const;  // lower left, upper left, upper right, lower right
    bool Contains(glm::vec2 worldPoint) const;      // for a canvas that lies flat on the screen

    void Stretch();  // over the whole parent
};

}  // namespace vorlan
