// How AssetBundleManager gets content that doesn't lie beside the program.

#include "app/AssetBundleManager.h"
#include "app/BackendSession.h"
#include "app/EngineDB.h"
#include "app/OptionalParts.h"
#include "app/ServiceWatch.h"
#include "app/SplashScreenManager.h"
#include "app/VorlanManager.h"
#include "app/ZipUtility.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/TaskThread.h"
#include "engine/sound/SoundBank.h"
#include "net/WebRequest.h"

#include <boost/crc.hpp>

#include <algorithm>
#include <utility>

namespace vorlan {

// Asked again and again by the waiting routines below, since the answers can change from frame to
// frame.
bool AssetBundleManager::CanRetrieveAssets() {
    const BackendSession* session = BackendSession::Current();
    return session && session->ConnectedToInternet() && session->LoggedIn() && session->HasTitleData() &&
           VorlanManager::HasInternet();
}

// Offline this is the cached configuration. Online it is what the service tells for this
// environment, or nothing when the text is missing, can't be read or has no revision for this
// version of the game.
std::optional<AssetBundleConfig> AssetBundleManager::BundleConfig() {
    const BackendSession* session = BackendSession::Current();
    if (!session || !session->ConnectedToInternet()) return AssetBundleConfig::Cached();
    const std::string* text = session->TitleData(AssetBundleConfig::Key);
    if (!text || text->empty()) return {};
    try {
        EnvironmentConfigHolder<AssetBundleConfig> holder;
        ReadJson(JsonPlace(ParseJson(AssetBundleConfig::Key, *text)), holder);
        const AssetBundleConfig* config = holder.GetEnvironmentConfig(VorlanManager::Environment());
        // config points into holder, so it is copied out before holder goes.
        return config && config->Revision() ? std::optional(*config) : std::nullopt;
    } catch (const JsonError& error) {
        ::vorlan::LogError("Nobody knows where the content is: {0}", error.what());
        return {};
    }
}

// Without a network both are the same and nothing is newer. Without a cached one, whatever the
// service tells counts as newer.
bool AssetBundleManager::HasNewerContent() {
    const std::optional<AssetBundleConfig> config = BundleConfig(), cached = AssetBundleConfig::Cached();
    return config && config->IsNewer(cached ? &*cached : nullptr);
}

bool AssetBundleManager::IsOnNewestVersion() const {
    return LoadFromStreamingAssets() || SkipRetrieval() || !HasNewerContent();
}

// Ends when the service is there, when the time is up or, sooner, when the device is cut off. It
// doesn't tell which, so callers must ask CanRetrieveAssets again. If the service is there at
// once, no frame is lost.
Routine AssetBundleManager::CRWaitForService() {
    for (float waited = 0; waited <= waitTimeForInternet && !CanRetrieveAssets(); waited += Time().delta) {
        if (waited >= maxWaitTimeInAirplaneMode && ServiceWatch::Current().IsCutOff()) co_return;
        co_await NextFrame();
    }
}

// Without one a newcomer never hears where the content is, and has no game.
Routine AssetBundleManager::CRWaitForAccount() {
    const auto isWaiting = [] {
        const BackendSession* session = BackendSession::Current();
        return session && session->WaitsAsNewcomer();
    };
    while (isWaiting()) {
        UpdateLoadingScreen(0.1f, "Many new players are coming from your network. You'll be in soon.");
        co_await Until([&] { return !isWaiting(); });
        // Being let in isn't being logged in yet. The session gets time for that, and if he has to
        // wait again meanwhile, the loop starts over.
        co_await CRWaitForService();
    }
}

// Ends with assetBundleConfig set, or without one and with the popup shown if there is one.
Routine AssetBundleManager::CRGetConfiguration() {
    assetBundleConfig.reset();
    UpdateLoadingScreen(0.1f, "Connecting to the server");
    const double begun = Time().elapsed;
    co_await CRWaitForService();
    // Whoever has a cached configuration can go on with that and isn't kept waiting for an
    // account.
    if (!AssetBundleConfig::Cached()) co_await CRWaitForAccount();
    co_await Seconds(float(begun + 0.5 - Time().elapsed));  // else the text would only flash

    const bool isConnected = CanRetrieveAssets();
    const std::optional<AssetBundleConfig> cached = AssetBundleConfig::Cached();
    std::optional<AssetBundleConfig> config = isConnected ? BundleConfig() : cached;
    if (!config) config = cached;  // the service has nothing for this version of the game
    if (config && config->Revision()) {
        UpdateLoadingScreen(0.3f, "Retrieving Assets");
        if (cached && config->IsNewer(&*cached)) {
            Log("Update of the Configuration! Clearing cache!");
            ClearCache(*config);
        }
        // Offline nothing can be fetched, so a configuration is of use only when its main manifest
        // is already on the device.
        if (isConnected || exists(config->MainManifestLocation())) assetBundleConfig = std::move(config);
    }
    if (!assetBundleConfig && internetRequiredPopup) internetRequiredPopup->SetActive(true);
}

void AssetBundleManager::OfferUpdate() {
    if (!LoadFromStreamingAssets() && !updateOffer.IsRunning()) updateOffer = StartRoutine(CROfferUpdate());
}

Routine AssetBundleManager::CROfferUpdate() {
    co_await Until([] {
        const VorlanManager* root = VorlanManager::Instance();
        return root && root->InMenuScene() && CanRetrieveAssets();
    });
    // Compared only now, since the newest may have been fetched while this waited.
    if (!HasNewerContent()) co_return;
    SetShown(VorlanManager::Instance()->otherContentPopup, false);  // it says less
    SetShown(updatePopup, true);
}

// Leaves the address in url and needs assetBundleConfig. The configuration's own address comes
// first, joined to server when it starts with a slash. When there is a PlayFab key too, an address
// from the service takes its place.
Routine AssetBundleManager::CRFindAddress() {
    const std::string archive = Format("{0}.zip", {EnumName(BundlePlatform())});
    url = assetBundleConfig->GetUrlFormatted(archive);
    if (url.starts_with('/')) url = WithPath(server, url);
    const std::string key = assetBundleConfig->GetPlayFabKey(archive);
    BackendSession* session = BackendSession::Current();
    if (key.empty() || !session) co_return;
    bool hasAnswer = false;
    // It refers to locals of this routine, which alone owns it. The service gets a weak pointer,
    // so an answer after the routine's end finds nothing to call instead of writing into freed
    // memory.
    auto answer = std::make_shared<std::function<void(const std::string&)>>([&](const std::string& address) {
        hasAnswer = true;
        if (!address.empty()) url = address;
        else SetShown(unknownErrorPopup, true);
    });
    session->GetContentDownloadUrl(key, thruCDN, [weak = std::weak_ptr(answer)](const std::string& address) {
        if (auto waiting = weak.lock()) (*waiting)(address);  // unless this routine was stopped meanwhile
    });
    co_await Until([&] { return hasAnswer; });
}

// Asks for the size first, for the progress on the screen, then fetches the archive and hands it
// to CRUnpack. A failed download shows the popup and unpacks nothing.
Routine AssetBundleManager::CRDownload() {
    co_await CRFindAddress();
    ClearCache(*assetBundleConfig);
    ::vorlan::LogInfo("Downloading content from {0}", url.substr(0, url.find('?')));  // what follows may be a signature
    WebRequest head = WebRequest::Head(url);
    co_await Until([&] { return head.IsDone(); });
    const double total = double(std::max<int64_t>(head.Response().ContentLength, 0));

    UpdateLoadingScreen(loadProgress + 0.1f, updatingText, true);
    WebOptions options;
    options.MaxBytes = size_t(1) << 30;
    options.SilenceTime = std::chrono::seconds(60);  // nobody wants to begin anew after a tunnel
    WebRequest download = WebRequest::Get(url, options);
    while (!download.IsDone()) {
        // Asked for anew in each frame, since the splash screen can go while this waits.
        SplashScreenManager* splash = SplashScreenManager::Instance();
        if (splash) splash->UpdateDownloadProgress(total * download.Progress(), total);
        co_await NextFrame();
    }
    if (SplashScreenManager* splash = SplashScreenManager::Instance()) splash->HideDownloadProgress();
    if (!download.Response().IsOk()) {
        ::vorlan::LogError("Error while retrieving the AssetBundle ({0}) Error = {1}", assetBundleConfig->ToString(),
            download.Response().Error);
        SetShown(internetRequiredPopup, true);
        co_return;
    }
    UpdateLoadingScreen(loadProgress + 0.1f, "Loading");
    co_await CRUnpack(download.Response().Body);
}

static constexpr const char* SumFile = "content.sum";  // beside the files that it is of

// One CRC-32 over the contents of the files, without their names. They are sorted, since a folder
// is listed in no fixed order and the sum depends on it. SumFile is left out because it is written
// after the sum is taken. A file that can't be read counts as empty.
static std::string SumOf(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && entry.path().filename() != SumFile) files.push_back(entry.path());
    std::ranges::sort(files);
    boost::crc_32_type sum;
    for (const std::filesystem::path& file : files) {
        const std::vector<uint8_t> bytes = ReadBinaryFile(file).value_or(std::vector<uint8_t>());
        sum.process_bytes(bytes.data(), bytes.size());
    }
    return std::to_string(sum.checksum());
}

