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

// He doesn't pass for a player, and stands in for nobody who comes back.
bool IsKnownAsBot(const sim::Character& character, const sim::PlayerConfig& config);

}  // namespace vorlan
