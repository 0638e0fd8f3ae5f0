#include "app/GameTypes.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"

namespace vorlan {

std::string ToTranslatedString(GameTypes type, size_t places) {
    if (type == GameTypes::FreeForAll && places == 2)
        return LocalizationManager::GetLocalizedValue("menu.room.gametypes.duel");
    return LocalizationManager::GetLocalizedValueWithPrefix(
        "menu.room.gametypes", EnumName(type), VorlanManager::CamelCaseToWhiteSpaces(EnumName(type)));
}

}  // namespace vorlan
