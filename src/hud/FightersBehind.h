#pragma once

#include "engine/objects/Rectangle.h"

namespace vorlan {

// How many of those whom the camera follows stand behind this part of the screen, with the signs above them. The player's
// own counts twice.
int FightersBehind(const Rectangle& area);

bool IsBehind(const Rectangle& area, const SceneObject& body);

}  // namespace vorlan
