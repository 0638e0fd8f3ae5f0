#pragma once

#include "menu/store/AbstractStoreUIManager.h"
#include "menu/store/CoinStoreCatalogItem.h"

namespace vorlan {

// The special offers: the two packs for newcomers in places of their own, and a tile for each other one.
class SaleStoreManager : public AbstractStoreUIManager {
public:
    Ref<SalesStoreCatalogItem> welcomePackx5, welcomePackx4;

protected:
    void OnCreate() override;
    bool IsShown(const StoreItemWrapper& storeItem) const override;
    void OnTilesShown() override;

private:
    Subscription loaded, playerChanged;
};

}  // namespace vorlan
