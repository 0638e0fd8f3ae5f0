/*
 * Sends icons from an origin to a target and counts an amount up as they land. Show uncovers the
 * container and hands SetupTween a trail that hides it again on completion. SetupTween fills in a
 * TrailTween, using the component's own origin and target where the trail names none, and keeps
 * the sequence it gets back. During the flight the callbacks lead back here: Rotate adds turns to
 * an icon just made, and OnHit lets the target jump and plays the sound.
 */
#include "ui/TrailTweenToTarget.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TrailTweenToTarget, Component,
    (trailContainer, origin, target, templateIcon, SingleOffsetY, MoveMiddleDuration, MoveEndDuration,
        RandomStartDelayMax, IntervalBetweenElements, RandomOffsetRadius, FirstEase, LastEase, rotationEnabled,
        rotationDelay, Rotations, onHitPlayTargetAnimation, onHitBankEventName),
    ())

TrailTweenToTarget::TrailTweenToTarget()
    : TrailMotion{.IntervalBetweenElements = 0.02f,
          .RandomOffsetRadius = 400,
          .FirstEase = Ease::OutQuart,
          .LastEase = Ease::OutCubic} {}

void TrailTweenToTarget::Show(int totalAmount, Rectangle* from, Sprite* sprite) {
    SetShown(trailContainer, true);
    SetupTween({.change = totalAmount, .from = from, .to = target, .sprite = sprite, .onComplete = [this] {
                    SetShown(trailContainer, false);
                }});
}

void TrailTweenToTarget::SetupTween(Trail trail) {
    constexpr int MostIcons = 50;
    // With nothing to add it completes at once, before the Kill below, so the sequence of an
    // earlier flight runs on.
    if (trail.change <= 0) {
        if (trail.onComplete) trail.onComplete();
        return;
    }
    if (sequence) sequence->Kill();
    // Copies the TrailMotion part of this component, so the durations, offsets and eases set on it
    // govern the flight.
    TrailTween tween{*this};
    tween.Amount = trail.change;
    tween.MaxItems = std::min(trail.change, MostIcons);
    tween.Container = trailContainer;
    tween.Template = templateIcon;
    tween.Origin = trail.from ? trail.from : origin;
    tween.Destination = trail.to ? trail.to : target;
    // What one hit adds. The division drops the remainder: a change of 30 flies 30 icons worth 1
    // each, a change of 120 flies 50 worth 2 each.
    const int step = std::max(1, trail.change / MostIcons);
    sequence = tween.Play({
        .onHit =
            [this, step, to = tween.Destination, amount = trail.currentAmount, onHit = trail.onHit]() mutable {
                // The lambda keeps the running amount itself, and the icons of a flight share that
                // one lambda, so the count goes on from hit to hit.
                amount += step;
                if (onHit) onHit(amount);
                OnHit(to);
            },
        .onLastComplete = trail.onComplete,
        .onObjectCreated =
            [sprite = trail.sprite](SceneObject& icon) {
                auto* image = icon.GetComponentInChildren<Image>();
                if (sprite && image) image->sprite = sprite;
            },
        .middleCallback = [this](TweenSequence& running, SceneObject& icon,
                              float startDelay) { Rotate(running, icon, startDelay); },
    });
}

void TrailTweenToTarget::OnHit(const Ref<Rectangle>& to) {
    if (onHitPlayTargetAnimation && to) {
        // Must come before the scale is read. Hits can follow faster than the 0.15 seconds of a
        // jump, and a size read halfway would be taken for the resting one.
        StopTweens(to->Object(), TweenKind::Scale, true);
        const glm::vec3 rest = to->Object().transform.LocalScale();
        const auto jump = TweenSequence::New();
        jump->Insert(0, ScaleLocal(to->Object(), rest * 1.15f, 0.05f));
        jump->Insert(0.05f, ScaleLocal(to->Object(), rest, 0.1f));
        jump->Play();
    }
    if (!onHitBankEventName.empty()) VorlanManager::PlayAudio(onHitBankEventName);
}

void TrailTweenToTarget::Rotate(TweenSequence& running, SceneObject& icon, float startDelay) const {
    if (!rotationEnabled) return;
    // The turns follow one another. With a rotationDelay of 0.1, a startDelay of 0.2 and durations
    // of 0.3 and 0.4, they begin at 0.3 and 0.6.
    float start = rotationDelay + startDelay;
    for (const TrailRotationSequence& rotation : Rotations) {
        running.Insert(start, TurnLocal(icon, rotation.EndRotation, rotation.RotationDuration));
        start += rotation.RotationDuration;
    }
}

}  // namespace vorlan
