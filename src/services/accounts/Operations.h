#pragma once

#include "base/JsonText.h"
#include "services/accounts/Error.h"
#include "services/accounts/Transaction.h"

#include <functional>
#include <unordered_map>

namespace vorlan::accounts {

// A call that was read and makes sense: what is left to do within a transaction.
struct PreparedCall {
    CallKind Kind{};
    std::function<std::string(Transaction&)> Run;  // the result as JSON, or throws an Error
    std::string Event{};  // the function's name, when the call is to stand among the player's events
};

class LogIns;

struct Caller {
    std::string Player;
    std::string Address;  // where the call comes from
};

// What players who are logged in may ask for, by name: operations, and the server functions behind ExecuteCloudScript.
class Operations {
public:
    explicit Operations(LogIns& logIns);

    PreparedCall Prepare(const std::string& name, const std::string& body,
        const Caller& caller) const;  // throws an Error, or a JsonError

    // What takes long, such as asking others, is done in `prepare`, before the transaction begins.
    template <class Request>
    void Add(typename Request::Call::Result (*run)(Transaction&, const Request&),
        std::function<void(Request&, const Caller&)> prepare = {}) {
        operations[Request::Call::Name] = [run, prepare](
                                              const JsonDocument& body, const Caller& caller) -> PreparedCall {
            Request request = Read<Request>(body);
            if (prepare) prepare(request, caller);
            return {Request::Call::Kind, [run, request](Transaction& call) { return ToJsonText(run(call, request)); }};
        };
    }

    // A result without `Success` refuses: then nothing stays of what was done.
    template <class Request, class Result>
    void AddFunction(const char* name, Result (*run)(Transaction&, const Request&)) {
        functions[name] = [run](const JsonDocument& parameter) -> Function {
            return [run, request = Read<Request>(parameter)](Transaction& call) {
                if constexpr (std::is_base_of_v<CloudScriptEnvironmentRequest, Request>)
                    call.SetEnvironment(request.Environment);
                const Result result = run(call, request);
                call.IsRefused = !result.Success;
                return WriteJson(result);
            };
        };
    }

private:
    using Function = std::function<boost::json::value(Transaction&)>;

    template <class Record>
    static Record Read(const JsonDocument& document) {
        Record record;
        ReadJson(JsonPlace(document), record);
        return record;
    }
    PreparedCall PrepareFunction(const ExecuteCloudScriptRequest& request) const;

    std::unordered_map<std::string, std::function<PreparedCall(const JsonDocument&, const Caller&)>> operations;
    std::unordered_map<std::string, std::function<Function(const JsonDocument&)>> functions;
};

// Each part of the service adds its own.
void AddAccountOperations(Operations& operations);
void AddLinkOperations(Operations& operations, LogIns& logIns);
void AddDataOperations(Operations& operations);
void AddCharacterOperations(Operations& operations);
void AddInventoryOperations(Operations& operations);
void AddStoreOperations(Operations& operations);
void AddChestOperations(Operations& operations);
void AddRewardOperations(Operations& operations);
void AddRankingOperations(Operations& operations);
void AddFriendOperations(Operations& operations);
void AddFeedbackOperations(Operations& operations);
void AddEventOperations(Operations& operations);

}  // namespace vorlan::accounts
