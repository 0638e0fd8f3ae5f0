#pragma once

#include "base/Json.h"

#include <functional>
#include <map>
#include <string>

namespace vorlan {

struct AnalyticsABTesting {
    std::string version;  // that this player sees, where several are tried

    bool IsValid() const { return !version.empty(); }
};
VORLAN_DESCRIBE(AnalyticsABTesting, (), (version))

// What a control tells those who look after the game whenever somebody uses it.
struct AnalyticsTrigger {
    std::string customEventName;  // empty for nothing
    std::map<std::string, std::string> parameters;
    AnalyticsABTesting abTesting;

    // The room that can send events fills this in.
    static inline std::function<void(const std::string& name, boost::json::object values)> Send;

    void CheckAndSendAnalyticsEvent() const;
};
VORLAN_DESCRIBE(AnalyticsTrigger, (), (customEventName, parameters, abTesting))

}  // namespace vorlan
