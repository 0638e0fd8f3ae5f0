#pragma once

#include "engine/drawing/Camera.h"

namespace vorlan {

// Lets a switch choose whether a camera shows the sky or a plain ground.
class skyboxSwitch : public Component {
public:
    Ref<Camera> mainCam;

    void skyboxOrSolid(bool isSky);
};

}  // namespace vorlan
