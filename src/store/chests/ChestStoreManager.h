/*
 * Replaces two steps of the common store screen for chests: what a pressed tile opens, and what
 * follows a purchase, which is a request to open the first item received.
 */
#pragma once

#include "store/chests/ChestInformationPopup.h"
#include "store/screens/AbstractStoreUIManager.h"

namespace vorlan {

// Sells chests. What is bought is opened at once.
class ChestStoreManager : public AbstractStoreUIManager {
public:
    Ref<ChestInformationPopup> chestInformationPopup;

    void OnPurchaseClick(const std::string& productId, const std::string& currency) override;
    void UpdateDescriptionPopup(const StoreItemWrapper& storeItem, bool programmatically) override;

private:
    void OnPurchasedChest(const accounts::PurchaseItemResult& purchase, const CatalogData::Item& chest);
};

}  // namespace vorlan
