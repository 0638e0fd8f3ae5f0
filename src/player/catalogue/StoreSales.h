#pragma once

#include "player/catalogue/StoreData.h"

#include <optional>

// What each player finds in a store today. The service sells by the same rules, those of DailyRotation.h and SalesRotation.h.
namespace vorlan {

void RotateDaily(StoreData& store, UtcTime day);  // leaves what a store with daily offers sells on that day

// In place of some items a store sells others that are cheaper, for a while and not without end.
struct RunningSale {
    StoreItemWrapper SaleItem;  // sold in place of the normal one
    UtcTime End;
    int AmountLeft = 0;  // that the player may still buy
};
std::optional<RunningSale> FindSale(const StoreData& store, const StoreItemWrapper& normalItem);

const StoreItemWrapper* FindNormalItem(const StoreData& store, std::string_view saleItemId);  // none for a normal one
void CountSaleItem(const StoreItemWrapper& boughtItem);  // nothing for a normal one

}  // namespace vorlan
