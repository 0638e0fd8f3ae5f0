#include "engine/drawing/Storm.h"

#include "engine/drawing/SceneLight.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/Random.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(Storm, Component, (pause, onStrike), ())

// It strikes twice in the same place: a short flash, and one that fades.
static float Brightness(float age) {
    if (age < 0.07f) return 1;
    return age < 0.14f ? 0.1f : std::clamp(1 - (age - 0.14f) / 0.45f, 0.0f, 1.0f);
}

void Storm::OnFrame() {
    next -= Time().delta;
    age += Time().delta;
    if (next <= 0) {
        next = RandomFloat(pause.x, pause.y);
        age = 0;
        onStrike.Invoke();
    }
    if (auto* light = Object().GetComponent<SceneLight>()) light->lightning = Brightness(age);
}

}  // namespace vorlan
