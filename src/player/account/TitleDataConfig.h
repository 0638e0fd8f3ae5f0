#pragma once

#include "app/VorlanManager.h"
#include "engine/platform/StoredRecord.h"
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

    const Config* Get() const { return config ? &*config : nullptr; }
    const Config& GetOrEmpty() const { return config ? *config : empty; }

    void ReadDeviceCopy() {
        if (copy == TitleDataCopy::OnDevice) config = ReadCopy<Config>(key);
    }

    void Read(const TitleDataTexts& titleData) {
        const auto text = titleData.find(key);
        if (isFromService || text == titleData.end()) return;
        const auto holder = ReadStored<EnvironmentConfigHolder<Config>>(key, text->second);
        const Config* entry = holder ? holder->GetEnvironmentConfig(VorlanManager::Environment()) : nullptr;
        if (!entry) return;
        config = *entry;
        isFromService = true;
        if (copy == TitleDataCopy::OnDevice) WriteCopy(key, *config);
    }

private:
    static inline const Config empty{};
    const char* key;
    TitleDataCopy copy;
    std::optional<Config> config;
    bool isFromService = false;
};

}  // namespace vorlan
