/*
 * Fills the fighter screen with a tile for each enabled character, below the unlocked or the
 * locked wrapper, and passes on what the player chooses. Each time the screen is enabled the tiles
 * are rebuilt and the selected fighter is shown. From then on a tile's toggle leads to OnSelected,
 * which stores the choice, tells the listeners and updates name and preview.
 */
#include "ui/menu/CharacterSelectScreenManager.h"

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/canvas/Image.h"
#include "engine/objects/AuthoredType.h"
#include "progression/characters/CharacterConfig.h"
#include "progression/inventory/InventoryManager.h"

namespace vorlan {

VORLAN_COMPONENT(CharacterSelectScreenManager, Component,
    (debug, unlockedCharactersWrapper, lockedCharactersWrapper, unlockedTile, lockedTile, preview, characterName), ())

Listeners<sim::Characters>& CharacterSelectScreenManager::CharacterSelected() {
    // One list shared by all instances and made at the first call, so others can listen before
    // such a screen exists.
    static Listeners<sim::Characters> listeners;
    return listeners;
}

// Fighters may have been won since, so the tiles are made anew.
void CharacterSelectScreenManager::OnEnable() {
    for (const auto& [character, tile] : createdCharacterSelects) Destroy(tile.Get());
    createdCharacterSelects.clear();
    choices.clear();
    for (const CharacterConfig* character : VorlanManager::EnabledCharacters()) CreateTile(*character);
    // With 8 tiles and 8 unlocked fighters nothing stands below it and it is hidden; a ninth tile
    // brings it back.
    lockedCharactersWrapper->SetActive(createdCharacterSelects.size() > VorlanManager::UnlockedCharacters().size());
    Show(InventoryManager::Instance()->SelectedCharacter());
}

void CharacterSelectScreenManager::CreateTile(const CharacterConfig& character) {
    const bool isUnlocked = character.Unlocked();
    SceneObject& tile = Instantiate(*(isUnlocked ? unlockedTile : lockedTile),
        (isUnlocked ? unlockedCharactersWrapper : lockedCharactersWrapper).Get());
    tile.name = EnumName(character.characterName);
    tile.SetActive(true);
    tile.Find("Frame/Picture")->GetComponent<Image>()->sprite = character.previewImage;
    tile.Find("Text")->GetComponent<Label>()->text = ToUpper(character.CharacterDisplayName());
    createdCharacterSelects[character.characterName] = tile;
    auto* toggle = tile.GetComponent<VorlanToggle>();
    // A tile without a toggle is shown but can't be chosen.
    if (!toggle) return;
    // Set before the listener is added, so that building the tiles doesn't run OnSelected through
    // it.
    toggle->SetIsOn(character.IsSelectedCharacter(), false);
    choices.push_back(toggle->onValueChanged.Add([this, name = character.characterName](bool isOn) {
        if (isOn) OnSelected(name);
    }));
}

void CharacterSelectScreenManager::OnSelected(sim::Characters character) {
    // Stored first, so a listener that asks InventoryManager already finds the new fighter.
    InventoryManager::Instance()->SetSelectedCharacter(character);
    CharacterSelected().Call(character);
    Show(character);
}

void CharacterSelectScreenManager::Show(sim::Characters character) {
    const CharacterConfig* config = VorlanManager::GetCharacterConfig(character);
    if (characterName && config) characterName->text = ToUpper(config->CharacterDisplayName());
    if (preview) preview->UpdateCharacter({.characters = {character}, .autoRetrieveInventoryGear = true}, 0);
}

}  // namespace vorlan
