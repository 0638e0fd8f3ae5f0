#pragma once

#include "menu/fighters/CharacterInventoryElement.h"

namespace vorlan {

// A tile on the screen of all fighters.
class InventoryCharacterSelect : public CharacterInventoryElement {
public:
    void OnSelect();  // leads to his page, or to the store while he is locked
    void OnSelectRandom();
};

}  // namespace vorlan
