#pragma once

#include "engine/canvas/Image.h"
#include "ui/TrailTween.h"

#include <vector>

namespace vorlan {

struct TrailRotationSequence {
    glm::vec3 EndRotation{0};  // in degrees
    float RotationDuration = 0;
};
VORLAN_DESCRIBE(TrailRotationSequence, (), (EndRotation, RotationDuration))

// Lets what a player has just won fly to where it is counted. The counter goes up with every hit.
class TrailTweenToTarget : public Component, public TrailMotion {
public:
    TrailTweenToTarget();

    Ref<SceneObject> trailContainer;
    Ref<Rectangle> origin;
    Ref<Rectangle> target;
    Ref<SceneObject> templateIcon;
    bool rotationEnabled = false;
    float rotationDelay = 0;
    std::vector<TrailRotationSequence> Rotations;
    bool onHitPlayTargetAnimation = false;  // the target gives a little jump
    std::string onHitBankEventName;         // "event:/menu/coin"

    void Show() { Show(10); }
    // Without an origin they start at the component's own.
    void Show(int totalAmount, Rectangle* from = nullptr, Sprite* sprite = nullptr);

    struct Trail {
        int64_t currentAmount = 0;
        int change = 0;  // what is added to it; up to 50 icons fly
        Ref<Rectangle> from;
        Ref<Rectangle> to;
        Ref<Sprite> sprite;                  // in place of the icon's own
        std::function<void(int64_t)> onHit;  // with the amount so far
        std::function<void()> onComplete;
    };
    void SetupTween(Trail trail);
    bool IsFlying() const { return sequence && sequence->IsPlaying(); }

private:
    void OnHit(const Ref<Rectangle>& to);
    void Rotate(TweenSequence& sequence, SceneObject& icon, float startDelay) const;

    std::shared_ptr<TweenSequence> sequence;
};

}  // namespace vorlan
