#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Curve.h"
#include "engine/objects/SceneObject.h"

namespace vorlan {

// What a claim does to its talent, of which this object is a part: it charges, and bursts with its last step. Nobody waits for
// any of it.
class SkillUnlocker : public Component {
public:
    Ref<SceneObject> activeFX;  // on a talent that is begun
    Ref<SceneObject> chargeFX, unlockFX;
    float chargeWaitTime = 1.7f;  // seconds, like the others; after a charge without a burst
    float burstWaitTime = 0.7f;
    float chargeDuration = 1, burstDuration = 0.5f;
    Curve chargeAnim, unlockAnim;  // the talent's size over each of them, from 0 to 1

    void ShowEffect(bool isComplete);

private:
    void OnDisable() override;
    Routine CRShowEffect(bool isComplete);
    Routine CRGrow(const Curve& size, float seconds);
    void Rest();

    RoutineHandle showing;
};

}  // namespace vorlan
