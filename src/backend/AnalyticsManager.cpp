/*
 * Writes game events to the log as JSON, each marked with the current player, and refuses those
 * with too many values.
 */
#include "backend/AnalyticsManager.h"

#include "backend/PlayFabAccount.h"
#include "base/Log.h"

namespace vorlan::AnalyticsManager {

// The log is all there is until a service listens.
Result WriteCustomEvent(std::string_view name, boost::json::object values) {
    // Added before the count, so the player's id takes up one of the allowed values.
    values["PlayerId"] = PlayFabAccount::Instance().PlayFabId;
    const std::string text = boost::json::serialize(values);
    if (values.size() > MAX_AMOUNT_OF_PARAMETERS) {
        LogWarning("Cannot write event: {0} because the parameters are to long ({1} maximum allowed is {2}): {3}", name,
            values.size(), MAX_AMOUNT_OF_PARAMETERS, text);
        return Result::InvalidData;
    }
    LogInfo("Event {0}: {1}", name, text);
    return Result::Ok;
}

}  // namespace vorlan::AnalyticsManager
