#pragma once

#include "engine/canvas/Image.h"
#include "engine/devices/TouchStick.h"

namespace vorlan {

// Shows which way the stick on the screen points.
class TouchStickSnapImage : public Component {
public:
    Ref<TouchStick> touchJoystick;
    Ref<Image> stickImage;
    Ref<Sprite> idleImage;
    Ref<Sprite> inUseImage;  // points up

private:
    void OnStart() override;
    void Show(glm::vec2 position);

    Subscription moved;
};

}  // namespace vorlan
