#pragma once

#include "base/JsonText.h"
#include "services/accounts/AccountsTransport.h"
#include "services/accounts/KeptChanges.h"
#include "services/accounts/Records.h"

#include <chrono>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace vorlan::accounts {

// How a change goes out. Whoever wants to repeat a failed one in a later call gives it an id and calls again under that:
// then it counts once. One that mustn't be lost is kept instead: it never fails for want of an answer, but waits for the
// service, in later runs of the game too, where nobody hears of it any more.
struct Delivery {
    Delivery(std::string requestId = {}) : RequestId(std::move(requestId)) {}
    static Delivery Kept(std::string requestId = {}) {
        Delivery delivery(std::move(requestId));
        delivery.IsKept = delivery.IsStored = true;
        return delivery;
    }
    // In this run alone, for what holds a secret: nothing of it is written down.
    static Delivery KeptInMemory() {
        Delivery delivery;
        delivery.IsKept = true;
        return delivery;
    }

    std::string RequestId;
    bool IsKept = false, IsStored = false;
};

// The game's line to its accounts. Every call is answered exactly once, from `Update`, in the order in which the answers
// came. Calls that change something go out one after another, and are sent again under the same id until they are
// answered; so do reports, in a queue of their own. What a read says of the player is never older than the last change.
// Once one has failed for want of an answer, whatever waits behind it fails as well.
class AccountsClient {
public:
    using TimePoint = std::chrono::steady_clock::time_point;

    AccountsClient(
        std::unique_ptr<AccountsTransport> transport, std::string titleId, std::string deviceUniqueIdentifier);

    template <class Request>
    using Result = typename Request::Call::Result;

    // Of requests with a function `Follow` only the last one waits: it says what the earlier ones did.
    template <class Request>
    void Call(Request request, std::function<void(const Result<Request>&)> onResult = {},
        std::function<void(const Error&)> onError = {}, Delivery delivery = {}) {
        if constexpr (requires { request.Follow(request); }) {
            Request earlier;
            const auto unsent = delivery.IsStored ? TakeUnsent(Request::Call::Name) : std::nullopt;
            if (unsent && ReadText(unsent->Body, earlier).Code == ErrorCode::None) request.Follow(earlier);
        }
        auto answered = [onResult = std::move(onResult), onError](const std::string& body) {
            Result<Request> result;
            const Error error = ReadText(body, result);
            if (error.Code == ErrorCode::None && onResult) onResult(result);
            if (error.Code != ErrorCode::None && onError) onError(error);
        };
        Add(Request::Call::Name, Request::Call::Kind, WriteJson(request), std::move(answered), std::move(onError),
            std::move(delivery));
    }

    static std::string NewRequestId();

    // Changes that wait for the service outlive this client.
    void OpenKeptChanges(std::string lastPlayer, std::vector<KeptChange> stored, KeptChanges::Store store) {
        kept.Open(std::move(lastPlayer), std::move(stored), std::move(store));
    }
    bool IsSilent() const { return isSilent; }  // nothing that belongs to a player can be asked or changed now

    bool IsClientLoggedIn() const { return !credentials.Ticket.empty(); }
    std::function<void()> OnSessionEnded;  // by the service, and this device's id leads to somebody else, or to nobody
    const std::string& PlayFabId() const { return credentials.PlayFabId; }  // of who is logged in
    void ForgetAllCredentials() {
        credentials = {};
        kept.BeginPlayer({});
    }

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
        bool IsKept = false;
        bool RenewsSession = false;
        bool WaitsForLogIn = false;
        bool IsPostponed = false;  // the service can't do it yet, and others needn't wait for that
        int Tries = 0;
        int ChangesBefore = 0;         // how many had been asked for when this one was sent
        TimePoint FirstSent{}, Due{};  // when to send it, or to send it again
    };

    template <class Record>
    static Error ReadText(const std::string& body, Record& result) {
        try {
            result = ParseRecord<Record>("answer", body);
            return {};
        } catch (const JsonError& error) { return {ErrorCode::General, error.what()}; }
    }

    void Add(const char* operation, CallKind kind, const boost::json::value& request,
        std::function<void(const std::string&)> onAnswer, std::function<void(const Error&)> onError, Delivery delivery);
    std::optional<KeptChange> TakeUnsent(const char* operation);
    void SendKeptChanges();
    void Take(const AnswerMessage& answer, TimePoint now);
    void Finish(uint64_t number, const AnswerMessage& answer);
    const PendingCall* FirstOf(CallKind kind) const;
    bool HasTurn(const PendingCall& call) const;
    bool IsHopeless(const PendingCall& call, TimePoint now) const;
    bool HearsNothing(TimePoint now) const;
    void GiveUp(const PendingCall& call);
    void Send(PendingCall& call, TimePoint now);
    void UseNewTicket(PendingCall& call);
    void RenewSession();
    void FinishRenewal(const std::string& refusedTicket, const LoginResult& result, const Error& error);

    std::unique_ptr<AccountsTransport> transport;
    Credentials credentials;
    CallMessage deviceLogIn;  // how this device last got in
    bool isRenewing = false;
    std::deque<PendingCall> calls;       // in the order of asking
    std::deque<AnswerMessage> failures;  // of calls that can't go out
    KeptChanges kept;
    uint64_t lastNumber = 0;
    int changes = 0;  // that were asked for, or taken up again
    TimePoint lastAnswer{};
    bool hadLine = true, isSilent = false;
};

}  // namespace vorlan::accounts
