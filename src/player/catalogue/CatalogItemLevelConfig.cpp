/*
 * Plays the sound set for a rarity, which may be none, and looks up a rarity's translated name,
 * with its enum name as the fallback.
 */
#include "player/catalogue/CatalogItemLevelConfig.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"

namespace vorlan {

void CatalogItemLevelConfig::PlayUnlockAudio(const Component* linkedObject) const {
    if (!unlockAudio.empty()) VorlanManager::PlayAudio(unlockAudio, linkedObject);
}

std::string RarityName(accounts::CatalogItemLevel rarity) {
    return LocalizationManager::GetLocalizedValueWithPrefix("store.rarities", EnumName(rarity), EnumName(rarity));
}

}  // namespace vorlan
