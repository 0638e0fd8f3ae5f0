#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// The words that start a match: one while it counts down, another when it begins.
class MatchCountdown : public Component {
public:
    float ReadyVorlanVisibleTime = 0.5f;  // seconds
    Ref<SceneObject> Ready;
    Ref<SceneObject> ReadyVorlan;

private:
    void OnEnable() override { StartRoutine(CRCountDown()); }
    Routine CRCountDown();
    Routine CRHideThis(float seconds);
};

}  // namespace vorlan
