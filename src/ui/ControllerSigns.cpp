#include "ui/ControllerSigns.h"

#include "app/ControlNames.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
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

static bool IsControllerInHand() {
    return VorlanManager::ControllerConnected() && EventSystem::Current().ShowsSelection() &&
           Devices::Current().LastUsed() != DeviceKind::Keyboard;
}

void ControllerSign::OnFrame() {
    const std::string control = IsControllerInHand() ? InputMap::Current().Bound(action, ControlKind::Button) : "";
    SetShown(cap, !control.empty());
    if (!control.empty()) SetText(button, ControlName(control));
}

// On its lower right corner. What fills the whole screen says itself what to press.
void ControllerSigns::Mark(const Selectable* control, const std::string& action) {
    if (!control || !control->IsInteractable() || !control->Object().GetRectangle()) return;
    const Deck* deck = control->Object().GetComponentInChildren<Deck>();
    const auto corners = (deck ? deck->Object() : control->Object()).GetRectangle()->WorldCorners();
    const float lean = deck ? deck->slant * (corners[1].y - corners[0].y) / 2 : 0;
    auto isMarked = [&](const Marked& mark) { return mark.control == control; };
    if (corners[3].y <= 0 || std::any_of(marks.begin(), marks.begin() + int(used), isMarked)) return;
    if (used == marks.size()) marks.push_back({Instantiate(*sign, &Object()), nullptr});
    Marked& mark = marks[used++];
    mark.control = const_cast<Selectable&>(*control);
    mark.sign->action = action;
    mark.sign->Object().SetActive(true);
    mark.sign->Object().transform.SetPosition(corners[3] - glm::vec3(lean, 0, 0));
}

void ControllerSigns::OnLateFrame() {
    used = 0;
    const EventSystem& events = EventSystem::Current();
    const Selectable* selected = events.Selected();
    if (IsControllerInHand() && selected && selected->takesKeys) {
        if (!dynamic_cast<const Slider*>(selected)) Mark(selected, "Submit");
        if (const CancelReceiver* back = events.CancelHearer()) Mark(back->CancelControl(), "Cancel");
        for (const Shortcut* shortcut : Engine::Current().Running<Shortcut>())
            Mark(shortcut->Target(), shortcut->action);
        for (const TabPanel* panel : Engine::Current().Running<TabPanel>()) {
            Mark(panel->Beside(-1), "PreviousTab");
            Mark(panel->Beside(1), "NextTab");
        }
    }
    for (size_t i = used; i < marks.size(); ++i) marks[i].sign->Object().SetActive(false);
}

}  // namespace vorlan
