#pragma once

#include "engine/canvas/Canvas.h"

namespace vorlan {

// On a control that comes up by itself, maybe under thumbs that still fight. It takes no press until they have rested for a
// moment, and from then on every one.
class RestingHands : public Component {
public:
    Ref<CanvasGroup> group;   // is closed until then
    float timeToSee = 0.25f;  // seconds, also for hands that rest

private:
    void OnEnable() override;
    void OnFrame() override;

    double shownAt = 0;
    double lastBlow = 0;
};

}  // namespace vorlan
