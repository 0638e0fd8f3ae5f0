#pragma once

// What nearly every source above the engine includes. None of it knows the match, so work on fighters and rules leaves it be.
#include "base/Json.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Routine.h"
#include "engine/objects/SceneEvent.h"
#include "engine/objects/SceneFile.h"
#include "engine/objects/Transform.h"
#include "engine/objects/Tween.h"
