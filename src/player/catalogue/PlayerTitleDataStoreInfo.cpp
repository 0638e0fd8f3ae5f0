/*
 * Keeps a player's store records in a list searched by the type's name. GetDetails hands out a
 * copy, so a change only lasts once it goes back through SetDetails, which replaces the whole
 * record or appends a new one.
 */
#include "player/catalogue/PlayerTitleDataStoreInfo.h"

#include <algorithm>

namespace vorlan {

static auto Find(auto& details, std::string_view storeType) {
    return std::ranges::find(details, storeType, &PlayerTitleDataStoreInfoDetails::StoreType);
}

PlayerTitleDataStoreInfoDetails PlayerTitleDataStoreInfo::GetDetails(PlayerTitleDataStoreTypes type) const {
    const auto found = Find(Details, EnumName(type));
    return found == Details.end() ? PlayerTitleDataStoreInfoDetails{.StoreType = std::string(EnumName(type))} : *found;
}

void PlayerTitleDataStoreInfo::SetDetails(PlayerTitleDataStoreInfoDetails details) {
    const auto found = Find(Details, details.StoreType);
    if (found == Details.end()) Details.push_back(std::move(details));
    else *found = std::move(details);
}

}  // namespace vorlan
