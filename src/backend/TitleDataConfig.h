/*
 * Keeps one parsed record of title data that can come from two places. ReadCopy gives an early
 * value from the device's preferences, and Read puts the service's entry for this environment in
 * its place. Once Read has succeeded, further calls of it change nothing. Both go through Parse,
 * which logs a JsonError and reports false, so that bad text leaves the held record as it was.
 */
#pragma once

#include "app/VorlanManager.h"
#include "base/Json.h"
#include "base/Log.h"
#include "engine/platform/Preferences.h"
#include "services/accounts/EnvironmentConfig.h"

#include <map>
#include <optional>
#include <string>

namespace vorlan {

using TitleDataTexts = std::map<std::string, std::string, std::less<>>;

// A record of the service's title data: the entry for this build's environment, read once. What the game needs before the
// service has answered is remembered on the device.
enum class TitleDataCopy { None, OnDevice };

template <class Config>
class TitleDataConfig {
public:
    explicit TitleDataConfig(const char* key, TitleDataCopy copy = TitleDataCopy::None) : key(key), copy(copy) {}

    // Null until a read has succeeded. A later read assigns into the same optional, so the pointer
    // stays good while the record behind it changes.
    const Config* Get() const { return config ? &*config : nullptr; }
    const Config& GetOrEmpty() const { return config ? *config : empty; }

    void ReadCopy() {
        if (copy == TitleDataCopy::None || !Preferences::Current().HasKey(key)) return;
        // Parsed apart from the held record, because an error halfway would leave some fields
        // filled and others not.
        Config remembered;
        if (Parse(Preferences::Current().GetString(key), remembered)) config = std::move(remembered);
    }

    void Read(const TitleDataTexts& titleData) {
        const auto text = titleData.find(key);
        EnvironmentConfigHolder<Config> holder;
        if (isFromService || text == titleData.end() || !Parse(text->second, holder)) return;
        const Config* entry = holder.GetEnvironmentConfig(VorlanManager::Environment());
        // isFromService stays false here, so a later call may still bring the entry.
        if (!entry) return;
        config = *entry;
        isFromService = true;
        // Stores the chosen entry alone, without the other environments, which is why ReadCopy
        // parses a plain Config.
        if (copy == TitleDataCopy::OnDevice)
            Preferences::Current().SetString(key, boost::json::serialize(WriteJson(*config)));
    }

private:
    template <class Record>
    bool Parse(const std::string& text, Record& record) const {
        try {
            ReadJson(JsonPlace(ParseJson(key, text)), record);
            return true;
        } catch (const JsonError& error) {
            LogError("{0}", error.what());
            return false;
        }
    }

    static inline const Config empty{};
    // Kept as a pointer, so the text behind it must outlive this object.
    const char* key;
    TitleDataCopy copy;
    std::optional<Config> config;
    bool isFromService = false;
};

}  // namespace vorlan
