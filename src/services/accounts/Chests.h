#pragma once

#include "services/accounts/Transaction.h"

namespace vorlan::accounts {

// Draws a chest for the lowest free slot. None when all are taken.
std::optional<ItemInstance> PutChestInSlot(Transaction& call);

}  // namespace vorlan::accounts
