#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Lets a scroll view follow whoever moves through it with keys or a controller.
class AutoScrollRect : public Component {
public:
    float scrollSpeed = 14;  // the higher, the sooner it is there
    float offset = 24;       // beyond the selected one, so that the next one peeps in

private:
    void OnFrame() override;

    Ref<Component> lastSelected;
};

}  // namespace vorlan
