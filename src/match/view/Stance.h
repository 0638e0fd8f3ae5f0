#pragma once

#include "engine/objects/Component.h"

#include <glm/glm.hpp>

namespace vorlan {

// Where a fighter is seen beside his place in the match. A body is wider than its feet: he can stand where they find
// nothing, and is shown back on the edge. Each has a plane of his own, so that bodies don't run into each other.
class Stance : public Component {
public:
    glm::vec4 ownBorder{0};  // colour of the line round the player's own fighter, who is found by it in any crowd

private:
    void OnLateFrame() override;
};

}  // namespace vorlan
