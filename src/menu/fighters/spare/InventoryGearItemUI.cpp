/*
 * Draws the picture of a linked catalogue item and turns a press into a change of the selected
 * fighter's gear.
 */
#include "menu/fighters/spare/InventoryGearItemUI.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "player/inventory/InventoryManager.h"
#include "player/store/StoreManager.h"

namespace vorlan {

VORLAN_COMPONENT(
    InventoryGearItemUI, Component, (linkedCatalogItem, gearType, gearImage, disableGearImage), (OnSelectGear))

void InventoryGearItemUI::OnEnable() {
    SetShown(disableGearImage, linkedCatalogItem.empty());
    if (const CatalogData::Item item = StoreManager::catalogData.Find(linkedCatalogItem))
        StoreManager::LoadImagesprite(*item, gearImage.Get());
}

void InventoryGearItemUI::OnSelectGear() {
    InventoryManager& inventory = *InventoryManager::Instance();
    const sim::Characters wearer = inventory.SelectedCharacter();
    // A null item empties the slot, and gearType has to name that slot, since there is no item to
    // ask.
    if (linkedCatalogItem.empty()) return inventory.EquipGear(wearer, nullptr, gearType);
    const CatalogData::Item item = StoreManager::catalogData.Find(linkedCatalogItem);
    // A press on what he doesn't own, or what this fighter can't wear, changes nothing. The slot
    // comes from the item here, not from gearType.
    if (item && item->InventoryItem() && item->CustomData->CanEquip(wearer))
        inventory.EquipGear(wearer, item.get(), item->CustomData->ItemType());
}

}  // namespace vorlan
