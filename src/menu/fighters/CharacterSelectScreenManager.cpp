/*
 * Lays out the tiles of the fighter selection and keeps buttons, poster and preview in step with
 * the fighter looked at, who is held in current. ShowCharacters makes the tiles anew through Place
 * and BeginRow, which share the row and its count; ShowCurrent has to follow, since it searches
 * those tiles. Tiles are found by their object's name, which is the enum name of the fighter.
 * Looking at somebody changes only current, and he is taken when the ready button hands him to the
 * CharacterInventory.
 */
#include "menu/fighters/CharacterSelectScreenManager.h"

#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/controls/EventSystem.h"
#include "engine/objects/AuthoredType.h"
#include "menu/chat/PhotonChatManager.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/InventoryUIManager.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "ui/EventSelector.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CharacterSelectScreenManager, Component,
    (debug, rows, inventoryCharacterSelectItem, ownCharacterSelectItem, randomCharacterSelect, inventoryInviteFriends,
        tilesInRow, ownTilesInRow, readyButton, preview, poster, shownCharacter, pageButton),
    (OnReadyClicked, OnShowPage))

// The service may tell only now whose fighters these are.
void CharacterSelectScreenManager::OnEnable() {
    ShowCharacters();
    ShowCurrent();
    PlayFabManager* backend = PlayFabManager::Instance();
    if (!backend) return;
    retrieved = backend->OnUserCharactersRetrieved.Add([this](auto&) {
        // Only the number is compared. As long as it is the same, the tiles stay, and with them
        // whatever the player has selected.
        if (VorlanManager::UnlockedCharacters().size() == ownShown) return;
        ShowCharacters();
        ShowCurrent();
    });
}

// Whom keys or a controller have come to is looked at, as after a press.
void CharacterSelectScreenManager::OnFrame() {
    const Selectable* selected = EventSystem::Current().Selected();
    const auto* tile = selected ? selected->Object().GetComponent<InventoryCharacterSelect>() : nullptr;
    // Tiles without a fighter are passed over, and so is the one already looked at, or the preview
    // would be set again in every frame.
    if (!tile || !tile->CharacterConfig || tile->CharacterConfig->characterName == current.Character) return;
    LookAt(tile->CharacterConfig->characterName);
    ShowCurrent();
}

// Fighters may have been won since, so the tiles are made anew.
void CharacterSelectScreenManager::ShowCharacters() {
    for (const Ref<SceneObject>& tile : tiles) Destroy(tile.Get());
    tiles.clear();
    row = 0;
    placedInRow = 0;
    const std::vector<CharacterConfig*> own = VorlanManager::UnlockedCharacters();
    ownShown = own.size();
    const bool isInRoom = PhotonExtensionMethods::Realtime().InRoom();
    const int locked = int(VorlanManager::EnabledCharacters().size() - own.size());
    // With 3 rows of 6 and room for 3 large tiles, up to 3 own fighters are large if fewer than 12
    // are locked. Twelve would fill both rows below and leave no place for the button.
    const bool areLarge =  // the others need the rows below, and leave a place for the button
        !isInRoom && int(own.size()) <= ownTilesInRow && locked < tilesInRow * int(rows.size() - 1);
    for (CharacterConfig* character : own)
        AddCharacter(*character, areLarge ? *ownCharacterSelectItem : *inventoryCharacterSelectItem);
    // Named like a fighter's tile, so that marking and selecting find it in the same way.
    if (isInRoom) Place(*randomCharacterSelect).Object().name = EnumName(sim::Characters::Random);
    if (ChatFriendStatus::CanInviteFriends()) Place(*inventoryInviteFriends);
    // The small tiles of the locked fighters don't share a row with the large ones.
    if (areLarge) BeginRow();
    for (CharacterConfig* character : VorlanManager::EnabledCharacters())
        if (!character->Unlocked()) AddCharacter(*character, *inventoryCharacterSelectItem);
    if (isInRoom) MarkTaken();
    // There is place if a row is left below or the last one used isn't full. ShowCurrent hides the
    // ready button otherwise.
    hasPlaceForReady = row + 1 < rows.size() || placedInRow < tilesInRow;
}

void CharacterSelectScreenManager::AddCharacter(CharacterConfig& character, const InventoryCharacterSelect& original) {
    InventoryCharacterSelect& tile = Place(original);
    tile.Object().name = EnumName(character.characterName);
    tile.Initialise(character);
}

void CharacterSelectScreenManager::BeginRow() {
    // Stops at the last row, so surplus tiles go on there instead of reaching past the end of the
    // rows.
    row = std::min(row + 1, rows.size() - 1);
    placedInRow = 0;
}

InventoryCharacterSelect& CharacterSelectScreenManager::Place(const InventoryCharacterSelect& original) {
    // A row begins only when a tile needs it. One that is just full therefore doesn't open an
    // empty one, and the test for the button's place can rely on the count.
    if (placedInRow == tilesInRow) BeginRow();
    ++placedInRow;
    InventoryCharacterSelect& tile = Instantiate(original, rows[row].Get());
    tile.Object().SetActive(true);
    // Remembered so that the next ShowCharacters can destroy it.
    tiles.emplace_back(tile.Object());
    return tile;
}

void CharacterSelectScreenManager::Show(const InventoryActiveCharacterGear& gear) {
    current = gear;
    MarkTaken();
    ShowCurrent();
}

void CharacterSelectScreenManager::MarkTaken() const {
    const std::string_view taken = EnumName(CharacterInventory::Instance()->Taken());
    // Goes through all tiles, so that the mark also leaves the fighter who was taken before.
    for (const Ref<SceneObject>& tile : tiles)
        SetShown(tile->GetComponent<InventoryCharacterSelect>()->selectedMark, tile->name == taken);
}

// As he would be taken now: his page may have changed his look.
void CharacterSelectScreenManager::ShowCurrent() {
    // A choice without a config, for which nothing is found here, doesn't count as locked and can
    // still be made ready.
    CharacterConfig* character = VorlanManager::GetCharacterConfig(current.Character);
    const bool isLocked = character && !character->Unlocked();
    SetShown(
        readyButton, hasPlaceForReady && !isLocked && CharacterInventory::Instance()->IsNewChoice(current.Character));
    if (shownCharacter && character) shownCharacter->Initialise(*character);
    if (pageButton) pageButton->interactable = current.Character != sim::Characters::Random;
    if (poster && character) poster->look = ToLower(EnumName(current.Character));
    for (const Ref<SceneObject>& tile : tiles)
        if (tile->name == EnumName(current.Character))
            Object().GetComponent<EventSelector>()->BeginWith(*tile->GetComponent<VorlanButton>());
    if (!preview) return;
    // Has to return before the gear is asked for, since a random choice has no look of his own to
    // show.
    if (current.Character == sim::Characters::Random) return preview->ResetPreview();
    // Replaces the gear handed to Show with what the inventory holds now. Without a preview the
    // earlier gear stays, and only its fighter is used.
    current = CharacterInventory::Instance()->GetCharacterActiveGear(current.Character);
    preview->UpdateCharacter(Wearing(current), 0);
}

void CharacterSelectScreenManager::OnReadyClicked() {
    CharacterInventory::Instance()->SelectCharacter(current.Character);
}

void CharacterSelectScreenManager::OnShowPage() {
    // Without a config there is no page to open, and the press does nothing.
    if (auto* character = VorlanManager::GetCharacterConfig(current.Character))
        InventoryUIManager::Instance()->OnCharacterSelect(*character);
}

}  // namespace vorlan
