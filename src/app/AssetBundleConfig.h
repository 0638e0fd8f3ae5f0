#pragma once

#include "app/Version.h"
#include "services/accounts/EnvironmentConfig.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace vorlan {

// For which machines content was packed. The names are those of its files.
enum class AssetBundlePlatform {
    None,
    Android,
    iOS,
    StandaloneWindows,
    StandaloneWindows64,
    StandaloneOSXUniversal,
    StandaloneLinuxUniversal,
    StandaloneLinux64
};
VORLAN_DESCRIBE_ENUM(AssetBundlePlatform, None, Android, iOS, StandaloneWindows, StandaloneWindows64,
    StandaloneOSXUniversal, StandaloneLinuxUniversal, StandaloneLinux64)
AssetBundlePlatform BundlePlatform();  // of the machine that this runs on, whatever the game imitates

// The content that belongs to one version of the game.
struct AssetBundleRevision {
    bool PlayFabCDN = false;  // the service tells where to get it
    std::string Version;      // exactly as the game names its own
    int32_t RevisionNumber = 0;

    std::string RevisionString() const;  // "1.4.2.7"
    std::string Url() const;             // "1.4.2/7", its part of all paths
    vorlan::Version VersionNumber() const { return ReadVersion(RevisionString()); }
};
VORLAN_DESCRIBE(AssetBundleRevision, (), (PlayFabCDN, Version, RevisionNumber))

struct CachedAssetBundle {
    std::string AssetBundleName;
    std::string CachedUrl;
};
VORLAN_DESCRIBE(CachedAssetBundle, (), (AssetBundleName, CachedUrl))

// Where the game's content comes from and where it lies on the device. The service has one such record for each
// environment; the device keeps the last one whose content it got, for starts without a network.
struct AssetBundleConfig : EnvironmentConfig {
    static constexpr const char* Key = "ASSET_BUNDLE_CONFIG";  // in the service's title data and in the preferences

    std::string Path;         // {0} environment, {1} revision, {2} platform, {3} file
    std::string PlayFabPath;  // the same for revisions whose place the service tells
    std::string Url;          // without a revision, {2} is the file; used where there is no `Path`
    std::string CachedUrl;    // where the content on this device came from
    std::vector<CachedAssetBundle> CachedSubAssetBundles;
    std::vector<AssetBundleRevision> Revisions;

    const AssetBundleRevision* Revision() const;  // of this version of the game, or none
    std::string RevisionHash() const;             // tells revisions apart, nothing more
    std::string GetUrlFormatted(std::string_view file) const;
    std::string GetPlayFabKey(std::string_view file) const;  // empty where the service need not be asked
    bool IsNewer(const AssetBundleConfig* other) const;

    std::filesystem::path AssetBundleEnvironmentFolder() const;
    std::filesystem::path AssetBundleFolder() const;  // of this revision
    std::filesystem::path MainManifestLocation() const;

    void AddCachedAssetBundle(const std::string& name, const std::string& url);
    std::string ToString() const;  // for the log

    static std::optional<AssetBundleConfig> Cached();  // the device's copy
    static void SetCached(const AssetBundleConfig* config);
};
VORLAN_DESCRIBE(
    AssetBundleConfig, (EnvironmentConfig), (Path, PlayFabPath, Url, CachedUrl, CachedSubAssetBundles, Revisions))

}  // namespace vorlan
