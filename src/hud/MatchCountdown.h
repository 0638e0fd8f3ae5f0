#pragma once

#include "match/flow/SimCallbacks.h"

namespace vorlan {

// The words that start a match: one while it counts down, another when it begins.
class MatchCountdown : public SimCallbacks {
public:
    float ReadyVorlanVisibleTime = 0.5f;  // seconds
    Ref<SceneObject> Ready;
    Ref<SceneObject> ReadyVorlan;

    void OnGameStart(sim::SimGame&) override;

private:
    Routine CRCountDown();

    RoutineHandle countdown;
};

}  // namespace vorlan
