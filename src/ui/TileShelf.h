#pragma once

#include "engine/objects/Component.h"

#include <glm/glm.hpp>

namespace vorlan {

// Stands tiles of one size in rows. The rows lean as the tiles do, and its width follows from them.
class TileShelf : public Component {
public:
    int rows = 2;
    bool rowByRow = false;  // else column after column, as suits what scrolls sideways
    glm::vec2 spacing{12, 24};
    glm::vec2 padding{0};  // at the left and at the right
    float slant = 0.22f;

private:
    void OnLateFrame() override;
};

}  // namespace vorlan
