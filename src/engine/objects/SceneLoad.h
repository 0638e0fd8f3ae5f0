#pragma once

#include "base/Listeners.h"

#include <memory>
#include <string>

namespace vorlan {

class AssetPreparation;
class SceneObject;

// What the program tells whoever started it; a part of the engine.
struct ExitCode {
    int Value = 0;
};

// A scene on its way to take the place of the current one. Routines may wait for it:
//
//     co_await LoadSceneAsync("Menu");
class SceneLoad {
public:
    bool allowActivation = true;  // while forbidden, the load stops at 0.9 and the old scene stays
    bool isNeeded = false;        // there is nothing else to show: if it fails, the program ends and says so

    float Progress() const { return progress; }
    bool IsDone() const { return isDone; }  // also after a failure
    bool HasFailed() const { return hasFailed; }
    void Cancel();  // the current scene stays; counts as a failure

private:
    friend std::shared_ptr<SceneLoad> LoadSceneAsync(std::string name);
    void Step(const std::string& name);

    std::shared_ptr<const AssetPreparation> preparation;
    std::unique_ptr<SceneObject> scene;
    float progress = 0;
    bool isDone = false;
    bool hasFailed = false;
    Subscription steps;
};

// Loads the file "scenes/NAME.scene.json" of the asset library. One that is missing or wrong ends as failed and is logged.
// A scene that is still on its way is cancelled: who asked last decides where the player goes.
std::shared_ptr<SceneLoad> LoadSceneAsync(std::string name);
void CancelSceneLoad();  // whichever is on its way

}  // namespace vorlan
