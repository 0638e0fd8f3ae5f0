/*
 * Sends named server functions through the accounts client and turns each outcome into a call of
 * the success or the error callback. ExecuteCloudScript in the header writes the request as JSON,
 * Execute sends it with the revision settings, and a result that isn't null goes back there to be
 * read. A null result, an unreadable one and a failed call end in the error callback. The friend
 * functions add toasts and bring the friend list up to date. PlayFabManager must exist before a
 * call is made, since its client does the sending.
 */
#include "player/account/PlayFabCloudScriptManager.h"

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

VORLAN_COMPONENT(PlayFabCloudScriptManager, Component,
    (revisionSelection, specificVersion, generatePlayStreamEvent, resetSkillTreeAmountRequired), ())

PlayFabCloudScriptManager* PlayFabCloudScriptManager::Instance() {
    // Looked up on the object that carries PlayFabManager, so it is null as long as there is no
    // manager.
    PlayFabManager* backend = PlayFabManager::Instance();
    return backend ? backend->Object().GetComponent<PlayFabCloudScriptManager>() : nullptr;
}

std::string PlayFabCloudScriptManager::EnvironmentName() { return std::string(EnumName(VorlanManager::Environment())); }

void PlayFabCloudScriptManager::LogRefusal(const std::string& functionName, const std::string& message,
    const boost::json::value& request, const boost::json::value& response) {
    ::vorlan::LogError("Error occured while calling '{0}': \n\t error: {1} \n\t request: {2} \n\t response: {3}",
        functionName, message, boost::json::serialize(request), boost::json::serialize(response));
}

// Serves both a null result and one that can't be read. Neither has the code Unavailable, so
// TellOfFailure treats them as answered.
void PlayFabCloudScriptManager::ReportNoResult(
    const std::string& functionName, const std::string& reason, const OnError& error) {
    ::vorlan::LogError("{0}: {1}", functionName, reason);
    if (error) error({accounts::ErrorCode::CloudScriptAPIRequestError, reason});
}

void PlayFabCloudScriptManager::Execute(const std::string& functionName, boost::json::value parameter,
    OnAnswer onAnswer, OnError error, accounts::Delivery delivery) {
    // The name and the callbacks are captured by value, since the answer may come after Execute
    // has returned.
    auto onResult = [functionName, onAnswer, error](const accounts::ExecuteCloudScriptResult& result) {
        // Written before the result is looked at, so the function's own lines are in the log even
        // when it returned nothing.
        for (const accounts::LogStatement& line : result.Logs)
            ::vorlan::LogInfo("{0}: {1}", functionName, line.Message);
        // `onAnswer` is called without a check and must not be empty. If the service names no
        // error for a null result, the reason is an empty text.
        if (!result.FunctionResult.is_null()) onAnswer(result.FunctionResult);
        else ReportNoResult(functionName, result.Error ? result.Error->Message : "", error);
    };
    // The failure is passed on unchanged, so that a caller can still tell Unavailable from the
    // other codes.
    auto onError = [functionName, error](const accounts::Error& failure) {
        ::vorlan::LogError("Error while executing CloudScript:{0}! Message: {1}", functionName, failure.Message);
        if (error) error(failure);
    };
    PlayFabManager::Client().Call(accounts::ExecuteCloudScriptRequest{.FunctionName = functionName,
                                      .RevisionSelection = revisionSelection,
                                      .SpecificRevision = specificVersion,
                                      .GeneratePlayStreamEvent = generatePlayStreamEvent,
                                      .FunctionParameter = std::move(parameter)},
        std::move(onResult), std::move(onError), std::move(delivery));
}

static void ShowToast(const std::string& text, bool isTag) {
    if (const VorlanManager* root = VorlanManager::Instance()) root->ShowToast(text, isTag, {}, ToastLocation::Bottom);
}

// Without an answer it may have been done all the same, and then the list says so.
static void TellOfFailure(const accounts::Error& failure, const std::string& refusal) {
    // Only Unavailable means that nobody answered. Any other code shows the caller's own text and
    // leaves the list alone.
    const bool isAnswered = failure.Code != accounts::ErrorCode::Unavailable;
    if (!isAnswered) PlayFabManager::Instance()->RefreshFriendList();
    ShowToast(isAnswered ? refusal : "messages.unreachable", true);
}

// Whoever hears of his new friend finds him in the list.
void PlayFabCloudScriptManager::SendFriendRequest(
    accounts::FriendRequest request, OnResult<accounts::FriendRequestResult> success, OnError error) {
    ExecuteCloudScript<accounts::FriendRequestResult>(
        "SendFriendRequest", std::move(request),
        [success](const accounts::FriendRequestResult& result) {
            // Takes either the list or an error, so the toast and `success` come even if the list
            // can't be read. The result is copied because the list arrives later.
            const auto tell = [success, result](const auto&) {
                const std::string& key = PlayFabManager::Instance()->playerAddedMessage;
                ShowToast(LocalizationManager::FormatLocalizedValue(key, {result.FriendDisplayName}), false);
                if (success) success(result);
            };
            PlayFabManager::Instance()->GetFriendsList(true, tell, tell);
        },
        [error](const accounts::Error& failure) {
            TellOfFailure(failure, PlayFabManager::Instance()->addPlayerUnhandledMessage);
            if (error) error(failure);
        });
}

void PlayFabCloudScriptManager::RemoveFriend(accounts::RemoveFriendRequest request, const std::string& playerName,
    OnResult<accounts::RemoveFriendRequestResult> success, OnError error) {
    // Copied before the request is moved away, since the listeners need the id once the answer is
    // here.
    const std::string friendId = request.FriendPlayFabId;
    ExecuteCloudScript<accounts::RemoveFriendRequestResult>(
        "RemoveFriend", std::move(request),
        [success, playerName, friendId](const accounts::RemoveFriendRequestResult& result) {
            PlayFabManager& backend = *PlayFabManager::Instance();
            ShowToast(LocalizationManager::FormatLocalizedValue(backend.playerRemovedMessage, {playerName}), false);
            // The listeners hear of it before the caller's `success`, which can therefore rely on
            // what they have done.
            backend.OnFriendRemoved.Call(friendId);
            if (success) success(result);
        },
        [error, playerName](const accounts::Error& failure) {
            TellOfFailure(failure, Format(PlayFabManager::Instance()->removePlayerUnhandledMessage, {playerName}));
            if (error) error(failure);
        });
}

}  // namespace vorlan
