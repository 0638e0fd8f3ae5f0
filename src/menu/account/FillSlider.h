#pragma once

#include "engine/controls/Slider.h"

namespace vorlan {

// Runs from nothing to a part of the slider, which is kept between 0 and 1; one that can't be told counts as all of it.
Routine CRFillSlider(Ref<Slider> slider, float target, float seconds);

}  // namespace vorlan
