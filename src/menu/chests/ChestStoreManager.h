#pragma once

#include "menu/chests/ChestInformationPopup.h"
#include "menu/store/AbstractStoreUIManager.h"

namespace vorlan {

// Sells chests. What is bought is opened at once, or else at the next visit.
class ChestStoreManager : public AbstractStoreUIManager {
public:
    Ref<ChestInformationPopup> chestInformationPopup;

    void UpdateDescriptionPopup(const StoreItemWrapper& storeItem, bool programmatically) override;
    void HideItemPopup() override;

protected:
    void UpdateItemPopup() override;
    void OnTilesShown() override;
};

}  // namespace vorlan
