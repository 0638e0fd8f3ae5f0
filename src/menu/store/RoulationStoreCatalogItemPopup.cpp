#include "menu/store/RoulationStoreCatalogItemPopup.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneObject.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/fighters/CharacterConfig.h"

namespace vorlan {

VORLAN_COMPONENT(RoulationStoreCatalogItemPopup, GearStoreCatalogItemPopup,
    (sculptureWrapper, characterLevelElement, sculptureAmount), ())

// Several of one kind are sold as a pack.
static CatalogData::Item SculptureIn(const CatalogData::Item& item) {
    const auto& bundle = item->catalogItem.Bundle;
    if (!bundle || GetBundleContent(*item).size() != 1 || bundle->BundledItems.empty()) return item;
    return StoreManager::catalogData.Find(bundle->BundledItems.front());
}

void RoulationStoreCatalogItemPopup::UpdatePopup(const StoreItemWrapper& storeItem) {
    GearStoreCatalogItemPopup::UpdatePopup(storeItem);
    const CatalogData::Item item = SculptureIn(storeItem.CatalogItem);
    CharacterConfig* fighter = item->CustomData->IsSculpture() ? item->CustomData->CharacterConfig() : nullptr;
    sculptureWrapper->SetActive(fighter);
    if (!fighter) return;
    const auto owned = fighter->CharacterInstance();
    const int stars = owned->CharacterResult ? owned->TitleData.CharacterLevel.Stars : 0;
    characterLevelElement->UpdateStars(*fighter, stars, false);
    const CharacterSculpturePriceConfig* next = fighter->SculptureLevelUpPriceConfig();
    sculptureAmount->Object().SetActive(next);
    if (next)
        sculptureAmount->text =
            std::to_string(item->InventoryAmount()) + " / " + std::to_string(next->SculpturesRequired);
}

}  // namespace vorlan
