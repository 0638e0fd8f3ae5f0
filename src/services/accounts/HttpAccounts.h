#pragma once

#include "net/HttpServer.h"
#include "net/WebRequest.h"
#include "services/accounts/AccountsTransport.h"

#include <vector>

namespace vorlan::accounts {

class Accounts;

// The way to the accounts of a server, whose address is as that prints it. A crowd comes `from` many addresses.
class HttpAccounts : public AccountsTransport {
public:
    explicit HttpAccounts(std::string address, std::string from = {})
        : address(std::move(address)), from(std::move(from)) {}

    void Send(CallMessage call) override;
    std::optional<AnswerMessage> Receive() override;

private:
    struct Running {
        uint64_t Number;
        WebRequest Request;
    };
    const std::string address, from;
    std::vector<Running> running;
};

// The server's end of it. Each operation has a path of its own.
inline constexpr const char* AccountsPath = "/accounts/";
HttpAnswer AnswerCall(Accounts& accounts, const HttpRequest& request);

}  // namespace vorlan::accounts
