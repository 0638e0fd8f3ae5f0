#pragma once

#include "services/accounts/Transaction.h"

// What players own: coins and items. Every change of an amount is written into the ledger.
namespace vorlan::accounts {

int32_t Balance(Transaction& call, const std::string& currency);
std::map<std::string, int32_t> Balances(Transaction& call);  // of every currency that there is

// Takes all of it or nothing.
bool TryPay(Transaction& call, const std::string& currency, int64_t amount);
void Earn(Transaction& call, const std::string& currency, int64_t amount);

int64_t AmountOf(Transaction& call, const std::string& itemId);
inline bool Owns(Transaction& call, const std::string& itemId) { return AmountOf(call, itemId) > 0; }
std::vector<ItemInstance> Inventory(Transaction& call, const std::string& player);

// A bundle isn't kept: its contents are. Returns what the player holds now of each, a chest first.
std::vector<ItemInstance> Grant(Transaction& call, const CatalogItem& item, int64_t amount = 1);
bool TryTake(Transaction& call, const std::string& itemId, int64_t amount);
bool TryTakeInstance(Transaction& call, const ItemInstance& instance);  // one, if there are several in it

}  // namespace vorlan::accounts
