#pragma once

#include "app/InstanceComponent.h"
#include "player/inventory/InventoryActiveGear.h"

#include <functional>
#include <map>
#include <optional>

namespace vorlan {

// Knows whom the player plays and what each of his fighters wears. Both are kept on the device; what he owns is the
// account's to say, and asked at every question.
class InventoryManager : public InstanceComponent<InventoryManager> {
public:
    static constexpr const char* SELECTED_CHARACTER = "SelectedCharacter";
    static constexpr const char* INVENTORY_GEAR_ACTIVE = "ActiveGear";

    sim::Characters defaultCharacter = sim::Characters::Spartacus;  // for whoever owns nobody yet
    Listeners<> OnSelectedCharacterChanged;

    sim::Characters SelectedCharacter() const;
    void SetSelectedCharacter(sim::Characters character);  // the default one in place of one he doesn't have

    // Without whatever isn't the player's any more, or was another player's.
    InventoryActiveCharacterGear GetCharacterGear(sim::Characters character) const;
    InventoryActiveCharacterGear SelectedCharacterGear() const { return GetCharacterGear(SelectedCharacter()); }
    void Wear(const std::map<sim::Characters, InventoryActiveCharacterGear>& looks);
    // Chooses a fighter and puts an item on him, or without one takes off what he wears there.
    void EquipGear(sim::Characters character, const CatalogItemWrapper* item, CatalogItemType type);

private:
    void OnCreate() override;
    void OnStart() override;
    Routine CRLoadSelectedCharacter();
    void ReadGear();

    InventoryActiveGear activeGear;
    Subscription playerChanged, contentOpened;
};

}  // namespace vorlan
