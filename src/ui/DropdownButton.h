#pragma once

#include "engine/controls/Dropdown.h"

namespace vorlan {

// On a button that goes on to the next of several options at each press.
class DropdownButton : public Component {
public:
    Ref<Label> buttonText;
    std::vector<DropdownOption> Options;
    SceneEvent<> onClick;  // whenever the value is set
    float Value = 0;       // number of the current option

    void SetOptions(const std::vector<std::string>& texts);
    void ShowValue(float value);  // nothing beyond the options
    void SetValue(float value);   // the same, as the player's choice
    void OnButtonClicked();
    const DropdownOption& CurrentValue() const { return Options.at(size_t(Value)); }

private:
    void OnStart() override;

    Subscription clicked;
};

}  // namespace vorlan
