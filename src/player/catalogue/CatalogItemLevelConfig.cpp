#include "player/catalogue/CatalogItemLevelConfig.h"

#include "app/VorlanManager.h"

namespace vorlan {

void CatalogItemLevelConfig::PlayUnlockAudio(const Component* linkedObject) const {
    if (!unlockAudio.empty()) VorlanManager::PlayAudio(unlockAudio, linkedObject);
}

}  // namespace vorlan
