#pragma once

#include "engine/controls/Dropdown.h"

namespace vorlan {

// Beside a dropdown whose options are keys of texts. They follow the language.
class VorlanDropdown : public Component {
public:
    using OptionData = DropdownOption;

    bool translateOptions = false;
    std::string mlsPrefix;  // in front of each key
    Ref<Dropdown> dropdown;

    std::string GetTranslation(const std::string& tag) const;
    void SetOptions(std::vector<OptionData> options);  // with keys as texts
    void TranslateOptions();

private:
    void OnStart() override;

    std::vector<OptionData> keys;
    Subscription languageChanged;
};

}  // namespace vorlan
