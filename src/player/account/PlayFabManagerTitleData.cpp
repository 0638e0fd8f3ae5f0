/*
 * Fetches the title's key-value data, keeps it in clientTitleData and lets each config object read
 * its part from that one map. Lookups by key, such as the game version of a platform, use the same
 * map and find nothing until the first answer has come. News and download addresses go straight to
 * the caller's callback and aren't kept here.
 */
#include "app/AssetBundleManager.h"
#include "app/Text.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

void PlayFabManager::ClientGetTitleData() {
    Log("Getting Client data!");
    Read("the title data", accounts::GetTitleDataRequest{}, [this](const accounts::GetTitleDataResult& result) {
        // The map is replaced whole, and before the configs read it, so a key that the service has
        // dropped doesn't linger.
        clientTitleData.emplace(result.Data.begin(), result.Data.end());
        rankedConfig.Read(*clientTitleData);
        characterLevelUpPriceConfig.Read(*clientTitleData);
        characterSculpturesConfig.Read(*clientTitleData);
        unlockableContent.Read(*clientTitleData);
        storeConfig.Read(*clientTitleData);
        LoadActiveChallenges();
        if (AssetBundleManager* content = AssetBundleManager::Instance()) content->OfferUpdate();
    });
}

void PlayFabManager::GetTitleNews(
    int count, std::function<void(const std::vector<accounts::TitleNewsItem>&)> callback) {
    Read("the Title News, error", accounts::GetTitleNewsRequest{.Count = count},
        [callback](const accounts::GetTitleNewsResult& result) { callback(result.News); });
}

// The pointer leads into the stored map, so it must not be held beyond the next answer, which
// replaces that map.
const std::string* PlayFabManager::TitleData(std::string_view key) const {
    if (!clientTitleData) return nullptr;
    const auto found = clientTitleData->find(key);
    return found == clientTitleData->end() ? nullptr : &found->second;
}

std::optional<std::string> PlayFabManager::PlayFabGameVersion() const {
    const std::string platform = VorlanManager::PlatformName();
    // Without a platform name the key is GLOBAL_VERSION; "Android" would give ANDROID_VERSION.
    const std::string* version = TitleData(ToUpper(platform.empty() ? "Global" : platform) + "_VERSION");
    return version ? std::optional(*version) : std::nullopt;
}

void PlayFabManager::GetContentDownloadUrl(
    const std::string& key, bool thruCDN, std::function<void(const std::string&)> callback) {
    // A failure arrives as an empty string, so callers have to test for it.
    client->Call(
        accounts::GetContentDownloadUrlRequest{.Key = key, .HttpMethod = "GET", .ThruCDN = thruCDN},
        [callback](const accounts::GetContentDownloadUrlResult& result) { callback(result.URL); },
        [callback](const accounts::Error&) { callback(""); });
}

}  // namespace vorlan
