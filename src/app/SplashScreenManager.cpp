/*
 * Leads from the splash screen into the game through a chain of routines: a delay and the jingle,
 * then the asset bundles, the texts and at last the next scene. That scene loads behind the
 * progress bar and is held back until it is ready and, on the way to sceneToLoad, the wait for the
 * service has ended. The public methods write progress into the labels and can be called from
 * outside the chain.
 */
#include "app/SplashScreenManager.h"

#include "app/AssetBundleManager.h"
#include "app/EngineDB.h"
#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/sound/Sound.h"

namespace vorlan {

VORLAN_COMPONENT(SplashScreenManager, Component,
    (sceneToLoad, audio, backgroundOverlay, delay, progressBar, loadingText, downloadWrapper, downloadProgressText,
        assetBundlesDownloadedText),
    ())

void SplashScreenManager::OnStart() {
    // In a scene of any other name nothing is started and OnLaunched isn't called.
    if (!EqualsIgnoreCase(Engine::Current().ActiveScene().name, "SplashScreen")) return;
    SetShown(backgroundOverlay, true);
    Sound::Current().listenerVolume = 1;
    OnLaunched.Call();
    StartRoutine(CRShowSplashScreen());
}

Routine SplashScreenManager::CRShowSplashScreen() {
    co_await Seconds(delay);
    VorlanManager::PlayAudio(audio.Get(), AudioTypes::Music);
    co_await CRLoadAssetsAndGame();
}

Routine SplashScreenManager::CRLoadAssetsAndGame() {
    SetShown(backgroundOverlay, false);
    const Ref<AssetBundleManager> content = AssetBundleManager::Instance();
    co_await content->CRGetAssetBundle();
    co_await Until([&] { return content->AssetsLoaded() || content->SkipRetrieval(); });

    // The texts come after the content has been fetched and before OnAssetsFinished, whose
    // listeners may already ask for them.
    if (LocalizationManager* texts = LocalizationManager::Instance())
        texts->LoadLocalizedText(texts->PlayerLanguage(), true, true);
    OnAssetsFinished.Call();
    co_await CRGoTo(content->LoadTutorialScene() ? content->startTutorialScene : sceneToLoad);
}

// The scene takes over once the bar is full. In the menu nobody shall press what the service can't answer yet.
Routine SplashScreenManager::CRGoTo(std::string scene) {
    // The callback fills this in and forbids activation at once, so that the scene can't appear
    // before the loop below allows it. The loop uses the pointer unchecked, so the callback has to
    // have run by then.
    std::shared_ptr<SceneLoad> load;
    co_await AssetBundleManager::Instance()->CRLoadSceneAsync(scene, [&](const auto& begun) {
        load = begun;
        load->allowActivation = false;
        load->isNeeded = true;
    });
    EngineDB::Init();  // while the scene's files are read
    // For a scene other than sceneToLoad the handle stays empty, and the loop waits for the load
    // alone.
    RoutineHandle service;
    if (scene == sceneToLoad) service = StartRoutine(AssetBundleManager::Instance()->CRWaitForService());
    // The bar goes on from where the earlier steps left it instead of jumping back. From 0.4, a
    // load that is half done shows 0.4 + 0.6 * 0.5 = 0.7.
    const float start = progressBar ? progressBar->fillAmount : 0;
    const std::string text = LocalizationManager::GetLocalizedValue("splash.starting", "Starting game!");
    while (!load->IsDone()) {
        UpdateLoadingScreen(start + (1 - start) * load->Progress(), text);
        // From here on the branch runs again in each frame until the load is done, setting the
        // same values.
        if (load->Progress() >= 0.9f && !service.IsRunning()) {
            UpdateLoadingScreen(1, text);
            load->allowActivation = true;
            SetShown(backgroundOverlay, true);
        }
        co_await NextFrame();
    }
}

void SplashScreenManager::UpdateLoadingScreen(float value, const std::string& text) {
    if (progressBar) progressBar->fillAmount = value;
    SetText(loadingText, text);
}

void SplashScreenManager::UpdateDownloadProgress(double downloadedBytes, double totalBytes) {
    // This is 1024 * 1024, so 5767168 bytes are shown as 5.5.
    constexpr double Megabyte = 1048576;
    SetShown(downloadWrapper, true);
    SetShown(downloadProgressText, true);
    SetText(downloadProgressText, Format("{0:0.0} / {1:0.0} MB", {downloadedBytes / Megabyte, totalBytes / Megabyte}));
}

void SplashScreenManager::HideDownloadProgress() {
    SetShown(downloadWrapper, false);
    SetShown(downloadProgressText, false);
}

void SplashScreenManager::UpdateAssetBundleDownloadText(int current, int total) {
    SetShown(assetBundlesDownloadedText, true);
    SetText(assetBundlesDownloadedText, Format("{0} / {1}", {current, total}));
}

void SplashScreenManager::HideAssetBundleProgress() { SetShown(assetBundlesDownloadedText, false); }

}  // namespace vorlan
