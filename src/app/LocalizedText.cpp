/*
 * Keeps a label filled with the text of its key. OnCreate saves the authored text before anything
 * overwrites it; OnStart then asks the manager for the first fill and listens for later changes of
 * language, each of which ends in Fill.
 */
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

std::string LocalizedText::Text(std::string_view otherwise) const {
    std::string text = LocalizationManager::GetLocalizedValue(LocalizedKey(), otherwise);
    // With no language loaded and an empty `otherwise`, the key itself comes back; players
    // shouldn't read that, nor a prefix and suffix around nothing.
    if (text == LocalizedKey()) return std::string(otherwise);
    text = prefix + text + suffix;
    if (uppercase) text = ToUpper(text);
    // Applied last, so it wins if both flags are set.
    if (lowercase) text = ToLower(text);
    return text;
}

void LocalizedText::Fill() {
    if (!label) return;
    label->text = Text(authored);
    OnTextLocalized.Call(*label);
}

void LocalizedText::SetKey(std::string_view newKey) {
    if (key == newKey) return;
    key = newKey;
    Fill();
}

}  // namespace vorlan
