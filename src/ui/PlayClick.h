#pragma once

#include "engine/sound/AudioClip.h"

namespace vorlan {

void PlayClick(bool menuSound, const Ref<AudioClip>& own);  // the menu's own sound or another, for a control

}  // namespace vorlan
