#pragma once

#include "menu/store/AbstractStoreUIManager.h"
#include "menu/store/CoinStoreCatalogItem.h"

namespace vorlan {

// The special offers. One pack stands large, everything else beside it.
class SaleStoreManager : public AbstractStoreUIManager {
public:
    std::vector<Ref<SalesStoreCatalogItem>> largePacks;  // of which the first that is sold is shown

protected:
    void OnCreate() override;
    bool IsShown(const StoreItemWrapper& storeItem) const override;
    void OnTilesShown() override;

private:
    void ShowLargePack(const vorlan::StoreData& store);
    void GoOnWithNext();

    std::string largeItemId;
    Subscription loaded;
};

}  // namespace vorlan
