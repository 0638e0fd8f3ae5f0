#pragma once

#include "engine/pictures/Sprite.h"
#include "player/rooms/PlayerConfigs.h"

#include <string>

namespace vorlan::sim {
struct Character;
class Frame;
}  // namespace vorlan::sim

namespace vorlan {

// His face in the colours he wears.
Sprite* PortraitOf(const sim::Character& character, const sim::Frame& frame);

}  // namespace vorlan
