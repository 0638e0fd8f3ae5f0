/*
 * Lists the friends who can be asked into the room, beside a button for a bot. ListFriends runs
 * when the panel is enabled and at news of statuses, invitations or retrieved friends, and takes
 * those whom IsInvitable lets through. OnFrame looks after the bot button alone, which depends on
 * the room.
 */
#include "menu/room/spare/CustomRoomAddPlayerPanel.h"

#include "app/OptionalParts.h"
#include "engine/objects/AuthoredType.h"
#include "menu/chat/PhotonChatManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(CustomRoomAddPlayerPanel, Component,
    (roomManager, linkedPlayerSpot, addBotButton, playersWrapper, playerItem, noFriendsOnline, invitableStatusses),
    (OnAddBot))

void CustomRoomAddPlayerPanel::OnCreate() {
    PhotonChatManager& chat = *PhotonChatManager::Instance();
    news.push_back(chat.OnPlayerStatusChange.Add([this](const auto&, const auto&) { ListFriends(); }));
    news.push_back(chat.Invitations.Changed.Add([this] { ListFriends(); }));
    news.push_back(PlayFabManager::Instance()->OnFriendsRetrieved.Add([this](const auto&) { ListFriends(); }));
}

void CustomRoomAddPlayerPanel::OnFrame() {
    const RoomPlayer* local = roomManager->CurrentRoom().LocalPlayer();
    // A master client without a player of his own in the room still gets the button.
    SetShown(addBotButton, PhotonExtensionMethods::Realtime().IsMasterClient() && !(local && local->isReady));
}

bool CustomRoomAddPlayerPanel::IsInvitable(const std::string& friendId) const {
    const ChatPlayerStatus status = PhotonChatManager::Instance()->StatusOf(friendId).playerStatus;
    return ChatFriendStatus::CanInviteFriends() && std::ranges::count(invitableStatusses, status) > 0 &&
           !IsInSameRoom(friendId);
}

void CustomRoomAddPlayerPanel::ListFriends() {
    const PhotonChatManager& chat = *PhotonChatManager::Instance();
    PlayFabManager::Friends invitable;
    for (const auto& [id, status] : chat.friendsStatus)
        if (const accounts::FriendInfo* known = PlayFabManager::Instance()->FindFriend(id); known && IsInvitable(id))
            invitable[id] = *known;
    ShowFriends(invitable, rows, *playerItem, *playersWrapper, [](const std::string& id) {
        PhotonChatManager& chat = *PhotonChatManager::Instance();
        // Another click while the invitation is pending sends no second one.
        if (!chat.Invitations.IsWaitingFor(id)) chat.InviteFriend(id);
    });
    // Comes after ShowFriends, so that rows just made get their status too.
    for (auto& [id, row] : rows) row->UpdateFriendStatus(chat.StatusOf(id));
    SetShown(noFriendsOnline, invitable.empty());
}

}  // namespace vorlan
