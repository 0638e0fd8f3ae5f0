#pragma once

#include "player/catalogue/StoreData.h"

#include <optional>

// What each player finds on sale: in place of some items a store sells others that are cheaper, for a while and not
// without end. They are drawn by the schedule of SalesRotation.h and remembered with the player.
namespace vorlan {

void UpdatePlayerTitleStoreInformation(const StoreData& store);  // draws anew when that is due

struct RunningSale {
    StoreItemWrapper SaleItem;  // sold in place of the normal one
    UtcTime End;
    int AmountLeft = 0;  // that the player may still buy
};
std::optional<RunningSale> FindSale(const StoreData& store, const StoreItemWrapper& normalItem);

const StoreItemWrapper* FindNormalItem(const StoreData& store, std::string_view saleItemId);  // none for a normal one
void CountSaleItem(const StoreItemWrapper& boughtItem);  // nothing for a normal one

}  // namespace vorlan
