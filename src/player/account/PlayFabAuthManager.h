#pragma once

#include "player/account/PlayFabAccount.h"
#include "services/accounts/AccountsClient.h"

#include <functional>
#include <memory>
#include <string>

namespace vorlan {

// Where a player is known by another service: its own library stands behind this, where the platform has one.
class IdentityProvider {
public:
    virtual ~IdentityProvider() = default;
    // Asks the player if it must. The token proves to the accounts' service who he is; each serves once.
    virtual void GetToken(std::function<void(const std::string& token)> onToken, std::function<void()> onRefusal) = 0;
    virtual std::string Email() const { return {}; }
    virtual void SignOut() {}
};

// A way into the account through Facebook, Google or Steam. It never makes an account: an identity without one is linked
// to the player's own.
class PlayFabAuthManager {
public:
    using OnSuccess = std::function<void(const accounts::LoginResult&)>;
    using OnError = std::function<void(const accounts::Error&)>;

    explicit PlayFabAuthManager(PlayFabLoginTypes type) : type(type) {}

    std::unique_ptr<IdentityProvider> provider;  // none hides its buttons

    void Login(OnSuccess success = {}, OnError error = {});  // a refusal by the provider calls neither
    void UnlinkAccount();

private:
    void LoginWithToken(const std::string& token, OnSuccess success, OnError error);
    void OnLoginError(const accounts::Error& error);
    void Link();

    PlayFabLoginTypes type;
};

}  // namespace vorlan
