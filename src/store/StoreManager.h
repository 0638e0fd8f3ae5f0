#pragma once

#include "app/DebuggableComponent.h"
#include "store/catalogue/CatalogItemWrapper.h"
#include "store/catalogue/CurrencyConfiguration.h"
#include "store/screens/AbstractStoreUIManager.h"

#include <map>
#include <string>
#include <vector>

namespace vorlan {

// What can be bought, and with what.
class StoreManager : public DebuggableComponent {
public:
    static StoreManager* Instance() { return instance.Get(); }

    std::vector<CurrencyConfiguration> currencyConfig;
    std::map<std::string, CatalogItemLevelConfig> catalogLevelItems;  // by the rarity's name

    static inline CatalogData catalogData;
    static inline std::map<std::string, RandomResultTableListing> RandomResultTables;  // by their ids
    static inline Ref<AbstractStoreUIManager> ActiveStore;                             // the one that is open

    static const CurrencyConfiguration* CurrencyConfig(std::string_view code);  // none for an unknown code
    static const CatalogItemLevelConfig* GetItemLevelConfig(CatalogItemLevel level);
    static std::optional<CatalogItemLevel> LevelOfTable(std::string_view tableId);  // whose items that table draws

private:
    void OnCreate() override;

    static inline Ref<StoreManager> instance;
};

}  // namespace vorlan
