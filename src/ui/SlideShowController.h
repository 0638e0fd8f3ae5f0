#pragma once

#include "base/Describe.h"
#include "engine/objects/Component.h"

#include <functional>

namespace vorlan {

// Goes on to the next item after a while without a choice.
struct SlideShowController {
    bool slideShowEnabled = false;
    float slideShowTimeInSeconds = 0;

    double lastSlideShowTime = 0;  // whoever changes the item by hand sets it to now

    void Start(Component& source, std::function<void()> toInvokeForNextItem);
};
VORLAN_DESCRIBE(SlideShowController, (), (slideShowEnabled, slideShowTimeInSeconds))

}  // namespace vorlan
