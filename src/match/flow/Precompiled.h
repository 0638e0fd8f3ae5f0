#pragma once

// What nearly every source between the simulation and the picture includes.
#include "engine/objects/Precompiled.h"
#include "sim/frame/Frame.h"
