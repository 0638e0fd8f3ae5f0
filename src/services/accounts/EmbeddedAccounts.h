#pragma once

#include "services/accounts/Accounts.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace vorlan::accounts {

// The accounts service inside the game, on a thread of its own: for whoever plays without a server. Calls may come
// while it still opens its database.
class EmbeddedAccounts : public AccountsTransport {
public:
    EmbeddedAccounts(const AccountsSettings& settings, const Clock& clock);
    ~EmbeddedAccounts() override;  // finishes what was asked

    void Send(CallMessage call) override;
    std::optional<AnswerMessage> Receive() override;

private:
    void Run(const AccountsSettings& settings, const Clock& clock);
    std::optional<CallMessage> Next();

    std::mutex mutex;
    std::condition_variable callsCame;
    std::deque<CallMessage> calls;
    std::deque<AnswerMessage> answers;
    bool isClosing = false;
    std::thread worker;
};

}  // namespace vorlan::accounts
