/*
 * Turns an event into a log line and a message to the backend, after adding the player's id and
 * checking the number of parameters. Without a PlayFabManager the event is only logged, and the
 * result is still Ok.
 */
#include "player/account/AnalyticsManager.h"

#include "base/Log.h"
#include "player/account/PlayFabManager.h"

namespace vorlan::AnalyticsManager {

Result WriteCustomEvent(std::string_view name, boost::json::object values, accounts::Delivery delivery) {
    // Added before the count, so a caller has room for nine parameters of its own; with ten it
    // gets InvalidData.
    values["PlayerId"] = PlayFabAccount::Instance().PlayFabId;
    std::string text;
    for (const auto& [key, value] : values) {
        text += (text.empty() ? "" : ", ") + std::string(key) + " = ";
        text += value.is_string() ? std::string(value.get_string()) : boost::json::serialize(value);
    }
    if (values.size() > MAX_AMOUNT_OF_PARAMETERS) {
        LogWarning("Cannot write event: {0} because the parameters are to long ({1} maximum allowed is {2}): {3}", name,
            values.size(), MAX_AMOUNT_OF_PARAMETERS, text);
        return Result::InvalidData;
    }
    LogInfo("FUE event analytics: {0}, parameters: {1}", name, text);
    if (PlayFabManager* backend = PlayFabManager::Instance())
        backend->SendCustomEvent(std::string(name), std::move(values), std::move(delivery));
    return Result::Ok;
}

}  // namespace vorlan::AnalyticsManager
