#include "services/accounts/EmbeddedAccounts.h"

#include "base/Log.h"

namespace vorlan::accounts {

EmbeddedAccounts::EmbeddedAccounts(const AccountsSettings& settings, const Clock& clock)
    : worker([this, settings, &clock] { Run(settings, clock); }) {}

EmbeddedAccounts::~EmbeddedAccounts() {
    {
        std::lock_guard lock(mutex);
        isClosing = true;
    }
    callsCame.notify_one();
    worker.join();
}

void EmbeddedAccounts::Send(CallMessage call) {
    {
        std::lock_guard lock(mutex);
        calls.push_back(std::move(call));
    }
    callsCame.notify_one();
}

std::optional<AnswerMessage> EmbeddedAccounts::Receive() {
    std::lock_guard lock(mutex);
    if (answers.empty()) return std::nullopt;
    AnswerMessage answer = std::move(answers.front());
    answers.pop_front();
    return answer;
}

std::optional<CallMessage> EmbeddedAccounts::Next() {
    std::unique_lock lock(mutex);
    callsCame.wait(lock, [this] { return isClosing || !calls.empty(); });
    if (calls.empty()) return std::nullopt;
    CallMessage call = std::move(calls.front());
    calls.pop_front();
    return call;
}

static std::unique_ptr<Accounts> Open(const AccountsSettings& settings, const Clock& clock) try {
    auto accounts = std::make_unique<Accounts>(settings, clock);
    accounts->DoChores();
    return accounts;
} catch (const std::exception& error) {
    LogError("The accounts can't be opened: {0}", error.what());
    return nullptr;
}

void EmbeddedAccounts::Run(const AccountsSettings& settings, const Clock& clock) {
    std::unique_ptr<Accounts> accounts = Open(settings, clock);
    while (const auto call = Next()) {
        if (!accounts) accounts = Open(settings, clock);  // a full disk may have room by now
        AnswerMessage answer = accounts
                                   ? accounts->Handle(*call)
                                   : AnswerMessage{call->Number, {ErrorCode::General, "There are no accounts"}, {}};
        std::lock_guard lock(mutex);
        answers.push_back(std::move(answer));
    }
}

}  // namespace vorlan::accounts
