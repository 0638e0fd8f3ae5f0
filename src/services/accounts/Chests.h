#pragma once

#include "services/accounts/Transaction.h"

namespace vorlan::accounts {

// Draws a chest for the lowest free slot. None when all are taken.
std::optional<ItemInstance> PutChestInSlot(Transaction& call);
void FreeSlotOf(Transaction& call, const std::string& chestInstanceId);

// A chest that was begun while the clock ran ahead would stay shut for as long, and hold up all others.
void ShortenWaitForChests(Transaction& call);

bool IsSculptureTooMany(Transaction& call, const std::string& itemId);  // its fighter has all his stars

}  // namespace vorlan::accounts
