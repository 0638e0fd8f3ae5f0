/*
 * Offers a method for each server function and the typed path that they share. The methods made by
 * the macros, and the two friend functions, call ExecuteCloudScript, which writes the request as
 * JSON, hands it to Execute and reads the answer into the Result type. The macros differ only in
 * delivery: the second passes Delivery::Kept, the first leaves the default. A caller gets one
 * typed result or one error, and a result may still be a refusal.
 */
#pragma once

#include "app/DebuggableComponent.h"
#include "services/accounts/AccountsClient.h"

#include <functional>
#include <string>

namespace vorlan {

// Calls the game's own functions on the accounts' service, each by its name:
//
//     PlayFabCloudScriptManager::Instance()->OpenContainer({.ItemInstanceId = chest}, [](const auto& result) { ... });
//
// A refusal is a result too, with `Success` false. Both callbacks may be empty.
class PlayFabCloudScriptManager : public DebuggableComponent {
public:
    template <class Result>
    using OnResult = std::function<void(const Result&)>;
    using OnError = std::function<void(const accounts::Error&)>;

    static PlayFabCloudScriptManager* Instance();

    // Read anew for each call, so a change holds from the next call on.
    accounts::CloudScriptRevisionOption revisionSelection = accounts::CloudScriptRevisionOption::Live;
    // Sent with each request, whatever `revisionSelection` says.
    int specificVersion = 0;
    bool generatePlayStreamEvent = false;
    int resetSkillTreeAmountRequired = 1000;  // silver coins

// The method's name is also the text sent to the service: OpenContainer calls "OpenContainer".
// Renaming a method therefore calls another function. The result type is chosen separately, so
// UnlockCharacter can read a CharacterStarLevelUpResult.
#define VORLAN_SERVER_FUNCTION(Name, Request, Result)                                                          \
    void Name(accounts::Request request, OnResult<accounts::Result> success = {}, OnError error = {}) {        \
        ExecuteCloudScript<accounts::Result>(#Name, std::move(request), std::move(success), std::move(error)); \
    }
    VORLAN_SERVER_FUNCTION(AddPlayerTags, AddPlayerTagsRequest, AddPlayerTagsRequestResult)
    VORLAN_SERVER_FUNCTION(MigrateCharacters, MigrateCharactersRequest, MigrateCharactersResult)
    VORLAN_SERVER_FUNCTION(GetServerTime, GetServerTimeRequest, GetServerTimeResult)
    VORLAN_SERVER_FUNCTION(EvaluateRandomResultTable, EvaluateRandomResultTableRequest, EvaluateRandomResultTableResult)
    VORLAN_SERVER_FUNCTION(GetRandomResultTables, GetRandomResultTablesRequest, GetRandomResultTablesResult)
    VORLAN_SERVER_FUNCTION(ResetTalentTree, ResetTalentTreeRequest, ResetTalentTreeResult)
    VORLAN_SERVER_FUNCTION(CharacterLevelUp, CharacterLevelUpRequest, CharacterLevelUpResult)
    VORLAN_SERVER_FUNCTION(CharacterStarLevelUp, CharacterStarLevelUpRequest, CharacterStarLevelUpResult)
    VORLAN_SERVER_FUNCTION(UnlockCharacter, UnlockCharacterRequest, CharacterStarLevelUpResult)
    VORLAN_SERVER_FUNCTION(
        ConvertPremiumToFreemiumCoins, ConvertPremiumToFreemiumCoinsRequest, ConvertPremiumToFreemiumCoinsResult)
    VORLAN_SERVER_FUNCTION(GetUserInventory, GetUserInventoryAndCharactersRequest, GetUserInventoryAndCharactersResult)
    VORLAN_SERVER_FUNCTION(GrantItems, GrantItemRequest, GrantItemRequestResult)
    VORLAN_SERVER_FUNCTION(RevokeInventoryItem, RevokeInventoryItemRequest, RevokeInventoryItemResult)
    VORLAN_SERVER_FUNCTION(RevokeInventoryItems, RevokeInventoryItemsRequest, RevokeInventoryItemsResult)
    VORLAN_SERVER_FUNCTION(OpenContainer, OpenContainerRequest, OpenContainerResult)
    VORLAN_SERVER_FUNCTION(OpenTutorialContainer, OpenTutorialContainerRequest, OpenContainerResult)
    VORLAN_SERVER_FUNCTION(StartTimerForChestInSlot, StartTimerForChestInSlotRequest, StartTimerForChestInSlotResult)
    VORLAN_SERVER_FUNCTION(OpenContainerInSlot, OpenContainerRequest, OpenContainerInSlotResult)
    VORLAN_SERVER_FUNCTION(
        PurchaseRoulationStoreItem, PurchaseRoulationStoreItemRequest, PurchaseRoulationStoreItemResult)
#undef VORLAN_SERVER_FUNCTION

    // What a player has earned is kept until the service has answered, so an error is always a refusal.
#define VORLAN_KEPT_FUNCTION(Name, Request, Result)                                                       \
    void Name(accounts::Request request, OnResult<accounts::Result> success = {}, OnError error = {}) {   \
        ExecuteCloudScript<accounts::Result>(                                                             \
            #Name, std::move(request), std::move(success), std::move(error), accounts::Delivery::Kept()); \
    }
    VORLAN_KEPT_FUNCTION(IncrementSilverCoins, IncrementCoinsRequest, IncrementCoinsRequestResult)
    VORLAN_KEPT_FUNCTION(IncrementVorlanCoins, IncrementCoinsRequest, IncrementCoinsRequestResult)
    VORLAN_KEPT_FUNCTION(GrantItemsAfterMatch, GrantItemsAfterMatchRequest, GrantItemsAfterMatchResult)
    VORLAN_KEPT_FUNCTION(
        GrantCharacterFromTutorial, GrantCharacterFromTutorialRequest, GrantCharacterFromTutorialResult)
    VORLAN_KEPT_FUNCTION(UpdateEloRating, UpdateEloRatingRequest, UpdateEloRatingRequestResult)
#undef VORLAN_KEPT_FUNCTION

    // These tell the player what became of it.
    void SendFriendRequest(
        accounts::FriendRequest request, OnResult<accounts::FriendRequestResult> success = {}, OnError error = {});
    // `playerName` is only for the messages. The friend to remove is named by the id in the
    // request.
    void RemoveFriend(accounts::RemoveFriendRequest request, const std::string& playerName,
        OnResult<accounts::RemoveFriendRequestResult> success = {}, OnError error = {});

    // Result needs a default constructor, a ReadJson that fills it, and the members Success,
    // ResultCode and Message. Request needs only a WriteJson.
    template <class Result, class Request>
    void ExecuteCloudScript(const std::string& functionName, Request request, OnResult<Result> success, OnError error,
        accounts::Delivery delivery = {});

private:
    using OnAnswer = std::function<void(const boost::json::value&)>;
    static std::string EnvironmentName();
    // `onAnswer` must be callable and gets a value that isn't null. `error` may be empty.
    void Execute(const std::string& functionName, boost::json::value parameter, OnAnswer onAnswer, OnError error,
        accounts::Delivery delivery);
    static void ReportNoResult(const std::string& functionName, const std::string& reason, const OnError& error);
    // Only writes to the log. The refusal itself still reaches the caller as a result.
    static void LogRefusal(const std::string& functionName, const std::string& message,
        const boost::json::value& request, const boost::json::value& response);
};

// The request is turned into JSON before sending, and the types come back into play only in
// `onAnswer`. That keeps Execute free of templates, so it can live in the .cpp file.
template <class Result, class Request>
void PlayFabCloudScriptManager::ExecuteCloudScript(const std::string& functionName, Request request,
    OnResult<Result> success, OnError error, accounts::Delivery delivery) {
    // Requests that have an Environment field get the current one, over whatever the caller put
    // there. Those without the field are sent as they stand.
    if constexpr (requires { request.Environment; }) request.Environment = EnvironmentName();
    // Kept as a value of its own, because the answer's handler needs it for the log after the
    // request has gone out.
    const boost::json::value parameter = WriteJson(request);
    // `error` is copied here and not moved, since Execute needs it as well for calls that fail
    // before there is an answer to read.
    auto onAnswer = [functionName, parameter, success = std::move(success), error](const boost::json::value& answer) {
        Result result;
        try {
            const JsonDocument document{.Name = functionName, .Root = answer};
            // Reading may stop halfway with a JsonError. The half-filled result is then dropped
            // and `error` is called in place of `success`, never both.
            ReadJson(JsonPlace(document), result);
        } catch (const JsonError& unreadable) { return ReportNoResult(functionName, unreadable.what(), error); }
        // Only a refusal with the general Error code is logged. With another code, Success false
        // goes to `success` without a line in the log, so callers have to look at it themselves.
        if (!result.Success && result.ResultCode == accounts::GenericResponseCodes::Error)
            LogRefusal(functionName, result.Message, parameter, answer);
        if (success) success(result);
    };
    Execute(functionName, parameter, std::move(onAnswer), std::move(error), std::move(delivery));
}

}  // namespace vorlan
