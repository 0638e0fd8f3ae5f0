/*
 * Builds the row of divisions anew whenever it is enabled. The old copies are removed, the
 * divisions are put in rising order, and the template is copied once for each and filled with its
 * cup and starting rating.
 */
#include "menu/account/DivisionList.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "engine/canvas/Image.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(DivisionList, Component, (division), ())

void DivisionList::OnEnable() {
    for (SceneObject* old : Object().Children()) Destroy(old);
    // This is a copy, so the rotation below leaves the manager's own order alone.
    std::vector<LeaderboardDivision> upwards = PlayFabManager::Instance()->leaderboardDivisions;
    const auto byRating = std::ranges::find(upwards, false, &LeaderboardDivision::isPosition);
    // Two divisions by place followed by A and B become A, B and then those two. This works only
    // while all divisions by place stand together at the front.
    std::ranges::rotate(upwards, byRating);  // places at the top stand first there
    int needed = 0;                          // also where places count
    for (const LeaderboardDivision& each : upwards) {
        // A division by place keeps the rating of the last one before it. If the highest by rating
        // begins at 1000, those by place show 1000 too, with their places on a second line.
        if (!each.isPosition) needed = each.min;
        SceneObject& shown = Instantiate(*division, &Object());
        shown.SetActive(true);
        shown.Find("Cup")->GetComponent<Image>()->sprite = each.icon;
        std::string from = InThousands(needed);
        if (each.isPosition)
            from += "\n" + LocalizationManager::FormatLocalizedValue("menu.leaderboards.top", {each.max});
        shown.Find("From")->GetComponent<Label>()->text = from;
    }
}

}  // namespace vorlan
