/*
 * Fills the list of things that the page's fighter can wear, one tile for each item he owns or a
 * store offers, and turns presses and controller focus into changes of his look. Each tile is set
 * up as empty, owned or for sale, and that decides what a press does. Presses go to
 * CharacterInventory, whose GearChanged comes back here and sets the marks on the tiles. News from
 * the inventory or the store fills the list again and reuses tiles that still fit.
 */
#include "menu/fighters/CharacterInventoryConfigPanel.h"

#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"
#include "player/account/PlayFabManager.h"
#include "player/store/StoreManager.h"

#include <algorithm>
#include <set>
#include <utility>

namespace vorlan {

VORLAN_COMPONENT(InventoryCatalogItem, CatologItemUIBase,
    (resetWrapper, lockedWrapper, buyWrapper, currencyIcon, priceText, wornMark), (OnItemClick, OnHover))
VORLAN_COMPONENT(CharacterInventoryConfigPanel, Component, (types, lookName), ())

void InventoryCatalogItem::InitialiseAsReset(CatalogItemType place) {
    // With no catalogItem a press hands null to UpdateGear, which takes off what is worn here. For
    // a skin that means his own look, so the tile shows his preview image in place of the reset
    // sign.
    type = place;
    catalogItem = nullptr;
    const bool isOwnLook = type == CatalogItemType::Skin;
    if (isOwnLook) linkedItemImage->sprite = CharacterInventory::Instance()->CurrentConfig->previewImage;
    SetShown(linkedItemImage, isOwnLook);
    SetShown(resetWrapper, !isOwnLook);
    SetShown(lockedWrapper, false);
    if (background && !isOwnLook) background->look = "stone";
}

void InventoryCatalogItem::InitialiseAsUnlocked(const std::shared_ptr<const CatalogItemInventoryWrapper>& item) {
    Initialise(*item);
    // A reused tile may have been for sale until now: after a purchase the same item id comes back
    // as owned. Were storeItem kept, a press would still lead to buying.
    storeItem.reset();
    catalogItem = item;
    type = item->CustomData->ItemType();
    if (item->colorPalettePortrait) linkedItemImage->sprite = item->colorPalettePortrait;
    linkedItemImage->colour = glm::vec4(1);
    SetShown(resetWrapper, false);
    SetShown(lockedWrapper, false);
    SetShown(buyWrapper, false);
}

void InventoryCatalogItem::InitialiseAsLocked(const StoreItemWrapper& item) {
    Initialise(*item.CatalogItem);
    storeItem = item;
    catalogItem = item.CatalogItem;
    type = catalogItem->CustomData->ItemType();
    SetShown(resetWrapper, false);
    SetShown(lockedWrapper, true);
    // An item with prices in both currencies is shown in Vorlan coins, and silver coins count only
    // when that price is absent.
    const bool costsVorlanCoins = item.StoreItem.VirtualCurrencyPrices.contains(accounts::VorlanCoins);
    const ItemPrice price = item.GetPrice(costsVorlanCoins ? accounts::VorlanCoins : accounts::SilverCoins);
    if (currencyIcon) currencyIcon->sprite = price.texture;
    SetText(priceText, InThousands(price.Price()));
}

void InventoryCatalogItem::ShowWhetherWorn(
    const InventoryActiveCharacterGear& gear, const InventoryActiveCharacterGear& shown) {
    // A palette gets no mark while a skin is chosen, even if it is still stored in the gear. The
    // mark follows the chosen gear and buyWrapper the shown one, which includes what is tried on,
    // so two tiles of one section can stand out at once. A tile without an item matches a place
    // where nothing is worn.
    const bool isUnderSkin = type == CatalogItemType::ColorPalette && !gear.SkinItemId.empty();
    const std::string itemId = catalogItem ? catalogItem->ItemId() : "";
    SetShown(wornMark, !isUnderSkin && !storeItem && ItemIdOf(gear, type) == itemId);
    SetShown(buyWrapper, storeItem && ItemIdOf(shown, type) == itemId);
}

void InventoryCatalogItem::OnItemClick() {
    if (!storeItem) return CharacterInventory::Instance()->UpdateGear(catalogItem.get(), type);
    // The visible buyWrapper is the memory of the first press. It has to be read before EquipGear,
    // since a change of the look sets it anew. With a controller the focus has already tried the
    // item on, so the first press opens the popup.
    const bool wasTriedOn = buyWrapper && buyWrapper->IsActive();
    if (wasTriedOn || VorlanManager::LastActionWasController())
        CharacterInventory::Instance()->ShowBuyPopup(*storeItem);
    else CharacterInventory::Instance()->EquipGear(catalogItem.get(), type);
}

void InventoryCatalogItem::OnHover(bool hasFocus) {
    if (hasFocus && storeItem && VorlanManager::LastActionWasController())
        CharacterInventory::Instance()->EquipGear(catalogItem.get(), type);
}

// --- All places ---

static void DestroyAll(const std::vector<Ref<InventoryCatalogItem>>& tiles) {
    for (const Ref<InventoryCatalogItem>& tile : tiles)
        if (tile) Destroy(&tile->Object());
}

void CharacterInventoryConfigPanel::OnEnable() {
    // Emptying the list first leaves Initialise nothing to reuse, so each tile is built anew for
    // the present fighter.
    DestroyAll(std::exchange(inventoryGearItems, {}));  // it may be another fighter's page now
    CharacterInventory& page = *CharacterInventory::Instance();
    news.push_back(page.GearChanged.Add([this] { ShowWhatIsWorn(); }));
    news.push_back(PlayFabManager::Instance()->OnInventoryRetrievedFromServer.Add([this] { Initialise(); }));
    news.push_back(StoreManager::OnStoreLoaded.Add([this] { Initialise(); }));
    Initialise();
}

// Tiles that are there already stay, so that what the player has just tried on remains his choice.
void CharacterInventoryConfigPanel::Initialise() {
    // The old tiles wait in tilesBefore, AddTile takes back those it can use, and the rest are
    // destroyed. If A and B were there and now A and C are wanted, A stays, C is made and B goes.
    // The marks come last because new tiles have none yet.
    tilesBefore = std::exchange(inventoryGearItems, {});
    for (const GearSection& section : types) Fill(section);
    DestroyAll(std::exchange(tilesBefore, {}));
    ShowWhatIsWorn();
}

void CharacterInventoryConfigPanel::Fill(const GearSection& section) {
    CharacterInventory& page = *CharacterInventory::Instance();
    const sim::Characters character = page.CurrentConfig->characterName;
    const auto owned = PlayFabManager::Instance()->GetInventoryGearItems(character, section.type);
    std::vector<StoreItemWrapper> offered = PlayFabManager::GetCatalogItemsByType(character, section.type);
    std::set<std::string> shown;
    for (const auto& item : owned) shown.insert(item->ItemId());
    // Owned ids are in the set already, so an offer of something owned fails to insert and is
    // dropped, as is a second offer of the same item. With A owned and A, B, B offered, one B
    // remains.
    std::erase_if(
        offered, [&](const StoreItemWrapper& item) { return !shown.insert(item.CatalogItem->ItemId()).second; });
    // Something worn keeps its section open even if neither the inventory nor a store lists
    // anything for it. A hidden section adds no tiles, so its earlier ones are destroyed as
    // leftovers.
    const bool isWorn = !ItemIdOf(page.GetCharacterActiveGear(character), section.type).empty();
    const bool isShown = !owned.empty() || !offered.empty() || isWorn;
    SetShown(section.section, isShown);
    if (!isShown) return;
    if (section.canBeEmpty) AddTile(section, "Nothing").InitialiseAsReset(section.type);
    for (const auto& item : owned) AddTile(section, item->ItemId()).InitialiseAsUnlocked(item);
    for (const StoreItemWrapper& item : offered) AddTile(section, item.CatalogItem->ItemId()).InitialiseAsLocked(item);
}

InventoryCatalogItem& CharacterInventoryConfigPanel::AddTile(const GearSection& section, const std::string& name) {
    const auto known = std::ranges::find_if(tilesBefore, [&](const Ref<InventoryCatalogItem>& tile) {
        // The name alone isn't enough, because each section that can be empty has its own tile
        // called "Nothing".
        return tile && tile->Object().name == name && tile->Object().Parent() == section.wrapper.Get();
    });
    InventoryCatalogItem& tile =
        known == tilesBefore.end() ? Instantiate(*section.gearItem, section.wrapper.Get()) : **known;
    // Taken out here, or Initialise would destroy the tile together with the leftovers.
    if (known != tilesBefore.end()) tilesBefore.erase(known);
    tile.Object().name = name;
    tile.Object().SetActive(true);
    // Reused tiles move behind the others too, so the order of the calls in Fill becomes the order
    // in the section: nothing, owned, for sale.
    tile.Object().SetSiblingIndex(section.wrapper->ChildCount());
    inventoryGearItems.emplace_back(tile);
    return tile;
}

void CharacterInventoryConfigPanel::ShowWhatIsWorn() {
    CharacterInventory& page = *CharacterInventory::Instance();
    const InventoryActiveCharacterGear& gear = page.GetCharacterActiveGear(page.CurrentConfig->characterName);
    for (const Ref<InventoryCatalogItem>& tile : inventoryGearItems)
        if (tile) tile->ShowWhetherWorn(gear, page.ShownGear());
    SetText(lookName, CharacterNameOf(page.ShownGear()));
}

}  // namespace vorlan
