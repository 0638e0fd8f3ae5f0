#include "programs/fuzz/Readers.h"

#include "base/TemporaryFolder.h"
#include "services/accounts/Accounts.h"
#include "services/accounts/HttpAccounts.h"

#include <boost/json.hpp>

#include <algorithm>
#include <cstdlib>

namespace vorlan {

// A player asks the service for whatever he likes: a path, a line's end, and the request. His purse stays in order.
void CallAccounts(std::span<const uint8_t> bytes) {
    using namespace accounts;
    static const TemporaryFolder folder;
    static const Clock clock;
    static Accounts service({.Database = (folder.Path / "accounts.sqlite").string(),
                                .Content = VORLAN_CONTENT "/services",
                                .NewAccountsAtOnce = 1e9},
        clock);
    // Anew each time, since he may have unlinked his device, or logged in too often for his ticket.
    const std::string ticket(boost::json::parse(
        service.Handle({0, "LoginWithCustomID", "", "", R"({"CustomId":"a device","CreateAccount":true})"}).Body)
            .at("SessionTicket")
            .as_string());
    static uint64_t calls = 0;

    const auto end = std::ranges::find(bytes, uint8_t('\n'));
    const std::string path(bytes.begin(), end), body(end == bytes.end() ? end : end + 1, bytes.end());
    if (path.starts_with("LoginWithPlayFab") || path == "AddUsernamePassword") return;  // slow on purpose
    HttpRequest request{.Method = "POST", .Path = AccountsPath + path, .Body = body};
    request.Headers = {{"x-ticket", ticket}, {"x-request", std::to_string(++calls)}};
    AnswerCall(service, request);
    service.AnswerPasswordPage({.Method = path.empty() ? "POST" : "GET", .Path = "/password?" + path, .Body = body});
    const auto inventory = service.Handle({0, "GetUserInventory", ticket, "", "{}"});
    if (inventory.Error.Code != ErrorCode::None) std::abort();
    const boost::json::value held = boost::json::parse(inventory.Body);
    for (const auto& [code, amount] : held.at("VirtualCurrency").as_object())
        if (amount.as_int64() < 0) std::abort();
}

}  // namespace vorlan
