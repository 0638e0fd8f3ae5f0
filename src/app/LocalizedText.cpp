#include "app/LocalizedText.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(LocalizedText, DebuggableComponent, (key, prefix, suffix, uppercase, lowercase, platformOverrides), ())

void LocalizedText::OnCreate() {
    label = Object().GetComponent<Label>();
    if (label) authored = label->text;
}

void LocalizedText::OnStart() {
    LocalizationManager* texts = LocalizationManager::Instance();
    if (!texts) return;
    texts->ChangeText(*this);
    languageChanged = texts->OnLanguageChanged.Add([this](const std::string&) { Fill(); });
}

const std::string& LocalizedText::LocalizedKey() const {
    auto found = platformOverrides.find(std::string(EnumName(VorlanManager::Platform())));
    return found == platformOverrides.end() ? key : found->second;
}

void LocalizedText::Fill() {
    std::string value = LocalizationManager::GetLocalizedValue(LocalizedKey(), authored);
    if (!label || value == LocalizedKey()) return;
    value = prefix + value + suffix;
    if (uppercase) value = ToUpper(value);
    if (lowercase) value = ToLower(value);
    label->text = std::move(value);
    OnTextLocalized.Call(*label);
}

}  // namespace vorlan
