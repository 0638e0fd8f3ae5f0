/*
 * Switches toggles and keeps a group down to one that is on. Toggles join their group's list when
 * enabled and leave it when disabled, so a hidden one neither counts nor is switched off. Clicks
 * go through SetIsOn, which applies the group's rule; Set only stores, shows and notifies.
 */
#include "engine/controls/Toggle.h"

#include "engine/objects/AuthoredType.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(ToggleGroup, Component, (allowSwitchOff), ())
VORLAN_COMPONENT(Toggle, Selectable, (isOn, group, checkmark, onValueChanged), ())

std::vector<Toggle*> ToggleGroup::Toggles() const {
    std::vector<Toggle*> all;
    for (const Ref<Toggle>& toggle : members)
        if (toggle && toggle->IsActiveAndEnabled()) all.push_back(toggle.Get());
    return all;
}

std::vector<Toggle*> ToggleGroup::ActiveToggles() const {
    std::vector<Toggle*> all = Toggles();
    std::erase_if(all, [](const Toggle* toggle) { return !toggle->isOn; });
    return all;
}

void Toggle::SetIsOn(bool value, bool notifies) {
    if (value == isOn) return;
    const bool isLastOn = group && !group->allowSwitchOff && group->ActiveToggles() == std::vector{this};
    if (!value && isLastOn) return;
    Set(value, notifies);
    // A listener may have switched it off again in the meantime.
    if (!group || !isOn) return;
    // A copy, as listeners may enable or disable toggles and so change the list.
    for (const Ref<Toggle>& other : std::vector(group->members))
        if (other && other.Get() != this && other->isOn) other->Set(false, notifies);
}

void Toggle::Set(bool value, bool notifies) {
    isOn = value;
    if (checkmark) checkmark->SetActive(isOn);
    if (notifies) onValueChanged.Invoke(isOn);
}

void Toggle::OnClick() { SetIsOn(!isOn); }

void Toggle::OnEnable() {
    Selectable::OnEnable();
    if (checkmark) checkmark->SetActive(isOn);
    if (!group) return;
    // Joining again puts it last, and once only. Empty entries go as well.
    std::erase_if(group->members, [this](const Ref<Toggle>& other) { return !other || other.Get() == this; });
    group->members.emplace_back(*this);
}

void Toggle::OnDisable() {
    Selectable::OnDisable();
    if (group) std::erase_if(group->members, [this](const Ref<Toggle>& other) { return other.Get() == this; });
}

}  // namespace vorlan
