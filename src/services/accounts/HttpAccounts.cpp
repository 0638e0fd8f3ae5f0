#include "services/accounts/HttpAccounts.h"

#include "base/JsonText.h"
#include "services/accounts/Accounts.h"

#include <algorithm>
#include <string_view>

namespace vorlan::accounts {

static constexpr const char *TicketHeader = "x-ticket", *RequestHeader = "x-request";

namespace {

struct ErrorRecord {
    int32_t Code = 0;
    std::string Message;
};
VORLAN_DESCRIBE(ErrorRecord, (), (Code, Message))

}  // namespace

static int StatusOf(ErrorCode code) {
    switch (code) {
        case ErrorCode::None:
            return 200;
        case ErrorCode::NotLoggedIn:
            return 401;
        case ErrorCode::TooManyCalls:
        case ErrorCode::TooManyNewAccounts:  // which older games don't know
            return 429;
        case ErrorCode::Unavailable:
            return 503;
        default:
            return 400;
    }
}

static AnswerMessage ToAnswer(uint64_t number, const WebResponse& response) {
    if (response.IsOk()) return {number, {}, response.Body};
    try {
        const auto error = ParseRecord<ErrorRecord>("answer", response.Body);
        if (error.Code != 0) return {number, {ErrorCode(error.Code), error.Message}, {}};
    } catch (const JsonError&) {}  // whoever answered, it wasn't the service
    if (response.Status == 429) return {number, {ErrorCode::TooManyCalls, "Too many calls"}, {}};
    return {number, {ErrorCode::Unavailable, "The service can't be reached: " + response.Error}, {}};
}

void HttpAccounts::Send(CallMessage call) {
    WebOptions options;
    options.Headers = {"Content-Type: application/json", std::string(RequestHeader) + ": " + call.RequestId};
    options.SilenceTime = std::chrono::seconds(30);  // a late answer counts, too
    options.From = from;
    if (!call.Ticket.empty()) options.Headers.push_back(std::string(TicketHeader) + ": " + call.Ticket);
    running.push_back({call.Number,
        WebRequest::Post(WithPath(address, AccountsPath + call.Operation), std::move(call.Body), options)});
}

std::optional<AnswerMessage> HttpAccounts::Receive() {
    const auto done = std::ranges::find_if(running, [](Running& each) { return each.Request.IsDone(); });
    if (done == running.end()) return std::nullopt;
    const AnswerMessage answer = ToAnswer(done->Number, done->Request.Response());
    running.erase(done);
    return answer;
}

HttpAnswer AnswerCall(Accounts& accounts, const HttpRequest& request) {
    const auto header = [&](const char* name) {
        const auto found = request.Headers.find(name);
        return found == request.Headers.end() ? std::string() : found->second;
    };
    if (request.Method != "POST") return {405, "", "text/plain"};
    AnswerMessage answer = accounts.Handle({.Operation = request.Path.substr(std::string_view(AccountsPath).size()),
                                               .Ticket = header(TicketHeader),
                                               .RequestId = header(RequestHeader),
                                               .Body = request.Body},
        request.Address);
    if (answer.Error.Code == ErrorCode::None) return {200, std::move(answer.Body)};
    return {StatusOf(answer.Error.Code), ToJsonText(ErrorRecord{int32_t(answer.Error.Code), answer.Error.Message})};
}

}  // namespace vorlan::accounts
