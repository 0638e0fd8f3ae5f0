/*
 * Moves a part of the HUD among a list of places to the one where it hides least. Covered gives
 * the current place a score, FindPlace tries the others by standing at each, and OnFrame decides
 * when a new search is due. OnCreate must have put the part's own place at the front of the list
 * before OnEnable returns to it.
 */
#include "hud/GivesWay.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneObject.h"
#include "engine/platform/Platform.h"
#include "hud/FightersBehind.h"
#include "hud/ScreenArea.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(GivesWay, Component, (places, signs, patience, staysPut), ())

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

int GivesWay::Covered() const {
    const Rectangle& own = *Object().GetRectangle();
    const auto isOver = [&own](const Ref<SceneObject>& sign) {
        return sign && sign->IsActiveInHierarchy() && ScreenArea(own).Touches(ScreenArea(*sign->GetRectangle()));
    };
    // The weights keep the order of importance: one sign, the player and a rival behind it make
    // 100 + 2 + 1 = 103, and no usual number of fighters outweighs a sign.
    constexpr int MoreThanAllFighters = 100;
    const int overSigns = int(std::ranges::count_if(signs, isOver)) * MoreThanAllFighters;
    constexpr int MoreThanItsReader = 3;
    return overSigns + (HidesSubject() ? MoreThanItsReader : 0) + FightersBehind(own);
}

bool GivesWay::HidesSubject() const { return subject && IsBehind(*Object().GetRectangle(), *subject); }

void GivesWay::OnCreate() {
    if (Platform::Current().isMobile) places.clear();
    places.insert(places.begin(), Place());
}

void GivesWay::OnEnable() {
    StandAt(places.front());
    FindPlace();
    coveringFor = 0;
}

void GivesWay::OnFrame() {
    if (staysPut) return;
    const int bearable = patience > 0 ? 1 : 0;  // a rival who passes by drives nobody patient away
    coveringFor += Time().delta;
    // Only time above 0 is taken back here, so a rest that is still running goes on.
    if (Covered() <= bearable) coveringFor = std::min(coveringFor, 0.0f);
    if (HidesSubject()) coveringFor = std::max(coveringFor, 0.0f);  // without a rest
    if (coveringFor <= patience) return;
    constexpr float Rest = 5;  // times its patience, or it would flit from place to place
    // With a patience of 2 this is -10, so 12 seconds of covering pass before the next move,
    // unless the subject is hidden.
    coveringFor = -Rest * patience;
    const glm::vec3 before = Place().anchoredPosition;
    FindPlace();
    auto* group = Object().GetComponent<CanvasGroup>();
    if (group && Place().anchoredPosition != before) group->alpha = 0;  // it fades in again
}

bool GivesWay::FindPlace() {
    if (auto* fitter = Object().GetComponent<ContentSizeFitter>()) fitter->Apply(0);  // to what it says by now
    PlaceOnScreen best = Place();
    int fewest = Covered();
    for (const PlaceOnScreen& place : places) {
        if (fewest == 0) break;
        StandAt(place);
        const int covered = Covered();
        // Only a better score wins, so on a tie it stays where it is.
        if (covered >= fewest) continue;
        fewest = covered;
        best = place;
    }
    StandAt(best);
    return fewest == 0;
}

}  // namespace vorlan
