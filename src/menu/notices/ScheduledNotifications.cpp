#include "menu/notices/ScheduledNotifications.h"

#include "base/Files.h"
#include "base/Log.h"

namespace vorlan {

ScheduledNotifications::ScheduledNotifications(std::filesystem::path newFile) : file(std::move(newFile)) {
    const std::optional<std::string> text = file.empty() ? std::nullopt : ReadTextFile(file);
    if (!text) return;
    try {
        ReadJson(JsonPlace(ParseJson(file.string(), *text)), waiting);
    } catch (const JsonError& error) { LogWarning("Reminders are lost: {0}", error.what()); }
}

void ScheduledNotifications::Save() const {
    if (!file.empty()) WriteFile(file, boost::json::serialize(WriteJson(waiting)));
}

void ScheduledNotifications::Schedule(ScheduledNotification notification) {
    std::erase_if(waiting, [&](const ScheduledNotification& other) { return other.Id == notification.Id; });
    waiting.push_back(std::move(notification));
    Save();
}

void ScheduledNotifications::Cancel(int32_t id) {
    if (std::erase_if(waiting, [id](const ScheduledNotification& other) { return other.Id == id; }) > 0) Save();
}

std::vector<ScheduledNotification> ScheduledNotifications::TakeDue(UtcTime now) {
    std::vector<ScheduledNotification> due, later;
    for (ScheduledNotification& each : waiting) (each.DeliveryTime <= now ? due : later).push_back(std::move(each));
    waiting = std::move(later);
    if (!due.empty()) Save();
    return due;
}

}  // namespace vorlan
