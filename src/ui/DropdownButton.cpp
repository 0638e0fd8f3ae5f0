/*
 * Turns each press of the button on the same object into a step to the next option, and goes back
 * to the first after the last. A press runs through SetValue, which leaves the number and the text
 * to ShowValue and then tells the listeners of onClick.
 */
#include "ui/DropdownButton.h"

#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "ui/VorlanButton.h"

namespace vorlan {

VORLAN_COMPONENT(DropdownButton, Component, (buttonText, Options, onClick), (OnButtonClicked))

void DropdownButton::OnStart() {
    auto* button = Object().GetComponent<VorlanButton>();
    if (!button) return;
    if (!button->onClick.bindings.empty())
        LogError(
            "{0}: Do not set listeners directly on the button when the DropdownButton script is attached. Set the "
            "OnClick on the DropdownButton script instead! ",
            Object().name);
    clicked = button->onClick.Add([this] { OnButtonClicked(); });
}

void DropdownButton::SetOptions(const std::vector<std::string>& texts) {
    Options.clear();
    for (const std::string& text : texts) Options.push_back({text, nullptr});
}

void DropdownButton::ShowValue(float value) {
    if (value < 0 || value >= float(Options.size())) return;
    Value = value;
    if (buttonText) buttonText->text = CurrentValue().text;
}

void DropdownButton::SetValue(float value) {
    ShowValue(value);
    // ShowValue leaves Value alone when the number is out of range, so with three options and
    // Value at 1 a 5 changes nothing and nobody is told.
    if (value == Value) onClick.Invoke();
}

void DropdownButton::OnButtonClicked() {
    const float next = Value + 1;
    SetValue(next >= float(Options.size()) ? 0 : next);
}

}  // namespace vorlan
