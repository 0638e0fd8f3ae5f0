/*
 * Logs the player in by device or by name and password, and ties the device to an account or
 * releases it. Both log-ins end in OnLoginSuccess before the caller is told. CreateAccount first
 * logs in by device if nobody is logged in, and Logout releases the device, forgets the
 * credentials and then logs in by device again. The device requests differ by system, so
 * ForThisSystem picks one of three.
 */
#include "app/VorlanManager.h"
#include "engine/platform/Platform.h"
#include "player/account/PlayFabManager.h"

// The ways into an account: by this device, or by name and password.
namespace vorlan {

// Devices prove themselves to the service in one of three ways.
template <class Android, class Apple, class Other>
static void ForThisSystem(Android android, Apple apple, Other other) {
    // Exactly one of the three runs, before this returns, so callers may capture their locals by
    // reference. Any name other than the two tested takes the last way.
    const std::string& system = vorlan::Platform::Current().name;
    if (system == "Android") android();
    else if (system == "iOS") apple();
    else other();
}

// The requests ask for an account to be created, so a device that the service doesn't know gets a
// new one instead of an error.
void PlayFabManager::AnonymousLogin(std::function<void()> success, OnError error) {
    Log("Login inside PlayFab");
    auto onResult = [this, success](const accounts::LoginResult& result) {
        OnLoginSuccess(result, PlayFabLoginTypes::DeviceId);
        if (success) success();
    };
    auto onError = [this, error](const accounts::Error& failure) {
        SetMessage("Unable to login! " + failure.GenerateErrorReport(), true);
        // Assigned on every failure, so any other error clears it again.
        waitsAsNewcomer = failure.Code == accounts::ErrorCode::TooManyNewAccounts;
        if (failure.Code == accounts::ErrorCode::AccountBanned) {
            Account.isBanned = true;
            CheckAccountBanned();
        }
        // Skipped if a session still stands in spite of the failed attempt.
        if (!LoggedIn()) StayLoggedIn();
        if (error) error(failure);
    };
    const std::string& device = client->DeviceUniqueIdentifier;
    ForThisSystem(
        [&] {
            client->Call(accounts::LoginWithAndroidDeviceIDRequest{.AndroidDeviceId = device, .CreateAccount = true},
                onResult, onError);
        },
        [&] {
            client->Call(
                accounts::LoginWithIOSDeviceIDRequest{.DeviceId = device, .CreateAccount = true}, onResult, onError);
        },
        [&] {
            client->Call(
                accounts::LoginWithCustomIDRequest{.CustomId = device, .CreateAccount = true}, onResult, onError);
        });
}

// Without that the next start would lead to whoever was here before.
void PlayFabManager::LinkWithCustomId(bool forceLink) {
    // Takes any of the three request types, so that they share one error message and one kind of
    // delivery.
    const auto link = [this](const auto& request) {
        const auto onError = [](const accounts::Error& error) {
            SetMessage("Error while linking the custom account, " + error.Message, true);
        };
        client->Call(request, {}, onError, accounts::Delivery::KeptInMemory());
    };
    const std::string& device = client->DeviceUniqueIdentifier;
    const std::string& model = vorlan::Platform::Current().name;
    ForThisSystem([&] { link(accounts::LinkAndroidDeviceIDRequest{device, model, forceLink}); },
        [&] { link(accounts::LinkIOSDeviceIDRequest{device, model, forceLink}); },
        [&] { link(accounts::LinkCustomIDRequest{device, forceLink}); });
}

// The device is released first, while the credentials for it still exist. Logging in by device
// afterwards leads to a new account, because the old one is no longer linked. The callback is
// called unchecked, so it must not be empty; it hears true only if both steps worked.
void PlayFabManager::Logout(std::function<void(bool)> afterRequest) {
    auto onResult = [=, this](const accounts::EmptyResult&) {
        client->ForgetAllCredentials();
        AnonymousLogin([=] { afterRequest(true); }, [=](const accounts::Error&) { afterRequest(false); });
    };
    auto onError = [=, this](const accounts::Error& error) {
        SetMessage("Unable to log out! " + error.GenerateErrorReport(), true);
        ShowTopToast(unlinkErrorMessage);
        // Unavailable means that no answer came, so the release may have taken place. Linking
        // again with force restores the tie to the account that the player is still using.
        if (error.Code == accounts::ErrorCode::Unavailable)
            LinkWithCustomId(true);  // it may have been done all the same
        afterRequest(false);
    };
    const std::string& device = client->DeviceUniqueIdentifier;
    ForThisSystem([&] { client->Call(accounts::UnlinkAndroidDeviceIDRequest{device}, onResult, onError); },
        [&] { client->Call(accounts::UnlinkIOSDeviceIDRequest{device}, onResult, onError); },
        [&] { client->Call(accounts::UnlinkCustomIDRequest{device}, onResult, onError); });
}

// Adds name, password and email to the account in use, so its progress stays. With nobody logged
// in, it logs in by device and calls itself with newAccount set to true; that second pass finds a
// session and goes on. The flag is then handed to onLoginSuccess, which must not be empty.
void PlayFabManager::CreateAccount(const std::string& email, const std::string& username, const std::string& password,
    std::function<void(bool)> onLoginSuccess, OnError onLoginFailure, bool newAccount) {
    if (!LoggedIn()) {
        return AnonymousLogin(
            [=, this] { CreateAccount(email, username, password, onLoginSuccess, onLoginFailure, true); },
            onLoginFailure);
    }
    client->Call(
        accounts::AddUsernamePasswordRequest{username, password, email},
        [=, this, player = Account.PlayFabId](const accounts::EmptyResult&) {
            // Entered locally to save another read, unless another player has logged in or
            // AccountInfo hasn't arrived.
            if (Account.PlayFabId == player && Account.AccountInfo) Account.AccountInfo->Username = username;
            onLoginSuccess(newAccount);
        },
        onLoginFailure);
}

void PlayFabManager::LoginUsingAccount(const std::string& username, const std::string& password,
    std::function<void()> onLoginSuccess, OnError onLoginFailure) {
    client->Call(
        accounts::LoginWithPlayFabRequest{username, password},
        [=, this](const accounts::LoginResult& result) {
            Log("Successfully logged in using PlayFabAccount!");
            // Cleared before OnLoginSuccess, so that it already sees the new state.
            isThrownOut = false;  // he knows that it is another account
            OnLoginSuccess(result, PlayFabLoginTypes::DeviceId);
            if (onLoginSuccess) onLoginSuccess();
        },
        [=](const accounts::Error& error) {
            SetMessage("Error while logging in using PlayFabAccount! " + error.GenerateErrorReport(), true);
            if (onLoginFailure) onLoginFailure(error);
        });
}

void PlayFabManager::SendPasswordResetEmail(const std::string& email, std::function<void(bool)> afterRequest) {
    // Shows the toast before the caller hears the result; afterRequest must not be empty.
    auto finish = [=](const std::string& toast, bool success) {
        ShowTopToast(Format(toast, {email}));
        afterRequest(success);
    };
    client->Call(
        accounts::SendAccountRecoveryEmailRequest{email},
        [=, this](const accounts::EmptyResult&) { finish(passwordResetEmailSuccess, true); },
        [=, this](const accounts::Error& error) {
            // Any error but Unavailable is an answer from the service, such as an unknown address,
            // and gets its own text. Without an answer the player is told that the service can't
            // be reached.
            const bool isAnswered = error.Code != accounts::ErrorCode::Unavailable;
            finish(isAnswered ? passwordResetEmailError : "messages.unreachable", false);
        });
}

void PlayFabManager::ShowTopToast(const std::string& key) {
    const VorlanManager* root = VorlanManager::Instance();
    // An empty key shows nothing, so a text can be switched off by leaving it empty.
    if (root && !key.empty()) root->ShowToast(key, true, {}, ToastLocation::Top);
}

}  // namespace vorlan
