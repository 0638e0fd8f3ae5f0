#include "menu/fighters/InventoryUIManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/CharacterSelectScreenManager.h"
#include "menu/store/StoreMenuManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryManager.h"

namespace vorlan {

VORLAN_COMPONENT(InventoryUIManager, Component, (characterSelectScreen, characterInventoryWrapper),
    (OnShowSelectedCharacterInventory))

bool InventoryUIManager::IsShown() const {
    return characterSelectScreen->Object().IsActiveInHierarchy() ||
           characterInventoryWrapper->Object().IsActiveInHierarchy();
}

static void Open(Component& screen, const TweenConfiguration& slide) {
    MenuManager::Instance()->TweenObjects(&screen.Object(), nullptr, slide, true, true);
}

void InventoryUIManager::OnShow(bool saveChanges, const InventoryActiveCharacterGear& gear) {
    characterInventoryWrapper->BeginVisit(saveChanges);
    characterInventoryWrapper->SetCharacterActiveGear(gear);
    Open(*characterSelectScreen, {.horizontal = true});
    characterSelectScreen->Show(gear);
}

void InventoryUIManager::OnCharacterSelect(CharacterConfig& config) {
    if (!config.Unlocked()) {
        if (StoreMenuManager* store = StoreMenuManager::Instance()) store->ShowItem(config.itemId);
        return;
    }
    characterSelectScreen->LookAt(config.characterName);
    characterInventoryWrapper->ShowPage(config);
    Open(*characterInventoryWrapper, {.horizontal = true});
}

void InventoryUIManager::OnShowSelectedCharacterInventory() {
    const InventoryManager& inventory = *InventoryManager::Instance();
    characterInventoryWrapper->BeginVisit(true);
    Open(*characterSelectScreen, {});
    characterSelectScreen->Show(inventory.SelectedCharacterGear());
    if (CharacterConfig* selected = VorlanManager::GetCharacterConfig(inventory.SelectedCharacter()))
        OnCharacterSelect(*selected);
}

}  // namespace vorlan
