#pragma once

#include "base/Describe.h"
#include "engine/canvas/Canvas.h"

#include <vector>

namespace vorlan {

struct ColorScales {
    float value = 0;  // the range reaches up to it, and there the colour is `colorTo`
    glm::vec4 colorFrom{1};
    glm::vec4 colorTo{1};
};
VORLAN_DESCRIBE(ColorScales, (), (value, colorFrom, colorTo))

// Colours a text or a picture by a number.
class ColorChanger : public Component {
public:
    Ref<Graphic> linkedImage;
    Ref<Graphic> linkedText;
    std::vector<ColorScales> colors;

    void UpdateColor(int value);

private:
    void OnCreate() override;
};

}  // namespace vorlan
