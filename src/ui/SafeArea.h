#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Fills its canvas as far as nothing of the device lies over it. Grounds stay outside of it, all else belongs inside.
class SafeArea : public Component {
    void OnEnable() override { Fit(); }
    void OnLateFrame() override { Fit(); }
    void Fit();
};

}  // namespace vorlan
