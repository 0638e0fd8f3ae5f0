#pragma once

#include "app/BackendSession.h"
#include "base/Listeners.h"
#include "engine/canvas/Label.h"
#include "engine/objects/SceneObject.h"
#include "player/account/AnalyticsManager.h"
#include "player/account/PlayFabAccount.h"
#include "player/account/PlayFabAuthManager.h"
#include "player/account/PlayFabCharactersInventorySyncer.h"
#include "player/account/TitleDataConfig.h"
#include "player/catalogue/StoreData.h"
#include "services/accounts/AccountsClient.h"

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace vorlan {

// The player's session with the accounts' service: who he is and what he has, as far as the game knows. It logs in by
// itself, shows what the device remembers as long as the service can't be reached, and catches up later. Answers that
// were asked for another player are dropped, and reads that failed are repeated.
class PlayFabManager : public BackendSession {
public:
    using OnError = std::function<void(const accounts::Error&)>;
    using Friends = std::map<std::string, accounts::FriendInfo>;  // by the friend's id
    using Transport = std::unique_ptr<accounts::AccountsTransport>;

    static PlayFabManager* Instance() { return static_cast<PlayFabManager*>(BackendSession::Current()); }
    static accounts::AccountsClient& Client() { return *Instance()->client; }
    static inline std::function<Transport()> OpenService;  // how to reach it, for whoever starts the game

    float poolingRate = 5;          // seconds between two tries to reach the service
    Ref<SceneObject> debugWrapper;  // for developers
    Ref<Label> logs;                // what was said last
    std::string catalogVersion = "main";
    std::string disableAdsItemId;
    std::string allCharactersItemId = "item.utility.characters.all";
    bool enableGameAnalytics = false;  // matches are reported among the player's events
    Ref<SceneObject> linkErrorPanel;
    Ref<SceneObject> unableToConnect;
    Ref<SceneObject> manyNewcomers;  // in its place when the service lets new players wait
    Ref<SceneObject> accountBannedPopup;

    // The session, in PlayFabManager.cpp
    PlayFabAccount Account;
    bool ConnectedToInternet() const override { return isConnected; }  // the service has answered
    bool LoggedIn() const override;
    bool FullyLoggedIn() const;  // everything about the player is known
    bool WaitsAsNewcomer() const override;
    bool CheckAccountBanned() override;
    void ShowUnableToConnect() override;
    void ShowLinkErrorPanel();
    static void SetMessage(const std::string& message, bool error);

    // Each runs its action once: now, or as soon as it holds. The service is reached for the first time when somebody has
    // logged in.
    [[nodiscard]] Subscription AttachOnInitialInternet(std::function<void()> action);
    [[nodiscard]] Subscription AttachOnFullyLoggedIn(std::function<void()> action);
    Listeners<> OnAccountChanged;  // another player is here: nothing known of the last one holds any more

    void OnLoginSuccess(const accounts::LoginResult& result, PlayFabLoginTypes type, bool updateLeaderboard = true);

    // Ways into an account, in PlayFabManagerLogin.cpp
    PlayFabAuthManager facebookManager{PlayFabLoginTypes::Facebook};
    PlayFabAuthManager googleManager{PlayFabLoginTypes::Google};
    PlayFabAuthManager steamManager{PlayFabLoginTypes::Steam};
    std::string passwordResetEmailSuccess, passwordResetEmailError, unlinkErrorMessage;

    void AnonymousLogin(std::function<void()> success = {}, OnError error = {});  // as whoever this device belongs to
    void LinkWithCustomId(bool forceLink);                // from now on this device belongs to the player who is here
    void Logout(std::function<void(bool)> afterRequest);  // into a new account
    // Gives the account a name and a password. `onLoginSuccess` hears whether there was no account before.
    void CreateAccount(const std::string& email, const std::string& username, const std::string& password,
        std::function<void(bool)> onLoginSuccess, OnError onLoginFailure, bool newAccount = false);
    void LoginUsingAccount(const std::string& username, const std::string& password,
        std::function<void()> onLoginSuccess, OnError onLoginFailure);
    void SendPasswordResetEmail(const std::string& email, std::function<void(bool)> afterRequest);

    // What the player has, in PlayFabManagerAccount.cpp
    Listeners<> OnAccountInfoRetrieved;  // with the profile, after each log-in and whenever they are read again
    Listeners<PlayerTitleReadOnlyData&> OnReadOnlyDataUpdated;
    Listeners<CharacterResultWrapper&> OnCharacterDataRetrievedFromServer;
    Listeners<> OnInventoryRetrievedFromServer;
    Listeners<PlayFabAccountCharacters&> OnUserCharactersRetrieved;  // also when one has joined them
    float characterTitleDataRetrieveWaitTime = 10;

    void UpdateAccount();  // reads everything again
    // What he owns alone. `callback` hears whether the inventory came, once the fighters are listed.
    void UpdateBelongings(std::function<void(bool)> callback = {}) { GetUsersCharacters(true, std::move(callback)); }
    void GetUsersCharacters(bool syncCharactersWithInventory, std::function<void(bool)> callback);
    void GetUserInventory(std::function<void(bool)> callback, bool updateInventoryItems);
    void UpdateCatalog(std::function<void(bool)> callback, bool force);
    void UpdatePlayerTitleData();
    void UpdatePlayfabPlayerName(const std::string& playerName) override;
    void UpdatePlayerLanguage(const std::string& language);
    void AddTags(std::vector<PlayFabPlayerTags> tags);  // those that the player lacks, once everything is known
    // Every fighter that is owned as an item can be played.
    bool CharactersSynced() const { return characterSyncer.HasSynced(); }

    std::vector<std::shared_ptr<const CatalogItemInventoryWrapper>> GetInventoryGearItems(
        sim::Characters character, CatalogItemType type) const;  // for colours those that cost nothing come first
    static std::vector<StoreItemWrapper> GetCatalogItemsByType(
        sim::Characters character, CatalogItemType type);  // what stores sell for him
    static bool IsCharacter(std::string_view itemId);

    // Coins and the clock, in PlayFabManagerCoins.cpp. Coins that can't be paid now are paid later.
    void IncrementSilverCoins(int amount);
    void IncrementVorlanCoins(int amount);
    void TakeGiftOfTheDay(int amount);  // once, on however many devices
    UtcTime ServerTime() const;         // the device's own until the service has told
    bool ServerTimeRetrieved() const { return serverTimeAhead.has_value(); }
    void GetServerTime(bool force);

    template <class Event>
    void SendCustomEvent(const Event& event) {
        SendCustomEvent(std::string(Event::EventName), WriteJson(event));
    }
    void SendCustomEvent(const std::string& name, boost::json::value values, accounts::Delivery delivery = {});

    // What the service says about the whole game, in PlayFabManagerTitleData.cpp. Prices are remembered on the device.
    void ClientGetTitleData();  // anew; the player is told in the menu if there is newer content
    bool HasTitleData() const override { return clientTitleData.has_value(); }
    const std::string* TitleData(std::string_view key) const override;
    std::optional<std::string> PlayFabGameVersion() const override;
    void GetContentDownloadUrl(
        const std::string& key, bool thruCDN, std::function<void(const std::string&)> callback) override;
    void GetTitleNews(int count, std::function<void(const std::vector<accounts::TitleNewsItem>&)> callback);
    const vorlan::RankedConfig* RankedConfig() const { return rankedConfig.Get(); }
    const accounts::CharacterLevelUpConfiguration* CharacterLevelUpPriceConfig() const {
        return characterLevelUpPriceConfig.Get();
    }
    const accounts::CharacterSculpturesConfiguration* CharacterSculpturesConfig() const {
        return characterSculpturesConfig.Get();
    }
    const accounts::UnlockableContent& UnlockableContent() const { return unlockableContent.GetOrEmpty(); }
    const accounts::TitleDataStoreConfig& StoreConfig() const { return storeConfig.GetOrEmpty(); }

    // Ranking, in PlayFabManagerRanking.cpp
    std::string globalLeaderboard = "Rating";  // the statistic that holds the ranked rating
    std::string halvicGamesTestAccount;        // always last, so that its place counts the players
    float totalLeaderboardErrorWaitTime = 10;
    std::vector<std::string> statistics;  // that every player has
    std::vector<RegionLeaderboard> regionLeaderboardsConfig;
    std::vector<LeaderboardDivision> leaderboardDivisions;  // those by place at the top, then those by rating upwards

    void UpdateLeaderboard(bool updateRemote);
    void GetLeaderboard(const std::string& leaderboard, int maxResults,
        std::function<void(const accounts::GetLeaderboardResult&)> success, OnError error);
    const RegionLeaderboard* GetRegionLeaderboard(std::string_view region) const;
    const LeaderboardDivision* GetDivision(int ranking, int position) const;  // none when no division holds it
    std::pair<const LeaderboardDivision*, int> GetNextDivision(const LeaderboardDivision& division) const;
    void GetGlobalHighestRating(bool force, std::function<void(const accounts::PlayerLeaderboardEntry&)> callback);
    int TotalLeaderboardCount() const;

    // Friends, in PlayFabManagerFriends.cpp
    int minimumFriendsRefreshInSeconds = 15;
    std::string playerAddedMessage, addPlayerUnhandledMessage, playerRemovedMessage, removePlayerUnhandledMessage;
    Listeners<const Friends&> OnFriendsRetrieved;
    Listeners<const std::string&> OnFriendRemoved;

    void GetFriendsList(bool forceCall, std::function<void(const Friends&)> success, OnError error);
    void RefreshFriendList();  // as soon as the service answers
    bool KnowsFriends() const { return cachedFriends.has_value(); }
    bool HasNoFriends() const { return cachedFriends && cachedFriends->empty(); }  // as far as is known
    bool IsFriend(const std::string& playerId) const { return cachedFriends && cachedFriends->contains(playerId); }
    const accounts::FriendInfo* FindFriend(const std::string& playerId) const {
        return IsFriend(playerId) ? &cachedFriends->at(playerId) : nullptr;
    }
    std::string FriendName(const std::string& playerId) const {
        return IsFriend(playerId) ? FindFriend(playerId)->TitleDisplayName : "";
    }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnPause(bool paused) override;

    // The session
    void StayLoggedIn();  // tries until somebody is
    Routine CRWaitForActiveInternetConnection();
    Routine CRKeepDevice();
    static Routine CRTellOfNewPassword();
    static void ShowTopToast(const std::string& key);
    void OpenKeptChanges();
    void BeginAccount(const std::string& playFabId, PlayFabLoginTypes type);

    // Asks for something of the player who is here now, and again after a pause as long as that fails. `what` is for the
    // log, and keeps the same question from being repeated twice.
    using Pause = float PlayFabManager::*;
    template <class Request, class Answer>
    void Read(
        const std::string& what, const Request& request, Answer answer, Pause pause = &PlayFabManager::poolingRate);
    void ReadAgainLater(
        const std::string& what, std::function<void()> read, Pause pause = &PlayFabManager::poolingRate);

    // What the player has
    void LoadAccountInfo(bool updateLeaderboard);
    void SyncPlayerName();
    void ListCharacters(std::function<void(bool)> callback, bool hasInventory);
    void LoadCharactersData();
    void LoadCharacterData(const std::shared_ptr<CharacterResultWrapper>& character);
    void GrantDefaultCharacterWhenNoCharactersFound();
    void LoadActiveChallenges();
    void SendTags(const std::vector<PlayFabPlayerTags>& tags);

    void ReadFriends(bool forceCall, std::function<void(const Friends&)> success, OnError error);

    // Ranking
    friend class LeaderboardData;
    void CreateStatistics(const std::vector<std::string>& names);
    void EnterSeason();
    void CountRankedPlayers();

    std::unique_ptr<accounts::AccountsClient> client;
    bool isConnected = false;
    bool isThrownOut = false;      // by the service, until somebody is here again
    bool waitsAsNewcomer = false;  // since many have come from his network, as the last log-in said
    RoutineHandle logIns;
    Listeners<> OnInitialHasInternet;  // each called once, as soon as it holds
    Listeners<> OnFullyLoggedIn;
    std::vector<Subscription> subscriptions;
    std::set<std::string> readsToRepeat;

    bool catalogRetrieved = false;  // from the service, not from the device
    int inventoriesRetrieved = 0;
    PlayFabCharactersInventorySyncer characterSyncer{*this};
    Subscription languageUpdate;                               // the last one asked for, until it can be told
    std::optional<std::chrono::milliseconds> serverTimeAhead;  // of the device's clock
    bool retrievingServerTime = false;

    std::optional<TitleDataTexts> clientTitleData;
    TitleDataConfig<vorlan::RankedConfig> rankedConfig{"RANKED_CONFIG"};
    TitleDataConfig<accounts::CharacterLevelUpConfiguration> characterLevelUpPriceConfig{
        "CHARACTER_LEVEL_CONFIG", TitleDataCopy::OnDevice};
    TitleDataConfig<accounts::CharacterSculpturesConfiguration> characterSculpturesConfig{
        "CHARACTER_SCULPTURE_CONFIG", TitleDataCopy::OnDevice};
    TitleDataConfig<accounts::UnlockableContent> unlockableContent{"UNLOCKABLE_CONTENT"};
    TitleDataConfig<accounts::TitleDataStoreConfig> storeConfig{"STORE_CONFIG"};

    std::optional<accounts::PlayerLeaderboardEntry> globalHighestRating;

    std::optional<Friends> cachedFriends;
    double friendsLastRefreshTime = 0;
};

template <class Request, class Answer>
void PlayFabManager::Read(const std::string& what, const Request& request, Answer answer, Pause pause) {
    const std::string player = Account.PlayFabId;
    client->Call(
        request,
        [this, player, answer](const auto& result) {
            if (Account.PlayFabId == player) answer(result);
        },
        [this, player, what, request, answer, pause](const accounts::Error& error) {
            SetMessage("Unable to retrieve " + what + ": " + error.GenerateErrorReport(), true);
            if (Account.PlayFabId != player) return;
            ReadAgainLater(what, [=, this] { Read(what, request, answer, pause); }, pause);
        });
}

}  // namespace vorlan
