#pragma once

#include "engine/canvas/Label.h"
#include "match/view/CharacterPreviewController.h"
#include "menu/fighters/InventoryCharacterSelect.h"
#include "ui/Poster.h"

#include <vector>

namespace vorlan {

// All fighters, the player's own first, in rows.
class CharacterSelectScreenManager : public DebuggableComponent {
public:
    std::vector<Ref<SceneObject>> rows;                          // filled one after the other
    Ref<InventoryCharacterSelect> inventoryCharacterSelectItem;  // copied for each fighter
    Ref<InventoryCharacterSelect> ownCharacterSelectItem;        // larger, as long as all of his fit in the first row
    Ref<InventoryCharacterSelect> randomCharacterSelect;         // only in rooms, as the next one
    Ref<InventoryCharacterSelect> inventoryInviteFriends;
    int tilesInRow = 5;
    int ownTilesInRow = 4;
    Ref<SceneObject> readyButton;                   // as long as there is room beside them, and he can be taken
    Ref<CharacterPreviewController> preview;        // whom one would change
    Ref<Poster> poster;                             // behind him, in his colours
    Ref<CharacterInventoryElement> shownCharacter;  // and who that is
    Ref<VorlanButton> pageButton;                   // of his

    void Show(const InventoryActiveCharacterGear& gear);
    void LookAt(sim::Characters character) { current = {.Character = character}; }  // once the player is back here
    void OnReadyClicked();                                                          // takes him as he is
    void OnShowPage();                                                              // his look and all else

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override { retrieved.Cancel(); }
    void ShowCharacters();
    void AddCharacter(CharacterConfig& character, const InventoryCharacterSelect& original);
    InventoryCharacterSelect& Place(const InventoryCharacterSelect& original);
    void BeginRow();
    void ShowCurrent();
    void MarkTaken() const;

    Subscription retrieved;
    std::vector<Ref<SceneObject>> tiles;
    size_t ownShown = 0;
    InventoryActiveCharacterGear current{.Character = sim::Characters::Random};
    size_t row = 0;
    bool hasPlaceForReady = false;
    int placedInRow = 0;
};

}  // namespace vorlan
