/*
 * Runs the accounts on a worker thread behind two queues. Send puts a call into one, the worker
 * takes it with Next, handles it and puts the answer into the other, and Receive fetches that
 * without waiting for one. A single mutex guards both queues and isClosing.
 */
#include "services/accounts/EmbeddedAccounts.h"

#include "base/Log.h"

#include <soci/sqlite3/soci-sqlite3.h>

#include <filesystem>

namespace vorlan::accounts {

// The thread has its own copy of the settings, but the clock is held by reference and must outlive
// this object.
EmbeddedAccounts::EmbeddedAccounts(const AccountsSettings& settings, const Clock& clock)
    : worker([this, settings, &clock] { Run(settings, clock); }) {}

EmbeddedAccounts::~EmbeddedAccounts() {
    {
        std::lock_guard lock(mutex);
        // Set under the lock, or the worker could miss it between its check and its wait.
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
    // Awake without a call means closing. Calls still queued are handed out first, so the
    // destructor waits for them.
    if (calls.empty()) return std::nullopt;
    CallMessage call = std::move(calls.front());
    calls.pop_front();
    return call;
}

// Nobody mends it for him who plays alone, and he could never earn anything again. So he begins anew, and what was there is
// kept beside it.
static void SetAsideIfBroken(const std::string& database, const std::exception& error) {
    const auto* failure = dynamic_cast<const soci::sqlite3_soci_error*>(&error);
    if (!failure || (failure->result() != SQLITE_CORRUPT && failure->result() != SQLITE_NOTADB)) return;
    std::error_code ignored;
    // The log moves along, or SQLite would find an old one beside the new file. If there is none,
    // the error is ignored.
    for (const char* part : {"", "-wal"})
        std::filesystem::rename(database + part, database + ".broken" + part, ignored);
}

// Gives null on failure. A broken file has been moved away by then, so the next attempt can begin
// with a new one.
static std::unique_ptr<Accounts> Open(const AccountsSettings& settings, const Clock& clock) try {
    auto accounts = std::make_unique<Accounts>(settings, clock);
    accounts->DoChores();
    return accounts;
} catch (const std::exception& error) {
    LogError("The accounts can't be opened: {0}", error.what());
    SetAsideIfBroken(settings.Database, error);
    return nullptr;
}

void EmbeddedAccounts::Run(const AccountsSettings& settings, const Clock& clock) {
    std::unique_ptr<Accounts> accounts = Open(settings, clock);
    while (const auto call = Next()) {
        if (!accounts) accounts = Open(settings, clock);  // a full disk may have room by now
        AnswerMessage answer = accounts
                                   ? accounts->Handle(*call)
                                   : AnswerMessage{call->Number, {ErrorCode::General, "There are no accounts"}, {}};
        // Locked only after Handle, so that a slow call doesn't hold up Send and Receive.
        std::lock_guard lock(mutex);
        answers.push_back(std::move(answer));
    }
}

}  // namespace vorlan::accounts
