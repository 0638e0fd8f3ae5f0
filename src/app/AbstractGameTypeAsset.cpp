#include "app/AbstractGameTypeAsset.h"

#include "app/LocalizationManager.h"
#include "sim/frame/AbstractGameType.h"

namespace vorlan {

std::string AbstractGameTypeAsset::Text(std::string_view key) const {
    return LocalizationManager::GetLocalizedValue(Format("menu.room.gamemodes.{0}.{1}", {type.Name, key}));
}

}  // namespace vorlan
