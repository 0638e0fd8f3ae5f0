#pragma once

#include "services/accounts/ServicePlayer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

namespace vorlan::accounts {

// The whole service over a database of its own, and players who call it.
class AccountsFixture : public testing::Test {
public:
    using Player = ServicePlayer;

    ~AccountsFixture() override {
        accounts.reset();
        std::filesystem::remove_all(folder);
    }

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

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("accounts " + AccountsClient::NewRequestId());
    Clock clock;
    AccountsSettings settings{.Database = (folder / "accounts.sqlite").string(),
        .Content = VORLAN_CONTENT "/services",
        .NewAccountsAtOnce = 1000};
    std::unique_ptr<Accounts> accounts = [this] {
        std::filesystem::create_directories(folder);
        return std::make_unique<Accounts>(settings, clock);
    }();
};

}  // namespace vorlan::accounts
