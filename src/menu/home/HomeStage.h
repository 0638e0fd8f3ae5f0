#pragma once

#include "engine/drawing/Camera.h"
#include "match/view/CharacterPreviewController.h"
#include "menu/home/InitialStartupManager.h"
#include "player/inventory/InventoryActiveCharacterGear.h"

namespace vorlan {

// Where the player's fighter stands in the menu. He follows each choice, and leaves the picture when the arenas are to be
// seen: then the one that is looked at takes the place of his own. While a new player is asked for his name, he cheers.
// Whoever presses him sees what he can do.
class HomeStage : public DebuggableComponent {
public:
    Ref<CharacterPreviewController> preview;
    Ref<SceneObject> arena;  // that he stands in
    Ref<Camera> camera;
    glm::vec3 overArena{0};  // where it sees all of it
    Ref<InitialStartupManager> startup;
    glm::vec3 besideQuestion{0};  // where it sees him beside the panel

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void ShowFighter();
    void MoveCamera(bool showsArena, bool isAsked);
    void Cheer(bool isAsked);
    void FeelPresses();
    void ShowArena(std::string name);
    Routine CRShowArena(std::string look);
    void PutInPlace(SceneObject* other);  // of his own, or none

    glm::vec3 cameraHome{0};
    float homeView = 0;  // of the camera, on a screen of 16:9
    bool isCheering = false;
    std::string shownArena;  // in place of his own
    Ref<SceneObject> otherArena;
    RoutineHandle coming;
    InventoryActiveCharacterGear shownLook;
    std::vector<Subscription> news;
};

}  // namespace vorlan
