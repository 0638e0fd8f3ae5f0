#include "player/catalogue/CurrencyConfiguration.h"

#include "app/LocalizationManager.h"

namespace vorlan {

std::string CurrencyConfiguration::Name() const {
    return LocalizationManager::GetLocalizedValueWithPrefix("store.currencies." + code, "single");
}

std::string CurrencyConfiguration::Plural() const {
    return LocalizationManager::GetLocalizedValueWithPrefix("store.currencies." + code, "plural");
}

}  // namespace vorlan
