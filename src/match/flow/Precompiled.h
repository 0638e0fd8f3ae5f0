#pragma once

// What nearly every source between the simulation and the picture includes.
#include "engine/objects/Precompiled.h"
#include "player/account/PlayFabManager.h"
#include "sim/frame/Frame.h"
