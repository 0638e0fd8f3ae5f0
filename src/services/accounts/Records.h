/*
 * Declares what clients and the accounts service send each other, mostly as pairs of a request and
 * its answer. The alias `Call` in a request ties its name, its CallKind and its result type
 * together, so the type of the request is enough to find the rest. VORLAN_DESCRIBE after each
 * struct lists its bases and then its fields, and has to be kept in step with the struct. Some
 * results serve several requests, such as LoginResult for all logins. Two requests also have a
 * Follow, which says what a later one takes over from an earlier one.
 */
#pragma once

#include "services/accounts/ServerFunctions.h"

// The operations of the accounts service. A request names its operation, how it is to be treated and what answers it:
//
//     client.Call(GetUserDataRequest{.PlayFabId = id}, [](const GetUserDataResult& result) { ... });
namespace vorlan {

// Lets a record hold JSON whose shape isn't fixed, such as the parameter of a server function or
// the body of an event.
template <>
struct JsonFormat<boost::json::value> {
    // The value is taken as it stands, without a check of its type. Whoever uses such a field has
    // to look at what it holds.
    static void Read(const JsonPlace& place, boost::json::value& value) { value = place.Value(); }
    static boost::json::value Write(const boost::json::value& value) { return value; }
};

}  // namespace vorlan

