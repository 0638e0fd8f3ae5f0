/*
 * Keeps a list of buttons, each for one action and one kind of control, and binds the next control
 * that is pressed after a click on one of them. OnStart collects the buttons from the columns,
 * WaitFor begins a wait, OnFrame watches for the choice and EndWait closes the wait. Meanwhile the
 * EventSystem is off, so every way out has to pass through EndWait, or the menu would stay deaf.
 * Show redraws the buttons from InputMap and from the index in waiting.
 */
#include "menu/home/ControlsSettings.h"

#include "app/ControlNames.h"
#include "app/LocalizationManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "ui/Deck.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ControlsSettings, Component, (debug, columns), (OnReset))

void ControlsSettings::OnStart() {
    for (const Ref<SceneObject>& column : columns) {
        for (const SceneObject* line : column->Children()) {
            AddBinding(*line, "Key", ControlKind::Key);
            AddBinding(*line, "Button", ControlKind::Button);
        }
    }
    subscriptions.push_back(InputMap::Current().BindingsChanged.Add([this] { Show(); }));
    Show();
}

void ControlsSettings::AddBinding(const SceneObject& line, const char* buttonName, ControlKind kind) {
    auto* button = line.Find(buttonName)->GetComponent<VorlanButton>();
    const size_t index = bindings.size();
    bindings.push_back({line.name, kind, Ref<VorlanButton>(button)});
    // The index is captured and not a pointer, because bindings still grows and may move its
    // elements.
    subscriptions.push_back(button->onClick.Add([this, index] { WaitFor(index); }));
}

void ControlsSettings::WaitFor(size_t index) {
    EventSystem::Current().enabled = false;  // the control that is chosen does nothing else
    waiting = index;
    waitingSince = Time().frame;
    Show();
}

void ControlsSettings::Show() const {
    for (size_t i = 0; i < bindings.size(); ++i) {
        const Binding& binding = bindings[i];
        const SceneObject& button = binding.button->Object();
        button.GetComponent<Deck>()->look = waiting == i ? "teal" : "stone";
        const bool isKey = binding.kind == ControlKind::Key;
        const std::string control = InputMap::Current().Bound(binding.action, binding.kind);
        button.Find("Text")->GetComponent<Label>()->text =
            waiting == i ? LocalizationManager::GetLocalizedValue(
                               isKey ? "menu.controls.waiting.key" : "menu.controls.waiting.button")
            : isKey ? KeyName(control)
                    : ControlName(control);
    }
}

void ControlsSettings::EndWait() {
    // Without this, closing the page would switch on an EventSystem that something else may have
    // turned off.
    if (!waiting) return;
    waiting.reset();
    EventSystem::Current().enabled = true;
    Show();
}

static bool HasDevice(ControlKind kind) {
    const InputPlayer& player = InputMap::Current().Player(0);
    return kind == ControlKind::Key ? player.HasKeyboard() : player.JoystickCount() > 0;
}

// A wait for a key also ends on a button press, but a wait for a button goes on when an ordinary
// key is pressed. A fixed key, a new touch or the loss of the device ends both.
bool ControlsSettings::IsWaitOver(ControlKind kind) const {
    const bool isElsewhere = kind == ControlKind::Key && !InputMap::PressedControl(ControlKind::Button).empty();
    return isElsewhere || !HasDevice(kind) || InputMap::IsFixed(InputMap::PressedControl(ControlKind::Key)) ||
           std::ranges::any_of(Devices::Current().Touches(), &TouchPoint::isNew);
}

void ControlsSettings::OnFrame() {
    for (const Binding& binding : bindings) binding.button->interactable = HasDevice(binding.kind);
    if (!waiting || waitingSince == Time().frame) return;
    // The entry is looked up before EndWait empties waiting, as Bind still needs it.
    const Binding binding = bindings[*waiting];
    if (IsWaitOver(binding.kind)) return EndWait();
    const std::string control = InputMap::PressedControl(binding.kind);
    if (control.empty()) return;
    EndWait();
    InputMap::Current().Bind(binding.action, binding.kind, control);
}

void ControlsSettings::OnReset() {
    InputMap::Current().Reset();
    Show();
}

}  // namespace vorlan
