/*
 * Keeps a control selected for players with keys or a controller, and lets keys click buttons.
 * Enabling selects the remembered control or the one to begin with. Each frame then runs the key
 * actions first, and afterwards either remembers the current selection, if it belongs to this
 * screen, or looks for a new one where it was lost. The selectors share one LastEventAction in the
 * Engine, so a frame has at most one such click.
 */
#include "ui/EventSelector.h"

#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "ui/Deck.h"
#include "ui/SharedScreenManager.h"

#include <utility>

namespace vorlan {

VORLAN_COMPONENT(EventSelector, Component, (firstSelected, untilThen, eventInputActions), ())

bool EventInputAction::NeedsAction() const {
    InputMap& inputs = InputMap::Current();
    return type != EventInputTypes::None && inputs.IsReady() && inputs.Player(0).WentDown(EnumName(type));
}

// One press does one thing: the key that has just opened a menu would else close it again.
struct LastEventAction {
    int64_t frame = -1;
};

void EventInputAction::CheckAndExecute() const {
    Engine& engine = Engine::Current();
    if (engine.Part<LastEventAction>().frame == engine.time.frame || !NeedsAction()) return;
    if (!buttonToClick || EventSystem::Current().HasGoneBack()) return;  // the same key has closed a popup
    if (mustBeActive && !EventSystem::CanReach(*buttonToClick)) return;
    // Noted before the click, because the click may enable another selector, whose own action for
    // the same key would else run in this frame.
    engine.Part<LastEventAction>().frame = engine.time.frame;
    buttonToClick->Click();
}

bool EventSelector::CanSelect() {
    return VorlanManager::ControllerConnected() || Devices::Current().LastUsed() == DeviceKind::Keyboard;
}

void EventSelector::BeginWith(Selectable& control) {
    firstSelected = control;
    lastSelected = nullptr;
    if (CanSelect()) control.Select();
}

static bool MayBeSelected(const Selectable* control) { return control && control->MayBeSelected(); }

Selectable* EventSelector::ToBeginWith() const {
    // The first choice is also returned when there is no untilThen, so the result may be null or a
    // control that can't be selected now.
    return MayBeSelected(firstSelected.Get()) || !untilThen ? firstSelected.Get() : untilThen.Get();
}

void EventSelector::Select(Selectable& next) const {
    // What is selected for now isn't remembered by OnFrame, which goes on looking each frame and
    // so moves to the first choice once that can be used.
    if (&next == untilThen.Get() || next.isAwaited) EventSystem::Current().SelectForNow(&next);
    else next.Select();
}

void EventSelector::BeginAnew() {
    lastSelected = nullptr;
    Selectable* next = ToBeginWith();
    if (CanSelect() && MayBeSelected(next)) Select(*next);
}

// A popup has a selector of its own, be it inside this screen. The frame around all screens has none.
bool EventSelector::IsMine(const Selectable& control) const {
    const auto* nearest = control.Object().GetComponentInParents<EventSelector>();
    const MenuScreen* screen = MenuScreen::Current();
    const bool isInFrame = !nearest && control.Object().GetComponentInParents<SharedScreenManager>();
    return nearest == this || (isInFrame && screen && &screen->Object() == &Object());
}

// The golden button is the one next step. A page of the menu has many others, and asks nothing.
Selectable* EventSelector::Answer() const {
    if (Object().GetComponent<MenuScreen>()) return nullptr;
    for (const Deck* deck : Object().GetComponentsInChildren<Deck>()) {
        // The deck has to be on the same object as its control; a golden deck on a child of the
        // control is passed over.
        auto* control = deck->look == "gold" ? deck->Object().GetComponent<Selectable>() : nullptr;
        if (control && EventSystem::CanReach(*control)) return control;
    }
    return nullptr;
}

void EventSelector::OnEnable() {
    // BeginWhereLeft holds for one enabling, as the flag is cleared here. Without it the screen
    // forgets its last control and begins anew.
    if (!std::exchange(comesBack, false)) lastSelected = nullptr;
    Selectable* next = lastSelected ? lastSelected.Get() : ToBeginWith();
    if (CanSelect() && next) Select(*next);
}

void EventSelector::OnFrame() {
    // Goes through a copy, since a click may change the list. It may also close this screen, hence
    // the check after it: a closed screen must not take the selection back.
    for (const EventInputAction& action : std::vector(eventInputActions)) action.CheckAndExecute();
    if (!IsActiveAndEnabled()) return;
    EventSystem& events = EventSystem::Current();
    if (MayBeSelected(events.Selected()) && !events.IsSelectedForNow()) {
        if (IsMine(*events.Selected())) lastSelected = events.Selected();
        return;
    }
    Selectable* next = MayBeSelected(lastSelected.Get()) ? lastSelected.Get() : ToBeginWith();
    // An awaited control is accepted even where the event system would not let it be selected yet.
    if (!MayBeSelected(next) || !(next->isAwaited || EventSystem::CanSelect(*next))) return;
    events.first = next;
    if (CanSelect()) Select(*next);
}

}  // namespace vorlan
