#pragma once

#include "match/view/CharacterPreviewController.h"

namespace vorlan {

// Where the player's fighter stands in the menu. He follows each choice, steps aside for the list of all fighters, and
// leaves the picture when the arena itself is to be seen.
class HomeStage : public DebuggableComponent {
public:
    Ref<CharacterPreviewController> preview;
    float besideFighters = 0;  // where on the screen he stands then, from 0 at the left to 1
    Ref<SceneObject> camera;
    glm::vec3 overArena{0};  // where it sees all of it

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    float PlaceAt(float partOfScreen) const;

    float home = 0;
    glm::vec3 cameraHome{0};
    Subscription chosen;
};

}  // namespace vorlan
