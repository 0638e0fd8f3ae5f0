#include "ui/TileShelf.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"

namespace vorlan {

VORLAN_COMPONENT(TileShelf, Component, (rows, spacing, padding, slant), ())

void TileShelf::OnLateFrame() {
    int count = 0;
    glm::vec2 step{0};
    float lean = 0;  // how much further left the lowest row begins
    for (SceneObject* tile : Object().Children()) {
        Rectangle* rectangle = tile->GetRectangle();
        if (!rectangle || !tile->IsActive()) continue;
        step = rectangle->sizeDelta + spacing;
        lean = slant * step.y * float(rows - 1);
        const glm::vec2 place(float(count / rows), float(count % rows));
        rectangle->anchorMin = rectangle->anchorMax = {0, 1};
        rectangle->anchoredPosition = {padding.x + lean + place.x * step.x - slant * place.y * step.y +
                                           rectangle->pivot.x * rectangle->sizeDelta.x,
            -place.y * step.y - (1 - rectangle->pivot.y) * rectangle->sizeDelta.y, 0};
        ++count;
    }
    const int columns = (count + rows - 1) / rows;
    Object().GetRectangle()->sizeDelta.x = padding.x + padding.y + lean + float(columns) * step.x;
}

}  // namespace vorlan
