#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Label.h"
#include "sim/frame/RuntimeConfig.h"

namespace vorlan {

class CharacterConfig;

// Who somebody is, on the screen before a match: his fighter, his rating and what he has made of him.
class PlayerEloRatingViewer : public DebuggableComponent {
public:
    Ref<Label> characterName;
    Ref<Label> eloRating;
    Ref<Label> characterLevel;
    Ref<SceneObject> eloRatingWrapper;
    Ref<SceneObject> rpgWrapper;           // around level and empowerments
    Ref<SceneObject> empowermentsWrapper;  // a sign for each is put below it
    Ref<SceneObject> empowermentElement;   // that such a sign is copied from
    glm::vec4 localPlayerColor{1};

    void UpdateUsingPlayerConfig(
        const sim::PlayerConfig& player, const sim::RuntimeConfig& match, bool isPlayer, bool isLocalPlayer);

private:
    void UpdateRpgElement(
        const CharacterConfig& character, const sim::PlayerConfig& player, const sim::RuntimeConfig& match);
};

}  // namespace vorlan