namespace vorlan::accounts {

// Answers operations that have nothing to report but their success. UpdatePlayerStatistics, for
// one, returns it and throws an Error when it refuses.
struct EmptyResult {};
VORLAN_DESCRIBE(EmptyResult, (), ())

// Logging in. An identity without an account gets a new one, or error 1001 without `CreateAccount`.

struct LoginResult {
    // The same kind of id that other requests carry in their own PlayFabId fields.
    std::string PlayFabId;
    std::string SessionTicket;  // a secret
    // Only with `CreateAccount` can a login make an account, so without it this stays false.
    bool NewlyCreated = false;
};
VORLAN_DESCRIBE(LoginResult, (), (PlayFabId, SessionTicket, NewlyCreated))

struct LoginWithCustomIDRequest {
    using Call = Operation<"LoginWithCustomID", CallKind::LogIn, LoginResult>;
    std::string CustomId;
    // False unless the client asks for it, so that an unknown or mistyped id doesn't quietly
    // become a second account.
    bool CreateAccount = false;
};
VORLAN_DESCRIBE(LoginWithCustomIDRequest, (), (CustomId, CreateAccount))

struct LoginWithAndroidDeviceIDRequest {
    using Call = Operation<"LoginWithAndroidDeviceID", CallKind::LogIn, LoginResult>;
    std::string AndroidDeviceId;
    bool CreateAccount = false;
};
VORLAN_DESCRIBE(LoginWithAndroidDeviceIDRequest, (), (AndroidDeviceId, CreateAccount))

struct LoginWithIOSDeviceIDRequest {
    using Call = Operation<"LoginWithIOSDeviceID", CallKind::LogIn, LoginResult>;
    std::string DeviceId;
    bool CreateAccount = false;
};
VORLAN_DESCRIBE(LoginWithIOSDeviceIDRequest, (), (DeviceId, CreateAccount))

struct LoginWithPlayFabRequest {
    using Call = Operation<"LoginWithPlayFab", CallKind::LogIn, LoginResult>;
    // Unlike the other logins this one has no `CreateAccount`. A name and a password are added to
    // an account with AddUsernamePasswordRequest.
    std::string Username;
    std::string Password;
};
VORLAN_DESCRIBE(LoginWithPlayFabRequest, (), (Username, Password))

struct LoginWithFacebookRequest {
    using Call = Operation<"LoginWithFacebook", CallKind::LogIn, LoginResult>;
    // Facebook issues this token to the app for a limited time, so an old one can't be stored as a
    // lasting way in.
    std::string AccessToken;
    bool CreateAccount = false;
};
VORLAN_DESCRIBE(LoginWithFacebookRequest, (), (AccessToken, CreateAccount))

struct LoginWithGoogleAccountRequest {
    using Call = Operation<"LoginWithGoogleAccount", CallKind::LogIn, LoginResult>;
    // Of the login requests, this is the only one that names the title.
    std::string TitleId;
    // A code that a server exchanges with Google for tokens. It can be exchanged once, so another
    // attempt needs a new code.
    std::string ServerAuthCode;
    bool CreateAccount = false;
};
VORLAN_DESCRIBE(LoginWithGoogleAccountRequest, (), (TitleId, ServerAuthCode, CreateAccount))

struct LoginWithSteamRequest {
    using Call = Operation<"LoginWithSteam", CallKind::LogIn, LoginResult>;
    // Steam issues the ticket to the running client, and a server has it checked by Steam. It
    // isn't the player's Steam id.
    std::string SteamTicket;
    bool CreateAccount = false;
};
VORLAN_DESCRIBE(LoginWithSteamRequest, (), (SteamTicket, CreateAccount))

// Ways into the account. One that leads to another account moves only with `ForceLink`; the last one stays.

struct LinkCustomIDRequest {
    using Call = Operation<"LinkCustomID", CallKind::Change, EmptyResult>;
    std::string CustomId;
    // False by default, so a client first learns that the id belongs to another account before it
    // asks to move it.
    bool ForceLink = false;
};
VORLAN_DESCRIBE(LinkCustomIDRequest, (), (CustomId, ForceLink))

struct LinkAndroidDeviceIDRequest {
    using Call = Operation<"LinkAndroidDeviceID", CallKind::Change, EmptyResult>;
    std::string AndroidDeviceId;
    // Not part of the identity: logging in and unlinking name only AndroidDeviceId.
    std::string AndroidDevice;
    bool ForceLink = false;
};
VORLAN_DESCRIBE(LinkAndroidDeviceIDRequest, (), (AndroidDeviceId, AndroidDevice, ForceLink))

struct LinkIOSDeviceIDRequest {
    using Call = Operation<"LinkIOSDeviceID", CallKind::Change, EmptyResult>;
    std::string DeviceId;
    // As with Android, the login and the unlinking go by DeviceId alone.
    std::string DeviceModel;
    bool ForceLink = false;
};
VORLAN_DESCRIBE(LinkIOSDeviceIDRequest, (), (DeviceId, DeviceModel, ForceLink))

struct LinkFacebookAccountRequest {
    using Call = Operation<"LinkFacebookAccount", CallKind::Change, EmptyResult>;
    // Linking Facebook has no `ForceLink`, so a client can't ask to take the identity away from
    // another account.
    std::string AccessToken;
};
VORLAN_DESCRIBE(LinkFacebookAccountRequest, (), (AccessToken))

struct LinkGoogleAccountRequest {
    using Call = Operation<"LinkGoogleAccount", CallKind::Change, EmptyResult>;
    // As with Facebook, there is no `ForceLink` here, though linking Steam has one.
    std::string ServerAuthCode;
};
VORLAN_DESCRIBE(LinkGoogleAccountRequest, (), (ServerAuthCode))

struct LinkSteamAccountRequest {
    using Call = Operation<"LinkSteamAccount", CallKind::Change, EmptyResult>;
    std::string SteamTicket;
    bool ForceLink = false;
};
VORLAN_DESCRIBE(LinkSteamAccountRequest, (), (SteamTicket, ForceLink))

struct UnlinkCustomIDRequest {
    using Call = Operation<"UnlinkCustomID", CallKind::Change, EmptyResult>;
    // Custom and device ids have to be named when they are unlinked. For Facebook, Google and
    // Steam the operation alone says which way in is meant.
    std::string CustomId;
};
VORLAN_DESCRIBE(UnlinkCustomIDRequest, (), (CustomId))

struct UnlinkAndroidDeviceIDRequest {
    using Call = Operation<"UnlinkAndroidDeviceID", CallKind::Change, EmptyResult>;
    std::string AndroidDeviceId;
};
VORLAN_DESCRIBE(UnlinkAndroidDeviceIDRequest, (), (AndroidDeviceId))

struct UnlinkIOSDeviceIDRequest {
    using Call = Operation<"UnlinkIOSDeviceID", CallKind::Change, EmptyResult>;
    std::string DeviceId;
};
VORLAN_DESCRIBE(UnlinkIOSDeviceIDRequest, (), (DeviceId))

struct UnlinkFacebookAccountRequest {
    using Call = Operation<"UnlinkFacebookAccount", CallKind::Change, EmptyResult>;
};
// Nothing to describe: the operation applies to the calling player's own link. The requests for
// Google and Steam below are built the same way.
VORLAN_DESCRIBE(UnlinkFacebookAccountRequest, (), ())

struct UnlinkGoogleAccountRequest {
    using Call = Operation<"UnlinkGoogleAccount", CallKind::Change, EmptyResult>;
};
VORLAN_DESCRIBE(UnlinkGoogleAccountRequest, (), ())

struct UnlinkSteamAccountRequest {
    using Call = Operation<"UnlinkSteamAccount", CallKind::Change, EmptyResult>;
};
VORLAN_DESCRIBE(UnlinkSteamAccountRequest, (), ())

struct AddUsernamePasswordRequest {
    using Call = Operation<"AddUsernamePassword", CallKind::Change, EmptyResult>;
    std::string Username;
    std::string Password;
    std::string Email;
};
VORLAN_DESCRIBE(AddUsernamePasswordRequest, (), (Username, Password, Email))

struct SendAccountRecoveryEmailRequest {
    using Call = Operation<"SendAccountRecoveryEmail", CallKind::Read, EmptyResult>;  // for players who can't log in
    // The address is all that the request can offer, since its sender has no session that would
    // say who he is.
    std::string Email;
};
VORLAN_DESCRIBE(SendAccountRecoveryEmailRequest, (), (Email))

struct AddOrUpdateContactEmailRequest {
    using Call = Operation<"AddOrUpdateContactEmail", CallKind::Change, EmptyResult>;
    std::string EmailAddress;
};
VORLAN_DESCRIBE(AddOrUpdateContactEmailRequest, (), (EmailAddress))

// The account.

struct GetAccountInfoResult {
    UserAccountInfo AccountInfo;
};
VORLAN_DESCRIBE(GetAccountInfoResult, (), (AccountInfo))

struct GetAccountInfoRequest {
    using Call = Operation<"GetAccountInfo", CallKind::ReadOwn, GetAccountInfoResult>;
    std::string PlayFabId;
};
VORLAN_DESCRIBE(GetAccountInfoRequest, (), (PlayFabId))

struct GetPlayerProfileResult {
    // The same model that leaderboard entries and friends carry, so a client can show all of them
    // with the same code.
    PlayerProfileModel PlayerProfile;
};
VORLAN_DESCRIBE(GetPlayerProfileResult, (), (PlayerProfile))

struct GetPlayerProfileRequest {
    using Call = Operation<"GetPlayerProfile", CallKind::ReadOwn, GetPlayerProfileResult>;
    std::string PlayFabId;
};
VORLAN_DESCRIBE(GetPlayerProfileRequest, (), (PlayFabId))

struct UpdateUserTitleDisplayNameResult {
    std::string DisplayName;
};
VORLAN_DESCRIBE(UpdateUserTitleDisplayNameResult, (), (DisplayName))

struct UpdateUserTitleDisplayNameRequest {
    using Call = Operation<"UpdateUserTitleDisplayName", CallKind::Change, UpdateUserTitleDisplayNameResult>;
    std::string DisplayName;

