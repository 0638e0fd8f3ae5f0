/*
 * Lets one plate win in each frame: Ask keeps the best request so far, and OnLateFrame shows it
 * and forgets it, so a plate that is no longer asked for vanishes.
 */
#include "hud/Hints.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "hud/GivesWay.h"

namespace vorlan {

VORLAN_COMPONENT(Hints, Component, (), ())

void Hints::Ask(LessonPlate& plate, Urgency asked) {
    // Among equally urgent plates the one already shown wins, whatever the order of calls, or else
    // the first to ask.
    if (next && (asked < urgency || (asked == urgency && !IsShown(plate)))) return;
    next = &plate;
    urgency = asked;
}

void Hints::OnLateFrame() {
    const bool canWait = next && urgency == Urgency::General && !IsShown(*next);
    if (canWait && !next->Object().GetComponent<GivesWay>()->FindPlace()) next = nullptr;
    if (shown.Get() != next.Get()) SetShown(shown, false);
    SetShown(next, true);
    shown = next;
    next = nullptr;
}

}  // namespace vorlan
