#include "ui/EventSelector.h"

#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

namespace vorlan {

VORLAN_COMPONENT(EventSelector, Component, (firstSelected, eventInputActions), ())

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
    if (!buttonToClick || (mustBeActive && !buttonToClick->IsInteractable())) return;
    engine.Part<LastEventAction>().frame = engine.time.frame;
    buttonToClick->Click();
}

bool EventSelector::CanSelect() {
    return VorlanManager::ControllerConnected() || Devices::Current().LastUsed() == DeviceKind::Keyboard;
}

void EventSelector::OnEnable() {
    if (CanSelect() && firstSelected) firstSelected->Select();
}

void EventSelector::OnFrame() {
    for (const EventInputAction& action : std::vector(eventInputActions)) action.CheckAndExecute();
    if (!IsActiveAndEnabled() || !CanSelect()) return;
    EventSystem& events = EventSystem::Current();
    auto isShown = [](const Selectable* control) { return control && control->Object().IsActiveInHierarchy(); };
    if (!isShown(events.Selected())) {
        const Ref<Selectable>& next = isShown(lastSelected.Get()) ? lastSelected : firstSelected;
        if (isShown(next.Get())) next->Select();
    }
    lastSelected = events.Selected();
}

}  // namespace vorlan