    // The object is the later request and the argument the earlier one, as in
    // UpdateUserDataRequest below. The empty body means that nothing of the earlier name has to be
    // kept.
    void Follow(const UpdateUserTitleDisplayNameRequest&) {}  // the last name counts
};
VORLAN_DESCRIBE(UpdateUserTitleDisplayNameRequest, (), (DisplayName))

struct SetProfileLanguageRequest {
    using Call = Operation<"SetProfileLanguage", CallKind::Change, EmptyResult>;
    EntityKey Entity;
    std::string Language;
};
VORLAN_DESCRIBE(SetProfileLanguageRequest, (), (Entity, Language))

struct GetUserDataResult {
    // Also the answer to GetUserReadOnlyDataRequest, so both kinds of data can be read alike.
    UserData Data;
};
VORLAN_DESCRIBE(GetUserDataResult, (), (Data))

struct GetUserDataRequest {
    using Call = Operation<"GetUserData", CallKind::ReadOwn, GetUserDataResult>;
    std::string PlayFabId;
    std::vector<std::string> Keys;  // all when empty
};
VORLAN_DESCRIBE(GetUserDataRequest, (), (PlayFabId, Keys))

struct GetUserReadOnlyDataRequest {
    using Call = Operation<"GetUserReadOnlyData", CallKind::ReadOwn, GetUserDataResult>;
    // There is no `Keys` here, so a client can't narrow this request as it can the one above.
    std::string PlayFabId;
};
VORLAN_DESCRIBE(GetUserReadOnlyDataRequest, (), (PlayFabId))

struct UpdateUserDataRequest {
    using Call = Operation<"UpdateUserData", CallKind::Change, EmptyResult>;
    // An empty string is a value like any other; only a missing optional deletes.
    std::map<std::string, std::optional<std::string>> Data;  // none deletes a key
    // One permission goes with all keys of a request, so private and public entries need separate
    // ones. PublicProfileOf in Players.cpp finds "PlayerProfile" only among public rows, so a
    // private one doesn't decide the avatar.
    UserDataPermission Permission = UserDataPermission::Private;
    // What the game had before it changed that. So what another device has done meanwhile stays.
    std::map<std::string, std::optional<std::string>> Before{};

