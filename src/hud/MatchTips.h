#pragma once

#include "hud/Hints.h"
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

struct MatchNews {
    std::string key;  // of its text; empty for none
    sim::EntityRefItem item = sim::EntityRefItem::None();
    std::string action;  // whose key stands in it
    float silence = 0;   // seconds in which nothing else has been said
    Urgency urgency = Urgency::General;
};

// What there is to say of how to win, of the items that lie about, of the bars that some fighters fill, of those who only
// look like fighters, and of the moves that help at this moment.
std::vector<MatchNews> WhatIsToSee(const sim::Frame& frame, const sim::Character& player);

// Tells what there is to see, and what items and the own yellow bar are good for, the first few times that the player meets
// them.
class MatchTips : public Component {
public:
    Ref<LessonPlate> plate;
    Ref<Hints> hints;
    Ref<Template> pointer;  // to the item that it speaks of

private:
    struct Advice {
        std::string text, action;
    };

    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;
    void OnPickup(const sim::EventItemPickup& event);
    void OnHealing(const sim::EventCharacterPercentageChange& event);
    void Speak(const sim::Frame& frame, const sim::Character& player);
    Advice WhatToDo(const sim::Frame& frame, const sim::Character& player);
    const sim::Item* FindMissed(const sim::Frame& frame, const sim::Character& player);
    void NoticeMoves(const sim::Frame& frame, const sim::Character& player);
    void TellNews(const sim::Frame& frame, const sim::Character& player);
    void Tell(const MatchNews& next);
    bool IsNewsOver(const sim::Frame& frame) const;  // the item that it tells of can't be fetched any more
    void EndNews();
    void Hush();
    void PointTo(const sim::Item* item);

    float secondsLeft = 0;                                    // so that it can be read
    MatchNews news;                                           // that are being told
    std::set<std::string> told;                               // in this match
    sim::EntityRefItem touched = sim::EntityRefItem::None();  // that he has never taken up
    bool isCharged = false;                                   // the player's own bar is full
    bool isInSpecial = false;
    float damage = 0;  // that the player had in the last frame
    Ref<SceneObject> arrow;
    Subscription pickup, healing;
};

}  // namespace vorlan
