#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Something that the camera keeps in view beside the fighters, as long as it is there.
class CameraTarget : public Component {
private:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace vorlan
