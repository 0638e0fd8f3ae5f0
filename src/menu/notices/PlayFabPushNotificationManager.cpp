/*
 * Registers this device for push messages and shows those that arrive. A token from the system
 * starts a routine that waits for the login before it registers; messages take a separate path,
 * which needs neither the component nor a registration, and end in the log and, if they have a
 * text, in a toast.
 */
#include "menu/notices/PlayFabPushNotificationManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

VORLAN_COMPONENT(PlayFabPushNotificationManager, Component, (debug), ())

void PlayFabPushNotificationManager::OnTokenReceived(const std::string& token) {
    // A newer token replaces one that may still be waiting for the login, so that the old one
    // isn't registered after it.
    StopRoutine(registration);
    registration = StartRoutine(CRRegisterForPush(token));
}

// The token is taken by value because the routine outlives the call that started it, and a
// reference could dangle after the wait.
Routine PlayFabPushNotificationManager::CRRegisterForPush(std::string token) {
    co_await Until([] { return PlayFabManager::Instance()->LoggedIn(); });
    PlayFabManager::Client().Call(
        accounts::AndroidDevicePushNotificationRegistrationRequest{.DeviceToken = token,
            .SendPushNotificationConfirmation = PlayFabManager::Instance()->debug,
            .ConfirmationMessage = "Push notifications registered successfully"},
        [](const accounts::EmptyResult&) { ::vorlan::LogInfo("PlayFab: Push Registration Successfull!"); },
        [](const accounts::Error& error) {
            PlayFabManager::SetMessage("PlayFab: API Error: " + error.GenerateErrorReport(), false);
        });
}

void PlayFabPushNotificationManager::OnMessageReceived(const PushMessage& message) {
    PlayFabManager::SetMessage("PlayFab: Received a new message from: " + message.From, false);
    if (!message.Data.empty()) PlayFabManager::SetMessage("PlayFab: Received a message with data:", false);
    for (const auto& [key, value] : message.Data)
        PlayFabManager::SetMessage("PlayFab data element: " + key + "," + value, false);
    // Messages with nothing but data are logged and not shown.
    if (message.Title.empty() && message.Body.empty()) return;
    VorlanManager::Instance()->ShowToast({message.Body, message.Title}, ToastLocation::Top);
}

}  // namespace vorlan
