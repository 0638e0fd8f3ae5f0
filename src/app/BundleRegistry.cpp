/*
 * Keeps the list of known bundles and opens and closes them in the AssetLibrary. Register adds an
 * entry from a bundle's manifest; the searches go through the list in order, and the first match
 * wins. Open and Close also see to the data bundles that a name implies, while OpenAlone and
 * CloseAlone touch one bundle and keep IsLoaded in step with the library. Pointers to entries last
 * only until Register or Forget changes the list.
 */
#include "app/BundleRegistry.h"

#include "app/Text.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/objects/AssetLibrary.h"
#include "engine/objects/Engine.h"
#include "engine/objects/SceneLoad.h"

#include <algorithm>
#include <regex>
#include <stdexcept>

namespace vorlan {

static constexpr char Divider = '-';  // stands for a folder, since bundles lie side by side

std::vector<std::string> ReadAssetPaths(std::string_view manifest) {
    constexpr std::string_view Start = "Assets:", End = "Dependencies:";
    std::vector<std::string> paths;
    // The last "Dependencies:" ends the list, so that a path may have that word in it. If either
    // mark is missing, the result is empty.
    const size_t start = manifest.find(Start), end = manifest.rfind(End);
    if (start == manifest.npos || end == manifest.npos || end < start) return paths;
    std::string_view lines = manifest.substr(start + Start.size(), end - start - Start.size());
    while (!lines.empty()) {
        const size_t length = std::min(lines.find('\n'), lines.size());
        std::string_view line = lines.substr(0, length);
        lines.remove_prefix(std::min(length + 1, lines.size()));
        if (line.ends_with('\r')) line.remove_suffix(1);
        const size_t text = line.find_first_not_of(" \t");
        if (text == line.npos) continue;
        if (line.starts_with("- ")) paths.emplace_back(line.substr(2));
        else if (text > 0 && !paths.empty()) paths.back().append(" ").append(line.substr(text));
    }
    return paths;
}

bool AssetBundleInformation::IsStreamedSceneAssetBundle() const {
    return std::ranges::any_of(AssetPaths, [](const std::string& path) { return path.ends_with(".scene.json"); });
}

bool AssetBundleInformation::ContainsAsset(std::string_view asset) const {
    auto contains = [&](const std::string& path) { return ContainsIgnoreCase(path, asset); };
    return contains(AssetBundleName) || std::ranges::any_of(AssetPaths, contains);
}

std::string BundleRegistry::GetBundleWithoutHash(std::string_view name) {
    // Without an underscore rfind gives npos, and npos + 1 wraps round to 0, so the whole name is
    // kept. In "a_" nothing follows the underscore, so that stays whole too.
    const size_t underscore = name.rfind('_');
    return std::string(underscore + 1 < name.size() ? name.substr(0, underscore) : name);
}

std::vector<std::string> BundleRegistry::GetDataBundleNames(std::string_view name) {
    std::vector<std::string> names;
    // From "a-b-c" come "a-b-data" and then "a-data". A divider at 0 ends the search, since end -
    // 1 would wrap round to npos and find the same one again.
    for (size_t end = name.rfind(Divider); end != name.npos && end > 0; end = name.rfind(Divider, end - 1))
        names.push_back(std::string(name.substr(0, end + 1)) + "data");
    // "a-data" would otherwise name itself as what it shares.
    std::erase(names, name);
    return names;
}

void BundleRegistry::Register(std::string_view fullName, const std::filesystem::path& folder, bool isAlwaysLoaded) {
    std::string name = GetBundleWithoutHash(fullName);
    if (Find(name)) return;
    const std::optional<std::string> manifest = ReadTextFile(folder / (name + ".manifest"));
    if (!manifest) LogError("The bundle {0} has no list of what it holds", name);
    bundles.push_back({.AssetBundleName = name,
        .Url = folder / name,
        .AssetPaths = ReadAssetPaths(manifest.value_or("")),
        .AlwaysLoaded = isAlwaysLoaded});
    if (isAlwaysLoaded) OpenAlone(bundles.back());
}

AssetBundleInformation* BundleRegistry::Find(std::string_view bundleName) {
    auto found = std::ranges::find_if(
        bundles, [&](const auto& bundle) { return EqualsIgnoreCase(bundle.AssetBundleName, bundleName); });
    return found == bundles.end() ? nullptr : &*found;
}

// Scenes and other assets are kept apart: a bundle counts as one for scenes when any of its paths
// ends with ".scene.json".
AssetBundleInformation* BundleRegistry::FindOnDemand(std::string_view asset, bool isForScenes) {
    auto found = std::ranges::find_if(bundles, [&](const auto& bundle) {
        return !bundle.AlwaysLoaded && bundle.IsStreamedSceneAssetBundle() == isForScenes &&
               bundle.ContainsAsset(asset);
    });
    return found == bundles.end() ? nullptr : &*found;
}

AssetBundleInformation* BundleRegistry::FindWithScene(std::string_view scene) {
    // "Hall" becomes "Hall-scene", which is found in "arenas-hall-scene".
    return FindOnDemand(Format("{0}-scene", {scene}), true);
}
AssetBundleInformation* BundleRegistry::FindWithAsset(std::string_view path) { return FindOnDemand(path, false); }

void BundleRegistry::OpenAlone(AssetBundleInformation& bundle) {
    if (bundle.IsLoaded) return;
    try {
        // Thrown to reach the handler below, so that a folder counts as a failure like any other.
        if (is_directory(bundle.Url)) throw std::runtime_error("it is a folder");
        AssetLibrary::Current().Open(bundle.Url);
        bundle.IsLoaded = true;
    } catch (const std::exception& error) {
        LogError("Can't open the bundle {0}: {1}", bundle.AssetBundleName, error.what());
        Engine::Current().Part<ExitCode>().Value = 1;  // whatever can still be played
    }
}

void BundleRegistry::Open(AssetBundleInformation& bundle) {
    const std::vector<std::string> shared = GetDataBundleNames(bundle.AssetBundleName);
    // The names come nearest first, so going backwards opens the widest first: for "a-b-c" that is
    // "a-data", then "a-b-data". Those that nobody registered are passed over.
    for (auto name = shared.rbegin(); name != shared.rend(); ++name)
        if (AssetBundleInformation* data = Find(*name)) OpenAlone(*data);
    OpenAlone(bundle);
    // Set even when it was open already, so that CloseUnwanted spares it as long as this scene is
    // the active one.
    bundle.WantedIn = Engine::Current().ActiveScene();
}

void BundleRegistry::CloseAlone(AssetBundleInformation& bundle) {
    if (!bundle.IsLoaded) return;
    LogInfo("Unloading bundle {0}", bundle.AssetBundleName);
    AssetLibrary::Current().Close(bundle.Url);
    bundle.IsLoaded = false;
}

void BundleRegistry::Close(AssetBundleInformation& bundle) {
    if (bundle.AlwaysLoaded) return;
    // Closed first, or it would count below among those that still need its data.
    CloseAlone(bundle);
    for (const std::string& name : GetDataBundleNames(bundle.AssetBundleName)) {
        AssetBundleInformation* data = Find(name);
        // An open "a-b-data" itself needs "a-data". As the nearest is closed first, it no longer
        // counts when "a-data" has its turn.
        const bool isNeeded = std::ranges::any_of(bundles, [&](const auto& other) {
            return other.IsLoaded && std::ranges::count(GetDataBundleNames(other.AssetBundleName), name) > 0;
        });
        if (data && !data->AlwaysLoaded && !isNeeded) CloseAlone(*data);
    }
}

void BundleRegistry::CloseUnwanted(const std::string& pattern) {
    const std::regex isMeant(pattern);
    for (AssetBundleInformation& bundle : bundles)
        if (std::regex_search(bundle.AssetBundleName, isMeant) && bundle.WantedIn != &Engine::Current().ActiveScene())
            Close(bundle);
}

void BundleRegistry::Forget(const std::function<bool(const AssetBundleInformation&)>& isMeant) {
    // Closing needs the entry's Url, so it comes before the entry is erased. AlwaysLoaded spares
    // nothing here.
    std::erase_if(bundles, [&](AssetBundleInformation& bundle) {
        const bool isGone = isMeant(bundle);
        if (isGone) CloseAlone(bundle);
        return isGone;
    });
}

}  // namespace vorlan
