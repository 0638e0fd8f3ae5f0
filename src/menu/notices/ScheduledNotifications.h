#pragma once

#include "base/Json.h"
#include "base/Time.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

// A message that the device shows at its time, whether the game runs or not.
struct ScheduledNotification {
    int32_t Id = 0;
    std::string Title;
    std::string Body;
    std::string Group;
    UtcTime DeliveryTime{};
};
VORLAN_DESCRIBE(ScheduledNotification, (), (Id, Title, Body, Group, DeliveryTime))

// What this device has been asked to remind its player of, kept in a file. There is no notification centre behind it:
// what is due while the game runs is handed out, the rest waits.
class ScheduledNotifications {
public:
    explicit ScheduledNotifications(std::filesystem::path newFile);  // empty keeps nothing over the run

    void Schedule(ScheduledNotification notification);  // in place of the one with the same id
    void Cancel(int32_t id);
    std::vector<ScheduledNotification> TakeDue(UtcTime now);
    const std::vector<ScheduledNotification>& All() const { return waiting; }

private:
    void Save() const;

    std::filesystem::path file;
    std::vector<ScheduledNotification> waiting;
};

}  // namespace vorlan
