#pragma once

#include "services/accounts/Records.h"

#include <string>
#include <vector>

namespace vorlan {

using accounts::UnlockableItem;
using accounts::UnlockableItemType;

// An item that is earned by playing, and how far the player is with it.
struct PlayerActiveUnlockableItem : UnlockableItem {
    int FillAmount = 0;

    bool Filled() const { return FillAmount >= Value; }
};
VORLAN_DESCRIBE(PlayerActiveUnlockableItem, (UnlockableItem), (FillAmount))

struct PlayerActiveUnlockableContent {
    std::vector<PlayerActiveUnlockableItem> Content;

    const PlayerActiveUnlockableItem* GetActiveChallenge(std::string_view itemId) const;
};
VORLAN_DESCRIBE(PlayerActiveUnlockableContent, (), (Content))

}  // namespace vorlan
