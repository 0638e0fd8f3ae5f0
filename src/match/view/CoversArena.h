#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Lies over the lower part of an arena on phones, as thumbs do: the camera keeps fighters from standing behind its rectangle.
class CoversArena : public Component {};

}  // namespace vorlan
