/*
 * Keeps two tables by name, operations and server functions, and turns a call into a PreparedCall.
 * The body is read and the name looked up while preparing, so a call that makes no sense throws
 * before its work begins; the work itself waits in Run for a transaction. Server functions arrive
 * through a single operation and go their own way through PrepareFunction.
 */
#include "services/accounts/Operations.h"

namespace vorlan::accounts {

Operations::Operations(LogIns& logIns) {
    AddAccountOperations(*this);
    AddLinkOperations(*this, logIns);
    AddDataOperations(*this);
    AddCharacterOperations(*this);
    AddInventoryOperations(*this);
    AddStoreOperations(*this);
    AddChestOperations(*this);
    AddRewardOperations(*this);
    AddRankingOperations(*this);
    AddFriendOperations(*this);
    AddFeedbackOperations(*this);
    AddEventOperations(*this);
}

PreparedCall Operations::Prepare(const std::string& name, const std::string& body, const Caller& caller) const {
    const JsonDocument document = ParseJson(name, body);
    // Handled apart from the table, because the kind of such a call depends on the function that
    // it names.
    if (name == ExecuteCloudScriptRequest::Call::Name)
        return PrepareFunction(Read<ExecuteCloudScriptRequest>(document));
    const auto found = operations.find(name);
    if (found == operations.end()) throw Error{ErrorCode::General, "There is no such operation"};
    return found->second(document, caller);
}

PreparedCall Operations::PrepareFunction(const ExecuteCloudScriptRequest& request) const {
    const auto found = functions.find(request.FunctionName);
    if (found == functions.end()) throw Error{ErrorCode::General, "There is no such function"};
    // This reads the parameter already, so one that doesn't fit throws from here and doesn't
    // become an Error within a result.
    const auto function = found->second({request.FunctionName, {}, request.FunctionParameter});
    return {KindOfFunction(request.FunctionName),
        [function, name = request.FunctionName](Transaction& call) {
            call.Reason = name;
            ExecuteCloudScriptResult result;
            try {
                result.FunctionResult = function(call);
            } catch (const Error& error) {
                if (error.Code == ErrorCode::TooManyCalls) throw;  // the client asks again by itself
                // The call still returns a result, with the message in its Error, while the
                // transaction is marked as refused.
                call.IsRefused = true;
                result.Error = {error.Message, {}};
            }
            if (!call.IsRefused)
                for (const std::string& line : call.Log) result.Logs.push_back({line});
            return ToJsonText(result);
        },
        request.GeneratePlayStreamEvent ? request.FunctionName : ""};
}

}  // namespace vorlan::accounts
