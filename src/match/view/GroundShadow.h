#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Lets the shadow of the model on its object fall on the platform below it.
class GroundShadow : public Component {
private:
    void OnLateFrame() override;
};

}  // namespace vorlan
