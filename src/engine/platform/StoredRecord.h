#pragma once

#include "base/JsonText.h"
#include "base/Log.h"
#include "engine/platform/Preferences.h"

#include <optional>
#include <string>

// Records that are kept as texts, on this device or elsewhere. One that nobody can read counts as missing.
namespace vorlan {

template <class Record>
std::optional<Record> ReadStored(const std::string& name, const std::string& text) {
    try {
        return ParseRecord<Record>(name, text);
    } catch (const JsonError& error) {
        LogError("What was stored can't be read: {0}", error.what());
        return std::nullopt;
    }
}

template <class Record>
std::optional<Record> ReadCopy(const std::string& key) {
    const Preferences& preferences = Preferences::Current();
    return preferences.HasKey(key) ? ReadStored<Record>(key, preferences.GetString(key)) : std::nullopt;
}

template <class Record>
void WriteCopy(const std::string& key, const Record& record) {
    Preferences::Current().SetString(key, ToJsonText(record));
}

}  // namespace vorlan
