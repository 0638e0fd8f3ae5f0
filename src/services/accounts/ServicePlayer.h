/*
 * Talks to an Accounts object by plain calls, turning typed requests into JSON messages and the
 * answers back into typed results. LogIn comes first, since it yields the ticket that later calls
 * send along. Those all go through Call, which throws the service's error, so the helpers need no
 * error handling of their own.
 */
#pragma once

#include "services/accounts/Accounts.h"
#include "services/accounts/AccountsClient.h"

#include <filesystem>
#include <string>

namespace vorlan::accounts {

// All that the service reads, for whoever wants to change some of it.
inline void CopyServiceContent(const std::filesystem::path& from, const std::filesystem::path& to) {
    std::filesystem::create_directories(to / "characters");
    // Copies the files that lie directly in the folder, not its subfolders. Files that exist at
    // the target already make it throw.
    std::filesystem::copy(from / "services", to / "services");
    std::filesystem::copy(from / "characters/talents.asset.json", to / "characters/talents.asset.json");
}

// Somebody who calls the service without a game and hears its answers at once, for tests and tools.
struct ServicePlayer {
    // Not owned. A player is of no use once this object is gone, so whoever restarts the service
    // has to log in again.
    Accounts* Service;
    std::string Id, Ticket;

    static ServicePlayer LogIn(Accounts& service, const std::string& device, const std::string& address = "") {
        const std::string body = ToJsonText(LoginWithCustomIDRequest{device, true});
        // Ticket and request id are empty, for there is no session yet.
        const auto answer = service.Handle({0, "LoginWithCustomID", "", "", body}, address);
        if (answer.Error.Code != ErrorCode::None) throw answer.Error;
        const auto result = ParseRecord<LoginResult>("answer", answer.Body);
        return {&service, result.PlayFabId, result.SessionTicket};
    }

    // The result, or the error is thrown.
    template <class Request>
    typename Request::Call::Result Call(
        const Request& request, std::string requestId = AccountsClient::NewRequestId()) {
        // By default each call gets a new request id. Whoever passes the same one twice plays a
        // game that repeats a request because its answer was lost.
        const AnswerMessage answer =
            Service->Handle({0, Request::Call::Name, Ticket, std::move(requestId), ToJsonText(request)});
        if (answer.Error.Code != ErrorCode::None) throw answer.Error;
        return ParseRecord<typename Request::Call::Result>("answer", answer.Body);
    }

    template <class Result, class Request>
    Result Function(const char* name, const Request& request, std::string requestId = AccountsClient::NewRequestId()) {
        const auto answer =
            Call(ExecuteCloudScriptRequest{.FunctionName = name, .FunctionParameter = WriteJson(request)}, requestId);
        // A function can fail although the call around it succeeded. That error is thrown too, so
        // that callers meet both kinds in the same way.
        if (answer.Error) throw Error{ErrorCode::CloudScriptAPIRequestError, answer.Error->Message};
        Result result;
        ReadJson(JsonPlace(JsonDocument{name, {}, answer.FunctionResult}), result);
        return result;
    }

    // Throws for a currency that the answer doesn't list, rather than taking it for zero.
    int32_t Balance(const char* code) { return Call(GetUserInventoryRequest()).VirtualCurrency.at(code); }
    // Adds up all instances of the item; one without RemainingUses counts as 1, so instances with
    // 3 uses and with none given make 4.
    int32_t Amount(const std::string& item) {
        int32_t amount = 0;
        for (const ItemInstance& instance : Call(GetUserInventoryRequest()).Inventory)
            if (instance.ItemId == item) amount += instance.RemainingUses.value_or(1);
        return amount;
    }
    // Turns only an Error into its code; exceptions of other types still reach the test.
    ErrorCode ErrorOf(const auto& request) {
        try {
            Call(request);
            return ErrorCode::None;
        } catch (const Error& error) { return error.Code; }
    }
};

}  // namespace vorlan::accounts
