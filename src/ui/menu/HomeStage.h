#pragma once

#include "match/view/CharacterPreviewController.h"

namespace vorlan {

// Where the player's fighter stands in the menu. He follows each choice, and steps aside for the list of all fighters.
class HomeStage : public DebuggableComponent {
public:
    Ref<CharacterPreviewController> preview;
    float besideFighters = 0;  // where he stands then, from left to right

private:
    void OnCreate() override;
    void OnFrame() override;

    float home = 0;
    Subscription chosen;
};

}  // namespace vorlan
