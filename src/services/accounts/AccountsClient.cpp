/*
 * Queues requests and carries them, frame by frame, to an answer or a failure. `Add` only queues;
 * `Update` takes in what the transport received, then reports failures, and last sends what has
 * its turn and is due. An answer goes through `Take`, which repeats the call, lets it wait for a
 * new ticket or ends it in `Finish`, where the callbacks run. Kept changes lie in `kept` too, from
 * which a log-in queues them again. Queue, credentials and counters have no lock, so all calls
 * must come from one thread.
 */
#include "services/accounts/AccountsClient.h"

#include <sodium.h>

#include <algorithm>

namespace vorlan::accounts {
namespace {

using namespace std::chrono_literals;

// Without any answer a call goes out at 0, 10 and 20 seconds and is given up at 30: a change
// because `ChangeTime` is over, a read because its three tries are used up.
constexpr auto TryTime = 10s, ChangeTime = 30s, TimeWithoutLine = 3s, ShortPause = 1s, LongPause = 5s;
constexpr int ReadTries = 3;

}  // namespace

static bool IsDeviceLogIn(std::string_view operation) {
    return operation == LoginWithCustomIDRequest::Call::Name ||
           operation == LoginWithAndroidDeviceIDRequest::Call::Name ||
           operation == LoginWithIOSDeviceIDRequest::Call::Name;
}

AccountsClient::AccountsClient(
    std::unique_ptr<AccountsTransport> transport, std::string titleId, std::string deviceUniqueIdentifier)
    : TitleId(std::move(titleId)),
      DeviceUniqueIdentifier(std::move(deviceUniqueIdentifier)),
      transport(std::move(transport)) {}

std::string AccountsClient::NewRequestId() {
    uint8_t bytes[16];
    char text[2 * sizeof bytes + 1];
    randombytes_buf(bytes, sizeof bytes);
    return sodium_bin2hex(text, sizeof text, bytes, sizeof bytes);
}

void AccountsClient::Add(const char* operation, CallKind kind, const boost::json::value& request,
    std::function<void(const std::string&)> onAnswer, std::function<void(const Error&)> onError, Delivery delivery) {
    // What a script call does depends on the function it names, so the kind is settled before the
    // id and the change counter are derived from it.
    if (operation == std::string_view(ExecuteCloudScriptRequest::Call::Name))
        kind = KindOfFunction(request.at("FunctionName").as_string());
    if (HappensOnce(kind) && delivery.RequestId.empty()) delivery.RequestId = NewRequestId();
    std::string body = boost::json::serialize(request);
    if (delivery.IsStored) {
        kept.Add(delivery.RequestId, operation, body);
        if (!IsClientLoggedIn()) return;  // it goes out with the next log-in
    }
    // Counted when asked for, not when sent: a read that is already on its way then counts as
    // outdated in `Take`.
    changes += kind == CallKind::Change;
    calls.push_back({.Message = {.Number = ++lastNumber,
                         .Operation = operation,
                         .Ticket = kind == CallKind::LogIn ? "" : credentials.Ticket,
                         .RequestId = std::move(delivery.RequestId),
                         .Body = std::move(body)},
        .Kind = kind,
        .Player = credentials.PlayFabId,
        .OnAnswer = std::move(onAnswer),
        .OnError = std::move(onError),
        .IsKept = delivery.IsKept});
}

// `Call` merges the change taken here into a newer request. Its queued copy has to go as well, or
// both would be sent.
std::optional<KeptChange> AccountsClient::TakeUnsent(const char* operation) {
    auto change = kept.TakeUnsent(operation);
    if (change)
        std::erase_if(calls, [&](const PendingCall& call) { return call.Message.RequestId == change->RequestId; });
    return change;
}

static CallKind KindOfKept(std::string_view operation) {
    return operation == WritePlayerEventRequest::Call::Name ? CallKind::Report : CallKind::Change;
}

// Those of the player who has come, unless they are on their way.
void AccountsClient::SendKeptChanges() {
    for (const KeptChange& change : kept.OfPlayer()) {
        // Logging in again as the same player finds calls still queued; a second entry under the
        // same id would send the change twice.
        if (std::ranges::count(calls, change.RequestId, [](const auto& call) { return call.Message.RequestId; }))
            continue;
        const CallKind kind = KindOfKept(change.Operation);
        changes += kind == CallKind::Change;
        // The empty function is needed, because `Finish` calls `OnAnswer` unchecked, while it does
        // check `OnError`.
        calls.push_back({.Message = {++lastNumber, change.Operation, credentials.Ticket, change.RequestId, change.Body},
            .Kind = kind,
            .Player = credentials.PlayFabId,
            .OnAnswer = [](const std::string&) {},
            .IsKept = true});
    }
}

void AccountsClient::Update(TimePoint now, bool hasLine) {
    // A callback may ask for more: what it asks for is sent below, and answered in a later frame. If one throws, the others
    // are called in the next.
    while (auto answer = transport->Receive()) Take(*answer, now);
    while (!failures.empty()) {
        // Taken off the queue before its callback runs, so one that throws isn't called again in
        // the next frame.
        const AnswerMessage failure = std::move(failures.front());
        failures.pop_front();
        Finish(failure.Number, failure);
    }

    // True only in the frame in which the line returns. Kept calls then go out at once instead of
    // sitting out their pause.
    const bool isBack = !std::exchange(hadLine, hasLine) && hasLine;
    isSilent = HearsNothing(now);
    for (PendingCall& call : calls) {
        if (call.WaitsForLogIn) continue;
        const bool hasTurn = HasTurn(call);
        // Whatever has its turn is judged by its own tries and times; whatever waits behind others
        // fails only with the silence of the first change, unless it is kept.
        if (hasTurn ? IsHopeless(call, now) : isSilent && !call.IsKept) GiveUp(call);
        else if (hasTurn && (now >= call.Due || (isBack && call.IsKept))) Send(call, now);
    }
}

const AccountsClient::PendingCall* AccountsClient::FirstOf(CallKind kind) const {
    const auto first =
        std::ranges::find_if(calls, [kind](const PendingCall& call) { return call.Kind == kind && !call.IsPostponed; });
    return first == calls.end() ? nullptr : &*first;
}

bool AccountsClient::HasTurn(const PendingCall& call) const {
    if (call.Kind == CallKind::Read) return true;
    // Reads of the player's own data wait for any change that isn't postponed, even one asked for
    // later. The other kinds wait for the first of their own kind, and a postponed call gets its
    // turn when no other is left.
    const PendingCall* first = FirstOf(call.Kind == CallKind::ReadOwn ? CallKind::Change : call.Kind);
    return !first || first == &call;
}

bool AccountsClient::IsHopeless(const PendingCall& call, TimePoint now) const {
    if (call.Tries == 0 || call.IsKept) return false;
    if (!hadLine && now >= call.FirstSent + TimeWithoutLine) return true;
    if (now < call.Due) return false;
    return HappensOnce(call.Kind) ? now >= call.FirstSent + ChangeTime : call.Tries >= ReadTries;
}

// What waits for a change would only wait as long again.
bool AccountsClient::HearsNothing(TimePoint now) const {
    const PendingCall* change = FirstOf(CallKind::Change);
    // Counts from the later of the two times, since an answer to any other call shows that the
    // service is there.
    return change && change->Tries > 0 &&
           now >= std::max(change->FirstSent, lastAnswer) + (hadLine ? ChangeTime : TimeWithoutLine);
}

// Only noted here, because `Update` is walking through `calls` and `Finish` erases from it.
void AccountsClient::GiveUp(const PendingCall& call) {
    failures.push_back({call.Message.Number, {ErrorCode::Unavailable, "The service doesn't answer"}, {}});
}

void AccountsClient::Send(PendingCall& call, TimePoint now) {
    if (call.Tries++ == 0) call.FirstSent = now;
    if (call.IsKept) kept.MarkSent(call.Message.RequestId);
    // A postponed change that is taken up again counts as a new one, so reads sent while it rested
    // are repeated.
    changes += std::exchange(call.IsPostponed, false);
    call.ChangesBefore = changes;
    call.Due = now + (isSilent ? LongPause : TryTime);
    transport->Send(call.Message);
}

void AccountsClient::Take(const AnswerMessage& answer, TimePoint now) {
    const auto call = std::ranges::find(calls, answer.Number, [](const auto& each) { return each.Message.Number; });
    if (call == calls.end()) return;  // the answer to an earlier try came already
    if (answer.Error.Code != ErrorCode::Unavailable) lastAnswer = now;
    if (answer.Error.Code == ErrorCode::Unavailable || answer.Error.Code == ErrorCode::TooManyCalls) {
        // What happens once waits longer after each try, 1, 2, 3, 4 and then 5 seconds; a read
        // waits one second, as it has only three tries.
        const int patience = HappensOnce(call->Kind) ? call->Tries : 1;
        call->Due = now + std::min<std::chrono::seconds>(patience * ShortPause, LongPause);
        call->IsPostponed = call->IsKept && answer.Error.Code == ErrorCode::TooManyCalls &&
                            call->Message.Operation == ExecuteCloudScriptRequest::Call::Name;
    } else if (answer.Error.Code == ErrorCode::NotLoggedIn && !call->Message.Ticket.empty()) {
        if (call->Player != credentials.PlayFabId) return Finish(answer.Number, answer);  // somebody else is here now
        if (call->Message.Ticket != credentials.Ticket) return UseNewTicket(*call);
        // Must be set before `RenewSession`, which may finish at once and then looks only at
        // waiting calls. It may also add to `calls`, so the iterator is of no use afterwards.
        call->WaitsForLogIn = true;
        RenewSession();
    } else if (call->Kind == CallKind::ReadOwn && call->ChangesBefore != changes) {
        // Under a new number, late copies of the old answer find no call. With no tries counted,
        // its patience starts afresh.
        call->Message.Number = ++lastNumber;  // it tells how things stood before that change
        call->Tries = 0;
        call->Due = now;
    } else {
        Finish(answer.Number, answer);
    }
}

void AccountsClient::Finish(uint64_t number, const AnswerMessage& answer) {
    const auto found = std::ranges::find(calls, number, [](const auto& each) { return each.Message.Number; });
    if (found == calls.end()) return;
    // Moved out and erased first: the callback may queue more calls, or throw.
    const PendingCall call = std::move(*found);
    calls.erase(found);
    // A refusal is an answer too, so a refused change is forgotten. Without a verdict from the
    // service it stays stored.
    const bool isAnswered = answer.Error.Code != ErrorCode::Unavailable && answer.Error.Code != ErrorCode::NotLoggedIn;
    if (call.IsKept && isAnswered) kept.Forget(call.Message.RequestId);
    if (answer.Error.Code != ErrorCode::None) {
        if (call.OnError) call.OnError(answer.Error);
        return;
    }
    if (call.Kind == CallKind::LogIn && !call.RenewsSession) {
        LoginResult result;
        if (ReadText(answer.Body, result).Code == ErrorCode::None) {
            credentials = {result.PlayFabId, result.SessionTicket};
            if (IsDeviceLogIn(call.Message.Operation)) deviceLogIn = call.Message;
            kept.BeginPlayer(credentials.PlayFabId);
            // Before `OnAnswer` below, so that what the callback reads of the player already waits
            // for these changes.
            SendKeptChanges();
        }
    }
    call.OnAnswer(answer.Body);
}

// Tickets run out. The device still knows the way in; whether it leads to the same player, the answer tells.
void AccountsClient::RenewSession() {
    // Several calls may be refused with the same ticket; one renewal serves them all.
    if (std::exchange(isRenewing, true)) return;
    const std::string ticket = credentials.Ticket;
    if (deviceLogIn.Operation.empty())
        return FinishRenewal(ticket, {}, {ErrorCode::NotLoggedIn, "The session is over"});
    auto request = boost::json::parse(deviceLogIn.Body);
    // A renewal may only find an account again; a fresh one would belong to another player.
    request.at("CreateAccount") = false;
    Add(
        deviceLogIn.Operation.c_str(), CallKind::LogIn, request,
        [this, ticket](const std::string& body) {
            LoginResult result;
            const Error error = ReadText(body, result);
            FinishRenewal(ticket, result, error);
        },
        [this, ticket](const Error& error) { FinishRenewal(ticket, {}, error); }, {});
    // Relies on `Add` having put the call last, which holds as this delivery isn't stored.
    calls.back().RenewsSession = true;
}

void AccountsClient::FinishRenewal(const std::string& refusedTicket, const LoginResult& result, const Error& error) {
    isRenewing = false;
    const bool isStillHere = credentials.Ticket == refusedTicket;  // nobody has logged in meanwhile
    // Also true after a success. If that led to another player, the credentials are dropped below.
    const bool isOver = error.Code != ErrorCode::Unavailable && error.Code != ErrorCode::TooManyCalls;
    if (isStillHere && result.PlayFabId == credentials.PlayFabId) credentials.Ticket = result.SessionTicket;
    else if (isStillHere && isOver) credentials = {};

    for (PendingCall& call : calls) {
        if (!call.WaitsForLogIn) continue;
        if (call.Player == credentials.PlayFabId && credentials.Ticket != refusedTicket) {
            UseNewTicket(call);
        } else if (call.IsKept && !isOver) {
            call.WaitsForLogIn = false;  // it is refused once more, and asks for the log-in again
        } else {
            const Error refusal{ErrorCode::NotLoggedIn, "The session is over"};
            failures.push_back({call.Message.Number, isOver ? refusal : error, {}});
        }
    }
    if (!IsClientLoggedIn() && OnSessionEnded) OnSessionEnded();
}

// The empty time makes the call due at once. Number, request id and tries stay, so it remains the
// same call.
void AccountsClient::UseNewTicket(PendingCall& call) {
    call.WaitsForLogIn = false;
    call.Message.Ticket = credentials.Ticket;
    call.Due = {};
}

}  // namespace vorlan::accounts
