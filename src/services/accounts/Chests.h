#pragma once

#include "services/accounts/Transaction.h"

namespace vorlan::accounts {

// Draws a chest for the lowest free slot. None when all are taken.
std::optional<ItemInstance> PutChestInSlot(Transaction& call);
void FreeSlotOf(Transaction& call, const std::string& chestInstanceId);

bool IsSculptureTooMany(Transaction& call, const std::string& itemId);  // its fighter has all his stars

}  // namespace vorlan::accounts
