/*
 * Raises a slider from 0 to its target, one step a frame, and ends early if the slider goes away.
 */
#include "menu/account/FillSlider.h"

#include "engine/objects/Engine.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

Routine CRFillSlider(Ref<Slider> slider, float target, float seconds) {
    // Clamping alone would let a NaN through.
    target = std::isfinite(target) ? std::clamp(target, 0.0f, 1.0f) : 1;
    for (float passed = 0; slider; passed += Engine::Current().time.delta) {
        // With a target of 0.5 over 1 second, the slider stands at 0.125 after a quarter of a
        // second. A time of 0 or less sets the target at once.
        const float part = seconds > 0 ? std::min(passed / seconds, 1.0f) : 1;
        slider->SetNormalizedValue(target * part);
        if (part >= 1) co_return;
        co_await NextFrame();
    }
}

}  // namespace vorlan
