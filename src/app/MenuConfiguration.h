#pragma once

#include "base/Describe.h"

#include <string>

namespace vorlan {

struct MenuConfiguration {
    std::string menuScene;  // "Menu"; without one there is nowhere to go after a match
};
VORLAN_DESCRIBE(MenuConfiguration, (), (menuScene))

}  // namespace vorlan
