/*
 * Shows or hides a badge, depending on whether the check registered for its kind of message finds
 * one of the listed ids unread.
 */
#include "ui/UnreadRoutineChecker.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"

#include <algorithm>

namespace vorlan {

bool UnreadRoutineChecker::CheckForUnreadMessages() const {
    return unreadIcon && unreadMessageType != UnreadMessageType::None && !unreadMessageIds.empty();
}

void UnreadRoutineChecker::Update(double now) {
    const VorlanManager* game = VorlanManager::Instance();
    // The time moves on only when a check is really made, so one held up by a missing game happens
    // as soon as there is one.
    if (!game || now < nextCheck || !CheckForUnreadMessages()) return;
    nextCheck = now + game->unreadMessageCheckTime;
    const auto hasUnread = HasUnreadMessage.find(unreadMessageType);
    ShowUnreadIcon(hasUnread != HasUnreadMessage.end() && std::ranges::any_of(unreadMessageIds, hasUnread->second));
}

void UnreadRoutineChecker::ShowUnreadIcon(bool visible) { SetShown(unreadIcon, visible); }

}  // namespace vorlan
