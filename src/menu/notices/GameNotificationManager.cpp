/*
 * Keeps the reminders of the game in one schedule, which is handed to the desktop on quitting and
 * taken back from it on the next start. Coming to the foreground renews the retention reminders,
 * so their delays count from the latest visit. While the game is in front, each frame takes what
 * has become due and shows it as a toast. Reminders with a text id replace an earlier one of the
 * same id, since the id is hashed to the same number each time.
 */
#include "menu/notices/GameNotificationManager.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Random.h"
#include "player/account/PlayFabManager.h"
#include "player/store/ChestSlots.h"

namespace vorlan {

VORLAN_COMPONENT(GameNotificationManager, Component,
    (debug, dontDestroyOnLoad, RetentionNotifications, canOpenChestNotification, canWatchRewardedVideoNotification),
    (ClearAllNotifications))

void GameNotificationManager::OnCreate() {
    InstanceComponent::OnCreate();
    // A second manager that isn't the instance must not take over the schedule from the desktop.
    if (Instance() != this) return;
    ScheduledNotifications::TakeFromDesktop();
    OnForegrounding();
}

void GameNotificationManager::OnPause(bool isPaused) {
    inForeground = !isPaused;
    if (inForeground) OnForegrounding();
}

// A chest that could be opened now waits for the player's next visit.
void GameNotificationManager::OnQuit() {
    const PlayFabManager* backend = PlayFabManager::Instance();
    const auto& general = PlayFabAccount::Instance().ReadOnlyTitleData.General;
    // The delay is counted from quitting. The schedule is handed over after this, or the chest's
    // reminder would miss it.
    if (backend && general && CanOpenAnyChestNow(*general, backend->ServerTime()))
        SendNotification(canOpenChestNotification);
    scheduled.HandToDesktop(Time().Utc());
}

// The chest's reminder is only withdrawn here, as OnQuit decides anew whether it is needed.
void GameNotificationManager::OnForegrounding() {
    CancelNotification(canOpenChestNotification.PushNotificationId);
    for (const PushNotification& notification : RetentionNotifications) {
        // Cancelled separately, because SendNotification may decline to schedule it again once the
        // account has grown from new to old.
        CancelNotification(notification.PushNotificationId);
        SendNotification(notification);
    }
}

void GameNotificationManager::OnFrame() {
    // What falls due in the background stays in the schedule and is not shown as a toast.
    if (!inForeground) return;
    for (const ScheduledNotification& due : scheduled.TakeDue(Time().Utc())) {
        LocalNotificationReceived.Call(due);
        VorlanManager::Instance()->ShowToast({due.Body, due.Title}, ToastLocation::Top);
    }
}

bool GameNotificationManager::IsNewAccount() {
    const PlayFabManager* backend = PlayFabManager::Instance();
    // Until the login is complete the age is unknown and the account counts as new, so reminders
    // for old accounts are held back until a later call.
    if (!backend || !backend->FullyLoggedIn()) return true;
    constexpr std::chrono::days NewFor(14);
    // An account made exactly 14 days ago is still new.
    return backend->Account.PlayerProfile->Created >= backend->ServerTime() - NewFor;
}

// The same in every run of the game: FNV-1a.
int32_t GameNotificationManager::IdOf(std::string_view text) {
    uint32_t hash = 2166136261;
    // The cast keeps bytes above 127 from being extended with their sign, which would change the
    // hash on platforms where char is signed. The multiplication wraps around, as unsigned numbers
    // do.
    for (const char c : text) hash = (hash ^ uint8_t(c)) * 16777619;
    return int32_t(hash);
}

void GameNotificationManager::SendNotification(const PushNotification& notification,
    std::chrono::milliseconds timeToAppend, std::initializer_list<LogArgument> replacements) {
    const bool isNew = IsNewAccount();
    // A reminder with neither flag goes to everybody, one with both to nobody.
    if (isNew ? notification.OnlySendForOldAccounts : notification.OnlySendForNewAccounts) return;
    // Fractions work: 1.5 days and 30 minutes give 2160 + 30 = 2190 minutes, or 131,400,000
    // milliseconds.
    const double minutes =
        notification.AmountOfDaysToSendNotification * 24 * 60 + notification.AmountOfMinutesToSendNotification;
    SendNotification(Format(notification.Header.LocalizedValue(), replacements),
        Format(notification.Body.LocalizedValue(), replacements),
        Time().Utc() + std::chrono::milliseconds(int64_t(minutes * 60'000)) + timeToAppend,
        notification.PushNotificationId);
}

void GameNotificationManager::SendNotification(std::string title, std::string body, UtcTime deliveryTime,
    std::string_view id, std::string channelId, std::string smallIcon, std::string largeIcon,
    std::optional<int> badgeNumber) {
    // A reminder without a text id gets a random number, so CancelNotification can't reach it;
    // ClearAllNotifications still does.
    scheduled.Schedule({.Id = id.empty() ? RandomInt(1, 1 << 30) : IdOf(id),
        .Title = std::move(title),
        .Body = std::move(body),
        .Group = channelId.empty() ? GENERIC_CHANNEL : std::move(channelId),
        .DeliveryTime = deliveryTime,
        .SmallIcon = std::move(smallIcon),
        .LargeIcon = std::move(largeIcon),
        .BadgeNumber = badgeNumber});
}

void GameNotificationManager::CancelNotification(std::string_view pushNotificationId) {
    if (!pushNotificationId.empty()) scheduled.Cancel(IdOf(pushNotificationId));
}

}  // namespace vorlan
