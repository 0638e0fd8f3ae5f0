#pragma once

#include "engine/objects/SceneObject.h"

namespace vorlan {

// On the picture of a chest: it shakes, springs open, and jumps for each thing that comes out.
class ChestItemController : public Component {
public:
    float waitTimeForOpeningChest = 0.8f;
    float nextItemAnimationStateWaitTime = 0.15f;  // between the jump and what comes out
    Ref<SceneObject> closed;                       // until the first reward comes
    Ref<SceneObject> opened;

    void Open() const;
    void Jump() const;
};

}  // namespace vorlan
