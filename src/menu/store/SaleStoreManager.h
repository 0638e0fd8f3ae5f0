#pragma once

#include "menu/store/AbstractStoreUIManager.h"
#include "menu/store/CoinStoreCatalogItem.h"

namespace vorlan {

// The special offers. Welcome packs have large places of their own, everything else stands beside them.
class SaleStoreManager : public AbstractStoreUIManager {
public:
    std::vector<Ref<SalesStoreCatalogItem>> welcomePacks;

protected:
    void OnCreate() override;
    bool IsShown(const StoreItemWrapper& storeItem) const override;
    void OnTilesShown() override;

private:
    Subscription loaded;
};

}  // namespace vorlan
