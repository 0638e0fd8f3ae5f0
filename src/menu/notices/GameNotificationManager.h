#pragma once

#include "app/InstanceComponent.h"
#include "app/LocalizedItem.h"
#include "menu/notices/ScheduledNotifications.h"

#include <chrono>
#include <vector>

namespace vorlan {

// A reminder as the content has it.
struct PushNotification {
    std::string PushNotificationId;  // the same reminder is never there twice; empty for one that may be
    LocalizedItem Header;
    LocalizedItem Body;
    double AmountOfDaysToSendNotification = 0;  // from now
    double AmountOfMinutesToSendNotification = 0;
    bool OnlySendForNewAccounts = false;
    bool OnlySendForOldAccounts = false;
};
VORLAN_DESCRIBE(PushNotification, (),
    (PushNotificationId, Header, Body, AmountOfDaysToSendNotification, AmountOfMinutesToSendNotification,
        OnlySendForNewAccounts, OnlySendForOldAccounts))

// Brings players back: to a chest that can be opened, or after some days without a fight. As long as the game is in front
// of them they need no reminder, so that these are scheduled anew whenever it comes back there.
class GameNotificationManager : public InstanceComponent<GameNotificationManager> {
public:
    static constexpr const char* GENERIC_CHANNEL = "generic_channel";

    std::vector<PushNotification> RetentionNotifications;
    PushNotification canOpenChestNotification;
    PushNotification canWatchRewardedVideoNotification;                 // on the next day
    Listeners<const ScheduledNotification&> LocalNotificationReceived;  // while the game is in front

    // `replacements` take the places of "{0}", "{1}" in both texts.
    void SendNotification(const PushNotification& notification, std::chrono::milliseconds timeToAppend = {},
        std::initializer_list<LogArgument> replacements = {});
    // Without an id it takes nobody's place. What may be missing is described with `ScheduledNotification`.
    void SendNotification(std::string title, std::string body, UtcTime deliveryTime, std::string_view id = {},
        std::string channelId = {}, std::string smallIcon = {}, std::string largeIcon = {},
        std::optional<int> badgeNumber = {});
    void CancelNotification(std::string_view pushNotificationId);
    void ClearAllNotifications() { scheduled.CancelAll(); }
    void OnForegrounding();

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnPause(bool isPaused) override;
    void OnQuit() override;
    static bool IsNewAccount();
    static int32_t IdOf(std::string_view text);

    ScheduledNotifications scheduled;
    bool inForeground = true;
};

}  // namespace vorlan
