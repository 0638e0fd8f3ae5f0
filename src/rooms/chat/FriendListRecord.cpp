/*
 * Shows one friend as a row: Initialise sets who he is and what a click does, then
 * UpdateFriendStatus derives the text, the look and the offered action from his status.
 */
#include "rooms/chat/FriendListRecord.h"

#include "app/LocalizationManager.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"

namespace vorlan {

VORLAN_COMPONENT(FriendListRecord, Component,
    (button, background, playerName, friendStatus, rating, action, actionIcon, actionIcons), ())

void FriendListRecord::Initialise(
    const std::string& id, const std::string& name, int itsRating, std::function<void()> onClick) {
    recordId = id;
    playerName->text = ToUpper(name);
    if (rating) rating->text = std::to_string(itsRating);
    clicked = button->onClick.Add(std::move(onClick));
}

// Who is in a room himself asks others in; who isn't follows them.
std::string FriendListRecord::Action() const {
    // The first match wins. A player who can invite never sees "join" or "watch": a friend who
    // can't be invited gets "profile" even if his room is open.
    if (status.Invitable()) return "invite";
    if (ChatFriendStatus::CanInviteFriends()) return "profile";
    if (status.Joinable()) return "join";
    return status.Spectatable() ? "watch" : "profile";
}

void FriendListRecord::UpdateFriendStatus(const ChatFriendStatus& newStatus) {
    status = newStatus;
    // An invisible friend reads like an offline one in text and look, while the action still goes
    // by his real status.
    const bool isHidden = status.playerStatus == ChatPlayerStatus::Invisible;
    const ChatPlayerStatus shown = isHidden ? ChatPlayerStatus::Offline : status.playerStatus;
    friendStatus->text = LocalizationManager::GetLocalizedValueWithPrefix("menu.friends.status", EnumName(shown));
    if (background) background->look = shown == ChatPlayerStatus::Offline ? "night" : "violet";
    const std::string what = Action();
    if (action) action->text = LocalizationManager::GetLocalizedValueWithPrefix("menu.friends.actions", what);
    const auto icon = actionIcons.find(what);
    // An action without an icon of its own leaves the present one.
    if (actionIcon && icon != actionIcons.end()) actionIcon->sprite = icon->second;
}

}  // namespace vorlan
