/*
 * Scales a list of objects by a factor from the preferences. The slider writes it there and each
 * frame compares it with what was last applied, so a change from elsewhere shows too.
 */
#include "input/ResizableControlsManager.h"

#include "engine/objects/AuthoredType.h"
#include "engine/platform/Preferences.h"
#include "input/InputControlManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ResizableControlsManager, Component,
    (resizableSlider, sizeMultiplier, defaultSize, configureOnEnable, transforms), (Resize, OnResizeChanged))

float ResizableControlsManager::ControlsSize() const {
    return Preferences::Current().GetFloat(CONTROLS_SIZE_KEY, defaultSize);
}

void ResizableControlsManager::SetControlsSize(float value) {
    // A slider value of 0.3 is stored as 0.5.
    Preferences::Current().SetFloat(CONTROLS_SIZE_KEY, std::max(0.5f, value));
    Preferences::Current().Save();
}

void ResizableControlsManager::Resize() {
    // Kept as the size now applied, which lets OnFrame skip the work while nothing has changed.
    resizeValue = ControlsSize();
    const float scale = resizeValue * sizeMultiplier;
    for (const Ref<SceneObject>& object : transforms)
        if (object) object->transform.SetLocalScale({scale, scale, object->transform.LocalScale().z});
}

void ResizableControlsManager::OnCreate() {
    Resize();
    if (resizableSlider) resizableSlider->SetValue(ControlsSize(), false);
}

void ResizableControlsManager::OnFrame() {
    if (resizeValue != ControlsSize()) Resize();
}

void ResizableControlsManager::OnDisable() {
    Configure(false);
    // This also stores the default size if none was set before.
    if (resizableSlider) SetControlsSize(ControlsSize());
}

void ResizableControlsManager::Configure(bool isOpen) const {
    InputControlManager* inputs = configureOnEnable ? InputControlManager::Instance() : nullptr;
    if (!inputs) return;
    inputs->isConfiguringTouchControls = isOpen;
    inputs->ToggleAllRayCasters(!isOpen);
}

void ResizableControlsManager::OnResizeChanged(float value) {
    // Such small values are ignored, not raised to the minimum.
    if (value <= 0.1f) return;
    SetControlsSize(value);
    Resize();
}

}  // namespace vorlan
