/*
 * Gets the content ready at the start, then opens and closes parts of it for scenes and fighters.
 * CRGetAssetBundle leads: it obtains a configuration unless the content lies beside the program,
 * has CRLoadAssets download what is lacking, open the main bundle and register those its manifest
 * lists, and finally loads the sound banks. A non-empty mainBundle marks success, and the later
 * steps check it. If the tutorial loads separately, a second routine registers the remaining
 * bundles after the splash screen. Scenes and fighters find their bundles in that registry.
 */
#include "app/AssetBundleManager.h"

#include "app/AudioManager.h"
#include "app/OptionalParts.h"
#include "app/SplashScreenManager.h"
#include "app/Text.h"
#include "app/TutorialProgress.h"
#include "app/VorlanManager.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/ContentSource.h"
#include "engine/objects/SceneFile.h"
#include "engine/objects/TextAsset.h"
#include "engine/platform/Platform.h"
#include "engine/sound/SoundBank.h"
#include "sim/character/CharacterData.h"
#include "sim/tuning/CharacterSkinData.h"

#include <algorithm>
#include <regex>

namespace vorlan {

VORLAN_COMPONENT(AssetBundleManager, DebuggableComponent,
    (streamingAssetPlatforms, streamingAssetsRevisionVersion, skipBundleRetrieval, waitTimeForInternet,
        maxWaitTimeInAirplaneMode, thruCDN, alwaysLoadAssetBundles, dynamicCharacterLoadingEnabled,
        characterAssetBundleRegex, allowDynamicUnload, allowTutorialSeparateLoad, bundlesRequiredForTutorial, banks,
        splashScreenScene, startTutorialScene, updatingText, updatingTextWaitTime, internetRequiredPopup, updatePopup,
        unknownErrorPopup),
    (OnReloadScene, OnUpdateClick))

void AssetBundleManager::OnCreate() {
    InstanceComponent::OnCreate();
    // CRLoadCharacter opens no bundles when dynamic loading is off, so the fighters' bundles have
    // to join those that are always loaded.
    if (!dynamicCharacterLoadingEnabled) alwaysLoadAssetBundles.push_back(characterAssetBundleRegex);
    if (const auto revision = ReadTextFile(Platform::Current().contentFolder / "revision.txt"))
        streamingAssetsRevisionVersion = std::atoi(revision->c_str());
}

bool AssetBundleManager::SkipRetrieval() const {
    return skipBundleRetrieval && VorlanManager::Environment() == BuildEnvironment::Development;
}

bool AssetBundleManager::LoadFromStreamingAssets() {
    const AssetBundleManager* manager = Instance();
    return manager && !forceDownloadAssetsFromRemote &&
           std::ranges::count(manager->streamingAssetPlatforms, BundlePlatform()) > 0;
}

Routine AssetBundleManager::CRGetAssetBundle() {
    if (SplashScreenManager* splash = SplashScreenManager::Instance()) {
        splash->HideDownloadProgress();
        splash->HideAssetBundleProgress();
    }
    if (SkipRetrieval()) co_return;
    if (!LoadFromStreamingAssets()) {
        co_await CRGetConfiguration();
        // CRLoadAssets dereferences the configuration when content isn't beside the program, so it
        // must not run without one.
        if (!assetBundleConfig) co_return;
    }
    // Asked once, before the waits, so that the pass started here and the decision to start a
    // second one agree even if the tutorial's progress changes meanwhile.
    const bool isOnlyForTutorial = OnlyLoadTutorialBundles();
    co_await CRLoadAssets(!isOnlyForTutorial);
    // The routine with the moving dots doesn't end by itself while the splash screen exists, so it
    // is stopped here even if loading failed.
    StopRoutine(updatingTextRoutine);
    if (!AssetsLoaded()) co_return;
    if (!banksLoaded) LoadBanks();
    if (isOnlyForTutorial) loadAssetsDuringTutorialRoutine = StartRoutine(CRLoadAssetsWhenInTutorial());
}

Routine AssetBundleManager::CRLoadAssets(bool loadNonTutorialAssets) {
    // The second pass, for the bundles the tutorial can do without, finds the main bundle open and
    // goes straight on to registering.
    if (!AssetsLoaded()) {
        const bool isBesideProgram = LoadFromStreamingAssets();
        if (!isBesideProgram) co_await CRForgetDamaged();
        if (!isBesideProgram && !exists(assetBundleConfig->MainManifestLocation())) co_await CRDownload();
        contentFolder = isBesideProgram ? Platform::Current().contentFolder : assetBundleConfig->AssetBundleFolder();
        Engine::Current().Part<ContentAge>().MayBeNewer = !isBesideProgram;
        OpenMainBundle();
    }
    if (!AssetsLoaded()) co_return;
    UpdateLoadingScreen(loadProgress + 0.1f, "Loading Assets");
    co_await CRRegisterBundles(loadNonTutorialAssets);
    // Stored only after the main bundle was opened, so a failed start doesn't replace the device's
    // copy. Content from beside the program has no configuration, which deletes the copy.
    AssetBundleConfig::SetCached(assetBundleConfig ? &*assetBundleConfig : nullptr);
    if (loadNonTutorialAssets) loadAssetsDuringTutorialRoutine = {};
}

void AssetBundleManager::OpenMainBundle() {
    const std::filesystem::path file = contentFolder / EnumName(BundlePlatform());
    try {
        AssetLibrary::Current().Open(file);
        // Set only after Open has returned. If it throws, the path stays empty, AssetsLoaded()
        // remains false and CRLoadAssets stops.
        mainBundle = file;
        Platform::Current().simulationPack = contentFolder / "simulation.pack";
    } catch (const std::exception& error) {
        ::vorlan::LogError("There is no whole content in {0}: {1}", contentFolder.string(), error.what());
        if (assetBundleConfig) ClearCache(*assetBundleConfig);  // the next start gets it again
        SetShown(internetRequiredPopup, true);
    }
}

// Whoever waits for them gets them as fast as possible. Beside a lesson each has a frame of its own.
Routine AssetBundleManager::CRRegisterBundles(bool loadNonTutorialAssets) {
    std::vector<std::string> names;
    if (const auto* manifest = LoadAsset<TextAsset>("assetbundlemanifest"))
        ReadJson(JsonPlace(ParseJson("assetbundlemanifest", manifest->text)), names);
    // Counted before any name is dropped, because AllBundlesLoaded compares the registry with the
    // whole manifest.
    totalNumberOfBundles = names.size();
    std::erase_if(names, [&](const std::string& name) {
        const bool isForTutorial =
            std::ranges::count(bundlesRequiredForTutorial, BundleRegistry::GetBundleWithoutHash(name)) > 0;
        // While only the tutorial's bundles are wanted, the first pass (false) drops all others,
        // and the second (true) drops the tutorial's own. In other cases nothing is dropped.
        return OnlyLoadTutorialBundles() && isForTutorial == loadNonTutorialAssets;
    });

    const bool isBesideLesson = loadAssetsDuringTutorialRoutine.IsRunning();
    const float start = loadProgress;
    for (size_t i = 0; i < names.size(); ++i) {
        // A pattern may match anywhere in the name, so it needn't account for a hash.
        const bool isAlwaysLoaded = std::ranges::any_of(alwaysLoadAssetBundles,
            [&](const std::string& pattern) { return std::regex_search(names[i], std::regex(pattern)); });
        bundles.Register(names[i], contentFolder, isAlwaysLoaded);
        if (assetBundleConfig) assetBundleConfig->AddCachedAssetBundle(names[i], (contentFolder / names[i]).string());
        // Spreads the bundles evenly between the progress so far and 0.9: from 0.1 with four
        // bundles, the first leads to 0.3 and the last to 0.9.
        UpdateLoadingScreen(start + (0.9f - start) * float(i + 1) / float(names.size()), "Loading Assets");
        SplashScreenManager* splash = SplashScreenManager::Instance();
        if (splash) splash->UpdateAssetBundleDownloadText(int(i + 1), int(names.size()));
        if (isBesideLesson) co_await NextFrame();
    }
}

bool AssetBundleManager::IsTutorialDue() {
    return TutorialProgress::ShouldStartTutorial() && TutorialProgress::TutorialStepIndex() == 0;
}

bool AssetBundleManager::AllBundlesLoaded() const {
    return !allowTutorialSeparateLoad || bundles.All().size() == totalNumberOfBundles;
}

Routine AssetBundleManager::CRLoadAssetsWhenInTutorial() {
    co_await Until([this] { return !EqualsIgnoreCase(Engine::Current().ActiveScene().name, splashScreenScene); });
    co_await CRLoadAssets(true);
}

void AssetBundleManager::ResetNonTutorialBundles() {
    // Stopped first, or the routine could go on registering the bundles that are being forgotten.
    StopRoutine(loadAssetsDuringTutorialRoutine);
    bundles.Forget([this](const AssetBundleInformation& bundle) {
        return std::ranges::count(bundlesRequiredForTutorial, bundle.AssetBundleName) == 0;
    });
}

void AssetBundleManager::LoadBanks() {
    for (const std::string& bank : banks) {
        const auto* text = LoadAsset<TextAsset>(bank);
        if (!text) {
            ::vorlan::LogError("There is no sound bank {0}", bank);
            continue;
        }
        try {
            SoundBanks::Current().Load(bank, text->text);
        } catch (const JsonError& error) { ::vorlan::LogError("A sound bank is wrong: {0}", error.what()); }
    }
    // Set even if a bank was missing or malformed. Such a bank is logged and skipped, and isn't
    // tried again by a later CRGetAssetBundle.
    banksLoaded = true;
    if (AudioManager* volumes = AudioManager::Instance()) volumes->UpdateBankVolume();
}

Routine AssetBundleManager::CRLoadSceneAsync(std::string scene, SceneAction onSuccess) {
    co_await CRLoadSceneData(scene);
    LogInfo("Loading scene {0}", scene);
    // Read before the load begins, since afterwards the active scene may already be the new one.
    const std::string last = Engine::Current().ActiveScene().name;
    std::shared_ptr<SceneLoad> load = LoadSceneAsync(scene);
    // Runs beside this routine instead of being awaited: it waits for the load, whose activation
    // onSuccess may still hold back.
    if (allowDynamicUnload) StartRoutine(CRUnloadScene(load, last, scene));
    if (onSuccess) onSuccess(load);
}

Routine AssetBundleManager::CRLoadSceneData(std::string scene) {
    if (AssetBundleInformation* bundle = bundles.FindWithScene(scene)) bundles.Open(*bundle);
    co_return;
}

Routine AssetBundleManager::CRUnloadScene(std::shared_ptr<SceneLoad> load, std::string name, std::string newScene) {
    // The splash screen's bundle is never closed here, and a scene that is loaded again still
    // needs its own.
    if (EqualsIgnoreCase(name, splashScreenScene) || name == newScene) co_return;
    co_await load;
    co_await NextFrame();
    // During the waits the game may have returned to the old scene, whose bundle then has to stay
    // open.
    const bool isHereAgain = EqualsIgnoreCase(Engine::Current().ActiveScene().name, name);
    AssetBundleInformation* bundle = isHereAgain ? nullptr : bundles.FindWithScene(name);
    if (bundle) bundles.Close(*bundle);
    if (VorlanManager::Instance() && VorlanManager::Instance()->InMenuScene()) UnloadAllCharacterAssets();
}

Routine AssetBundleManager::CRLoadCharacter(sim::Characters character, std::string skinName) {
    const std::string name(EnumName(character));
    if (dynamicCharacterLoadingEnabled) {
        const auto openBundleOf = [&](const std::string& view) {
            // A bundle is recognised by the view's template file in it. If no bundle has that
            // file, none is opened.
            AssetBundleInformation* bundle = bundles.FindWithAsset(view + ".template.json");
            if (bundle) bundles.Open(*bundle);
        };
        openBundleOf(name);
        if (!skinName.empty()) openBundleOf(name + "/" + skinName);  // a skin may have one of its own
    }
    // The basic view and look are loaded even when a skin is worn; those of the skin come in
    // addition.
    std::vector<std::string> views = {Format("views/Characters/{0}/{0}", {name}), Format("looks/{0}", {name})};
    if (!skinName.empty()) {
        views.push_back(Format("views/Characters/{0}/{1}", {name, skinName}));
        views.push_back(Format("looks/{0}_{1}", {name, skinName}));
    }
    co_await CRLoadViews(std::move(views));
}

Routine AssetBundleManager::CRLoadCharacter(sim::PlayerConfig fighter) {
    const sim::PlayerData* data = fighter.CharacterData.Instance();
    if (!data) co_return;
    const sim::CharacterSkinData* skin = sim::SkinOf(*data, fighter);
    co_await CRLoadCharacter(data->Template, skin ? skin->TemplateSkin : "");
}

Routine AssetBundleManager::CRLoadViews(std::vector<std::string> names) {
    AssetLibrary& assets = AssetLibrary::Current();
    // All names are prepared together, and loading starts only when that is done. The list is
    // taken by value, so it lives on in the routine across the waits.
    const auto preparation = assets.Prepare(names);
    if (!preparation->IsDone()) co_await Until([&] { return preparation->IsDone(); });
    for (const std::string& name : names) assets.Load<Asset>(name);
    if (!assets.IsReadyToDraw()) co_await Until([&] { return assets.IsReadyToDraw(); });
}

void AssetBundleManager::UnloadAllCharacterAssets() {
    if (allowDynamicUnload && dynamicCharacterLoadingEnabled) bundles.CloseUnwanted(characterAssetBundleRegex);
}

std::string AssetBundleManager::GetCharacterAssetPath(sim::Characters character) {
    return Format("characters/{0}", {EnumName(character)});
}

void AssetBundleManager::OnReloadScene() { LoadScene(Engine::Current().ActiveScene().name); }
void AssetBundleManager::OnUpdateClick() { LoadScene(splashScreenScene); }

void AssetBundleManager::UpdateLoadingScreen(float value, const std::string& text, bool isUpdating) {
    loadProgress = value;
    // The dots must stop before anything new is shown, or their loop would soon overwrite it with
    // the old value and text.
    StopRoutine(updatingTextRoutine);
    if (isUpdating) updatingTextRoutine = StartRoutine(CRUseUpdatingText(value));
    else if (SplashScreenManager* splash = SplashScreenManager::Instance()) splash->UpdateLoadingScreen(value, text);
}

Routine AssetBundleManager::CRUseUpdatingText(float value) {
    // Counts 0, 1, 2, 3 and begins again, so the text grows from "Updating" to "Updating..." and
    // starts over.
    for (size_t dots = 0;; dots = (dots + 1) % 4) {
        SplashScreenManager* splash = SplashScreenManager::Instance();
        if (!splash) co_return;
        splash->UpdateLoadingScreen(value, updatingText + std::string(dots, '.'));
        co_await Seconds(updatingTextWaitTime);
    }
}

}  // namespace vorlan
