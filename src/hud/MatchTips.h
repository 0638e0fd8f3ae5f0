#pragma once

#include "hud/LessonPlate.h"
#include "sim/frame/Events.h"
#include "sim/frame/Frame.h"

#include <set>
#include <string>
#include <vector>

namespace vorlan {

struct ItemAtHand {
    const sim::Item* item = nullptr;
    bool isHeld = false;
};

// What the player can use now, or else take up.
ItemAtHand FindItemAtHand(const sim::Frame& frame, const sim::Character& player);

// The keys of what there is to say of how to win, of the items that lie about, and of the bars that some fighters fill.
std::vector<std::string> WhatIsToSee(const sim::Frame& frame, const sim::Character& player);

// Tells how to win, and what items and the fighters' yellow bars are good for, the first few times that the player meets
// them.
class MatchTips : public Component {
public:
    Ref<LessonPlate> plate;
    Ref<SceneObject> tip;  // has its place while it is shown

private:
    struct Advice {
        std::string text, action;
    };

    void OnCreate() override;
    void OnFrame() override;
    void OnPickup(const sim::EventItemPickup& event);
    Advice WhatToDo(const sim::Frame& frame, const sim::Character& player);
    void TellNews(const sim::Frame& frame, const sim::Character& player);

    float secondsLeft = 0;       // so that it can be read
    std::set<std::string> told;  // in this match
    bool isCharged = false;      // the player's own bar is full
    Subscription pickup;
};

}  // namespace vorlan
