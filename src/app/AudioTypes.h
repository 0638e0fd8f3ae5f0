/*
 * Names the kinds of volume and describes them by name.
 */
#pragma once

#include "base/Describe.h"

namespace vorlan {

enum class AudioTypes { Music, Voices, SFX, Master };
VORLAN_DESCRIBE_ENUM(AudioTypes, Music, Voices, SFX, Master)

}  // namespace vorlan
