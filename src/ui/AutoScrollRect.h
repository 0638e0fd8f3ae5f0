#pragma once

#include "engine/objects/Component.h"

namespace vorlan {

// Lets a scroll view follow whoever moves through it with keys or a controller.
class AutoScrollRect : public Component {
private:
    void OnFrame() override;

    Ref<Component> lastSelected;
};

}  // namespace vorlan
