/*
 * Declares what goes into the service's functions and what comes out, and says which of them only
 * read. Each request or result is a plain struct, followed by a description that names its base
 * and its members. Results of functions derive from CloudScriptBaseResult and add their own
 * fields, often an ErrorDetail. Such a detail has no value for "no error": it starts as the first
 * error of its list, so it means something only after `Success` was found false.
 */
#pragma once

#include "services/accounts/Operation.h"
#include "services/accounts/PlayerRecords.h"

// The parameters and results of the service's own functions, which ExecuteCloudScript calls by name. All results begin
// with the same three fields; one with `Success` false has changed nothing.
namespace vorlan::accounts {

// A few functions change nothing, although the operation that calls them may.
inline CallKind KindOfFunction(std::string_view name) {
    // The whole name is compared, with upper and lower case: a longer name that merely begins like
    // this one is a Change.
    if (name == "GetUserInventory") return CallKind::ReadOwn;
    for (std::string_view reading : {"GetServerTime", "GetRandomResultTables", "EvaluateRandomResultTable"})
        if (name == reading) return CallKind::Read;
    // Names that aren't listed above count as changes, unknown ones too. A new function that only
    // reads works without an entry, but is treated as one that writes. One that writes must never
    // be added above.
    return CallKind::Change;
}

// Null is a second name for 0, and counting goes on from there: Error is 1 and AccountNotFound 2.
enum class GenericResponseCodes : int32_t { Ok, Null = Ok, Error, AccountNotFound };
VORLAN_DESCRIBE_ENUM(GenericResponseCodes, Ok, Null, Error, AccountNotFound)

struct CloudScriptBaseResult {
    // A new result is a failure although its ResultCode is Ok. A function has to set this to
    // report success, and a caller can't go by the code alone.
    bool Success = false;
    GenericResponseCodes ResultCode = GenericResponseCodes::Ok;
    std::string Message;
};
// The macro gets the bases first and the struct's own members after them. It knows only the names
// that stand here, so a new member has to be added to the list as well.
VORLAN_DESCRIBE(CloudScriptBaseResult, (), (Success, ResultCode, Message))

// Requests that name the build environment of the game. A service in production uses its own.
struct CloudScriptEnvironmentRequest {
    // Requests that derive from this one name it as their base in their description and don't list
    // this field again.
    std::string Environment;
};
VORLAN_DESCRIBE(CloudScriptEnvironmentRequest, (), (Environment))

// The player.

struct AddPlayerTagsRequest {
    std::vector<std::string> Tags;
};
VORLAN_DESCRIBE(AddPlayerTagsRequest, (), (Tags))

struct AddPlayerTagsRequestResult : CloudScriptBaseResult {
    // A list, because one request may bring several tags.
    std::vector<std::string> ErroredTags;
};
VORLAN_DESCRIBE(AddPlayerTagsRequestResult, (CloudScriptBaseResult), (ErroredTags))

struct GetServerTimeRequest {};
VORLAN_DESCRIBE(GetServerTimeRequest, (), ())

struct GetServerTimeResult : CloudScriptBaseResult {
    // 1970 until the function fills it in.
    UtcTime Time{};
};
VORLAN_DESCRIBE(GetServerTimeResult, (CloudScriptBaseResult), (Time))

struct FriendRequest {
    std::string FriendPlayFabId;
};
VORLAN_DESCRIBE(FriendRequest, (), (FriendPlayFabId))

enum class FriendRequestErrorDetail : int32_t { UnableToAddFriend, AlreadyFriends };
VORLAN_DESCRIBE_ENUM(FriendRequestErrorDetail, UnableToAddFriend, AlreadyFriends)

struct FriendRequestResult : CloudScriptBaseResult {
    std::string FriendDisplayName;
    // UnableToAddFriend by default, even after a success.
    FriendRequestErrorDetail ErrorDetail{};
};
VORLAN_DESCRIBE(FriendRequestResult, (CloudScriptBaseResult), (FriendDisplayName, ErrorDetail))

struct RemoveFriendRequest {
    std::string FriendPlayFabId;
};
VORLAN_DESCRIBE(RemoveFriendRequest, (), (FriendPlayFabId))

struct RemoveFriendRequestResult : CloudScriptBaseResult {};
// Adds nothing to the base, but has a name of its own, so that the function has its pair of
// request and result like the others.
VORLAN_DESCRIBE(RemoveFriendRequestResult, (CloudScriptBaseResult), ())

// Characters.

struct MigrateCharactersRequest {
    std::string CatalogVersion;
};
VORLAN_DESCRIBE(MigrateCharactersRequest, (), (CatalogVersion))

struct MigrateCharactersResult : CloudScriptBaseResult {
    // One entry for each character, in the form that granting a single one returns.
    std::vector<GrantCharacterToUserResult> GrantedCharacters;
};
VORLAN_DESCRIBE(MigrateCharactersResult, (CloudScriptBaseResult), (GrantedCharacters))

struct GrantCharacterFromTutorialRequest : CloudScriptEnvironmentRequest {
    std::string ItemId;
    std::string CatalogVersion;
};
VORLAN_DESCRIBE(GrantCharacterFromTutorialRequest, (CloudScriptEnvironmentRequest), (ItemId, CatalogVersion))

enum class GrantCharacterFromTutorialErrorDetail : int32_t { CharacterNotFound, CharacterNotGrantable };
VORLAN_DESCRIBE_ENUM(GrantCharacterFromTutorialErrorDetail, CharacterNotFound, CharacterNotGrantable)

struct GrantCharacterFromTutorialResult : CloudScriptBaseResult {
    GrantCharacterFromTutorialErrorDetail ErrorDetail{};
    GrantCharacterToUserResult GrantedCharacter;
    // The character's data come along, so the caller needn't ask for them in a second call.
    GetCharacterDataResult CharacterData;
};
VORLAN_DESCRIBE(
    GrantCharacterFromTutorialResult, (CloudScriptBaseResult), (ErrorDetail, GrantedCharacter, CharacterData))

struct CharacterStarLevelUpRequest : CloudScriptEnvironmentRequest {
    std::string CharacterId;
    std::string CatalogVersion;
};
VORLAN_DESCRIBE(CharacterStarLevelUpRequest, (CloudScriptEnvironmentRequest), (CharacterId, CatalogVersion))

enum class CharacterStarLevelUpErrorDetail : int32_t { CharacterNotFound, InsufficientFunds, CharacterAlreadyOwned };
VORLAN_DESCRIBE_ENUM(CharacterStarLevelUpErrorDetail, CharacterNotFound, InsufficientFunds, CharacterAlreadyOwned)

struct CharacterStarLevelUpResult : CloudScriptBaseResult {
    CharacterStarLevelUpErrorDetail ErrorDetail{};
    GetCharacterDataResult CharacterData;
};
VORLAN_DESCRIBE(CharacterStarLevelUpResult, (CloudScriptBaseResult), (ErrorDetail, CharacterData))

struct UnlockCharacterRequest : CharacterStarLevelUpRequest {
    // With what it inherits this request has five fields: Environment, CharacterId, CatalogVersion
    // and the two here. A change of CharacterStarLevelUpRequest changes this one too.
    std::string CharacterName;
    std::string ItemId;
};
VORLAN_DESCRIBE(UnlockCharacterRequest, (CharacterStarLevelUpRequest), (CharacterName, ItemId))

struct CharacterLevelUpRequest : CloudScriptEnvironmentRequest {
    std::string CharacterId;
    // Optional, since 0 is a number like any other: only a missing value says that the caller
    // names no version.
    std::optional<uint32_t> IfChangedFromDataVersion;
    std::optional<int32_t> Level{};  // the one that the player wants: another device may have reached it already
};
VORLAN_DESCRIBE(
    CharacterLevelUpRequest, (CloudScriptEnvironmentRequest), (CharacterId, IfChangedFromDataVersion, Level))

enum class CharacterLevelUpErrorDetail : int32_t { CharacterNotFound, NotEnoughExperience, InsufficientFunds };
VORLAN_DESCRIBE_ENUM(CharacterLevelUpErrorDetail, CharacterNotFound, NotEnoughExperience, InsufficientFunds)

struct CharacterLevelUpResult : CloudScriptBaseResult {
    CharacterLevelUpErrorDetail ErrorDetail{};
    GetCharacterDataResult CharacterData;
};
VORLAN_DESCRIBE(CharacterLevelUpResult, (CloudScriptBaseResult), (ErrorDetail, CharacterData))

struct ResetTalentTreeRequest {
    std::string CharacterId;
    std::optional<uint32_t> IfChangedFromDataVersion;
};
VORLAN_DESCRIBE(ResetTalentTreeRequest, (), (CharacterId, IfChangedFromDataVersion))

enum class ResetTalentTreeErrorDetail : int32_t {
    // A tree that is missing and one without anything in it are told apart.
    CharacterNotFound,
    TalentTreeNotFound,
    TalentTreeEmpty,
    InsufficientFunds
};
VORLAN_DESCRIBE_ENUM(
    ResetTalentTreeErrorDetail, CharacterNotFound, TalentTreeNotFound, TalentTreeEmpty, InsufficientFunds)

struct ResetTalentTreeResult : CloudScriptBaseResult {
    ResetTalentTreeErrorDetail ErrorDetail{};
    GetCharacterDataResult CharacterData;
};
VORLAN_DESCRIBE(ResetTalentTreeResult, (CloudScriptBaseResult), (ErrorDetail, CharacterData))

// Coins and ratings.

struct IncrementCoinsRequest {
    int32_t Amount = 0;
};
VORLAN_DESCRIBE(IncrementCoinsRequest, (), (Amount))

struct IncrementCoinsRequestResult : CloudScriptBaseResult {
    // No balance can be -1, because the table of balances allows nothing below 0. The default 0
    // could be one, so a refusal has to set -1 itself. The largest balance allowed, 2147483647,
    // just fits in here.
    int32_t TotalAmount = 0;  // the new balance; -1 when refused
};
VORLAN_DESCRIBE(IncrementCoinsRequestResult, (CloudScriptBaseResult), (TotalAmount))

struct ConvertPremiumToFreemiumCoinsRequest : CloudScriptEnvironmentRequest {
    int32_t AmountToConvert = 0;
};
VORLAN_DESCRIBE(ConvertPremiumToFreemiumCoinsRequest, (CloudScriptEnvironmentRequest), (AmountToConvert))

enum class ConvertPremiumToFreemiumCoinsErrorDetail : int32_t { InsufficientFunds };
// With a single value the detail says nothing that `Success` doesn't say already.
VORLAN_DESCRIBE_ENUM(ConvertPremiumToFreemiumCoinsErrorDetail, InsufficientFunds)

struct ConvertPremiumToFreemiumCoinsResult : CloudScriptBaseResult {
    // Called ErrorDetails here, while the other results have an ErrorDetail. The description uses
    // the member's name, so both must change together.
    ConvertPremiumToFreemiumCoinsErrorDetail ErrorDetails{};
    // Both amounts start at 0, which may also be a real balance: `Success` tells which it is.
    int32_t PremiumCurrencyAfterConvert = 0;
    int32_t FreemiumCurrencyAfterConvert = 0;
};
VORLAN_DESCRIBE(ConvertPremiumToFreemiumCoinsResult, (CloudScriptBaseResult),
    (ErrorDetails, PremiumCurrencyAfterConvert, FreemiumCurrencyAfterConvert))

struct UpdateEloRatingRequest {
    std::string CharacterId;  // empty for none
    // Signed, so that a rating can fall as well as rise.
    int32_t Delta = 0;
};
VORLAN_DESCRIBE(UpdateEloRatingRequest, (), (CharacterId, Delta))

struct UpdateEloRatingRequestResult : CloudScriptBaseResult {
    int32_t EloRating = 0;
    int32_t CharacterRating = 0;
    std::vector<std::string> StatisticNames;
};
VORLAN_DESCRIBE(UpdateEloRatingRequestResult, (CloudScriptBaseResult), (EloRating, CharacterRating, StatisticNames))

// Items and chests.

struct CharacterUserInventoryResult {
    std::string CharacterName;
    std::string CharacterType;
    // The same type that the results of levelling up carry, so one piece of code can read them
    // all.
    GetCharacterDataResult CharacterTitleData;
};
VORLAN_DESCRIBE(CharacterUserInventoryResult, (), (CharacterName, CharacterType, CharacterTitleData))

struct VirtualCurrencyRechargeTime {
    int32_t RechargeMax = 0;
    UtcTime RechargeTime{};
    int32_t SecondsToRecharge = 0;
};
VORLAN_DESCRIBE(VirtualCurrencyRechargeTime, (), (RechargeMax, RechargeTime, SecondsToRecharge))

struct GetUserInventoryAndCharactersRequest {
    std::string PlayFabId;
};
VORLAN_DESCRIBE(GetUserInventoryAndCharactersRequest, (), (PlayFabId))

struct GetUserInventoryAndCharactersResult : CloudScriptBaseResult {
    std::vector<ItemInstance> Inventory;
    std::vector<CharacterUserInventoryResult> Characters;
    std::string PlayFabId;
    // If it is empty, that may mean that somebody else's inventory was asked for, and not that the
    // player has nothing.
    std::map<std::string, int32_t> VirtualCurrency;  // for nobody but the player
    std::map<std::string, VirtualCurrencyRechargeTime> VirtualCurrencyRechargeTimes;
};
VORLAN_DESCRIBE(GetUserInventoryAndCharactersResult, (CloudScriptBaseResult),
    (Inventory, Characters, PlayFabId, VirtualCurrency, VirtualCurrencyRechargeTimes))

struct GrantItemRequest {
    std::string CatalogVersion;
    std::string Annotation;
    // A vector and not a set: the same id may stand here twice.
    std::vector<std::string> ItemIds;
};
VORLAN_DESCRIBE(GrantItemRequest, (), (CatalogVersion, Annotation, ItemIds))

struct GrantItemRequestResult : CloudScriptBaseResult {
    std::vector<std::string> GrantedItemIds;
};
VORLAN_DESCRIBE(GrantItemRequestResult, (CloudScriptBaseResult), (GrantedItemIds))

struct RevokeInventoryItemRequest {
    // Used three times: as a request of its own, as an entry of RevokeInventoryItemsRequest, and
    // in an error to say which entry it belongs to.
    std::string PlayFabId;
    std::string ItemInstanceId;
    std::string CharacterId;
};
VORLAN_DESCRIBE(RevokeInventoryItemRequest, (), (PlayFabId, ItemInstanceId, CharacterId))

struct RevokeInventoryItemResult : CloudScriptBaseResult {};
VORLAN_DESCRIBE(RevokeInventoryItemResult, (CloudScriptBaseResult), ())

struct RevokeInventoryItemsRequest {
    std::vector<RevokeInventoryItemRequest> Items;
};
VORLAN_DESCRIBE(RevokeInventoryItemsRequest, (), (Items))

struct RevokeInventoryItemError {
    std::string Error;
    // The whole entry is repeated, so the caller needn't count positions to find out what failed.
    RevokeInventoryItemRequest Item;
};
VORLAN_DESCRIBE(RevokeInventoryItemError, (), (Error, Item))

struct RevokeInventoryItemsResult : CloudScriptBaseResult {
    std::vector<RevokeInventoryItemError> Errors;
};
VORLAN_DESCRIBE(RevokeInventoryItemsResult, (CloudScriptBaseResult), (Errors))

struct GrantItemsAfterMatchConfig {
    bool Won = false;
    bool RankedMatch = false;
    // A missing time and 0 are different things: 0 says that the player hasn't fought at all.
    std::optional<int32_t> TimeInSeconds{};  // that the player has fought; without it the match pays in full
};
VORLAN_DESCRIBE(GrantItemsAfterMatchConfig, (), (Won, RankedMatch, TimeInSeconds))

struct GrantItemsAfterMatchRequest : CloudScriptEnvironmentRequest {
    std::string CatalogVersion;
    GrantItemsAfterMatchConfig MatchConfig;
};
VORLAN_DESCRIBE(GrantItemsAfterMatchRequest, (CloudScriptEnvironmentRequest), (CatalogVersion, MatchConfig))

// Which matches bring nothing more on this day.
enum class MatchRewardLimit : int32_t { None, Bots, Unranked, Ranked };
VORLAN_DESCRIBE_ENUM(MatchRewardLimit, None, Bots, Unranked, Ranked)

struct GrantItemsAfterMatchResult : CloudScriptBaseResult {
    int32_t SoftCurrency = 0;
    std::string GrantedChestInstanceId;  // both empty without a chest
    std::string GrantedChestItemId;
    MatchRewardLimit Limit{};
};
VORLAN_DESCRIBE(GrantItemsAfterMatchResult, (CloudScriptBaseResult),
    (SoftCurrency, GrantedChestInstanceId, GrantedChestItemId, Limit))

struct OpenContainerRequest : CloudScriptEnvironmentRequest {
    // One particular thing that the player has, while OpenTutorialContainerRequest gives the
    // ItemId, which says only what kind of thing it is.
    std::string ItemInstanceId;
    std::string CatalogVersion;
};
VORLAN_DESCRIBE(OpenContainerRequest, (CloudScriptEnvironmentRequest), (ItemInstanceId, CatalogVersion))

struct OpenTutorialContainerRequest : CloudScriptEnvironmentRequest {
    // The table tutorial_chest is keyed by player and item and keeps an answer, so there is room
    // for one opening of each such chest.
    std::string ItemId;
    std::string CatalogVersion;
};
VORLAN_DESCRIBE(OpenTutorialContainerRequest, (CloudScriptEnvironmentRequest), (ItemId, CatalogVersion))

struct OpenContainerGrantedCurrencies {
    // Entries of a list and not of a map, so the form allows the same currency twice; whoever
    // wants the total has to add them up.
    std::string Currency;
    int32_t Amount = 0;
};
VORLAN_DESCRIBE(OpenContainerGrantedCurrencies, (), (Currency, Amount))

struct OpenContainerGrantedItems {
    std::string ItemId;
    int32_t Amount = 0;
};
VORLAN_DESCRIBE(OpenContainerGrantedItems, (), (ItemId, Amount))

enum class OpenContainerErrorDetail : int32_t { ItemNotFound, ItemNotInInventory, IsNoContainer };
VORLAN_DESCRIBE_ENUM(OpenContainerErrorDetail, ItemNotFound, ItemNotInInventory, IsNoContainer)

struct OpenContainerResult : CloudScriptBaseResult {
    OpenContainerErrorDetail ErrorDetail{};
    std::vector<OpenContainerGrantedCurrencies> GrantedCurrencies;
    std::vector<OpenContainerGrantedItems> GrantedItems;
};
VORLAN_DESCRIBE(OpenContainerResult, (CloudScriptBaseResult), (ErrorDetail, GrantedCurrencies, GrantedItems))

struct OpenContainerInSlotResult : OpenContainerResult {
    // Comes on top of all that OpenContainerResult has. The description names only that direct
    // base, which in turn names CloudScriptBaseResult.
    PlayerTitleReadOnlyDataGeneral GeneralData;
};
VORLAN_DESCRIBE(OpenContainerInSlotResult, (OpenContainerResult), (GeneralData))

struct StartTimerForChestInSlotRequest {
    std::string CatalogVersion;
    std::string ItemInstanceId;
};
VORLAN_DESCRIBE(StartTimerForChestInSlotRequest, (), (CatalogVersion, ItemInstanceId))

enum class StartTimerForChestInSlotErrorDetail : int32_t { AlreadyStartedChest, ItemInstanceNotFound };
VORLAN_DESCRIBE_ENUM(StartTimerForChestInSlotErrorDetail, AlreadyStartedChest, ItemInstanceNotFound)

struct StartTimerForChestInSlotResult : CloudScriptBaseResult {
    PlayerTitleReadOnlyDataGeneral GeneralData;
    // AlreadyStartedChest by default, so a result that succeeded carries it as well.
    StartTimerForChestInSlotErrorDetail ErrorDetail{};
};
VORLAN_DESCRIBE(StartTimerForChestInSlotResult, (CloudScriptBaseResult), (GeneralData, ErrorDetail))

// Stores and draws.

struct PurchaseItemResult {
    // Has no `Success` and no message, since this is the result of an operation and not of a
    // function. Inside PurchaseRoulationStoreItemResult the outer `Success` speaks for it.
    std::vector<ItemInstance> Items;  // what was granted, a chest first
};
VORLAN_DESCRIBE(PurchaseItemResult, (), (Items))

struct PurchaseItemRequest {
    using Call = Operation<"PurchaseItem", CallKind::Change, PurchaseItemResult>;
    // The only request here with a Call, which ties it to the operation "PurchaseItem", to the
    // kind Change and to its result. KindOfFunction isn't needed for it when it is called that
    // way.
    std::string CatalogVersion;
    std::string StoreId;
    std::string ItemId;
    std::string VirtualCurrency;
    int32_t Price = 0;
};
// Call is a type and not a member, so it doesn't belong in this list.
VORLAN_DESCRIBE(PurchaseItemRequest, (), (CatalogVersion, StoreId, ItemId, VirtualCurrency, Price))

struct PurchaseRoulationStoreItemRequest {
    // The purchase is a member and not a base: its fields lie one level deeper, under
    // PurchaseRequest.
    PurchaseItemRequest PurchaseRequest;
};
VORLAN_DESCRIBE(PurchaseRoulationStoreItemRequest, (), (PurchaseRequest))

enum class PurchaseRoulationStoreItemResultCode : int32_t { InsufficientFunds, AlreadyPurchased, NoRoulationStore };
VORLAN_DESCRIBE_ENUM(PurchaseRoulationStoreItemResultCode, InsufficientFunds, AlreadyPurchased, NoRoulationStore)

struct PurchaseRoulationStoreItemResult : CloudScriptBaseResult {
    // In spite of its type's name this is the detail of an error. The ResultCode of the base is
    // another field with other values.
    PurchaseRoulationStoreItemResultCode ErrorDetail{};
    PurchaseItemResult PurchaseResult;
    PlayerTitleReadOnlyDataStoreInfo PlayerProfileStoreInfo;
};
VORLAN_DESCRIBE(
    PurchaseRoulationStoreItemResult, (CloudScriptBaseResult), (ErrorDetail, PurchaseResult, PlayerProfileStoreInfo))

struct GetRandomResultTablesRequest {
    std::string CatalogVersion;
    std::vector<std::string> TableIDs;
};
VORLAN_DESCRIBE(GetRandomResultTablesRequest, (), (CatalogVersion, TableIDs))

struct GetRandomResultTablesResult : CloudScriptBaseResult {
    // Keyed by text, so a caller looks a table up by its id and mustn't expect the order of
    // TableIDs: the map sorts its keys.
    std::map<std::string, RandomResultTableListing> Tables;
};
VORLAN_DESCRIBE(GetRandomResultTablesResult, (CloudScriptBaseResult), (Tables))

struct EvaluateRandomResultTableRequest : CloudScriptEnvironmentRequest {
    std::string CatalogVersion;
    std::string TableId;
};
VORLAN_DESCRIBE(EvaluateRandomResultTableRequest, (CloudScriptEnvironmentRequest), (CatalogVersion, TableId))

struct EvaluateRandomResultTableResult : CloudScriptBaseResult {
    // One id and no list: a call draws once, and whoever needs several results has to call again.
    std::string ResultItemId;
};
VORLAN_DESCRIBE(EvaluateRandomResultTableResult, (CloudScriptBaseResult), (ResultItemId))

}  // namespace vorlan::accounts
