#include "menu/fighters/InventoryCharacterSelect.h"

#include "engine/objects/AuthoredType.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/InventoryUIManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

namespace vorlan {

VORLAN_COMPONENT(InventoryCharacterSelect, CharacterInventoryElement, (), (OnSelect, OnSelectRandom))

// Before a match friends are waiting: one press is enough.
void InventoryCharacterSelect::OnSelect() {
    if (!CharacterConfig) return;
    const bool takesHim = PhotonExtensionMethods::Realtime().InRoom() && CharacterConfig->Unlocked();
    if (takesHim) CharacterInventory::Instance()->SelectCharacter(CharacterConfig->characterName);
    else InventoryUIManager::Instance()->OnCharacterSelect(*CharacterConfig);
}

void InventoryCharacterSelect::OnSelectRandom() {
    CharacterInventory::Instance()->SelectCharacter(sim::Characters::Random);
}

}  // namespace vorlan
