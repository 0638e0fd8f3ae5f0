#pragma once

#include <string>

namespace vorlan {

// A key or a controller's button as players read it on theirs: for "righttrigger" it is "RT", "R2" or "ZR".
std::string ControlName(std::string control);

constexpr const char *Upwards = "Vertical+", *Downwards = "Vertical-", *Sideways = "Horizontal";

// The key, or the button of a controller in the player's hands, that does an action now. Empty for unknown ones. Some moves
// are done together with a way.
std::string BoundControl(const std::string& action, const std::string& way = "");

}  // namespace vorlan
