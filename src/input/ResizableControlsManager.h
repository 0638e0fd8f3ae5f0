#pragma once

#include "engine/controls/Slider.h"

#include <vector>

namespace vorlan {

// Makes the controls on the screen as large as the player wants them.
class ResizableControlsManager : public Component {
public:
    static constexpr const char* CONTROLS_SIZE_KEY = "ControlsSize";

    Ref<Slider> resizableSlider;  // where he sets it
    float sizeMultiplier = 1;
    float defaultSize = 1;
    bool configureOnEnable = true;             // while this is shown the controls are too, and take no touches
    std::vector<Ref<SceneObject>> transforms;  // what is resized

    float ControlsSize() const;
    void SetControlsSize(float value);  // half the size at least
    void Resize();
    void OnResizeChanged(float value);

private:
    void OnCreate() override;
    void OnEnable() override { Configure(true); }
    void OnFrame() override;
    void OnDisable() override;
    void Configure(bool isOpen) const;

    float resizeValue = 0;
};

}  // namespace vorlan
