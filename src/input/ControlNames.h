#pragma once

#include <string>

namespace vorlan {

// A key or a controller's button as players read it on theirs: "RT" for "righttrigger".
std::string ControlName(std::string control);

}  // namespace vorlan
