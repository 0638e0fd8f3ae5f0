#pragma once

#include "engine/objects/SceneEvent.h"
#include "engine/objects/Tween.h"

#include <glm/glm.hpp>

#include <string>

namespace vorlan {

// How a panel comes or goes. Each part names how far it then is from where it rests.
struct VorlanUIAnimation {
    struct Part {
        float delay = 0;
        float duration = 0.24f;
        Ease ease = Ease::OutCubic;
    };
    struct MovePart : Part {
        glm::vec2 offset{0};  // in its own sizes: (1, 0) is once its width to the right
    };
    struct RotatePart : Part {
        glm::vec3 degrees{0};
    };
    struct ScalePart : Part {
        glm::vec2 factor{0.8f};
    };
    struct FadePart : Part {
        float alpha = 0;
    };

    bool MoveEnabled = false;
    bool RotateEnabled = false;
    bool ScaleEnabled = false;
    bool FadeEnabled = false;
    MovePart Move;
    RotatePart Rotate;
    ScalePart Scale;
    FadePart Fade;
    float StartDelay = 0;
    SceneEvent<> OnDone;     // once a panel has been hidden with it
    std::string AudioEvent;  // "event:/menu/click"

    bool Enabled() const { return MoveEnabled || RotateEnabled || ScaleEnabled || FadeEnabled; }
    float TotalDuration() const;
};
VORLAN_DESCRIBE(VorlanUIAnimation::Part, (), (delay, duration, ease))
VORLAN_DESCRIBE(VorlanUIAnimation::MovePart, (VorlanUIAnimation::Part), (offset))
VORLAN_DESCRIBE(VorlanUIAnimation::RotatePart, (VorlanUIAnimation::Part), (degrees))
VORLAN_DESCRIBE(VorlanUIAnimation::ScalePart, (VorlanUIAnimation::Part), (factor))
VORLAN_DESCRIBE(VorlanUIAnimation::FadePart, (VorlanUIAnimation::Part), (alpha))
VORLAN_DESCRIBE(VorlanUIAnimation, (),
    (MoveEnabled, RotateEnabled, ScaleEnabled, FadeEnabled, Move, Rotate, Scale, Fade, StartDelay, OnDone, AudioEvent))

}  // namespace vorlan
