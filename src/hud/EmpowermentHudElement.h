#pragma once

#include "engine/canvas/Image.h"

namespace vorlan {

// The sign of a power that a fighter has unlocked. It swells and shines while the power works.
class EmpowermentHudElement : public Component {
public:
    Ref<Graphic> background;
    Ref<Image> icon;
    float firingScale = 1.5f;
    glm::vec4 firingColour{2.8f, 2.7f, 0.6f, 1};  // on top of the background's own

    void PlayStartAnimation() { isFiring = true; }
    void PlayStopAnimation() { isFiring = false; }

private:
    void OnFrame() override;

    bool isFiring = false;
    float firing = 0;  // 0..1
};

}  // namespace vorlan
