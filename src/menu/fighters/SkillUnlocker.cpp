/*
 * Plays a claim's effect in a routine that resizes the parent object frame by frame and switches
 * the effects on and off. ShowEffect stops a running routine before it starts another. Rest
 * restores size and effects before each start, at the end and on disabling, so that an interrupted
 * effect leaves no trace.
 */
#include "menu/fighters/SkillUnlocker.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"

namespace vorlan {

VORLAN_COMPONENT(SkillUnlocker, Component,
    (activeFX, chargeFX, unlockFX, chargeWaitTime, burstWaitTime, chargeDuration, burstDuration, chargeAnim,
        unlockAnim),
    ())

void SkillUnlocker::ShowEffect(bool isComplete) {
    StopRoutine(showing);
    Rest();
    if (IsActiveAndEnabled()) showing = StartRoutine(CRShowEffect(isComplete));
}

void SkillUnlocker::OnDisable() { Rest(); }

void SkillUnlocker::Rest() {
    SetShown(chargeFX, false);
    SetShown(unlockFX, false);
    Object().Parent()->transform.SetLocalScale(glm::vec3(1));
}

Routine SkillUnlocker::CRShowEffect(bool isComplete) {
    SetShown(chargeFX, true);
    co_await CRGrow(chargeAnim, chargeDuration);
    if (isComplete) {
        SetShown(chargeFX, false);
        SetShown(unlockFX, true);
        co_await CRGrow(unlockAnim, burstDuration);
    }
    co_await Seconds(isComplete ? burstWaitTime : chargeWaitTime);
    Rest();
}

Routine SkillUnlocker::CRGrow(const Curve& size, float seconds) {
    // Time is a share of the duration: frames of 0.1 seconds in 0.5 make steps of 0.2.
    for (float time = 0; time < 1; time += Time().delta / seconds) {
        Object().Parent()->transform.SetLocalScale(glm::vec3(glm::vec2(size.Evaluate(time)), 1));
        co_await NextFrame();
    }
}

}  // namespace vorlan
