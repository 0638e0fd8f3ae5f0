/*
 * Looks up a game type's translation by its enum name, passing that name split into words along.
 */
#include "app/GameTypes.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"

namespace vorlan {

std::string ToTranslatedString(GameTypes type) {
    return LocalizationManager::GetLocalizedValueWithPrefix(
        "menu.room.gametypes", EnumName(type), VorlanManager::CamelCaseToWhiteSpaces(EnumName(type)));
}

}  // namespace vorlan
