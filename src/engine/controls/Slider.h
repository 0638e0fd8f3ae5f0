#pragma once

#include "engine/controls/EventReceivers.h"
#include "engine/controls/Selectable.h"
#include "engine/objects/SceneEvent.h"

namespace vorlan {

class Rectangle;

// A value that players drag from left to right. Without `interactable` it shows progress.
class Slider : public Selectable, public DragReceiver {
public:
    float value = 0;  // SetValue changes it
    float minValue = 0;
    float maxValue = 1;
    bool wholeNumbers = false;
    Ref<Rectangle> fill;    // reaches as far as the value
    Ref<Rectangle> handle;  // stands there
    SceneEvent<float> onValueChanged;

    void SetValue(float newValue, bool notifies = true);  // kept within the limits
    float NormalizedValue() const;                        // 0..1, 0 when both limits are the same
    void SetNormalizedValue(float part) { SetValue(minValue + part * (maxValue - minValue)); }

protected:
    void OnEnable() override;
    void OnFrame() override;
    void OnPress(glm::vec2 place) override { SetNormalizedValue(PartAt(place)); }
    bool OnMove(glm::vec2 way, bool isHeldOn) override;
    void OnDrag(const Drag& drag) override;

private:
    float PartAt(glm::vec2 place) const;
    void Show();

    float shownPart = -1;
};

}  // namespace vorlan
