#pragma once

#include "app/AssetBundleConfig.h"
#include "app/BundleRegistry.h"
#include "app/InstanceComponent.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/SceneLoad.h"
#include "sim/frame/PlayerConfig.h"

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

    // Where content comes from
    std::vector<AssetBundlePlatform> streamingAssetPlatforms;  // where it lies beside the program
    int streamingAssetsRevisionVersion = 0;                    // of what lies beside the program
    static inline bool forceDownloadAssetsFromRemote = false;  // although it lies there
    static inline std::string server;                          // that addresses without a host belong to
    bool skipBundleRetrieval = false;                          // development builds may go without any
    float waitTimeForInternet = 15;                            // seconds, for the service to answer
    float maxWaitTimeInAirplaneMode = 5;                       // when the device has no network at all
    bool thruCDN = true;

    // What is opened when
    std::vector<std::string> alwaysLoadAssetBundles;  // regular expressions; all others are opened on demand
    bool dynamicCharacterLoadingEnabled = false;      // fighters are opened on demand, and closed in the menu
    std::string characterAssetBundleRegex = "characters-[a-z]*";
    bool allowDynamicUnload = false;         // the last scene's bundle is closed after the next one is there
    bool allowTutorialSeparateLoad = false;  // new players wait only for what the tutorial needs
    std::vector<std::string> bundlesRequiredForTutorial;  // by name
    std::vector<std::string> banks;                       // of sounds

    // What players see of it
    std::string splashScreenScene;
    std::string startTutorialScene;
    std::string updatingText = "Updating";
    float updatingTextWaitTime = 1;  // from dot to dot
    Ref<SceneObject> internetRequiredPopup;
    Ref<SceneObject> updatePopup;  // there is newer content
    Ref<SceneObject> unknownErrorPopup;

    Routine CRGetAssetBundle();  // at the start: gets the content and opens it
    Routine CRWaitForService();  // until it has told what the menu begins with, or clearly can't
    bool AssetsLoaded() const { return !mainBundle.empty(); }
    bool SkipRetrieval() const;
    static bool LoadFromStreamingAssets();
    bool IsOnNewestVersion() const;
    void OfferUpdate();  // in the menu, if the service now has newer content
    void ClearCache(const AssetBundleConfig& config);

    bool LoadTutorialScene() const { return IsTutorialDue() && !startTutorialScene.empty(); }
    bool AllBundlesLoaded() const;   // false while there is only what the tutorial needs
    void ResetNonTutorialBundles();  // back to just that, for a start from the beginning

    void LoadScene(const std::string& scene, SceneAction onSuccess = {}) {
        StartRoutine(CRLoadSceneAsync(scene, std::move(onSuccess)));
    }
    Routine CRLoadSceneAsync(std::string scene, SceneAction onSuccess = {});  // ends when the load has begun
    Routine CRLoadSceneData(std::string scene);  // what the scene needs, without going there

    // What a fighter is made of, with the skin he wears, before anybody shows or plays him.
    Routine CRLoadCharacter(sim::Characters character, std::string skinName = "");
    Routine CRLoadCharacter(sim::PlayerConfig fighter);   // unless nobody knows him
    Routine CRLoadViews(std::vector<std::string> names);  // so that nothing falters when they are first seen
    void UnloadAllCharacterAssets();                      // but of those that the current scene has loaded
    static std::string GetCharacterAssetPath(sim::Characters character);

    template <class T>
    static T* LoadAsset(std::string_view path) {
        return AssetLibrary::Current().Load<T>(path);
    }

    void OnReloadScene();  // for the popups' buttons; the next one goes to the start
    void OnUpdateClick();

private:
    void OnCreate() override;
    void OnDestroy() override { UnloadAll(); }
    void UnloadAll();

    static bool CanRetrieveAssets();
    static std::optional<AssetBundleConfig> BundleConfig();
    static bool HasNewerContent();
    Routine CRWaitForAccount();
    Routine CRGetConfiguration();
    Routine CROfferUpdate();

    Routine CRLoadAssets(bool loadNonTutorialAssets);
    Routine CRForgetDamaged();
    Routine CRDownload();
    Routine CRFindAddress();
    Routine CRUnpack(std::string archive);
    void OpenMainBundle();
    Routine CRRegisterBundles(bool loadNonTutorialAssets);
    static bool IsTutorialDue();  // the player is yet to take his first lesson
    bool OnlyLoadTutorialBundles() const { return allowTutorialSeparateLoad && IsTutorialDue(); }
    Routine CRLoadAssetsWhenInTutorial();
    void LoadBanks();
    Routine CRUnloadScene(std::shared_ptr<SceneLoad> load, std::string name, std::string newScene);

    void UpdateLoadingScreen(float value, const std::string& text, bool isUpdating = false);
    Routine CRUseUpdatingText(float value);

    BundleRegistry bundles;
    std::optional<AssetBundleConfig> assetBundleConfig;
    std::filesystem::path contentFolder;
    std::filesystem::path mainBundle;  // once it is open
    size_t totalNumberOfBundles = 0;
    std::string url;  // of the archive
    float loadProgress = 0;
    bool banksLoaded = false;
    RoutineHandle updatingTextRoutine;
    RoutineHandle loadAssetsDuringTutorialRoutine;
    RoutineHandle updateOffer;
};

}  // namespace vorlan
