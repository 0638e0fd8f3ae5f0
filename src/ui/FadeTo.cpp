/*
 * Runs a curve over time and hands its values to a subclass, which turns them into opacity, colour
 * or scale. Play puts the start in place and runs forwards, RewindToBeginning runs the same
 * routine from the curve's end to its start. Both stop the run before, so that two of them don't
 * write the same value by turns.
 */
#include "ui/FadeTo.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CurveTween, Component, (disableAfter, loop, Curve, Duration, Delay), (Play, RewindToBeginning))
VORLAN_COMPONENT(FadeTo, CurveTween, (playOnEnable, destroyAfter, From, To), ())
VORLAN_COMPONENT(ScaleTo, CurveTween, (autoReset, StartScaleBeforeDelay, StartScale, EndScale), ())

void CurveTween::Play() {
    // Comes before the routine, so that the beginning is already to be seen during the delay.
    ResetToBeginning();
    StopRoutine(running);
    running = StartRoutine(CRRun(false));
}

void CurveTween::RewindToBeginning() {
    StopRoutine(running);
    running = StartRoutine(CRRun(true));
}

Routine CurveTween::CRRun(bool isBackwards) {
    do {
        co_await Seconds(Delay);
        for (float passed = 0; passed < Duration;) {
            passed += Time().unscaledDelta;
            // Capped at 1, so a long frame still ends on the curve's last value: 0.9 of 1 second
            // and a frame of 0.3 give 1, not 1.2.
            const float part = std::min(passed / Duration, 1.0f);
            Apply(Curve.Evaluate(isBackwards ? 1 - part : part));
            co_await NextFrame();
        }
    } while (loop);
    // A tween that disables itself doesn't reach OnFinished, so destroyAfter of a FadeTo needs
    // disableAfter to be off.
    if (disableAfter) SetEnabled(false);
    else OnFinished();
}

void FadeTo::OnEnable() {
    image = Object().GetComponent<Image>();
    canvasGroup = Object().GetComponent<CanvasGroup>();
    if (playOnEnable) Play();
}

void FadeTo::ResetToBeginning() {
    if (canvasGroup) canvasGroup->alpha = Curve.Evaluate(0);
    else if (image) image->colour = From;
}

void FadeTo::Apply(float value) {
    // A group takes the curve's value as its alpha; From and To count only for an image without a
    // group.
    if (canvasGroup) canvasGroup->alpha = value;
    else if (image) image->colour = glm::mix(From, To, std::clamp(value, 0.0f, 1.0f));
}

void FadeTo::OnFinished() {
    if (destroyAfter) Destroy(&Object());
}

void ScaleTo::ResetToBeginning() { Object().transform.SetLocalScale(Delay > 0 ? StartScaleBeforeDelay : StartScale); }

void ScaleTo::OnDisable() {
    if (autoReset) ResetToBeginning();
    StopAllRoutines();
}

void ScaleTo::Apply(float value) {
    Object().transform.SetLocalScale(glm::mix(StartScale, EndScale, std::clamp(value, 0.0f, 1.0f)));
}

}  // namespace vorlan
