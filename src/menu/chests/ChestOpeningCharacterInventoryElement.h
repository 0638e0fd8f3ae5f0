#pragma once

#include "menu/fighters/CharacterInventoryElement.h"

namespace vorlan {

// Shows beside a chest how far a fighter is with the sculptures that have just come out of it.
class ChestOpeningCharacterInventoryElement : public CharacterInventoryElement {
public:
    Ref<Label> sculptureAmount;  // held, and needed for the next star
    Ref<Label> sculptureUse;     // which that is

    void Initialise(vorlan::CharacterConfig& config, int bundleAmount);

private:
    void ShowProgress(int bundleAmount);
};

}  // namespace vorlan
