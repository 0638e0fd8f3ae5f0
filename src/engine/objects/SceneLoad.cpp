/*
 * Loads a scene over several frames, one stage per call of Step: wait for the assets, build the
 * tree, wait until the library is ready to draw, then replace the current scene. Only the newest
 * load stays under way, as each new one cancels the one before.
 */
#include "engine/objects/SceneLoad.h"

#include "base/Log.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneFile.h"

namespace vorlan {

// Weak, so that it does not keep a finished load alive.
static std::weak_ptr<SceneLoad> newest;

void CancelSceneLoad() {
    if (const auto load = newest.lock()) load->Cancel();
}

void SceneLoad::Cancel() {
    if (isDone) return;
    isDone = hasFailed = true;
    steps.Cancel();
}

std::shared_ptr<SceneLoad> LoadSceneAsync(std::string name) {
    CancelSceneLoad();
    auto load = std::make_shared<SceneLoad>();
    newest = load;
    load->preparation = AssetLibrary::Current().Prepare({"scenes/" + name});
    // The listener holds the load, so it goes on even if the caller drops the result.
    load->steps = Engine::Current().At(FrameStage::Scenes).Add([load, name] { load->Step(name); });
    return load;
}

void SceneLoad::Step(const std::string& name) {
    const std::string path = "scenes/" + name;
    if (!preparation->IsDone()) {
        // Preparation fills the first 0.8: half prepared shows as 0.4.
        progress = 0.8f * preparation->Progress();
    } else if (!scene) {
        try {
            auto* file = AssetLibrary::Current().Load<SceneText>(path);
            if (!file) throw std::runtime_error("there is no such scene");
            scene = ReadObjectTree(file->document);
            scene->name = name;
        } catch (const std::exception& error) {
            LogFault("Can't load the scene {0}: {1}", name, error.what());
            Cancel();
            if (!isNeeded) return;
            Engine::Current().Part<ExitCode>().Value = 1;
            Engine::Current().Quit();
        }
    } else if (progress < 0.9f) {
        if (AssetLibrary::Current().IsReadyToDraw()) progress = 0.9f;
    } else if (allowActivation) {
        steps.Cancel();
        Engine::Current().ReplaceScene(std::move(scene));
        progress = 1;
        isDone = true;
    }
}

}  // namespace vorlan
