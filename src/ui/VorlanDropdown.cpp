/*
 * Shows a dropdown's options as translated texts while keeping their keys, so that they can be
 * translated again when the language changes.
 */
#include "ui/VorlanDropdown.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(VorlanDropdown, Component, (translateOptions, mlsPrefix), (TranslateOptions))

std::string VorlanDropdown::GetTranslation(const std::string& tag) const {
    // With the prefix "menu" the tag "Low" becomes "menu.Low". It is looked up as "menu.low", and
    // the spelling with capitals is passed along.
    const std::string key = mlsPrefix.empty() ? tag : mlsPrefix + "." + tag;
    return LocalizationManager::GetLocalizedValue(ToLower(key), key);
}

void VorlanDropdown::OnStart() {
    if (!dropdown) dropdown = Object().GetComponent<Dropdown>();
    if (!dropdown) return;
    // Keys that SetOptions brought before the start win over the dropdown's own.
    if (keys.empty()) keys = dropdown->options;
    TranslateOptions();
    if (auto* languages = LocalizationManager::Instance())
        languageChanged = languages->OnLanguageChanged.Add([this](const std::string&) { TranslateOptions(); });
}

void VorlanDropdown::SetOptions(std::vector<OptionData> options) {
    if (!dropdown) dropdown = Object().GetComponent<Dropdown>();
    keys = std::move(options);
    if (translateOptions) TranslateOptions();
    else if (dropdown) dropdown->SetOptions(keys);
}

void VorlanDropdown::TranslateOptions() {
    if (!translateOptions || !dropdown) return;
    // Works on a copy. If the keys themselves were overwritten, the next language would find texts
    // where it needs keys.
    std::vector<OptionData> translated = keys;
    for (OptionData& option : translated) option.text = GetTranslation(option.text);
    dropdown->SetOptions(std::move(translated));
}

}  // namespace vorlan
