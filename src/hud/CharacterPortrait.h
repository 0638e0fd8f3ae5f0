#pragma once

#include "engine/pictures/Sprite.h"
#include "player/rooms/PlayerConfigs.h"

#include <string>

namespace vorlan::sim {
struct Character;
class Frame;
}  // namespace vorlan::sim

namespace vorlan {

// The name a fighter is shown by. The player's own at this screen tells him less at a glance, and a newcomer nothing.
std::string NameOnScreen(const sim::Character& character, const std::string& name);
// His face in the colours he wears.
Sprite* PortraitOf(const sim::Character& character, const sim::Frame& frame);

}  // namespace vorlan
