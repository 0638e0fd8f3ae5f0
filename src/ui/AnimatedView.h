#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Canvas.h"
#include "engine/objects/Rectangle.h"
#include "ui/VorlanUIAnimation.h"

#include <vector>

namespace vorlan {

// A panel that moves when it appears, and again before it disappears.
class AnimatedView : public DebuggableComponent {
public:
    VorlanUIAnimation OnShowAnimations;
    VorlanUIAnimation OnHideAnimations;
    std::vector<Ref<AnimatedView>> OnHideToTrigger;  // play their own when this one hides
    glm::vec3 StartPosition{0};                      // how it rests
    glm::vec3 StartRotation{0};
    glm::vec3 StartScale{1};
    float StartAlpha = 1;

    // Shows one object and hides another, with whatever animations they have. Either may be none.
    static void Switch(SceneObject* toHide, SceneObject* toShow);

    void OnShow();
    void OnHide();  // without switching anything off
    bool IsHiding() const { return hiding.IsRunning(); }
    bool CanHide() const { return OnHideAnimations.Enabled() && Object().IsActiveInHierarchy(); }
    void HideAnimatedView(SceneObject* toShow);  // which appears afterwards

    void ResetPosition();
    void ResetRotation();
    void ResetScale();
    void ResetAlpha();

private:
    void OnCreate() override;
    void OnEnable() override { OnShow(); }
    void Play(const VorlanUIAnimation& animation, bool comes);
    void PlaySound(const VorlanUIAnimation& animation);
    Routine CRHide();

    Ref<Rectangle> rectTransform;
    Ref<CanvasGroup> canvasGroup;
    RoutineHandle hiding;
    Ref<SceneObject> successor;  // what was asked for last while this hides
};

}  // namespace vorlan
