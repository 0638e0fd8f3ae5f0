#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Stands lower in matches with a clock. Phones have it elsewhere.
class BelowClock : public Component {
public:
    Ref<SceneObject> clock;
    float distance = 66;

private:
    void OnCreate() override;
    void OnFrame() override;

    float height = 0;  // without a clock
};

}  // namespace vorlan
