#pragma once

#include "app/AssetBundleConfig.h"
#include "app/InstanceComponent.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/SceneFile.h"
#include "engine/objects/SceneLoad.h"
#include "sim/frame/Characters.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

// Brings the game's content onto the device and opens what is needed of it. Scenes go by their bare names, "Menu" or
// "ruin", other assets by their paths.
class AssetBundleManager : public InstanceComponent<AssetBundleManager> {
public:
    using SceneAction = std::function<void(const std::shared_ptr<SceneLoad>&)>;  // may hold back the scene's activation

    int streamingAssetsRevisionVersion = 0;  // of the content that comes with the program
    std::string splashScreenScene;
    std::string startTutorialScene;
    Ref<SceneObject> internetRequiredPopup;
    Ref<SceneObject> updatePopup;  // there is newer content
    Ref<SceneObject> unknownErrorPopup;

    Routine CRGetAssetBundle();  // at the start: gets the content and opens it
    bool AssetsLoaded() const { return true; }
    bool SkipRetrieval() const { return false; }
    static bool LoadFromStreamingAssets() { return true; }  // the content lies beside the program
    bool IsOnNewestVersion() const { return true; }

    // Whether the player is yet to take his first lesson. The menu's tutorial tells.
    static inline bool (*IsTutorialDue)() = [] { return false; };
    bool LoadTutorialScene() const { return IsTutorialDue() && !startTutorialScene.empty(); }

    void LoadScene(const std::string& scene, SceneAction onSuccess = {}) {
        StartRoutine(CRLoadSceneAsync(scene, std::move(onSuccess)));
    }
    Routine CRLoadSceneAsync(std::string scene, SceneAction onSuccess = {});  // ends when the load has begun
    Routine CRLoadSceneData(std::string scene);  // what the scene needs, without going there

    // What a fighter is made of, with the skin he wears, before anybody shows or plays him.
    Routine CRLoadCharacter(sim::Characters character, std::optional<int> skinIndex = {});
    Routine CRLoadSimAssets(bool force);  // before a match

    static std::string GetCharacterAssetPath(sim::Characters character);
    static std::string GetCharacterSkinAssetPath(sim::Characters character, std::string_view skinName);

    template <class T>
    static T* LoadAsset(std::string_view path) {
        return AssetLibrary::Current().Load<T>(path);
    }
    template <class T>
    static T* LoadComponent(std::string_view path) {  // of a template
        Template* found = LoadAsset<Template>(path);
        return found ? found->object->GetComponent<T>() : nullptr;
    }
    template <class T>
    static std::vector<T*> GetAllAssets() {
        return AssetLibrary::Current().LoadAll<T>();
    }

    void OnReloadScene();  // for the popups' buttons; the next one goes to the start
    void OnUpdateClick();
};

}  // namespace vorlan
