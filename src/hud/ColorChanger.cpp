/*
 * Colours an image and a text by a number; the search for the fitting scale relies on the sorting
 * at creation.
 */
#include "hud/ColorChanger.h"

#include "engine/objects/AuthoredType.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ColorChanger, Component, (linkedImage, linkedText, colors), ())

void ColorChanger::OnCreate() { std::ranges::sort(colors, {}, &ColorScales::value); }

void ColorChanger::UpdateColor(int value) {
    if (colors.empty()) return;
    auto range = std::ranges::find_if(colors, [&](const ColorScales& scale) { return scale.value >= float(value); });
    // Numbers above the last scale use the last one.
    if (range == colors.end()) --range;
    // Measured from 0, not from the scale before: with scales 50 and 100, 75 gives 0.75 of the
    // second. The 1 prevents a division by zero.
    const float part = std::clamp(float(value) / std::max(range->value, 1.0f), 0.0f, 1.0f);
    const glm::vec4 colour = glm::mix(range->colorFrom, range->colorTo, part);
    if (linkedText) linkedText->colour = colour;
    if (linkedImage) linkedImage->colour = colour;
}

}  // namespace vorlan
