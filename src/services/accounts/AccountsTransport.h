#pragma once

#include "services/accounts/Error.h"

#include <cstdint>
#include <optional>
#include <string>

namespace vorlan::accounts {

struct CallMessage {
    uint64_t Number = 0;  // the answer carries the same
    std::string Operation;
    std::string Ticket;     // a secret; empty before logging in
    std::string RequestId;  // calls that change something are done once for each
    std::string Body;       // the request as JSON
};

struct AnswerMessage {
    uint64_t Number = 0;
    accounts::Error Error;
    std::string Body;  // the result as JSON, unless there is an error
};

// The way to the service and back. Nothing in it waits.
class AccountsTransport {
public:
    virtual ~AccountsTransport() = default;
    virtual void Send(CallMessage call) = 0;
    virtual std::optional<AnswerMessage> Receive() = 0;  // in the order in which they came
};

}  // namespace vorlan::accounts
