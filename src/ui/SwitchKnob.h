#pragma once

#include "engine/canvas/Canvas.h"

namespace vorlan {

class Rectangle;

// Shows on which side the switch of its object stands.
class SwitchKnob : public Component {
public:
    Ref<Rectangle> knob;
    Ref<Graphic> onGraphic;
    float reach = 29;  // from the middle

private:
    void OnEnable() override;
    void OnFrame() override;
    void Show(float part);

    float shownPart = 0;
};

}  // namespace vorlan
