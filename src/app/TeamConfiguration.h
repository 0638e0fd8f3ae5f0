#pragma once

#include "base/Describe.h"
#include "engine/drawing/Material.h"
#include "engine/pictures/Sprite.h"

#include <glm/glm.hpp>

namespace vorlan {

// How a team looks wherever it is shown.
struct TeamConfiguration {
    glm::vec4 color{1};
    glm::vec4 textColor{1};
    glm::vec4 inGameStocksColor{1};        // of the lives that are left
    Ref<Sprite> roomBackgroundImageEmpty;  // of a player's place before the match
    Ref<Sprite> roomBackgroundImageOccupied;
    Ref<Sprite> backgroundFrame;
};
VORLAN_DESCRIBE(TeamConfiguration, (),
    (color, textColor, inGameStocksColor, roomBackgroundImageEmpty, roomBackgroundImageOccupied, backgroundFrame))

}  // namespace vorlan
