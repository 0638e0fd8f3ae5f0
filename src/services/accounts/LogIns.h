#pragma once

#include "net/Limit.h"
#include "services/Clock.h"
#include "services/accounts/Database.h"
#include "services/accounts/Error.h"
#include "services/accounts/ServiceContent.h"

#include <functional>
#include <map>

namespace vorlan::accounts {

// A way into an account. What opens it by itself, such as a device's id, is kept hashed.
struct Identity {
    std::string Kind;
    std::string Subject;

    static Identity OfDevice(const std::string& kind, const std::string& id);
    static Identity OfUsername(const std::string& username);
    static Identity OfEmail(const std::string& email);
};

// Tells who stands behind a token of an outside provider; throws an Error when it is no good.
using IdentityVerifier = std::function<std::string(const std::string& token)>;

class LogIns {
public:
    // `verifiers` are those of "facebook", "google" and "steam" that there are.
    LogIns(Database& database, const ServiceContent& content, const Clock& clock,
        std::map<std::string, IdentityVerifier> verifiers, double newAccountsAtOnce);

    // None for an operation that is no log-in. `address` is where the call comes from.
    std::optional<LoginResult> LogIn(const std::string& operation, const std::string& body, const std::string& address);

    std::string PlayerOf(const std::string& ticket);  // throws an Error without a good one, or for a banned player

    std::string Find(const Identity& identity) const;  // the player whom it leads to; empty without one
    bool HasUsername(const std::string& player) const;
    // Whose name and password these are; throws an Error when they don't fit, or somebody guesses.
    std::string OwnerOf(const std::string& nameOrEmail, const std::string& password, const std::string& address);

    Identity Verify(const std::string& provider, const std::string& token) const;

    // An account that nobody logs into. Nothing happens when it is there already.
    void AddAccount(const std::string& playFabId);

private:
    LoginResult Enter(const Identity& identity, bool mayCreate, const std::string& address);
    LoginResult EnterWithPassword(const LoginWithPlayFabRequest& request, const std::string& address);
    bool Create(Sql& sql, const std::string& player);  // false when there is such an account
    void HandOutTicket(Sql& sql, LoginResult& result);

    Database& database;
    const ServiceContent& content;
    const Clock& clock;
    const std::map<std::string, IdentityVerifier> verifiers;
    Limit newAccounts, passwordFailures;
    Limit wrongPasswords;  // each counts once
};

}  // namespace vorlan::accounts
