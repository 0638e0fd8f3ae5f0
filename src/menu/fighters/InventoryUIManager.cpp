/*
 * Moves the menu between the screen of all fighters and the page of one. OnShow and ShowOwn first
 * begin a visit on the page, and OnCharacterSelect then fills the page and slides to it. The ways
 * back look into the menu's history for a screen that was already passed.
 */
#include "menu/fighters/InventoryUIManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/CharacterSelectScreenManager.h"
#include "menu/store/StoreMenuManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/inventory/InventoryManager.h"
#include "ui/SharedScreenManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(InventoryUIManager, Component, (characterSelectScreen, characterInventoryWrapper),
    (OnShowSelectedCharacterInventory))

bool InventoryUIManager::IsShown() const {
    return characterSelectScreen->Object().IsActiveInHierarchy() ||
           characterInventoryWrapper->Object().IsActiveInHierarchy();
}

void InventoryUIManager::OnShow(bool saveChanges, const InventoryActiveCharacterGear& gear) {
    characterInventoryWrapper->BeginVisit(saveChanges, gear.Character);
    characterInventoryWrapper->SetCharacterActiveGear(gear);
    MenuManager::Instance()->SlideTo(characterSelectScreen->Object());
    characterSelectScreen->Show(gear);
}

void InventoryUIManager::OnCharacterSelect(CharacterConfig& config) {
    if (!config.Unlocked()) {
        // A locked fighter changes neither the page nor the select screen.
        if (StoreMenuManager* store = StoreMenuManager::Instance()) store->ShowItem(config.itemId);
        return;
    }
    characterSelectScreen->LookAt(config.characterName);
    characterInventoryWrapper->ShowPage(config);
    MenuManager::Instance()->SlideTo(characterInventoryWrapper->Object());
}

void InventoryUIManager::OnShowSelectedCharacterInventory() {
    CharacterConfig* selected = VorlanManager::GetCharacterConfig(InventoryManager::Instance()->SelectedCharacter());
    if (!selected) return;
    ShowOwn(*selected);
    // The page has to show this fighter before it turns to his talents.
    if (selected->TalentTreeHasTokensLeft()) characterInventoryWrapper->ShowTalents();
}

void InventoryUIManager::ShowOwn(CharacterConfig& fighter) {
    characterInventoryWrapper->BeginVisit(true);
    OnCharacterSelect(fighter);
}

void InventoryUIManager::ShowAllFighters() {
    MenuManager::LeaveFor([this] {
        auto& all = *characterSelectScreen->Object().GetComponent<MenuScreen>();
        // A screen that is in the history is gone back to. It is slid to only when the page was
        // reached without it, as through ShowOwn.
        if (std::ranges::count(MenuManager::Instance()->history, &all) > 0)
            return SharedScreenManager::Instance()->OnBackClickedUntil(all);
        MenuManager::Instance()->SlideTo(characterSelectScreen->Object());
    });
}

void InventoryUIManager::Leave() {
    const std::vector<Ref<MenuScreen>>& wayBack = MenuManager::Instance()->history;
    // Searches from the latest screen backwards, past empty references and both screens of this
    // manager. From a history of lobby, all fighters and page it returns to the lobby; with
    // nothing but these two it stays.
    const auto before = std::ranges::find_if(wayBack.rbegin(), wayBack.rend(), [this](const Ref<MenuScreen>& screen) {
        return screen && &screen->Object() != &characterSelectScreen->Object() &&
               &screen->Object() != &characterInventoryWrapper->Object();
    });
    if (before != wayBack.rend()) SharedScreenManager::Instance()->OnBackClickedUntil(**before);
}

}  // namespace vorlan
