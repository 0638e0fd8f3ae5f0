/*
 * Works out from an environment's record which content belongs to the running game, where to fetch
 * it and in which folder it lies. Most methods start from Revision(), which needs an exact match
 * with the game's version; without one they fall back to values such as an empty address, "0" or
 * the folder "none". SetCached and Cached keep a copy of the record in the preferences.
 */
#include "app/AssetBundleConfig.h"

#include "engine/platform/Platform.h"
#include "engine/platform/StoredRecord.h"

#include <SDL_platform.h>

#include <algorithm>

namespace vorlan {

AssetBundlePlatform BundlePlatform() {
#if defined(__ANDROID__)
    return AssetBundlePlatform::Android;
#elif defined(__IPHONEOS__)
    return AssetBundlePlatform::iOS;
#elif defined(__LINUX__)
    return AssetBundlePlatform::StandaloneLinux64;
#elif defined(__WIN32__)
    // SDL defines __WIN32__ for 64-bit Windows too, so both kinds use the files of this name.
    return AssetBundlePlatform::StandaloneWindows;
#elif defined(__MACOSX__)
    return AssetBundlePlatform::StandaloneOSXUniversal;
#else
    return AssetBundlePlatform::None;
#endif
}

std::string AssetBundleRevision::RevisionString() const { return Format("{0}.{1}", {Version, RevisionNumber}); }
std::string AssetBundleRevision::Url() const { return Format("{0}/{1}", {Version, RevisionNumber}); }

const AssetBundleRevision* AssetBundleConfig::Revision() const {
    // The first match wins if a version is listed twice. The result points into Revisions and is
    // valid only while that list stays unchanged.
    auto found = std::ranges::find(Revisions, Platform::Current().version, &AssetBundleRevision::Version);
    return found == Revisions.end() ? nullptr : &*found;
}

std::string AssetBundleConfig::RevisionHash() const {
    const AssetBundleRevision* revision = Revision();
    return Format("{0}-{1}", {EnumName(Environment()), revision ? revision->RevisionString() : "0"});
}

std::string AssetBundleConfig::GetUrlFormatted(std::string_view file) const {
    const std::string_view environment = EnumName(Environment()), platform = EnumName(BundlePlatform());
    if (Path.empty()) return Format(Url, {environment, platform, file});
    const AssetBundleRevision* revision = Revision();
    if (!revision) return "";
    // With version 1.4.2 and revision 7, a path "{0}/{1}/{2}/{3}" ends in "1.4.2/7/Android/" and
    // the file's name on Android.
    return Format(revision->PlayFabCDN ? PlayFabPath : Path, {environment, revision->Url(), platform, file});
}

std::string AssetBundleConfig::GetPlayFabKey(std::string_view file) const {
    const AssetBundleRevision* revision = Revision();
    return revision && revision->PlayFabCDN ? GetUrlFormatted(file) : "";
}

bool AssetBundleConfig::IsNewer(const AssetBundleConfig* other) const {
    const AssetBundleRevision *own = Revision(), *theirs = other ? other->Revision() : nullptr;
    if (!own) return false;
    // Having a revision beats having none; otherwise the two are compared as versions, not as
    // texts.
    return !theirs || own->VersionNumber() > theirs->VersionNumber();
}

std::filesystem::path AssetBundleConfig::AssetBundleEnvironmentFolder() const {
    return Platform::Current().dataFolder / "AssetBundles" / EnumName(Environment());
}

std::filesystem::path AssetBundleConfig::AssetBundleFolder() const {
    const AssetBundleRevision* revision = Revision();
    return AssetBundleEnvironmentFolder() / (revision ? revision->Url() : "none");
}

std::filesystem::path AssetBundleConfig::MainManifestLocation() const {
    // The main manifest is named after the platform. CRLoadAssets skips the download if this file
    // exists.
    return AssetBundleFolder() / EnumName(BundlePlatform());
}

void AssetBundleConfig::AddCachedAssetBundle(const std::string& name, const std::string& url) {
    // Keeps one entry for each name: a known name gets the new address instead of a second entry.
    auto found = std::ranges::find(CachedSubAssetBundles, name, &CachedAssetBundle::AssetBundleName);
    if (found == CachedSubAssetBundles.end()) CachedSubAssetBundles.push_back({name, url});
    else found->CachedUrl = url;
}

std::string AssetBundleConfig::ToString() const {
    const AssetBundleRevision* revision = Revision();
    return Format("Url = {0}, RevisionHash = {1}, RevisionNumber = {2}",
        {GetUrlFormatted(EnumName(BundlePlatform())), RevisionHash(),
            revision ? std::to_string(revision->RevisionNumber) : "null"});
}

std::optional<AssetBundleConfig> AssetBundleConfig::Cached() { return ReadCopy<AssetBundleConfig>(Key); }

void AssetBundleConfig::SetCached(const AssetBundleConfig* config) {
    if (config) WriteCopy(Key, *config);
    else Preferences::Current().DeleteKey(Key);
}

}  // namespace vorlan
