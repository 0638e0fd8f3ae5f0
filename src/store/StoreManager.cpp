#include "store/StoreManager.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(StoreManager, Component, (currencyConfig, catalogLevelItems), ())

void StoreManager::OnCreate() {
    if (instance) return Destroy(&Object());  // the first one stays
    instance = this;
    KeepAcrossScenes(Object());
}

const CurrencyConfiguration* StoreManager::CurrencyConfig(std::string_view code) {
    if (!instance) return nullptr;
    const auto found = std::ranges::find(instance->currencyConfig, code, &CurrencyConfiguration::code);
    return found == instance->currencyConfig.end() ? nullptr : &*found;
}

const CatalogItemLevelConfig* StoreManager::GetItemLevelConfig(CatalogItemLevel level) {
    if (!instance) return nullptr;
    const auto found = instance->catalogLevelItems.find(std::string(EnumName(level)));
    return found == instance->catalogLevelItems.end() ? nullptr : &found->second;
}

std::optional<CatalogItemLevel> StoreManager::LevelOfTable(std::string_view tableId) {
    if (!instance) return std::nullopt;
    for (const auto& [name, config] : instance->catalogLevelItems) {
        CatalogItemLevel level{};
        if (config.lootTableId == tableId && EnumFromName(std::string_view(name), level)) return level;
    }
    return std::nullopt;
}

}  // namespace vorlan
