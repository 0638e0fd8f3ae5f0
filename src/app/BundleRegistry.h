#pragma once

#include "engine/objects/Ref.h"

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

class SceneObject;

// One bundle of the content, open or not.
struct AssetBundleInformation {
    std::string AssetBundleName;  // "characters-thor"
    std::filesystem::path Url;
    std::vector<std::string> AssetPaths;
    bool AlwaysLoaded = false;
    bool IsLoaded = false;
    Ref<SceneObject> WantedIn;  // the last scene for which it was opened

    bool IsStreamedSceneAssetBundle() const;
    // Whether its name or one of its paths has this text in it, in capitals or not.
    bool ContainsAsset(std::string_view asset) const;
};

// Which bundles there are and which of them are open. Their names tell where they belong: what "characters-thor" shares
// with others lies in "characters-data", which is opened before it.
class BundleRegistry {
public:
    // Reads what it holds from the list that lies beside it. A name that is known already stays as it is.
    void Register(std::string_view name, const std::filesystem::path& folder, bool isAlwaysLoaded);

    AssetBundleInformation* Find(std::string_view bundleName);
    // Among those that aren't always loaded.
    AssetBundleInformation* FindWithScene(std::string_view scene);
    AssetBundleInformation* FindWithAsset(std::string_view path);
    const std::vector<AssetBundleInformation>& All() const { return bundles; }

    void Open(AssetBundleInformation& bundle);  // and what it shares, first
    // Only what isn't always loaded; and what it shares, as soon as no open one needs that.
    void Close(AssetBundleInformation& bundle);
    // Those whose names have this pattern in them and that nothing in the current scene was opened for.
    void CloseUnwanted(const std::string& pattern);
    void Forget(const std::function<bool(const AssetBundleInformation&)>& isMeant);  // after closing it

    static std::string GetBundleWithoutHash(std::string_view name);             // "ruin-scene_1a2b" is "ruin-scene"
    static std::vector<std::string> GetDataBundleNames(std::string_view name);  // the nearest first

private:
    AssetBundleInformation* FindOnDemand(std::string_view asset, bool isForScenes);
    void OpenAlone(AssetBundleInformation& bundle);
    void CloseAlone(AssetBundleInformation& bundle);

    std::vector<AssetBundleInformation> bundles;  // in the order of the content's own list
};

// What stands in the list beside a bundle: "- " and a path in each line between "Assets:" and "Dependencies:". A path that
// is too long goes on in the next line, after blanks.
std::vector<std::string> ReadAssetPaths(std::string_view manifest);

}  // namespace vorlan
