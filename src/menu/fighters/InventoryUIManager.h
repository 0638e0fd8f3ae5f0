#pragma once

#include "player/inventory/InventoryActiveCharacterGear.h"
#include "ui/MenuManager.h"

namespace vorlan {

class CharacterConfig;
class CharacterInventory;
class CharacterSelectScreenManager;

// Leads to the two screens where fighters are chosen and dressed: all of them, and the page of one.
class InventoryUIManager : public Component {
public:
    static InventoryUIManager* Instance() { return MenuManager::Get<InventoryUIManager>(); }

    Ref<CharacterSelectScreenManager> characterSelectScreen;
    Ref<CharacterInventory> characterInventoryWrapper;

    bool IsShown() const;
    // Lets the player choose for a place of his room that looks like `gear` now. Only what he chooses for himself, with
    // `saveChanges`, is also his choice from then on.
    void OnShow(bool saveChanges, const InventoryActiveCharacterGear& gear);
    void OnCharacterSelect(CharacterConfig& config);  // his page, or the store while he is locked
    void OnShowSelectedCharacterInventory();          // his talents, while he can learn one
    void ShowOwn(CharacterConfig& fighter);           // the same for another one of the player's
    void ShowAllFighters();                           // from the page of one
    void Leave();                                     // for where the player came from to choose
};

}  // namespace vorlan
