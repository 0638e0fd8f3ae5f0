/*
 * Packs an event's parameters, and a valid A/B test under a key of its own, into JSON for Send.
 */
#include "ui/AnalyticsTrigger.h"

namespace vorlan {

void AnalyticsTrigger::CheckAndSendAnalyticsEvent() const {
    if (customEventName.empty() || !Send) return;
    boost::json::object values;
    for (const auto& [name, value] : parameters) values[name] = value;
    if (abTesting.IsValid()) values["ab_testing"] = WriteJson(abTesting);
    Send(customEventName, std::move(values));
}

}  // namespace vorlan
