/*
 * Passes clicks on: a tile's fighter goes to InventoryUIManager, which looks whether he is locked,
 * the random choice straight to CharacterInventory.
 */
#include "menu/fighters/InventoryCharacterSelect.h"

#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/InventoryUIManager.h"

namespace vorlan {

VORLAN_COMPONENT(InventoryCharacterSelect, CharacterInventoryElement, (), (OnSelect, OnSelectRandom))

void InventoryCharacterSelect::OnSelect() {
    // A tile without a config ignores the click.
    if (CharacterConfig) InventoryUIManager::Instance()->OnCharacterSelect(*CharacterConfig);
}

void InventoryCharacterSelect::OnSelectRandom() {
    CharacterInventory::Instance()->SelectCharacter(sim::Characters::Random);
}

}  // namespace vorlan
