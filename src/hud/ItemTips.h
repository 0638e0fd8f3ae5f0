#pragma once

#include "hud/LessonPlate.h"
#include "sim/frame/Events.h"
#include "sim/frame/Frame.h"

#include <string>

namespace vorlan {

struct ItemAtHand {
    const sim::Item* item = nullptr;
    bool isHeld = false;
};

// What the player can use now, or else take up.
ItemAtHand FindItemAtHand(const sim::Frame& frame, const sim::Character& player);

// Tells what an item is good for, the first few times that the player stands beside one of its kind or holds it.
class ItemTips : public Component {
public:
    Ref<LessonPlate> plate;
    Ref<SceneObject> tip;  // has its place while it is shown

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnPickup(const sim::EventItemPickup& event);

    float secondsLeft = 0;  // so that it can be read
    Subscription pickup;
};

}  // namespace vorlan
