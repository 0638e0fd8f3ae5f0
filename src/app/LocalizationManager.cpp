/*
 * Chooses the player's language, joins its text files into one JSON tree and answers lookups by
 * dotted keys. A load goes through LoadLocalizedText and ReadLanguage; only when that succeeds are
 * the tree and lastLanguage replaced, the choice stored in the settings and listeners told.
 * Lookups normalise the key, walk the tree with Find and let Expand fill in embedded tags
 * recursively. A non-empty lastLanguage is the sign for all of them that texts are there.
 */
#include "app/LocalizationManager.h"

#include "app/AssetBundleManager.h"
#include "app/AudioManager.h"
#include "app/LocalizedText.h"
#include "app/Text.h"
#include "app/TextTags.h"
#include "base/JoinJson.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/TextAsset.h"
#include "engine/platform/Platform.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(LocalizationManager, DebuggableComponent,
    (localizationEnabled, defaultLanguage, maxTries, timeBetweenTries, assetPath, languages), ())

// Keys are written by designers, texts also by strangers in the chat.
static constexpr size_t LongestText = 16 * 1024;

void LocalizationManager::OnStart() {
    // The start of the game loads it as soon as there is content. A scene that was opened alone has nobody to do that.
    const AssetBundleManager* content = AssetBundleManager::Instance();
    const bool isStarting =
        content && EqualsIgnoreCase(Engine::Current().ActiveScene().name, content->splashScreenScene);
    if (!isStarting) LoadLocalizedText(PlayerLanguage(), true);
}

Subscription LocalizationManager::AttachOnLanguageChanged(std::function<void(const std::string&)> listener) {
    // Called before the listener is moved into the list, since it is empty afterwards. Without a
    // language it first hears of the next load that fires the event.
    if (IsSuccess()) listener(lastLanguage);
    return OnLanguageChanged.Add(std::move(listener));
}

bool LocalizationManager::IsEnabled(const std::string& language) const {
    auto found = languages.find(language);
    return found != languages.end() && found->second.enabled;
}

std::string LocalizationManager::SystemLanguage() const {
    if (!localizationEnabled) return defaultLanguage;
    // Whether the language is enabled doesn't matter here; PlayerLanguage checks that. If two
    // share an ISO code, the first by name wins, as the map is sorted.
    for (const auto& [name, language] : languages)
        if (language.isoCode == Platform::Current().language) return name;
    return defaultLanguage;
}

std::string LocalizationManager::PlayerLanguage() const {
    if (AudioManager* settings = AudioManager::Instance()) {
        const std::string& chosen = settings->Volumes().language;
        for (const auto& [name, language] : languages) {
            // The setting may hold a name or an ISO code in any case. What is returned is the
            // map's own key, because later lookups in `languages` are exact.
            const bool isChosen = EqualsIgnoreCase(chosen, name) || EqualsIgnoreCase(chosen, language.isoCode);
            if (isChosen && language.enabled) return name;
        }
    }
    const std::string system = SystemLanguage();
    return IsEnabled(system) ? system : defaultLanguage;
}

const LanguageConfiguration& LocalizationManager::SystemLanguageConfig() const {
    static const LanguageConfiguration Unknown;
    auto found = languages.find(PlayerLanguage());
    return found == languages.end() ? Unknown : found->second;
}

std::vector<std::string> LocalizationManager::OfferedLanguages() const {
    std::vector<std::string> offered;
    for (const auto& [name, language] : languages)
        if (language.enabled) offered.push_back(name);
    return offered;
}

void LocalizationManager::LoadLocalizedText(const std::string& language, bool fireEvent, bool force) {
    if (language == lastLanguage && !force) return;
    const bool isEnabled = IsEnabled(language);
    LogFormat("Loading langauge: {0}, enabled: {1}", language, isEnabled);
    // The default language passes even when it is disabled or not listed, which ends this
    // recursion. `force` isn't handed on, so if the default is already loaded, nothing happens.
    if (!isEnabled && language != defaultLanguage) return LoadLocalizedText(defaultLanguage, fireEvent);
    if (!ReadLanguage(language)) {
        // What is loaded stays.
        if (!IsSuccess() && language != defaultLanguage) LoadLocalizedText(defaultLanguage, fireEvent);
        return;
    }
    // The texts and this name must both be in place before listeners run, because they look up
    // texts at once and GetLocalizedValue asks IsSuccess.
    lastLanguage = language;
    if (AudioManager* settings = AudioManager::Instance()) {
        // A changed copy is set back whole, so the other settings stay as they are. After a
        // fallback this stores the language that was loaded, not the one asked for.
        VolumeConfiguration volumes = settings->Volumes();
        volumes.language = language;
        settings->SetVolumes(std::move(volumes));
    }
    if (fireEvent) OnLanguageChanged.Call(language);
}

