/*
 * Places the active children anew in each late frame, then sets its own width from the columns.
 */
#include "ui/TileShelf.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "engine/objects/SceneObject.h"

#include <vector>

namespace vorlan {

VORLAN_COMPONENT(TileShelf, Component, (rows, rowByRow, spacing, padding, slant), ())

void TileShelf::OnLateFrame() {
    std::vector<Rectangle*> tiles;
    for (SceneObject* tile : Object().Children())
        if (Rectangle* rectangle = tile->GetRectangle(); rectangle && tile->IsActive()) tiles.push_back(rectangle);
    // Rounded up: 5 tiles in 2 rows need 6 / 2 = 3 columns. rows must not be 0.
    const int count = int(tiles.size()), columns = (count + rows - 1) / rows;
    glm::vec2 step{0};
    float lean = 0;  // how much further left the lowest row begins
    for (int i = 0; i < count; ++i) {
        Rectangle& tile = *tiles[size_t(i)];
        step = tile.sizeDelta + spacing;
        lean = slant * step.y * float(rows - 1);
        // Of 5 tiles in 2 rows, index 3 gets column 0, row 1 row by row, and otherwise column 1,
        // row 1.
        const glm::vec2 place = rowByRow ? glm::vec2(i % columns, i / columns) : glm::vec2(i / rows, i % rows);
        tile.anchorMin = tile.anchorMax = {0, 1};
        // With a slant of 0.22 and a step of 100 down, the upper of two rows begins 22 further
        // right and the lower one at the padding.
        tile.anchoredPosition = {
            padding.x + lean + place.x * step.x - slant * place.y * step.y + tile.pivot.x * tile.sizeDelta.x,
            -place.y * step.y - (1 - tile.pivot.y) * tile.sizeDelta.y, 0};
    }
    Object().GetRectangle()->sizeDelta.x = padding.x + padding.y + lean + float(columns) * step.x;
}

}  // namespace vorlan
