#include "ui/UnreadRoutineChecker.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"

namespace vorlan {

bool UnreadRoutineChecker::CheckForUnreadMessages() const {
    return unreadIcon && unreadMessageType != UnreadMessageType::None && !unreadMessageIds.empty();
}

void UnreadRoutineChecker::Update(double now) {
    const VorlanManager* game = VorlanManager::Instance();
    if (!game || now < nextCheck || !CheckForUnreadMessages()) return;
    nextCheck = now + game->unreadMessageCheckTime;
    ShowUnreadIcon(HasUnreadMessage && HasUnreadMessage(unreadMessageType, unreadMessageIds));
}

void UnreadRoutineChecker::ShowUnreadIcon(bool visible) { SetShown(unreadIcon, visible); }

}  // namespace vorlan
