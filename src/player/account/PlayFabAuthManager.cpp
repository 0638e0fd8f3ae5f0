/*
 * Logs a player in through another service and ties that identity to his account. Login gets a
 * token from the provider and LoginWithToken sends it on; after a success, or after an anonymous
 * log-in when the identity has no account, Link fetches a second token and links it. The callbacks
 * keep `this`, so the manager has to outlive the requests. UnlinkAccount undoes the tie and then
 * signs out of the provider.
 */
#include "player/account/PlayFabAuthManager.h"

#include "app/VorlanManager.h"
#include "player/account/PlayFabManager.h"

namespace vorlan {

void PlayFabAuthManager::Login(OnSuccess success, OnError error) {
    // Without a provider nothing happens, and neither callback is called.
    if (!provider) return;
    provider->GetToken([=, this](const std::string& token) { LoginWithToken(token, success, error); },
        [this] { PlayFabManager::SetMessage(std::string(EnumName(type)) + " refused the log-in", true); });
}

void PlayFabAuthManager::LoginWithToken(const std::string& token, OnSuccess success, OnError error) {
    auto onResult = [=, this](const accounts::LoginResult& result) {
        // The caller hears of the result before the backend takes the account over, so in
        // `success` the account isn't the new one yet through this call.
        if (success) success(result);
        PlayFabManager::Instance()->OnLoginSuccess(result, type, false);
        Link();
    };
    auto onError = [=, this](const accounts::Error& failure) {
        if (error) error(failure);
        OnLoginError(failure);
    };
    accounts::AccountsClient& client = PlayFabManager::Client();
    switch (type) {
        case PlayFabLoginTypes::Facebook:
            return client.Call(accounts::LoginWithFacebookRequest{.AccessToken = token}, onResult, onError);
        case PlayFabLoginTypes::Google:
            return client.Call(
                accounts::LoginWithGoogleAccountRequest{.TitleId = client.TitleId, .ServerAuthCode = token}, onResult,
                onError);
        // Steam comes here, as does any type that isn't named above.
        default:
            return client.Call(accounts::LoginWithSteamRequest{.SteamTicket = token}, onResult, onError);
    }
}

void PlayFabAuthManager::OnLoginError(const accounts::Error& error) {
    PlayFabManager& backend = *PlayFabManager::Instance();
    // An identity without an account is no failure here: the player enters his own account
    // anonymously, and Link runs once that has succeeded.
    if (error.Code == accounts::ErrorCode::AccountNotFound) {
        PlayFabManager::SetMessage("Account not found! Linking with the current account!", false);
        return backend.AnonymousLogin([this] { Link(); });
    }
    // Set by hand because a refused log-in brings no account information from which IsBanned could
    // tell it.
    if (error.Code == accounts::ErrorCode::AccountBanned) backend.Account.isBanned = true;
    PlayFabManager::SetMessage(error.GenerateErrorReport(), true);
    if (type != PlayFabLoginTypes::Steam) backend.ShowLinkErrorPanel();  // nobody has asked for that one
}

// The device is linked as well, so that the next start finds the way back by itself.
void PlayFabAuthManager::Link() {
    // The token of the log-in is spent, so linking asks for another. `provider` isn't checked, as
    // Link is reached through Login, which has done so. If the provider refuses this time, the
    // player stays logged in without the link and no message is shown.
    provider->GetToken(
        [this](const std::string& token) {
            auto onResult = [this](const accounts::EmptyResult&) {
                PlayFabManager& backend = *PlayFabManager::Instance();
                backend.LinkWithCustomId(true);
                const std::string email = provider->Email();
                // Sent without callbacks: the link stands whether or not the address is accepted.
                if (!email.empty()) backend.Client().Call(accounts::AddOrUpdateContactEmailRequest{email});
                backend.UpdateAccount();
            };
            auto onError = [this](const accounts::Error& error) {
                PlayFabManager::SetMessage(
                    "Error while linking the " + std::string(EnumName(type)) + " account, " + error.Message, true);
                // Other errors are an answer, so the link has failed and the panel is shown.
                // Unavailable leaves open whether the service has carried out the request, so this
                // goes on much as after a success.
                if (error.Code != accounts::ErrorCode::Unavailable)
                    return PlayFabManager::Instance()->ShowLinkErrorPanel();
                PlayFabManager& backend = *PlayFabManager::Instance();
                backend.LinkWithCustomId(true);  // whether it was done or not, he is in his account
                backend.UpdateAccount();         // which will say that
                VorlanManager::Instance()->ShowToast("messages.unreachable", true, {}, ToastLocation::Top);
            };
            accounts::AccountsClient& client = PlayFabManager::Client();
            switch (type) {
                case PlayFabLoginTypes::Facebook:
                    return client.Call(accounts::LinkFacebookAccountRequest{token}, onResult, onError);
                case PlayFabLoginTypes::Google:
                    return client.Call(accounts::LinkGoogleAccountRequest{token}, onResult, onError);
                default:
                    // ForceLink is set for Steam alone; the other two requests leave it at its
                    // default.
                    return client.Call(
                        accounts::LinkSteamAccountRequest{.SteamTicket = token, .ForceLink = true}, onResult, onError);
            }
        },
        [] {});
}

void PlayFabAuthManager::UnlinkAccount() {
    // The provider is signed out after the service has confirmed, so a failed request leaves its
    // session as it was. The provider is checked here because unlinking works without one.
    auto onResult = [this](const accounts::EmptyResult&) {
        PlayFabManager::Instance()->UpdateAccount();
        if (provider) provider->SignOut();
    };
    accounts::AccountsClient& client = PlayFabManager::Client();
    switch (type) {
        case PlayFabLoginTypes::Facebook:
            return client.Call(accounts::UnlinkFacebookAccountRequest{}, onResult);
        case PlayFabLoginTypes::Google:
            return client.Call(accounts::UnlinkGoogleAccountRequest{}, onResult);
        default:
            return client.Call(accounts::UnlinkSteamAccountRequest{}, onResult);
    }
}

}  // namespace vorlan
