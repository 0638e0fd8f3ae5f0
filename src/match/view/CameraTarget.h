#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Something that the camera keeps in view beside the fighters, as long as it is there.
class CameraTarget : public Component {
public:
    float seconds = 0;  // then no longer, unless it is 0

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

    float shownFor = 0;
};

}  // namespace vorlan
