#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// The match camera keeps its object in view.
class CameraTarget : public Component {
private:
    void OnStart() override;
    void OnDisable() override;
};

}  // namespace vorlan
