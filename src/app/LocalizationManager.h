#pragma once

#include "app/InstanceComponent.h"
#include "base/Json.h"
#include "base/Listeners.h"
#include "base/Log.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

class LocalizedText;

struct LanguageConfiguration {
    std::string languageText;  // its own name, "Deutsch"
    bool enabled = true;
    std::string isoCode;  // "de"
};
VORLAN_DESCRIBE(LanguageConfiguration, (), (languageText, enabled, isoCode))

// All texts that players read, each found by a key: "toasts.room.rematch_failed". Languages go by their English names.
// A text may embed others: "{general.ok}", or in capitals "upper({general.ok})"; the functions are lower, upper, initcap,
// initcapfull and titlecase.
class LocalizationManager : public InstanceComponent<LocalizationManager> {
public:
    bool localizationEnabled = true;  // else everybody reads the default language
    std::string defaultLanguage = "English";
    int maxTries = 3;  // of a label that waits for the first language
    float timeBetweenTries = 1;
    std::string assetPath = "texts";
    std::map<std::string, LanguageConfiguration> languages;

    Listeners<const std::string&> OnLanguageChanged;
    // Tells the current language at once, too, when there is one.
    [[nodiscard]] Subscription AttachOnLanguageChanged(std::function<void(const std::string&)> listener);

    // What a key stands for, else `otherwise`, else nothing. As long as no language is loaded a key stands for itself.
    static std::string GetLocalizedValue(std::string_view key, std::string_view otherwise = {});
    static std::string GetLocalizedValueWithPrefix(
        std::string_view prefix, std::string_view key, std::string_view otherwise = {});
    // With the arguments in the places of "{0}", "{1}" and so on.
    static std::string FormatLocalizedValue(std::string_view key, std::initializer_list<LogArgument> arguments);
    static std::string ReplaceTags(std::string_view text);

    void LoadLocalizedText(const std::string& language, bool fireEvent, bool force = false);
    bool IsSuccess() const { return !lastLanguage.empty(); }
    std::string PlayerLanguage() const;  // his choice, else the device's, as far as the game speaks it
    std::string SystemLanguage() const;
    const LanguageConfiguration& SystemLanguageConfig() const;  // of PlayerLanguage
    std::vector<std::string> OfferedLanguages() const;          // all but those that content has switched off

    void ChangeText(LocalizedText& text);  // as soon as there is a language

private:
    void OnStart() override;
    bool IsEnabled(const std::string& language) const;
    bool ReadLanguage(const std::string& language);
    Routine CRChangeText(Ref<LocalizedText> text);
    const boost::json::string* Find(std::string_view key) const;
    std::string Expand(std::string_view text, std::vector<std::string>& keysAround) const;

    boost::json::object LocalizedTexts;
    std::string lastLanguage;
};

}  // namespace vorlan
