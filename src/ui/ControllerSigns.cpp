/*
 * Finds in each late frame the controls that a controller's buttons would press, and lays a sign
 * on each. Mark works out the place and takes the next sign from marks, copying a new one only
 * when all are in use. Where two would land on the same place the first keeps it, so the order of
 * the calls in OnLateFrame is their rank. Each sign looks up the button for its action by itself.
 */
#include "ui/ControllerSigns.h"

#include "app/ControlNames.h"
#include "app/OptionalParts.h"
#include "engine/controls/EventReceivers.h"
#include "engine/controls/EventSystem.h"
#include "engine/controls/Slider.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Rectangle.h"
#include "ui/Deck.h"
#include "ui/Shortcut.h"
#include "ui/TabPanel.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ControllerSign, Component, (action, cap, button), ())
VORLAN_COMPONENT(ControllerSigns, Component, (sign), ())

static bool ChoosesByController() { return IsControllerInHand() && EventSystem::Current().ShowsSelection(); }

void ControllerSign::OnFrame() {
    // Empty stands both for no controller and for an action without a button, and hides the cap in
    // either case.
    const std::string control = ChoosesByController() ? InputMap::Current().Bound(action, ControlKind::Button) : "";
    SetShown(cap, !control.empty());
    if (!control.empty()) SetText(button, ControlName(control));
}

// Parts run from the lower left at 0, 0 to the upper right at 1, 1, so this is the lower right.
static constexpr glm::vec2 Corner{1, 0};

// Half on its platform, at that part of it. What fills the whole screen says itself what to press. Where icons stand in a
// row it could be the next one's at a corner; a letter is too low to have it below.
void ControllerSigns::Mark(const Selectable* control, const std::string& action, glm::vec2 part) {
    if (!control || !control->IsInteractable() || !control->Object().GetRectangle()) return;
    const Deck* deck = control->Object().GetComponentInChildren<Deck>();
    const auto corners = (deck ? deck->Object() : control->Object()).GetRectangle()->WorldCorners();
    const glm::vec2 low = corners[0], size = glm::vec2(corners[2]) - low;
    const float half = sign->Object().GetRectangle()->Size().y / 2 * Canvas::Of(Object())->Scale();
    if (size.y < half) return;  // it is only just growing into its place
    // With a half of 20, a control 100 wide and 90 high has its sign in the middle below, as 100 <
    // 120 and 90 > 80.
    if (part == Corner && size.x < 6 * half && size.y > 4 * half) part.x = 0.5f;
    // Follows the leaning border: a slant of 0.2 on a height of 100 moves a lower corner 10 to the
    // left, and a place at half height not at all.
    glm::vec2 place = low + part * size + glm::vec2((deck ? deck->slant : 0) * size.y * (part.y - 0.5f), 0);
    // Holds place by reference, so it compares the value after the clamp below, which is also the
    // one stored.
    auto isThere = [&](const Marked& mark) { return mark.place == place; };
    place.y = std::max(place.y, half);  // it stays on the screen
    if (low.y <= 0 || EventSystem::IsCovered(*control, place) ||
        std::any_of(marks.begin(), marks.begin() + int(used), isThere))
        return;
    if (used == marks.size()) marks.push_back({Instantiate(*sign, &Object()), place});
    // Bound only now, since push_back can move the elements.
    Marked& mark = marks[used++];
    mark.place = place;
    mark.sign->action = action;
    mark.sign->Object().SetActive(true);
    mark.sign->Object().transform.SetPosition(glm::vec3(place, 0));
}

void ControllerSigns::OnLateFrame() {
    constexpr glm::vec2 Left{0, 0.5f}, Right{1, 0.5f};
    used = 0;
    if (ChoosesByController()) {
        const EventSystem& events = EventSystem::Current();
        const Selectable* selected = events.Selected();
        if (selected && selected->takesKeys) {
            if (events.HasSelection() && !dynamic_cast<const Slider*>(selected)) Mark(selected, "Submit", Corner);
            if (const CancelReceiver* back = events.CancelHearer()) Mark(back->CancelControl(), "Cancel", Corner);
        }
        for (const Shortcut* shortcut : Engine::Current().Running<Shortcut>())
            Mark(shortcut->Target(), shortcut->action, Corner);
        for (const TabPanel* panel : Engine::Current().Running<TabPanel>()) {
            // The signs stand at the ends of the row, whichever tab is open.
            if (panel->Beside(-1)) Mark(panel->toggles.front().Get(), "PreviousTab", Left);
            if (panel->Beside(1)) Mark(panel->toggles.back().Get(), "NextTab", Right);
        }
    }
    // Spare signs are kept for later frames. Without a controller used is 0 and all of them go.
    for (size_t i = used; i < marks.size(); ++i) marks[i].sign->Object().SetActive(false);
}

}  // namespace vorlan
