#pragma once

#include "base/Listeners.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/sound/AudioClip.h"

#include <string>

namespace vorlan {

// The first thing that players see. Brings the game's content onto the device and opens it, loads the texts and the
// simulation's assets, and goes on to the menu, or to the first lesson of a new player.
class SplashScreenManager : public Component {
public:
    static SplashScreenManager* Instance() { return instance.Get(); }  // none in other scenes

    std::string sceneToLoad;
    Ref<AudioClip> audio;  // the jingle
    Ref<Image> backgroundOverlay;
    float delay = 0.5f;  // seconds before anything is shown
    Ref<Image> progressBar;
    Ref<Label> loadingText;
    Ref<SceneObject> downloadWrapper;
    Ref<Label> downloadProgressText;
    Ref<Label> assetBundlesDownloadedText;

    static inline Listeners<> OnLaunched;
    static inline Listeners<> OnAssetsFinished;  // the content is open and the texts are there

    void UpdateLoadingScreen(float value, const std::string& text);  // from 0 to 1
    void UpdateDownloadProgress(double downloadedBytes, double totalBytes);
    void HideDownloadProgress();
    void UpdateAssetBundleDownloadText(int current, int total);
    void HideAssetBundleProgress();

private:
    void OnCreate() override { instance = this; }
    void OnStart() override;
    Routine CRShowSplashScreen();
    Routine CRLoadAssetsAndGame();
    Routine CRGoTo(std::string scene);

    static inline Ref<SplashScreenManager> instance;
};

}  // namespace vorlan
