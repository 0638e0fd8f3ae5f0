/*
 * Keeps the reminders that still wait, gives out those that are due, and can pass the rest to the
 * desktop's session as systemd timers. Each timer calls the notification service over D-Bus at its
 * time, so the game needn't run then. HandToDesktop and TakeFromDesktop agree on nothing but the
 * timers' names, and both do nothing unless HasDesktop is set.
 */
#include "menu/notices/ScheduledNotifications.h"

#include "base/Log.h"
#include "engine/platform/Platform.h"

#include <boost/algorithm/string/replace.hpp>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>

namespace vorlan {

void ScheduledNotifications::Schedule(ScheduledNotification notification) {
    // Removing the old one first keeps at most one reminder for an id.
    Cancel(notification.Id);
    waiting.push_back(std::move(notification));
}

void ScheduledNotifications::Cancel(int32_t id) {
    std::erase_if(waiting, [id](const ScheduledNotification& other) { return other.Id == id; });
}

// Splits the list in two and keeps the later part, so a reminder is given out once. One whose time
// is exactly now counts as due: at 10:00 those for 9:59 and 10:00 are returned, and 10:01 stays.
std::vector<ScheduledNotification> ScheduledNotifications::TakeDue(UtcTime now) {
    std::vector<ScheduledNotification> due, later;
    for (ScheduledNotification& each : waiting) (each.DeliveryTime <= now ? due : later).push_back(std::move(each));
    waiting = std::move(later);
    return due;
}

// As it is, without a shell. Not every system has such a program, nor every desktop such a session.
static bool Run(std::vector<std::string> command) {
    std::vector<char*> words;
    // The pointers lead into the strings of command, which is a copy of its own and outlives the
    // call.
    for (std::string& word : command) words.push_back(word.data());
    words.push_back(nullptr);
    posix_spawn_file_actions_t quietly;
    posix_spawn_file_actions_init(&quietly);
    for (const int output : {STDOUT_FILENO, STDERR_FILENO})
        posix_spawn_file_actions_addopen(&quietly, output, "/dev/null", O_WRONLY, 0);
    pid_t process = 0;
    const int error = posix_spawnp(&process, words[0], &quietly, nullptr, words.data(), environ);
    posix_spawn_file_actions_destroy(&quietly);
    int result = 0;
    // Waits until the program has ended, so the caller stands still that long. A result of 0 means
    // that it ended by itself with exit code 0.
    return error == 0 && waitpid(process, &result, 0) == process && result == 0;
}

static constexpr const char* TimerName = "vorlan-reminder-{0}";

// The session's own call to whoever shows notifications. It replaces variables in what it is given, unless the sign for
// them is doubled.
static std::vector<std::string> TimerFor(const ScheduledNotification& reminder) {
    auto plain = [](const std::string& text) { return boost::replace_all_copy(text, "$", "$$"); };
    // The T becomes a space and the Z becomes UTC, as systemd's calendar wants it: T18:30:00Z
    // turns into 18:30:00 UTC after the day.
    std::string time = FormatTime(reminder.DeliveryTime);
    time[time.find('T')] = ' ';
    time.replace(time.find('Z'), 1, " UTC");
    const std::string gamesIcon = absolute(Platform::Current().contentFolder / "icon.png").string();
    // The words after Notify follow its signature: the game's name, 0 for replacing no older
    // notification, icon, title, text, and 0 for an empty list of actions. The second pair of
    // dashes keeps busctl from taking the closing -1 for an option.
    std::vector<std::string> timer = {"systemd-run", "--user", "--quiet", "--collect", "--unit",
        Format(TimerName, {reminder.Id}), "--on-calendar", time, "--", "busctl", "--user", "--", "call",
        "org.freedesktop.Notifications", "/org/freedesktop/Notifications", "org.freedesktop.Notifications", "Notify",
        "susssasa{sv}i", "Vorlan", "0", plain(reminder.SmallIcon.empty() ? gamesIcon : reminder.SmallIcon),
        plain(reminder.Title), plain(reminder.Body), "0"};
    // A dictionary is written with its number of entries in front: 0 for none, or 1 and then key,
    // type and value.
    if (reminder.LargeIcon.empty()) timer.push_back("0");
    else timer.insert(timer.end(), {"1", "image-path", "s", plain(reminder.LargeIcon)});
    // Leaves it to the desktop how long the notification stays.
    timer.push_back("-1");
    return timer;
}

void ScheduledNotifications::HandToDesktop(UtcTime now) const {
    if (!HasDesktop) return;
    for (const ScheduledNotification& reminder : waiting) {
        // What is due already is skipped without running anything. The first timer that fails ends
        // the loop, as the others would go the same way.
        if (reminder.DeliveryTime <= now || Run(TimerFor(reminder))) continue;
        return LogInfo("This desktop takes no reminders");
    }
}

void ScheduledNotifications::TakeFromDesktop() {
    // The star matches the reminders of all ids, so nobody has to remember which ones were handed
    // over.
    if (HasDesktop) Run({"systemctl", "--user", "stop", Format(TimerName, {"*.timer"})});
}

}  // namespace vorlan
