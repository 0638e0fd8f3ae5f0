#include "backend/AnalyticsManager.h"

#include "base/Log.h"

namespace vorlan::AnalyticsManager {

// The log is all there is until a service listens.
void WriteCustomEvent(std::string_view name, const boost::json::object& values) {
    LogInfo("Event {0}: {1}", name, boost::json::serialize(values));
}

}  // namespace vorlan::AnalyticsManager
