/*
 * Finds the player's progress on an item by its id; the result points into Content and holds until
 * that vector changes.
 */
#include "player/catalogue/UnlockableContent.h"

#include <algorithm>

namespace vorlan {

const PlayerActiveUnlockableItem* PlayerActiveUnlockableContent::GetActiveChallenge(std::string_view itemId) const {
    auto found = std::ranges::find(Content, itemId, &PlayerActiveUnlockableItem::ItemId);
    return found == Content.end() ? nullptr : &*found;
}

}  // namespace vorlan
