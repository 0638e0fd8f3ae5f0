#pragma once

#include "services/accounts/Accounts.h"
#include "services/accounts/AccountsClient.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

namespace vorlan::accounts {

// The whole service over a database of its own, and players who call it.
class AccountsFixture : public testing::Test {
public:
    struct Player {
        Accounts* Service;
        std::string Id, Ticket;

        // The result, or the error is thrown.
        template <class Request>
        typename Request::Call::Result Call(
            const Request& request, std::string requestId = AccountsClient::NewRequestId()) {
            const AnswerMessage answer = Service->Handle(
                {0, Request::Call::Name, Ticket, std::move(requestId), boost::json::serialize(WriteJson(request))});
            if (answer.Error.Code != ErrorCode::None) throw answer.Error;
            typename Request::Call::Result result;
            ReadJson(JsonPlace(ParseJson("answer", answer.Body)), result);
            return result;
        }

        template <class Result, class Request>
        Result Function(
            const char* name, const Request& request, std::string requestId = AccountsClient::NewRequestId()) {
            const auto answer = Call(
                ExecuteCloudScriptRequest{.FunctionName = name, .FunctionParameter = WriteJson(request)}, requestId);
            if (answer.Error) throw Error{ErrorCode::CloudScriptAPIRequestError, answer.Error->Message};
            Result result;
            ReadJson(JsonPlace(JsonDocument{name, {}, answer.FunctionResult}), result);
            return result;
        }

        int32_t Balance(const char* code) { return Call(GetUserInventoryRequest()).VirtualCurrency.at(code); }
        int32_t Amount(const std::string& item) {
            int32_t amount = 0;
            for (const ItemInstance& instance : Call(GetUserInventoryRequest()).Inventory)
                if (instance.ItemId == item) amount += instance.RemainingUses.value_or(1);
            return amount;
        }
        ErrorCode ErrorOf(const auto& request) {
            try {
                Call(request);
                return ErrorCode::None;
            } catch (const Error& error) { return error.Code; }
        }
    };

    ~AccountsFixture() override {
        accounts.reset();
        std::filesystem::remove_all(folder);
    }

    Player LogIn(const std::string& device, const std::string& address = "") {
        const auto answer =
            accounts->Handle({0, "LoginWithCustomID", "", "",
                                 boost::json::serialize(WriteJson(LoginWithCustomIDRequest{"device " + device, true}))},
                address);
        if (answer.Error.Code != ErrorCode::None) throw answer.Error;
        LoginResult result;
        ReadJson(JsonPlace(ParseJson("answer", answer.Body)), result);
        return {accounts.get(), result.PlayFabId, result.SessionTicket};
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
