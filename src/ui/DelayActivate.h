#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Shows an object a while after this one. Effects built into a fighter do it each time they play.
class DelayActivate : public Component {
public:
    float Delay = 0;
    Ref<SceneObject> toEnable;
    bool onEnableActive = false;  // each time, not only the first

    void WaitAndActivate();

private:
    void OnEnable() override;
    void OnStart() override;
};

}  // namespace vorlan
