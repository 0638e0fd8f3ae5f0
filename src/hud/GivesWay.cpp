#include "hud/GivesWay.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Platform.h"
#include "hud/FightersBehind.h"

namespace vorlan {

VORLAN_COMPONENT(GivesWay, Component, (places), ())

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

void GivesWay::OnCreate() {
    if (Platform::Current().isMobile) places.clear();
    places.insert(places.begin(), Place());
}

void GivesWay::OnEnable() {
    StandAt(places.front());
    OnFrame();
}

void GivesWay::OnFrame() {
    const Rectangle& rectangle = *Object().GetRectangle();
    PlaceOnScreen best = Place();
    int fewest = FightersBehind(rectangle);
    for (const PlaceOnScreen& place : places) {
        if (fewest == 0) break;
        StandAt(place);
        const int covered = FightersBehind(rectangle);
        if (covered >= fewest) continue;
        fewest = covered;
        best = place;
    }
    StandAt(best);
}

}  // namespace vorlan
