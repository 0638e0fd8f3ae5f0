#pragma once

#include "app/LocalizationManager.h"

#include <string>

namespace vorlan {

// A text in a record of the content.
struct LocalizedItem {
    std::string Key;
    std::string DefaultTranslation;

    std::string LocalizedValue() const { return LocalizationManager::GetLocalizedValue(Key, DefaultTranslation); }
};
VORLAN_DESCRIBE(LocalizedItem, (), (Key, DefaultTranslation))

}  // namespace vorlan
