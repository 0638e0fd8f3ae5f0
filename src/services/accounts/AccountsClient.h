#pragma once

#include "base/JsonText.h"
#include "services/accounts/AccountsTransport.h"
#include "services/accounts/Records.h"

#include <chrono>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace vorlan::accounts {

// The game's line to its accounts. Every call is answered exactly once, from `Update`, in the order in which the answers
// came. Calls that change something go out one after another, and are sent again under the same id until they are
// answered; what a read says of the player is never older than the last of them.
class AccountsClient {
public:
    using TimePoint = std::chrono::steady_clock::time_point;

    AccountsClient(
        std::unique_ptr<AccountsTransport> transport, std::string titleId, std::string deviceUniqueIdentifier);

    template <class Request>
    using Result = typename Request::Call::Result;

    // Whoever wants to repeat a failed change in a later run of the game gives it an id, keeps that, and calls again
    // under it: then it counts once.
    template <class Request>
    void Call(const Request& request, std::function<void(const Result<Request>&)> onResult = {},
        std::function<void(const Error&)> onError = {}, std::string requestId = {}) {
        auto answered = [onResult = std::move(onResult), onError](const std::string& body) {
            Result<Request> result;
            const Error error = ReadAnswer(body, result);
            if (error.Code == ErrorCode::None && onResult) onResult(result);
            if (error.Code != ErrorCode::None && onError) onError(error);
        };
        Add(Request::Call::Name, Request::Call::Kind, WriteJson(request), std::move(answered), std::move(onError),
            std::move(requestId));
    }

    static std::string NewRequestId();

    bool IsClientLoggedIn() const { return !credentials.Ticket.empty(); }
    std::function<void()> OnSessionEnded;  // by the service, and this device's id leads to somebody else, or to nobody
    const std::string& PlayFabId() const { return credentials.PlayFabId; }  // of who is logged in
    void ForgetAllCredentials() { credentials = {}; }

    const std::string TitleId;
    const std::string DeviceUniqueIdentifier;  // opens this device's account, so it is a secret

    // Once a frame. While it is known that there is no line, calls aren't repeated for long.
    void Update(TimePoint now = std::chrono::steady_clock::now(), bool hasLine = true);

private:
    struct Credentials {
        std::string PlayFabId, Ticket;
    };
    struct PendingCall {
        CallMessage Message;
        CallKind Kind{};
        std::string Player;  // who was logged in when it was asked for
        std::function<void(const std::string&)> OnAnswer;
        std::function<void(const Error&)> OnError;
        bool RenewsSession = false;
        bool WaitsForLogIn = false;
        int Tries = 0;
        int ChangesBefore = 0;         // how many had begun when this one was sent
        TimePoint FirstSent{}, Due{};  // when to send it, or to send it again
    };

    template <class Record>
    static Error ReadAnswer(const std::string& body, Record& result) {
        try {
            result = ParseRecord<Record>("answer", body);
            return {};
        } catch (const JsonError& error) { return {ErrorCode::General, error.what()}; }
    }

    void Add(const char* operation, CallKind kind, const boost::json::value& request,
        std::function<void(const std::string&)> onAnswer, std::function<void(const Error&)> onError,
        std::string requestId);
    void Take(const AnswerMessage& answer, TimePoint now);
    void Finish(uint64_t number, const AnswerMessage& answer);
    static bool IsHopeless(const PendingCall& call, TimePoint now, bool hasLine);
    void GiveUp(const PendingCall& hopeless);
    bool MaySend(const PendingCall& call) const;
    void Send(PendingCall& call, TimePoint now);
    void UseNewTicket(PendingCall& call);
    void RenewSession();
    void FinishRenewal(const std::string& refusedTicket, const LoginResult& result, const Error& error);

    std::unique_ptr<AccountsTransport> transport;
    Credentials credentials;
    CallMessage deviceLogIn;  // how this device last got in
    bool isRenewing = false;
    std::deque<PendingCall> calls;        // in the order of asking
    std::vector<AnswerMessage> failures;  // of calls that can't go out
    uint64_t lastNumber = 0;
    int changesBegun = 0;
};

}  // namespace vorlan::accounts
