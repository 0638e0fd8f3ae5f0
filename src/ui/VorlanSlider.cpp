/*
 * Writes a slider's value into a label and mirrors it in the fill and picture of an image, at the
 * start and after each change.
 */
#include "ui/VorlanSlider.h"

#include "engine/objects/AuthoredType.h"

#include <cmath>
#include <cstdio>

namespace vorlan {

VORLAN_COMPONENT(
    VorlanSlider, Component, (slider, valueText, showMaxInValueText, normalImage, imageWhenFull, filledImage), ())

void VorlanSlider::OnCreate() {
    if (!slider) slider = Object().GetComponent<Slider>();
}

void VorlanSlider::OnStart() {
    if (!slider) return;
    changed = slider->onValueChanged.Add([this](float value) { OnValueChanged(value); });
    // The event reports changes only, so the starting value has to be shown by hand.
    OnValueChanged(slider->value);
}

static std::string ShortNumber(float value) {
    char text[32];
    // Up to seven significant digits without trailing zeros: 0.5 gives "0.5" and 3 gives "3".
    std::snprintf(text, sizeof(text), "%.7g", double(value));
    return text;
}

void VorlanSlider::OnValueChanged(float value) {
    const float most = slider ? slider->maxValue : 1;
    if (valueText) {
        const bool isWhole = slider && slider->wholeNumbers;
        valueText->text = ShortNumber(isWhole ? std::nearbyint(value * 10000) / 10000 : value);
        if (showMaxInValueText) valueText->text += "/" + ShortNumber(most);
    }
    if (!filledImage) return;
    // A maximum of 0 would divide by zero, so the image is empty then.
    filledImage->fillAmount = most == 0 ? 0 : value / most;
    // Goes by the value, not by the fill: 1 of 5 fills a fifth and already takes the picture for
    // full.
    const Ref<Sprite>& sprite = value >= 1 ? imageWhenFull : normalImage;
    if (sprite) filledImage->sprite = sprite;
}

}  // namespace vorlan
