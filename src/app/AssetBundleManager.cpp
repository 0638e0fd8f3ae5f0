#include "app/AssetBundleManager.h"

#include "base/Log.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(AssetBundleManager, DebuggableComponent,
    (streamingAssetsRevisionVersion, splashScreenScene, startTutorialScene, internetRequiredPopup, updatePopup,
        unknownErrorPopup),
    (OnReloadScene, OnUpdateClick))

Routine AssetBundleManager::CRLoadSceneAsync(std::string scene, SceneAction onSuccess) {
    co_await CRLoadSceneData(scene);
    LogInfo("Loading scene {0}", scene);
    std::shared_ptr<SceneLoad> load = LoadSceneAsync("scenes/" + scene);
    if (onSuccess) onSuccess(load);
}

// All content lies beside the program and is open.
Routine AssetBundleManager::CRGetAssetBundle() { co_return; }
Routine AssetBundleManager::CRLoadSceneData(std::string) { co_return; }
Routine AssetBundleManager::CRLoadCharacter(sim::Characters, std::optional<int>) { co_return; }
Routine AssetBundleManager::CRLoadSimAssets(bool) { co_return; }

std::string AssetBundleManager::GetCharacterAssetPath(sim::Characters character) {
    return Format("characters/{0}", {EnumName(character)});
}

std::string AssetBundleManager::GetCharacterSkinAssetPath(sim::Characters character, std::string_view skinName) {
    return Format("{0}/Skins/{1} - Skin ({2})", {GetCharacterAssetPath(character), EnumName(character), skinName});
}

void AssetBundleManager::OnReloadScene() { LoadScene(Engine::Current().ActiveScene().name); }
void AssetBundleManager::OnUpdateClick() { LoadScene(splashScreenScene); }

}  // namespace vorlan
