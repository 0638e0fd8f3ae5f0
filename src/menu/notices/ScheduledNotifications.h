#pragma once

#include "base/Time.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace vorlan {

struct ScheduledNotification {
    int32_t Id = 0;
    std::string Title;
    std::string Body;
    std::string Group;
    UtcTime DeliveryTime{};
    std::string SmallIcon;  // a picture's file, or a name that desktops know; without one it bears the game's icon
    std::string LargeIcon;  // beside the text
    std::optional<int> BadgeNumber;
};

// What a player is to be reminded of. As long as the game runs it shows that itself. When it ends, his desktop's session
// takes over what still waits, and shows it at its time if he hasn't logged out by then.
class ScheduledNotifications {
public:
    static inline bool HasDesktop = false;  // set where somebody plays; tests leave his desktop alone

    void Schedule(ScheduledNotification notification);  // in place of the one with the same id
    void Cancel(int32_t id);
    void CancelAll() { waiting.clear(); }
    std::vector<ScheduledNotification> TakeDue(UtcTime now);

    void HandToDesktop(UtcTime now) const;
    static void TakeFromDesktop();  // nobody needs reminders of a game that he plays

private:
    std::vector<ScheduledNotification> waiting;
};

}  // namespace vorlan
