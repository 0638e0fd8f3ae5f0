/*
 * Tests how a look gets from the page, where it is tried on, to the fighter who wears it.
 * UpdateGear and EquipGear change what ShownGear tells, while the inventory's selected gear
 * follows after OnReadyClicked or the popup's OnUse. Where a test needs items to be the player's,
 * Find and Refresh come first. Other tests look at the names of looks and at stepping through
 * them.
 */
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/CharacterInventoryConfigPanel.h"
#include "menu/fighters/GrowthFixture.h"
#include "menu/store/FundsPopups.h"
#include "menu/store/StoreCatalogItem.h"

namespace vorlan {
namespace {

using LooksTest = GrowthTest;

TEST_F(LooksTest, ALookCountsOnceItIsConfirmed) {
    Find("skin.spartacus.1", -1);
    Refresh();
    CharacterInventory& page = *CharacterInventory::Instance();
    const InventoryManager& inventory = *InventoryManager::Instance();
    page.UpdateGear(StoreManager::catalogData.Catalog.at("skin.spartacus.1").get(), CatalogItemType::Skin);
    EXPECT_EQ(inventory.SelectedCharacterGear().SkinItemId, "");
    // Hidden first and then shown, so that the page really is opened a second time; showing an
    // open page would prove nothing.
    for (bool isShown : {false, true}) page.Object().SetActive(isShown);
    EXPECT_EQ(page.ShownGear().SkinItemId, "skin.spartacus.1") << "what isn't confirmed yet is still there";
    page.OnReadyClicked();
    EXPECT_EQ(inventory.SelectedCharacterGear().SkinItemId, "skin.spartacus.1");
}

TEST_F(LooksTest, ALookIsCalledAsItIsSold) {
    CharacterInventory& page = *CharacterInventory::Instance();
    const auto* look = page.Object().GetComponentInChildren<CharacterInventoryConfigPanel>(true);
    const auto nameWith = [&](const char* itemId, CatalogItemType type) {
        page.EquipGear(StoreManager::catalogData.Catalog.at(itemId).get(), type);
        return look->lookName->text;
    };
    EXPECT_EQ(look->lookName->text, "Spartacus");
    EXPECT_EQ(nameWith("palette.spartacus.2", CatalogItemType::ColorPalette), "Spartacus in green");
    // The green is gone from the name, since a palette that was only tried on doesn't stay for the
    // skin.
    EXPECT_EQ(nameWith("skin.spartacus.1", CatalogItemType::Skin), "Spartacus: Myrmidon");
    // The gear still holds the id of the skin, but the catalogue no longer has a name for it, so
    // the one in the fighter's config has to do.
    StoreManager::catalogData.Catalog.erase("skin.spartacus.1");
    EXPECT_EQ(CharacterNameOf(page.ShownGear()), fighter->skins[1].characterSkinDisplayName);
}

TEST_F(LooksTest, LooksAreSteppedThroughPastThoseOfOthers) {
    for (const char* item : {"skin.spartacus.1", "palette.spartacus.2"}) Find(item, -1);
    Refresh();
    // No index stands for his own look. The only skin found is number 1, so steps in both
    // directions go from none to 1 and back to none, past number 0.
    EXPECT_EQ(fighter->NextSkinIndex({}), 1);
    EXPECT_EQ(fighter->NextSkinIndex(1), std::nullopt) << "his own look is one, too";
    EXPECT_EQ(fighter->PreviousSkinIndex({}), 1);
    EXPECT_EQ(fighter->PreviousSkinIndex(1), std::nullopt);
    const CharacterConfigUI& looks = fighter->CharacterAssetConfig()->configUI;
    // Palettes have no empty step. Number 0 takes part without having been found, so 0 leads past
    // 1 to 2, and 2 leads round to 0.
    EXPECT_EQ(looks.NextPalette(0), &looks.colorPalettes[2]);
    EXPECT_EQ(looks.NextPalette(2), &looks.colorPalettes[0]);
    EXPECT_EQ(looks.PreviousPalette(0), &looks.colorPalettes[2]);
}

TEST_F(LooksTest, WhatAStorePutsOnAFighterStaysOn) {
    Find("skin.spartacus.1", -1);
    Refresh();
    CharacterInventory& page = *CharacterInventory::Instance();
    page.UpdateGear(StoreManager::catalogData.Catalog.at("skin.spartacus.1").get(), CatalogItemType::Skin);
    page.Object().SetActive(false);
    InventoryManager& inventory = *InventoryManager::Instance();
    // The fighter gets other gear, without a skin, while the page is closed. On its return the
    // page has to show this instead of the skin that was left on it unconfirmed.
    inventory.Wear({{fighter->characterName, {.Character = fighter->characterName, .ColorPaletteIndex = 1}}});
    inventory.SetSelectedCharacter(fighter->characterName);
    page.Object().SetActive(true);
    EXPECT_EQ(page.ShownGear().SkinItemId, "");
}

TEST_F(LooksTest, WhatIsTriedOnComesOffWithTheNextThingAndWhatIsBoughtStays) {
    CharacterInventory& page = *CharacterInventory::Instance();
    const auto& offered = StoreManager::catalogData.Catalog;
    const auto buy = [&](const char* itemId) { page.storeManager->OnBought.Call(*offered.at(itemId)); };
    page.EquipGear(offered.at("gear.head.crown").get(), CatalogItemType::Head);
    page.EquipGear(offered.at("gear.back.wings").get(), CatalogItemType::Back);
    // Head and back are different places, so the wings don't need the crown's. It comes off
    // because it was only tried on.
    EXPECT_EQ(page.ShownGear().HeadGearItemId, "");
    EXPECT_EQ(page.ShownGear().BackItemId, "gear.back.wings");
    buy("gear.back.wings");
    buy("skin.thor.1");  // for somebody else
    page.EquipGear(offered.at("gear.head.crown").get(), CatalogItemType::Head);
    EXPECT_EQ(page.ShownGear().BackItemId, "gear.back.wings");
    EXPECT_EQ(page.GetCharacterActiveGear(fighter->characterName).SkinItemId, "");
    EXPECT_EQ(InventoryManager::Instance()->SelectedCharacterGear().BackItemId, "") << "until it is confirmed";
}

TEST_F(LooksTest, WhoeverBuysOnHisOwnFightersPageCanPutOnAllThatHeStandsThereIn) {
    for (const char* item : {"skin.spartacus.1", "gear.back.banner"}) Find(item, -1);
    Refresh();
    StoreManager::Instance()->LoadStore("store.gear", {}, {}, true);
    game->Play(1);
    const StoreItemWrapper& banner = *StoreManager::StoresData["store.gear"].Find("gear.back.banner");
    CharacterInventory& page = *CharacterInventory::Instance();
    StorePurchaseSuccessfulPopup& popup = *page.storeManager->storeConfig.purchaseSuccessPopup;
    // The player's own visit comes last, because OnUse after the loop puts on what the page shows
    // then.
    for (const bool isOwn : {false, true}) {
        page.BeginVisit(isOwn);
        page.ShowPage(*fighter);
        page.UpdateGear(StoreManager::catalogData.Catalog.at("skin.spartacus.1").get(), CatalogItemType::Skin);
        page.storeManager->OnBought.Call(*banner.CatalogItem);
        popup.ShowPopup(banner);
        EXPECT_EQ(popup.useWrapper->IsActive(), isOwn) << "a bot has a look of his own";
    }
    popup.OnUse();
    // Only the banner was bought just now, yet the skin that the page showed with it is worn from
    // here on, too.
    const InventoryActiveCharacterGear gear = InventoryManager::Instance()->SelectedCharacterGear();
    EXPECT_EQ(gear.SkinItemId, "skin.spartacus.1");
    EXPECT_EQ(gear.BackItemId, "gear.back.banner");
    EXPECT_EQ(page.ShownGear(), gear);
}

TEST_F(LooksTest, AFighterKeepsHisLookWhenItsItemsComeLate) {
    const InventoryActiveCharacterGear look{.Character = fighter->characterName, .SkinItemId = "skin.spartacus.1"};
    Find(look.SkinItemId, -1);
    Refresh();
    InventoryManager::Instance()->Wear({{look.Character, look}});
    ASSERT_EQ(InventoryManager::Instance()->SelectedCharacterGear(), look);
    PlayFabAccount::Instance().Inventory().SetInventory({});  // as right after a change of account
    CharacterInventory::Instance()->ShowPage(*fighter);
    game->Play(1);
    Refresh();
    // The page was opened while the inventory was empty. Had it dropped the skin as one that the
    // player lacks, this click would save the fighter without it.
    CharacterInventory::Instance()->OnReadyClicked();
    EXPECT_EQ(InventoryManager::Instance()->SelectedCharacterGear(), look);
}

}  // namespace
}  // namespace vorlan
