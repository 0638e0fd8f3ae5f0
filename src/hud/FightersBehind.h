#pragma once

#include "engine/objects/Rectangle.h"

namespace vorlan {

// How many of those whom the camera follows stand behind this part of the screen, with the signs above them.
int FightersBehind(const Rectangle& area);

}  // namespace vorlan