// Devices lose bytes. With others in their place the game would end, or find nobody who has the same.
Routine AssetBundleManager::CRForgetDamaged() {
    const std::filesystem::path folder = assetBundleConfig->AssetBundleFolder();
    const std::optional<std::string> told = ReadTextFile(folder / SumFile);
    if (!told) co_return;  // downloaded by an older version, or not yet
    TaskThread reader;
    // Reading all the files takes a while, so another thread does it and the frames go on. It gets
    // copies of folder and told, so it needs nothing of this routine.
    std::future<bool> isWhole = reader.Do([folder, told] { return SumOf(folder) == *told; });
    co_await Until([&] { return HasAnswer(isWhole); });
    if (isWhole.get()) co_return;
    ::vorlan::LogWarning("The content in {0} is damaged", folder.string());
    ClearCache(*assetBundleConfig);
}

// Beside its place first, so that what is there is always whole.
Routine AssetBundleManager::CRUnpack(std::string archive) {
    constexpr size_t BytesPerFrame = 0x40000;
    const std::filesystem::path folder = assetBundleConfig->AssetBundleFolder();
    // += lengthens the last name: "a/7" becomes "a/7.new" beside it, while /= would put ".new"
    // inside.
    std::filesystem::path unfinished = folder;
    unfinished += ".new";
    // What an interrupted run left behind would get into the content and its sum.
    remove_all(unfinished);
    const RoutineHandle unpacking =
        StartRoutine(ZipUtility::ExtractZipFile(std::move(archive), unfinished, BytesPerFrame));
    // Waits on a copy, so that unpacking can still be asked how it ended.
    co_await RoutineHandle(unpacking);
    if (unpacking.HasFailed()) {
        remove_all(unfinished);
        SetShown(internetRequiredPopup, true);
        co_return;
    }
    // Written before the renaming, so that the folder doesn't come to its place without its sum.
    WriteFile(unfinished / SumFile, SumOf(unfinished));
    // A folder can't be renamed onto one that has files in it.
    remove_all(folder);
    rename(unfinished, folder);
    assetBundleConfig->CachedUrl = url;
}

void AssetBundleManager::UnloadAll() {
    if (!AssetsLoaded()) return;
    bundles.Forget([](const AssetBundleInformation&) { return true; });
    AssetLibrary::Current().Close(std::exchange(mainBundle, {}));
    if (std::exchange(banksLoaded, false)) SoundBanks::Current().UnloadAll();
}

// Unloading comes first, since open bundles may still be read from the files deleted here.
// Everything in the environment's folder goes, whatever revision it is of.
void AssetBundleManager::ClearCache(const AssetBundleConfig& config) {
    UnloadAll();
    EngineDB::Dispose();  // matches are played by what comes now
    std::error_code error;
    // With error given, a folder that doesn't exist makes an empty loop instead of an exception.
    for (const auto& entry : std::filesystem::directory_iterator(config.AssetBundleEnvironmentFolder(), error))
        remove_all(entry.path(), error);
}

}  // namespace vorlan
