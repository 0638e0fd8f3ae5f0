/*
 * Passes a click on a fighter's element on: a fixed fighter goes to the inventory's UI manager
 * with his configuration, the random choice straight to CharacterInventory.
 */
#include "progression/screens/InventoryCharacterSelect.h"

#include "engine/objects/AuthoredType.h"
#include "progression/screens/CharacterInventory.h"
#include "progression/screens/InventoryUIManager.h"

namespace vorlan {

VORLAN_COMPONENT(InventoryCharacterSelect, CharacterInventoryElement, (), (OnSelect, OnSelectRandom))

void InventoryCharacterSelect::OnSelect() {
    if (CharacterConfig) InventoryUIManager::Instance()->OnCharacterSelect(*CharacterConfig);
}

void InventoryCharacterSelect::OnSelectRandom() {
    CharacterInventory::Instance()->SelectCharacter(sim::Characters::Random);
}

}  // namespace vorlan