    // Suppose the service holds A, one request changes A to B, and the next B to C. If the second
    // replaces the first, it must still say that A came before, or the A in the store would look
    // like a change by another device. Only Before is taken over, so the later Data has to cover
    // the keys of the earlier.
    void Follow(const UpdateUserDataRequest& earlier) { Before = earlier.Before; }
};
VORLAN_DESCRIBE(UpdateUserDataRequest, (), (Data, Permission, Before))

// Characters.

struct GetAllUsersCharactersResult {
    std::vector<CharacterResult> Characters;
};
VORLAN_DESCRIBE(GetAllUsersCharactersResult, (), (Characters))

struct GetAllUsersCharactersRequest {
    using Call = Operation<"GetAllUsersCharacters", CallKind::ReadOwn, GetAllUsersCharactersResult>;
    std::string PlayFabId;
};
VORLAN_DESCRIBE(GetAllUsersCharactersRequest, (), (PlayFabId))

struct GetCharacterDataRequest {
    using Call = Operation<"GetCharacterData", CallKind::ReadOwn, GetCharacterDataResult>;
    std::string CharacterId;
    std::string PlayFabId;
};
VORLAN_DESCRIBE(GetCharacterDataRequest, (), (CharacterId, PlayFabId))

struct UpdateCharacterDataRequest {
    using Call = Operation<"UpdateCharacterData", CallKind::Change, EmptyResult>;
    std::string CharacterId;
    // The values are plain strings and not optional ones, so this request has no way to mark a key
    // for deletion, unlike the one for the player's data.
    std::map<std::string, std::string> Data;
    UserDataPermission Permission = UserDataPermission::Private;
    std::map<std::string, std::string> Before{};  // as for the player's own data
};
VORLAN_DESCRIBE(UpdateCharacterDataRequest, (), (CharacterId, Data, Permission, Before))

struct GetCharacterStatisticsResult {
    // From the name of a statistic to its value.
    std::map<std::string, int32_t> CharacterStatistics;
};
VORLAN_DESCRIBE(GetCharacterStatisticsResult, (), (CharacterStatistics))

struct GetCharacterStatisticsRequest {
    using Call = Operation<"GetCharacterStatistics", CallKind::ReadOwn, GetCharacterStatisticsResult>;
    // The character alone is named; unlike GetCharacterDataRequest this has no field for a player.
    std::string CharacterId;
};
VORLAN_DESCRIBE(GetCharacterStatisticsRequest, (), (CharacterId))

// Items and stores.

struct GetUserInventoryResult {
    std::vector<ItemInstance> Inventory;
    // A currency of which the player has nothing is listed too, so it needn't be treated as
    // unknown.
    std::map<std::string, int32_t> VirtualCurrency;  // every currency that there is
};
VORLAN_DESCRIBE(GetUserInventoryResult, (), (Inventory, VirtualCurrency))

struct GetUserInventoryRequest {
    using Call = Operation<"GetUserInventory", CallKind::ReadOwn, GetUserInventoryResult>;
};
VORLAN_DESCRIBE(GetUserInventoryRequest, (), ())

struct GetCatalogItemsResult {
    std::vector<CatalogItem> Catalog;
};
VORLAN_DESCRIBE(GetCatalogItemsResult, (), (Catalog))

struct GetCatalogItemsRequest {
    using Call = Operation<"GetCatalogItems", CallKind::Read, GetCatalogItemsResult>;
    std::string CatalogVersion;
};
VORLAN_DESCRIBE(GetCatalogItemsRequest, (), (CatalogVersion))

struct GetStoreItemsResult {
    std::vector<StoreItem> Store;
    // The store and the catalogue are named again in the answer, so that it can be understood
    // without the request.
    std::string StoreId;
    StoreMarketingModel MarketingData;
    std::string CatalogVersion;
};
VORLAN_DESCRIBE(GetStoreItemsResult, (), (Store, StoreId, MarketingData, CatalogVersion))

struct GetStoreItemsRequest {
    using Call = Operation<"GetStoreItems", CallKind::ReadOwn, GetStoreItemsResult>;
    std::string CatalogVersion;
    std::string StoreId;
};
VORLAN_DESCRIBE(GetStoreItemsRequest, (), (CatalogVersion, StoreId))

// Title data and news.

struct GetTitleDataResult {
    // The values are text even where they hold JSON, so the reader of a key parses it himself.
    std::map<std::string, std::string> Data;
};
VORLAN_DESCRIBE(GetTitleDataResult, (), (Data))

struct GetTitleDataRequest {
    using Call = Operation<"GetTitleData", CallKind::Read, GetTitleDataResult>;
};
VORLAN_DESCRIBE(GetTitleDataRequest, (), ())

struct TitleNewsItem {
    std::string NewsId;
    UtcTime Timestamp{};
    std::string Title;
    JsonText Body;  // a record of the game's own
};
VORLAN_DESCRIBE(TitleNewsItem, (), (NewsId, Timestamp, Title, Body))

struct GetTitleNewsResult {
    std::vector<TitleNewsItem> News;  // the newest first
};
VORLAN_DESCRIBE(GetTitleNewsResult, (), (News))

struct GetTitleNewsRequest {
    using Call = Operation<"GetTitleNews", CallKind::Read, GetTitleNewsResult>;
    // A client that doesn't set this asks for ten items.
    int32_t Count = 10;
};
VORLAN_DESCRIBE(GetTitleNewsRequest, (), (Count))

// Ranking and friends.

struct StatisticValue {
    // Used in both directions: GetPlayerStatistics returns these, and UpdatePlayerStatistics takes
    // them as wishes.
    std::string StatisticName;
    int32_t Value = 0;
};
VORLAN_DESCRIBE(StatisticValue, (), (StatisticName, Value))

struct GetPlayerStatisticsResult {
    // Names without a value are missing here, so a client has to match by StatisticName and not by
    // index.
    std::vector<StatisticValue> Statistics;  // of the current season
};
VORLAN_DESCRIBE(GetPlayerStatisticsResult, (), (Statistics))

struct GetPlayerStatisticsRequest {
    using Call = Operation<"GetPlayerStatistics", CallKind::ReadOwn, GetPlayerStatisticsResult>;
    // An empty list gets an empty answer. That differs from `Keys` in GetUserDataRequest, where
    // empty means all.
    std::vector<std::string> StatisticNames;
};
VORLAN_DESCRIBE(GetPlayerStatisticsRequest, (), (StatisticNames))

struct UpdatePlayerStatisticsRequest {
    using Call = Operation<"UpdatePlayerStatistics", CallKind::Change, EmptyResult>;
    // Taken in order. The first one that players may not write makes the whole request fail with
    // an error.
    std::vector<StatisticValue> Statistics;
};
VORLAN_DESCRIBE(UpdatePlayerStatisticsRequest, (), (Statistics))

struct PlayerLeaderboardEntry {
    std::string PlayFabId;
    // The same name as in `Profile`, since both are filled from one call of ProfileOf.
    std::string DisplayName;
    int32_t StatValue = 0;
    // In the friends' leaderboard this counts among the friends and the caller, and elsewhere
    // among everybody.
    int32_t Position = 0;  // from 0
    PlayerProfileModel Profile;
};
VORLAN_DESCRIBE(PlayerLeaderboardEntry, (), (PlayFabId, DisplayName, StatValue, Position, Profile))

struct GetLeaderboardResult {
    std::vector<PlayerLeaderboardEntry> Leaderboard;
};
VORLAN_DESCRIBE(GetLeaderboardResult, (), (Leaderboard))

struct GetLeaderboardRequest {
    using Call = Operation<"GetLeaderboard", CallKind::ReadOwn, GetLeaderboardResult>;
    std::string StatisticName;
    // Counted from 0 like `Position`, so the first place is 0 and not 1.
    int32_t StartPosition = 0;
    // Cut to between 0 and 100 by the service. A client that asks for 500 gets at most 100, so it
    // should go on from the number of entries received and not from the number asked for.
    int32_t MaxResultsCount = 10;
};
VORLAN_DESCRIBE(GetLeaderboardRequest, (), (StatisticName, StartPosition, MaxResultsCount))

struct GetLeaderboardAroundPlayerRequest {
    using Call = Operation<"GetLeaderboardAroundPlayer", CallKind::ReadOwn, GetLeaderboardResult>;
    // The caller himself when empty.
    std::string PlayFabId;
    std::string StatisticName;
    // With 1 or less the answer holds just the player, and he is also returned alone when he has
    // no value this season.
    int32_t MaxResultsCount = 10;
};
VORLAN_DESCRIBE(GetLeaderboardAroundPlayerRequest, (), (PlayFabId, StatisticName, MaxResultsCount))

struct GetFriendLeaderboardRequest {
    using Call = Operation<"GetFriendLeaderboard", CallKind::ReadOwn, GetLeaderboardResult>;
    std::string StatisticName;
    // Skips entries of the friends' list and not places of the whole ranking; a negative number
    // starts the query at 0.
    int32_t StartPosition = 0;
    int32_t MaxResultsCount = 10;
};
VORLAN_DESCRIBE(GetFriendLeaderboardRequest, (), (StatisticName, StartPosition, MaxResultsCount))

struct FriendInfo {
    std::string FriendPlayFabId;
    std::string TitleDisplayName;
    std::string Username;
    std::vector<std::string> Tags;
    PlayerProfileModel Profile;
    // Optional, as a friend needn't have linked Facebook; the same goes for Steam below.
    std::optional<UserFacebookInfo> FacebookInfo;
    std::optional<UserSteamInfo> SteamInfo;
};
VORLAN_DESCRIBE(FriendInfo, (), (FriendPlayFabId, TitleDisplayName, Username, Tags, Profile, FacebookInfo, SteamInfo))

struct GetFriendsListResult {
    std::vector<FriendInfo> Friends;
};
VORLAN_DESCRIBE(GetFriendsListResult, (), (Friends))

struct GetFriendsListRequest {
    using Call = Operation<"GetFriendsList", CallKind::ReadOwn, GetFriendsListResult>;
};
VORLAN_DESCRIBE(GetFriendsListRequest, (), ())

// The rest.

struct GetPhotonAuthenticationTokenResult {
    std::string PhotonCustomAuthenticationToken;  // a secret; see ConnectionTokens.h
};
VORLAN_DESCRIBE(GetPhotonAuthenticationTokenResult, (), (PhotonCustomAuthenticationToken))

struct GetPhotonAuthenticationTokenRequest {
    using Call = Operation<"GetPhotonAuthenticationToken", CallKind::Read, GetPhotonAuthenticationTokenResult>;
    std::string PhotonApplicationId;
};
VORLAN_DESCRIBE(GetPhotonAuthenticationTokenRequest, (), (PhotonApplicationId))

struct WritePlayerEventRequest {
    using Call = Operation<"WritePlayerEvent", CallKind::Report, EmptyResult>;
    std::string EventName;
    // Free in shape, because each kind of event may bring fields of its own. This is the only
    // operation of the kind Report.
    boost::json::value Body;
};
VORLAN_DESCRIBE(WritePlayerEventRequest, (), (EventName, Body))

struct FeedbackSection {
    std::string Title;
    int32_t Order = 0;
    std::vector<std::string> Lines;
};
VORLAN_DESCRIBE(FeedbackSection, (), (Title, Order, Lines))

// What a player has to say about the game. The service passes it on.
struct SendFeedbackRequest {
    using Call = Operation<"SendFeedback", CallKind::Change, EmptyResult>;
    std::string Title;
    std::string ListId;  // of the board where it belongs
    std::vector<FeedbackSection> Sections;
};
VORLAN_DESCRIBE(SendFeedbackRequest, (), (Title, ListId, Sections))

struct AndroidDevicePushNotificationRegistrationRequest {
    using Call = Operation<"AndroidDevicePushNotificationRegistration", CallKind::Change, EmptyResult>;
    // Android's push service gives this token to one installation of the app and may replace it,
    // so a client has to register again when it changes.
    std::string DeviceToken;
    bool SendPushNotificationConfirmation = false;
    std::string ConfirmationMessage;
};
VORLAN_DESCRIBE(AndroidDevicePushNotificationRegistrationRequest, (),
    (DeviceToken, SendPushNotificationConfirmation, ConfirmationMessage))

struct GetContentDownloadUrlResult {
    std::string URL;
};
VORLAN_DESCRIBE(GetContentDownloadUrlResult, (), (URL))

struct GetContentDownloadUrlRequest {
    using Call = Operation<"GetContentDownloadUrl", CallKind::Read, GetContentDownloadUrlResult>;
    std::string Key;
    // GET fetches the content, which is what a download needs, so most callers can leave this as
    // it is.
    std::string HttpMethod = "GET";
    bool ThruCDN = false;
};
VORLAN_DESCRIBE(GetContentDownloadUrlRequest, (), (Key, HttpMethod, ThruCDN))

enum class CloudScriptRevisionOption : int32_t { Live, Latest, Specific };
// Live, Latest and Specific are 0, 1 and 2, so a new option belongs at the end if these numbers
// are to stay.
VORLAN_DESCRIBE_ENUM(CloudScriptRevisionOption, Live, Latest, Specific)

struct LogStatement {
    std::string Message;
};
VORLAN_DESCRIBE(LogStatement, (), (Message))

struct ScriptExecutionError {
    std::string Message;
    std::string StackTrace;
};
VORLAN_DESCRIBE(ScriptExecutionError, (), (Message, StackTrace))

struct ExecuteCloudScriptResult {
    boost::json::value FunctionResult;  // null when the function failed
    std::vector<LogStatement> Logs;
    // A function that fails reports it here, inside an answer that arrives normally. Callers have
    // to look at this as well as at the error of the operation itself.
    std::optional<ScriptExecutionError> Error;
};
VORLAN_DESCRIBE(ExecuteCloudScriptResult, (), (FunctionResult, Logs, Error))

struct ExecuteCloudScriptRequest {
    using Call = Operation<"ExecuteCloudScript", CallKind::Change, ExecuteCloudScriptResult>;
    std::string FunctionName;
    CloudScriptRevisionOption RevisionSelection = CloudScriptRevisionOption::Live;
    // Belongs to CloudScriptRevisionOption::Specific. The default, Live, needs no number.
    int32_t SpecificRevision = 0;
    bool GeneratePlayStreamEvent = false;
    // Its type depends on FunctionName, so it travels as raw JSON and is read into a record only
    // once the function is known.
    boost::json::value FunctionParameter;  // one of the records of ServerFunctions.h
};
VORLAN_DESCRIBE(ExecuteCloudScriptRequest, (),
    (FunctionName, RevisionSelection, SpecificRevision, GeneratePlayStreamEvent, FunctionParameter))

}  // namespace vorlan::accounts
