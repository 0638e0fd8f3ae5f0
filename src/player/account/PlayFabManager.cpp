/*
 * Runs the player's session, from creating the accounts client to repeating reads that failed.
 * OnCreate makes the client and loads what the device remembers, and OnStart begins a loop that
 * tries to log in until somebody is here or the account is banned. A log-in ends in
 * OnLoginSuccess, which starts a fresh Account and then asks for its contents. OnFrame drives the
 * client and calls those who waited for the first connection or for complete data. When the
 * session ends, the same loop starts again.
 */
#include "player/account/PlayFabManager.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/ServiceWatch.h"
#include "app/VorlanManager.h"
#include "engine/devices/Devices.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"
#include "engine/platform/Platform.h"
#include "engine/platform/StoredRecord.h"
#include "player/account/DeviceIdentity.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/store/StoreManager.h"
#include "ui/AnalyticsTrigger.h"
#include "ui/SharedScreenManager.h"

#include <limits>

namespace vorlan {

VORLAN_COMPONENT(PlayFabManager, Component,
    (poolingRate, debugWrapper, logs, catalogVersion, disableAdsItemId, allCharactersItemId, enableGameAnalytics,
        linkErrorPanel, unableToConnect, manyNewcomers, accountBannedPopup, characterTitleDataRetrieveWaitTime,
        globalLeaderboard, halvicGamesTestAccount, totalLeaderboardErrorWaitTime, statistics, regionLeaderboardsConfig,
        leaderboardDivisions, minimumFriendsRefreshInSeconds, playerAddedMessage, addPlayerUnhandledMessage,
        playerRemovedMessage, removePlayerUnhandledMessage, passwordResetEmailSuccess, passwordResetEmailError,
        unlinkErrorMessage),
    ())

void PlayFabManager::OnCreate() {
    // A second manager leaves before it has a client, so the first one's session isn't touched.
    if (current) return Destroy(&Object());  // the first one stays
    current = this;
    KeepAcrossScenes(Object());
    // Must come before the steps below, which use the client. OpenService has to be set by then,
    // as calling an empty std::function throws.
    client = std::make_unique<accounts::AccountsClient>(
        OpenService(), "vorlan", DeviceUniqueIdentifier(vorlan::Platform::Current().dataFolder));
    StartRoutine(CRKeepDevice());
    // The flag is set before the new log-in, because BeginAccount replaces the Account that it is
    // taken from. Accounts without a linked username don't set it.
    client->OnSessionEnded = [this] {
        isThrownOut = Account.UsernameLinked();
        StayLoggedIn();
    };
    OpenKeptChanges();
    Account.TitleData.ReadDeviceCopy();
    AnalyticsTrigger::Send = [](const std::string& name, boost::json::object values) {
        AnalyticsManager::WriteCustomEvent(name, std::move(values));
    };
    characterLevelUpPriceConfig.ReadDeviceCopy();
    characterSculpturesConfig.ReadDeviceCopy();
}

// Tries every 10 seconds until the identifier is kept, with the one that the client already uses.
Routine PlayFabManager::CRKeepDevice() {
    const std::filesystem::path folder = vorlan::Platform::Current().dataFolder;
    while (!KeepDeviceIdentifier(folder, client->DeviceUniqueIdentifier)) co_await Seconds(10);
}

// What players have done here and the service hasn't confirmed. The game may be killed at any moment.
void PlayFabManager::OpenKeptChanges() {
    // The changes are stored under this name. With another one, those kept by an earlier run
    // wouldn't be found.
    static constexpr const char* Key = "KeptChanges";
    using Changes = std::vector<accounts::KeptChange>;
    // Without a stored copy it starts with an empty list. The last player's id goes along, since
    // the changes are from before this run's log-in.
    client->OpenKeptChanges(
        PlayFabAccount::LastPlayer(), ReadCopy<Changes>(Key).value_or(Changes()), [](const Changes& changes) {
            WriteCopy(Key, changes);
            Preferences::Current().SaveThisFrame();
        });
}

void PlayFabManager::OnStart() {
    // Development builds switch this on, but other builds don't switch it off if it was set
    // already.
    debug |= VorlanManager::Environment() == BuildEnvironment::Development;
    SetShown(debugWrapper, debug);
    subscriptions.push_back(AttachOnInitialInternet([this] {
        if (steamManager.provider) steamManager.Login();  // it knows who plays without asking
    }));
    if (LocalizationManager* texts = LocalizationManager::Instance()) {
        subscriptions.push_back(
            texts->OnLanguageChanged.Add([this](const std::string& language) { UpdatePlayerLanguage(language); }));
    }
    StayLoggedIn();
}

void PlayFabManager::OnFrame() {
    // The unscaled clock goes on when the game's time is slowed or halted, so the client's own
    // timing doesn't stall with it.
    const std::chrono::duration<double> elapsed(Time().unscaledElapsed);
    using TimePoint = accounts::AccountsClient::TimePoint;
    const bool mayHaveLine = !ServiceWatch::Current().IsCutOff();
    client->Update(TimePoint(std::chrono::duration_cast<TimePoint::duration>(elapsed)), mayHaveLine);
    // The list is emptied before it is called. Each action thus runs once, and one that is added
    // during the call waits in the new list.
    if (isConnected) std::exchange(OnInitialHasInternet, {}).Call();
    if (FullyLoggedIn()) std::exchange(OnFullyLoggedIn, {}).Call();
}

void PlayFabManager::OnPause(bool paused) {
    if (!paused) GetServerTime(true);  // the device's clock may have stood still
}

// Both are needed: the client may have a session before BeginAccount has put the player's id into
// Account.
bool PlayFabManager::LoggedIn() const { return client->IsClientLoggedIn() && !Account.PlayFabId.empty(); }

// These parts arrive by separate reads and in no fixed order. An empty list of statistics counts
// as not ready. BeginAccount clears Account, so this can turn false again after it was true.
bool PlayFabManager::FullyLoggedIn() const {
    return LoggedIn() && isConnected && clientTitleData && Account.LeaderboardData.Statistics &&
           !Account.LeaderboardData.Statistics->empty() && Account.AccountInfo && Account.PlayerProfile &&
           StoreManager::catalogData.IsLoaded() && Account.Balance;
}

// Nobody stays on a screen that he couldn't open.
static void LeaveScreenOfAccounts() {
    const MenuScreen* screen = MenuScreen::Current();
    if (screen && screen->screenConfig.accountRequired) SharedScreenManager::Instance()->OnBack();
}

// Without internet the general notice fits better, so the flag from the last log-in counts only
// while there is a line.
bool PlayFabManager::WaitsAsNewcomer() const { return waitsAsNewcomer && VorlanManager::HasInternet(); }

bool PlayFabManager::CheckAccountBanned() {
    if (!Account.IsBanned()) return false;
    LeaveScreenOfAccounts();
    SetShown(accountBannedPopup, true);
    return true;
}

void PlayFabManager::ShowUnableToConnect() {
    const VorlanManager* root = VorlanManager::Instance();
    const Ref<SceneObject>& notice = WaitsAsNewcomer() ? manyNewcomers : unableToConnect;
    // Checked before the screen is left, so that nobody is sent back without being told why.
    if (!notice || !root || !root->InMenuScene()) return;
    LeaveScreenOfAccounts();
    notice->SetActive(true);
}

void PlayFabManager::ShowLinkErrorPanel() {
    const VorlanManager* root = VorlanManager::Instance();
    if (linkErrorPanel && root && root->InMenuScene()) linkErrorPanel->SetActive(true);
}

void PlayFabManager::SetMessage(const std::string& message, bool error) {
    ::vorlan::Log(error ? LogLevel::Error : LogLevel::Info, message);
    PlayFabManager* backend = Instance();
    if (!backend || !backend->debug || !backend->logs) return;
    constexpr size_t Shown = 600;
    std::string text = backend->logs->text;
    if (!text.empty()) text += '\n';
    text += message;
    // Keeps the last 600 bytes. With 590 there, a line break and a message of 50 make 641, so the
    // first 41 go and the oldest line may be cut.
    if (text.size() > Shown) text.erase(0, text.size() - Shown);
    backend->logs->text = text;
}

// If the action runs at once, the subscription returned is empty, as there is nothing left to wait
// for.
Subscription PlayFabManager::AttachOnInitialInternet(std::function<void()> action) {
    if (!isConnected) return OnInitialHasInternet.Add(std::move(action));
    action();
    return {};
}

Subscription PlayFabManager::AttachOnFullyLoggedIn(std::function<void()> action) {
    if (!FullyLoggedIn()) return OnFullyLoggedIn.Add(std::move(action));
    action();
    return {};
}

// Can be called at any time: while a loop is running, no second one is started beside it.
void PlayFabManager::StayLoggedIn() {
    if (!logIns.IsRunning()) logIns = StartRoutine(CRWaitForActiveInternetConnection());
}

Routine PlayFabManager::CRWaitForActiveInternetConnection() {
    while (!LoggedIn() && !Account.isBanned) {
        // Shared with both callbacks, which may outlive this round. AnonymousLogin has to call one
        // of them, or the loop stays at the wait below.
        auto isAnswered = std::make_shared<bool>(false);
        AnonymousLogin([=] { *isAnswered = true; }, [=](const accounts::Error&) { *isAnswered = true; });
        co_await Until([isAnswered] { return *isAnswered; });
        if (LoggedIn()) co_return;
        // With internet the service gets a pause, 5 seconds by default. Without it there is no
        // fixed pause: the next try comes as soon as the line is back.
        if (VorlanManager::HasInternet()) co_await Seconds(poolingRate);
        else co_await Until(&VorlanManager::HasInternet);
    }
}

void PlayFabManager::OnLoginSuccess(
    const accounts::LoginResult& result, PlayFabLoginTypes type, bool updateLeaderboard) {
    Log("Successfull login!");
    // Has to come first. It replaces Account, and the reads remember its id to tell whose answer
    // they get.
    BeginAccount(result.PlayFabId, type);
    LoadAccountInfo(updateLeaderboard);
    UpdateBelongings();
    ClientGetTitleData();
    GetServerTime(false);
    // Doesn't call the waiting actions itself. OnFrame does so when it next looks at the flag.
    isConnected = true;
    waitsAsNewcomer = false;
}

// Only a new password takes a device away from its player. He may have set it at another one, and reads this when he is back.
Routine PlayFabManager::CRTellOfNewPassword() {
    co_await Until([] { return VorlanManager::Instance()->InMenuScene(); });
    // The toast has no end of its own and stays for as long as this is true.
    const auto isUnread = std::make_shared<bool>(true);
    VorlanManager::Instance()->ShowToast({.text = LocalizationManager::GetLocalizedValue("toasts.account.new_password"),
                                             .isTrue = [isUnread] { return *isUnread; },
                                             .seconds = std::numeric_limits<float>::infinity()},
        ToastLocation::Top);
    // Only a press after this moment counts as having seen it. Shown at 40 and pressed at 65, it
    // goes at about 75.
    const double shown = Engine::Current().time.unscaledElapsed;
    co_await Until([shown] { return Devices::Current().LastPress() > shown; });
    co_await RealSeconds(10);
    *isUnread = false;
}

void PlayFabManager::BeginAccount(const std::string& playFabId, PlayFabLoginTypes type) {
    // Cleared at every log-in, also when the same player returns, so that a later change of player
    // doesn't bring up the message.
    const bool wasThrownOut = std::exchange(isThrownOut, false);
    // Read before SetLastPlayer overwrites it, since the comparison further down needs the old id.
    const std::string lastPlayer = PlayFabAccount::LastPlayer();
    auto statisticsCallback = std::move(Account.LeaderboardData.StatisticsCallback);
    Account = {};
    Account.PlayFabId = playFabId;
    Account.LoginType = type;
    Account.LeaderboardData.StatisticsCallback = std::move(statisticsCallback);  // of a screen that is still open
    if (playFabId != lastPlayer) PlayFabAccount::SetLastPlayer(playFabId);
    // Account was emptied above, so the remembered data has to be loaded into it again.
    Account.TitleData.ReadDeviceCopy();
    if (playFabId == lastPlayer || lastPlayer.empty()) return;  // the same one, or the first on this device

    if (VorlanManager* root = VorlanManager::Instance()) root->OnPlayerNameChanged.Call();
    // The friends and the pending repeats belong to the last player. They go before
    // OnAccountChanged, so that its listeners don't find them.
    cachedFriends.reset();
    readsToRepeat.clear();
    OnAccountChanged.Call();
    if (wasThrownOut) StartRoutine(CRTellOfNewPassword());
}

void PlayFabManager::ReadAgainLater(const std::string& what, std::function<void()> read, Pause pause) {
    // One repeat for each name is enough. A further failure under the same name is dropped while
    // the first is waiting.
    if (!readsToRepeat.insert(what).second) return;
    StartRoutine([this, what, read = std::move(read), pause, player = Account.PlayFabId]() -> Routine {
        co_await RealSeconds(this->*pause);
        co_await Until([this] { return !client->IsSilent(); });
        // Taken off before reading, or a read that fails again would find its own name here and
        // never be repeated.
        readsToRepeat.erase(what);
        if (Account.PlayFabId != player) co_return;
        if (client->IsClientLoggedIn()) read();  // otherwise everything is read anew at the next log-in
    });
}

}  // namespace vorlan
