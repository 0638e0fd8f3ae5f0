#pragma once

#include <string>

namespace vorlan {

// A key or a controller's button as players read it on theirs: for "righttrigger" it is "RT", "R2" or "ZR".
std::string ControlName(std::string control);

}  // namespace vorlan
