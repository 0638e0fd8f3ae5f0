#pragma once

#include "base/TemporaryFolder.h"
#include "services/accounts/ServicePlayer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

namespace vorlan::accounts {

// The whole service over a database of its own, and players who call it.
class AccountsFixture : public testing::Test {
public:
    using Player = ServicePlayer;

    Player LogIn(const std::string& device, const std::string& address = "") {
        return Player::LogIn(*accounts, "device " + device, address);
    }

    // What an operator does by hand, and what goes wrong.
    void ChangeDatabase(const std::string& statement) const {
        Database(settings.Database).Write([&](Sql& sql) {
            sql.Run(statement);
            return true;
        });
    }

    void Restart() {
        accounts.reset();
        accounts = std::make_unique<Accounts>(settings, clock);
    }

    const TemporaryFolder temporary;
    const std::filesystem::path& folder = temporary.Path;
    Clock clock;
    AccountsSettings settings{.Database = (folder / "accounts.sqlite").string(),
        .Content = VORLAN_CONTENT "/services",
        .NewAccountsAtOnce = 1000};
    std::unique_ptr<Accounts> accounts = std::make_unique<Accounts>(settings, clock);
};

}  // namespace vorlan::accounts
