#pragma once

#include "engine/controls/Selectable.h"
#include "engine/objects/SceneEvent.h"

namespace vorlan {

class Toggle;

// Of its toggles only one is on at a time.
class ToggleGroup : public Component {
public:
    bool allowSwitchOff = false;  // else one of them always stays on

    std::vector<Toggle*> Toggles() const;  // that are active, in the order in which they joined
    std::vector<Toggle*> ActiveToggles() const;

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> members;
};

class Toggle : public Selectable {
public:
    bool isOn = false;  // SetIsOn changes it
    Ref<ToggleGroup> group;
    Ref<SceneObject> checkmark;  // shown while it is on
    SceneEvent<bool> onValueChanged;

    // Switches the group's other toggle off, with its own notice.
    void SetIsOn(bool value, bool notifies = true);

protected:
    void OnClick() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Set(bool value, bool notifies);
};

}  // namespace vorlan
