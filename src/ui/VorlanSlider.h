#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/controls/Slider.h"

namespace vorlan {

// Beside a slider: writes its value, and shows another picture once there is a whole one.
class VorlanSlider : public Component {
public:
    Ref<Slider> slider;
    Ref<Label> valueText;
    bool showMaxInValueText = false;
    Ref<Sprite> normalImage;
    Ref<Sprite> imageWhenFull;
    Ref<Image> filledImage;

    void ForceUpdateValue(float value) { OnValueChanged(value); }  // without moving the slider

private:
    void OnCreate() override;
    void OnStart() override;
    void OnValueChanged(float value);

    Subscription changed;
};

}  // namespace vorlan
