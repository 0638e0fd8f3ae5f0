#include "hud/GivesWay.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Platform.h"
#include "hud/FightersBehind.h"

namespace vorlan {

VORLAN_COMPONENT(GivesWay, Component, (places, clock, staysPut), ())

PlaceOnScreen GivesWay::Place() const {
    const Rectangle& rectangle = *Object().GetRectangle();
    return {rectangle.anchorMin, rectangle.anchoredPosition};
}

void GivesWay::StandAt(const PlaceOnScreen& place) {
    Rectangle& rectangle = *Object().GetRectangle();
    rectangle.anchorMin = rectangle.anchorMax = place.anchor;
    rectangle.pivot.x = place.anchor.x;
    rectangle.anchoredPosition = place.anchoredPosition;
}

static bool DoOverlap(const Rectangle& a, const Rectangle& b) {
    const auto ours = a.WorldCorners(), theirs = b.WorldCorners();
    return ours[0].x < theirs[2].x && ours[2].x > theirs[0].x && ours[0].y < theirs[2].y && ours[2].y > theirs[0].y;
}

int GivesWay::Covered() const {
    const Rectangle& own = *Object().GetRectangle();
    const bool isOverClock = clock && clock->IsActiveInHierarchy() && DoOverlap(own, *clock->GetRectangle());
    return FightersBehind(own) + isOverClock;
}

void GivesWay::OnCreate() {
    if (Platform::Current().isMobile) places.clear();
    places.insert(places.begin(), Place());
}

void GivesWay::OnEnable() {
    StandAt(places.front());
    FindPlace();
}

void GivesWay::OnFrame() {
    if (!staysPut) FindPlace();
}

void GivesWay::FindPlace() {
    PlaceOnScreen best = Place();
    int fewest = Covered();
    for (const PlaceOnScreen& place : places) {
        if (fewest == 0) break;
        StandAt(place);
        const int covered = Covered();
        if (covered >= fewest) continue;
        fewest = covered;
        best = place;
    }
    StandAt(best);
}

}  // namespace vorlan