bool LocalizationManager::ReadLanguage(const std::string& language) {
    // Packed, they are one file, "texts/english"; as written, one for each room, "texts/store.english".
    const std::string ending = ToLower(language);
    boost::json::object texts;
    for (const std::string& name : AssetLibrary::Current().NamesIn(assetPath)) {
        const bool isMeant = name.ends_with("/" + ending) || name.ends_with("." + ending);
        const auto* file = isMeant ? AssetBundleManager::LoadAsset<TextAsset>(name) : nullptr;
        if (!file) continue;
        // Caught for each file, so one that can't be parsed is reported and the others still
        // count.
        try {
            JoinJson(JsonPlace(ParseJson(name + ".json", file->text)).Object(), texts);
        } catch (const JsonError& error) { ::vorlan::LogError("There are texts missing: {0}", error.what()); }
    }
    if (texts.empty()) {
        ::vorlan::LogError("There are no texts for the language {0}", language);
        return false;
    }
    // Filled aside and moved in only now: a failed load leaves the previous texts untouched.
    // Pointers that Find gave out earlier end here.
    LocalizedTexts = std::move(texts);
    return true;
}

// Trims and lowers a key: " General.World " starts at 1, its last letter is at 13, so 13
// characters remain. For blanks alone, `start` is the size and the empty rest is returned,
// whatever the wrapped length.
static std::string Normalised(std::string_view key) {
    const size_t start = std::min(key.find_first_not_of(" \t\r\n"), key.size());
    return ToLower(key.substr(start, key.find_last_not_of(" \t\r\n") + 1 - start));
}

// Descends one section per dot: "general.deep.er" goes through "general" and "deep", then asks for
// "er". Names are compared exactly, so callers pass normalised keys. A missing section is logged;
// a missing last part, or a value that isn't a string, gives null silently.
const boost::json::string* LocalizationManager::Find(std::string_view key) const {
    const std::string_view whole = key;
    const boost::json::object* section = &LocalizedTexts;
    for (size_t dot = key.find('.'); dot != key.npos; dot = key.find('.')) {
        const boost::json::value* next = section->if_contains(key.substr(0, dot));
        if (!next) ::vorlan::LogWarning("Key: {0} not found for language: {1}", whole, PlayerLanguage());
        if (!next || !next->is_object()) return nullptr;
        section = &next->get_object();
        key.remove_prefix(dot + 1);
    }
    const boost::json::value* text = section->if_contains(key);
    return text ? text->if_string() : nullptr;
}

// `keysAround` holds the keys whose texts are being expanded, outermost first. A tag that names
// one of them stays as written, so "{general.ping}" and "{general.pong}" naming each other come to
// an end.
std::string LocalizationManager::Expand(std::string_view text, std::vector<std::string>& keysAround) const {
    std::string expanded;
    size_t at = 0;
    while (const std::optional<TextTag> tag = FindTag(text, at)) {
        expanded += text.substr(at, tag->start - at);
        at = tag->end;
        std::string key = Normalised(tag->key);
        const bool namesItself = std::ranges::find(keysAround, key) != keysAround.end();
        // The length is checked before each tag, so the result can exceed the limit; from then on
        // the tags of this text are copied unexpanded. A tag whose key has no text vanishes.
        if (namesItself || expanded.size() > LongestText) {
            expanded += text.substr(tag->start, tag->end - tag->start);
        } else if (const boost::json::string* found = Find(key)) {
            keysAround.push_back(std::move(key));
            expanded += ApplyTagFunction(Expand(*found, keysAround), tag->function);
            // Taken off again, so that the same key may appear twice side by side; only nesting
            // within itself is barred.
            keysAround.pop_back();
        }
    }
    return expanded.append(text.substr(at));
}

std::string LocalizationManager::GetLocalizedValue(std::string_view key, std::string_view otherwise) {
    const LocalizationManager* manager = Instance();
    if (!manager || !manager->IsSuccess()) return std::string(otherwise.empty() ? key : otherwise);
    // The key counts as being expanded from the start, so a text that embeds itself stops at the
    // first level.
    std::vector<std::string> keysAround{Normalised(key)};
    const boost::json::string* text = manager->Find(keysAround.front());
    return manager->Expand(text ? std::string_view(*text) : otherwise, keysAround);
}

std::string LocalizationManager::GetLocalizedValueWithPrefix(
    std::string_view prefix, std::string_view key, std::string_view otherwise) {
    return GetLocalizedValue(Format("{0}.{1}", {prefix, key}), otherwise);
}

std::string LocalizationManager::FormatLocalizedValue(
    std::string_view key, std::initializer_list<LogArgument> arguments) {
    // Arguments go in after the tags are expanded, so a tag inside an argument stays as written.
    return Format(GetLocalizedValue(key), arguments);
}

void LocalizationManager::ChangeText(LocalizedText& text) { StartRoutine(CRChangeText(text)); }

// Holds a Ref, as the label may be destroyed while this waits. With maxTries at 3 it looks four
// times, about 0, 1, 2 and 3 timeBetweenTries after the start, then gives up.
Routine LocalizationManager::CRChangeText(Ref<LocalizedText> text) {
    for (int tries = 0; tries <= maxTries; ++tries) {
        if (IsSuccess()) {
            if (text) text->Fill();
            co_return;
        }
        co_await Seconds(timeBetweenTries);
    }
}

std::string LocalizationManager::ReplaceTags(std::string_view text) {
    const LocalizationManager* manager = Instance();
    std::vector<std::string> keysAround;
    return manager ? manager->Expand(text, keysAround) : std::string(text);
}

}  // namespace vorlan
