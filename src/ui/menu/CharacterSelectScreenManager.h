#pragma once

#include "match/view/CharacterPreviewController.h"
#include "ui/VorlanToggle.h"

#include <map>

namespace vorlan {

// All fighters, the player's own first. Whoever is chosen stands beside them and is played from then on.
class CharacterSelectScreenManager : public DebuggableComponent {
public:
    Ref<SceneObject> unlockedCharactersWrapper, lockedCharactersWrapper;  // their tiles are put below these
    Ref<SceneObject> unlockedTile, lockedTile;                            // what they are copied from
    Ref<CharacterPreviewController> preview;
    Ref<Label> characterName;

    static Listeners<sim::Characters>& CharacterSelected();  // told when the player takes one

private:
    void OnEnable() override;
    void CreateTile(const CharacterConfig& character);
    void OnSelected(sim::Characters character);
    void Show(sim::Characters character);

    std::map<sim::Characters, Ref<SceneObject>> createdCharacterSelects;
    std::vector<Subscription> choices;
};

}  // namespace vorlan
