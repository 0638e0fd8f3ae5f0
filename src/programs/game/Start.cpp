/*
 * Prepares the game up to its first scene. OpenData comes first, since it settles the data folder
 * and opens the preferences that SkipFirstSteps writes to. Then either GoToSplash or GoTo opens
 * content and loads a scene.
 */
#include "programs/game/Start.h"

#include "app/TutorialProgress.h"
#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneLoad.h"
#include "engine/objects/TextAsset.h"
#include "engine/platform/DataFolderLock.h"
#include "engine/platform/Platform.h"
#include "engine/platform/Preferences.h"
#include "engine/sound/SoundBank.h"

#include <SDL.h>

#include <stdexcept>

namespace vorlan {

void OpenData(const std::filesystem::path& folder) {
    Platform& platform = Platform::Current();
    platform.dataFolder = folder;
    if (folder.empty()) {
        char* usual = SDL_GetPrefPath("Vorlan", "Vorlan");
        if (!usual) throw std::runtime_error(Format("Vorlan can't keep its settings: {0}.", {SDL_GetError()}));
        platform.dataFolder = usual;
        SDL_free(usual);
    }
    // Static, so that the lock lasts until the process ends and not just until this function
    // returns. It comes before the preferences, so that a folder which another game has isn't
    // opened.
    static const DataFolderLock lock(platform.dataFolder);
    Preferences::Current().Open(platform.dataFolder / "preferences.json");
}

void SkipFirstSteps(const std::string& name) {
    // Whoever has started before keeps his name and progress.
    if (!TutorialProgress::IsFirstStartup.Get()) return;
    TutorialProgress::TutorialCompleted.Set(true);
    TutorialProgress::IsFirstStartup.Set(false);
    TutorialProgress::WasSkipped = true;
    Preferences::Current().SetString(VorlanManager::PLAYER_NAME_PREF_KEY, name);
}

void GoToSplash() {
    AssetLibrary::Current().Open(Platform::Current().contentFolder / "resources");
    LoadSceneAsync("SplashScreen")->isNeeded = true;
}

void GoTo(const std::string& scene) {
    for (const auto& file : std::filesystem::directory_iterator(Platform::Current().contentFolder)) {
        if (file.path().extension() != ".manifest") continue;
        // A bundle lies beside its manifest, under the same name without the extension:
        // "menu.manifest" stands for "menu".
        const std::filesystem::path bundle = std::filesystem::path(file).replace_extension();
        if (!is_regular_file(bundle)) throw std::runtime_error("There is no bundle " + bundle.string());
        AssetLibrary::Current().Open(bundle);
    }
    // Sounds come after the bundles, because their names are looked up in what has been opened.
    for (const std::string& name : AssetLibrary::Current().NamesIn("sounds")) {
        const auto* bank = name.ends_with(".bank") ? AssetLibrary::Current().Load<TextAsset>(name) : nullptr;
        if (bank) SoundBanks::Current().Load(name, bank->text);
    }
    LoadSceneAsync(scene)->isNeeded = true;
}

}  // namespace vorlan
