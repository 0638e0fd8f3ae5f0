#pragma once

#include "sim/frame/Characters.h"

namespace vorlan {

class SceneObject;

void PaintPoster(SceneObject& poster, sim::Characters fighter);  // a "ui/Poster", in his colours

}  // namespace vorlan
