#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// What lies behind a screen. It reaches to the borders of the display, also where a notch or round corners keep everything
// else away.
class Ground : public Component {
    void OnEnable() override { Fit(); }
    void OnLateFrame() override { Fit(); }
    void Fit();
};

}  // namespace vorlan
