#pragma once

#include <SDL_keycode.h>

#include <string>

namespace vorlan {

// A controller's button as players read it on theirs: for "righttrigger" it is "RT", "R2" or "ZR".
std::string ControlName(std::string control);

// The same of a key. What is called "W" here stands at the same place on every keyboard, where some have a "Z".
std::string KeyName(const std::string& key);

// What players call a key by which they write this letter.
std::string KeyCap(const std::string& key, SDL_Keycode letter);

// Many who play with keys have a controller plugged in, too.
bool IsControllerInHand();

constexpr const char *Upwards = "Vertical+", *Downwards = "Vertical-", *Sideways = "Horizontal";

// The key, or the button of a controller in the player's hands, that does an action now. Empty for unknown ones. Some moves
// are done together with a way.
std::string BoundControl(const std::string& action, const std::string& way = "");

}  // namespace vorlan
