/*
 * Looks up a currency's name under its code, as in "store.currencies.SC", in the singular for
 * exactly 1 and in the plural otherwise, 0 included.
 */
#include "player/catalogue/CurrencyConfiguration.h"

#include "app/LocalizationManager.h"

namespace vorlan {

std::string CurrencyConfiguration::Plural() const {
    return LocalizationManager::GetLocalizedValueWithPrefix("store.currencies." + code, "plural");
}

std::string CurrencyConfiguration::NameFor(int64_t amount) const {
    if (amount != 1) return Plural();
    return LocalizationManager::GetLocalizedValueWithPrefix("store.currencies." + code, "single");
}

}  // namespace vorlan
