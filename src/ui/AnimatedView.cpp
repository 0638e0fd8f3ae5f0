/*
 * Plays tweens and a sound when a panel is enabled, and others before it is switched off. Switch
 * is the way in: a view that can hide takes the object to show as its successor, and CRHide comes
 * back to Switch for it when the animation is over. Without such a view both objects change at
 * once. Both directions are reckoned from the Start fields, not from where the object happens to
 * be.
 */
#include "ui/AnimatedView.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(AnimatedView, Component,
    (OnShowAnimations, OnHideAnimations, OnHideToTrigger, StartPosition, StartRotation, StartScale, StartAlpha),
    (OnShow, OnHide))

float VorlanUIAnimation::TotalDuration() const {
    // A part that is off counts as 0. With a StartDelay of 0.1, a move of 0.2 + 0.3 and a fade of
    // 0 + 0.4 the whole takes 0.1 + 0.5 = 0.6 seconds.
    auto end = [](bool isEnabled, const Part& part) { return isEnabled ? part.delay + part.duration : 0; };
    return StartDelay + std::max({end(MoveEnabled, Move), end(RotateEnabled, Rotate), end(ScaleEnabled, Scale),
                            end(FadeEnabled, Fade)});
}

void AnimatedView::Switch(SceneObject* toHide, SceneObject* toShow) {
    auto* hidden = toHide ? toHide->GetComponent<AnimatedView>() : nullptr;
    if (hidden && hidden->CanHide()) return hidden->HideAnimatedView(toShow);
    SetShown(toHide, false);
    if (!toShow) return;
    // While it hides the object is still active. Its routine must stop, or it would switch the
    // object off at the end after all, and OnShow is called by hand to bring it back.
    if (auto* shown = toShow->GetComponent<AnimatedView>(); shown && shown->hiding.IsRunning()) {
        shown->StopRoutine(shown->hiding);
        shown->OnShow();
    }
    toShow->SetActive(true);
}

void AnimatedView::OnCreate() {
    rectTransform = Object().GetRectangle();
    canvasGroup = Object().GetComponent<CanvasGroup>();
}

void AnimatedView::OnShow() {
    if (!OnShowAnimations.Enabled()) return;
    Play(OnShowAnimations, true);
    StartRoutine([this]() -> Routine {
        // The tweens have StartDelay in their own times, but the sound must wait for it here.
        if (OnShowAnimations.AudioEvent.empty()) co_return;
        if (OnShowAnimations.StartDelay > 0) co_await RealSeconds(OnShowAnimations.StartDelay);
        PlaySound(OnShowAnimations);
    });
}

void AnimatedView::OnHide() {
    if (!OnHideAnimations.Enabled()) return;
    // These only play along. They aren't switched off, and CRHide waits for this view's duration
    // alone.
    for (const Ref<AnimatedView>& view : OnHideToTrigger)
        if (view) view->OnHide();
    Play(OnHideAnimations, false);
    PlaySound(OnHideAnimations);
}

void AnimatedView::PlaySound(const VorlanUIAnimation& animation) {
    if (!animation.AudioEvent.empty()) VorlanManager::PlayAudio(animation.AudioEvent, this);
}

void AnimatedView::HideAnimatedView(SceneObject* toShow) {
    if (!Object().IsActiveInHierarchy()) return Switch(nullptr, toShow);
    // While it hides, a later object replaces the successor, but a call without one keeps it. The
    // first call stores even null, which clears what an earlier hiding left behind.
    if (toShow || !hiding.IsRunning()) successor = toShow;
    if (!hiding.IsRunning()) hiding = StartRoutine(CRHide());
}

Routine AnimatedView::CRHide() {
    OnHide();
    co_await RealSeconds(OnHideAnimations.TotalDuration());
    // The successor is read only after the wait, so that one asked for in the meantime counts.
    Switch(nullptr, successor.Get());
    Object().SetActive(false);
    OnHideAnimations.OnDone.Invoke();
}

// What comes starts away from its place, what goes ends there.
void AnimatedView::Play(const VorlanUIAnimation& animation, bool comes) {
    if (!rectTransform) return;
    SceneObject& object = Object();
    auto sequence = TweenSequence::New();
    sequence->ignoresTimeScale = true;
    // What apply gets is the distance from rest, 0 at rest and 1 fully away. For a panel that
    // comes the amount is therefore turned round: 0.25 becomes 0.75.
    auto add = [&](TweenKind kind, const VorlanUIAnimation::Part& part, auto&& apply) {
        StopTweens(object, kind, true);
        auto play = [apply, comes](float amount) { apply(comes ? 1 - amount : amount); };
        // Puts it away at once, or it would be seen at rest until the delays are over.
        if (comes) play(0);
        sequence->Insert(animation.StartDelay + part.delay, {part.duration, part.ease, play, kind, object});
    };
    if (animation.MoveEnabled) {
        // The offset counts in sizes of the panel: 1 across on a width of 300 moves it by 300.
        const glm::vec2 way = animation.Move.offset * rectTransform->Size();
        add(TweenKind::Move, animation.Move, [rectangle = rectTransform, rest = StartPosition, way](float away) {
            rectangle->anchoredPosition = rest + glm::vec3(way * away, 0);
        });
    }
    if (animation.RotateEnabled) {
        add(TweenKind::Turn, animation.Rotate,
            [object = Ref(object), rest = StartRotation, turn = animation.Rotate.degrees](
                float away) { object->transform.SetLocalEuler(rest + turn * away); });
    }
    if (animation.ScaleEnabled) {
        add(TweenKind::Scale, animation.Scale,
            [object = Ref(object), rest = StartScale, factor = glm::vec3(animation.Scale.factor, 1)](
                float away) { object->transform.SetLocalScale(rest * glm::mix(glm::vec3(1), factor, away)); });
    }
    // Without a canvas group nothing fades, though TotalDuration still counts the part.
    if (animation.FadeEnabled && canvasGroup) {
        add(TweenKind::Fade, animation.Fade,
            [group = canvasGroup, rest = StartAlpha, alpha = animation.Fade.alpha](
                float away) { group->alpha = glm::mix(rest, alpha, away); });
    }
    sequence->Play();
}

void AnimatedView::ResetPosition() {
    if (rectTransform) rectTransform->anchoredPosition = StartPosition;
}

void AnimatedView::ResetRotation() { Object().transform.SetLocalEuler(StartRotation); }

void AnimatedView::ResetScale() { Object().transform.SetLocalScale({StartScale.x, StartScale.y, 1}); }

void AnimatedView::ResetAlpha() {
    if (canvasGroup) canvasGroup->alpha = StartAlpha;
}

}  // namespace vorlan
