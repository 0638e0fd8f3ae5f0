/*
 * Has the scroll view on its object reveal a control when the shown selection moves to it, once
 * for each change.
 */
#include "ui/AutoScrollRect.h"

#include "engine/controls/EventSystem.h"
#include "engine/controls/ScrollView.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"

namespace vorlan {

VORLAN_COMPONENT(AutoScrollRect, Component, (scrollSpeed, offset), ())

void AutoScrollRect::OnFrame() {
    const EventSystem& events = EventSystem::Current();
    Selectable* selected = events.ShowsSelection() ? events.Selected() : nullptr;
    if (!selected || lastSelected == selected) return;
    // Stored before the checks below, so that the view is moved once and the player can then
    // scroll away without being pulled back.
    lastSelected = selected;
    auto* view = Object().GetComponent<ScrollView>();
    const Rectangle* rectangle = selected->Object().GetRectangle();
    if (view && view->content && rectangle && selected->Object().IsInside(view->content->Object()))
        view->Reveal(*rectangle, offset, scrollSpeed);
}

}  // namespace vorlan
