/*
 * Keeps the chosen fighter as a name in the preferences and checks on reading as well as on
 * writing that he is unlocked. `SetSelectedCharacter` stores the default in place of a locked one.
 */
#include "progression/inventory/InventoryManager.h"

#include "app/VorlanManager.h"
#include "backend/PlayFabAccount.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Preferences.h"
#include "progression/characters/CharacterConfig.h"

namespace vorlan {

VORLAN_COMPONENT(InventoryManager, Component, (defaultCharacter), ())

static bool IsUnlocked(sim::Characters character) {
    const CharacterConfig* config = VorlanManager::GetCharacterConfig(character);
    return config && config->Unlocked();
}

sim::Characters InventoryManager::SelectedCharacter() const {
    const auto selected = sim::FindCharacters(Preferences::Current().GetString(SELECTED_CHARACTER));
    if (selected && IsUnlocked(*selected)) return *selected;
    // A missing or unknown name, or a fighter who isn't unlocked, ends up here: the first one
    // owned is taken, or the default if there is none.
    const auto owned = PlayFabAccount::Instance().Inventory().CharactersOnlyAsCharacterConfig();
    return owned.empty() ? defaultCharacter : owned.front()->characterName;
}

void InventoryManager::SetSelectedCharacter(sim::Characters character) {
    const sim::Characters selected = IsUnlocked(character) ? character : defaultCharacter;
    Preferences::Current().SetString(SELECTED_CHARACTER, std::string(EnumName(selected)));
}

}  // namespace vorlan
