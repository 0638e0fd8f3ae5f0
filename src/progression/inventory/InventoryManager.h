#pragma once

#include "app/InstanceComponent.h"
#include "sim/frame/Characters.h"

namespace vorlan {

// Which fighter the player has chosen.
class InventoryManager : public InstanceComponent<InventoryManager> {
public:
    static constexpr const char* SELECTED_CHARACTER = "SelectedCharacter";

    sim::Characters defaultCharacter = sim::Characters::Spartacus;  // whom everybody has

    sim::Characters SelectedCharacter() const;  // one whom he may play
    void SetSelectedCharacter(sim::Characters character);
};

}  // namespace vorlan
