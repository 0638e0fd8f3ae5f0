#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Something for the camera to follow beside the fighters: the ground below them, so that nobody high up or far out loses
// sight of where to land.
class GroundTarget : public Component {
public:
    float reach = 7;  // how far it goes along with them to either side

private:
    void OnFrame() override;
};

}  // namespace vorlan
