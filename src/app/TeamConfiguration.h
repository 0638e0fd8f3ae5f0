#pragma once

#include "base/Describe.h"
#include "engine/objects/Authored.h"

#include <glm/glm.hpp>

namespace vorlan {

// How a team looks wherever it is shown.
struct TeamConfiguration {
    glm::vec4 color{1};
    glm::vec4 textColor{1};
    glm::vec4 inGameStocksColor{1};  // of the lives that are left
};
VORLAN_DESCRIBE(TeamConfiguration, (), (color, textColor, inGameStocksColor))

}  // namespace vorlan
