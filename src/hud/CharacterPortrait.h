#pragma once

#include "engine/pictures/Sprite.h"

#include <string>

namespace vorlan::sim {
struct Character;
class Frame;
struct PlayerConfig;
}  // namespace vorlan::sim

namespace vorlan {

// The name a fighter is shown by: the player's, or else his own.
std::string NameOf(const sim::PlayerConfig& config);
// The same, but for the player at this screen: his own name tells him less at a glance, and a newcomer nothing.
std::string NameOnScreen(const sim::Character& character, const std::string& name);
// His face in the colours he wears.
Sprite* PortraitOf(const sim::Character& character, const sim::Frame& frame);

}  // namespace vorlan
