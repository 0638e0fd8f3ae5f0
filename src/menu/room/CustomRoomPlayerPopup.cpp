/*
 * Shows a popup over another member's seat and passes what is pressed there on to the parts that
 * keep profiles and friends. OnShow has to come first: it takes the id and the name that the
 * handlers act on, and each handler hides the popup again.
 */
#include "menu/room/CustomRoomPlayerPopup.h"

#include "engine/objects/AuthoredType.h"
#include "menu/chat/FriendListRecord.h"
#include "menu/chat/FriendsController.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

namespace vorlan {

VORLAN_COMPONENT(CustomRoomPlayerPopup, Component, (popupBody, addFriendButton, removeFriendButton),
    (OnShowProfile, OnAddFriend, OnRemoveFriend))

void CustomRoomPlayerPopup::OnShow(const RoomMember& member, float horizontalPlace) {
    playerId = PhotonExtensionMethods::GetUserId(member);
    playerName = PhotonExtensionMethods::GetPlayerName(member);
    // Friendship is looked up once, as the popup opens, and decides which one of the two buttons
    // is shown.
    const bool isFriend = PlayFabManager::Instance()->IsFriend(playerId);
    addFriendButton->Object().SetActive(!isFriend);
    removeFriendButton->Object().SetActive(isFriend);
    popupBody->anchoredPosition.x = horizontalPlace;
    Object().SetActive(true);
}

// Over the seat of somebody who has gone it would be about whoever sits there next.
void CustomRoomPlayerPopup::OnFrame() {
    if (!IsInSameRoom(playerId)) Object().SetActive(false);
}

void CustomRoomPlayerPopup::OnShowProfile() {
    Object().SetActive(false);
    FriendsController::Instance()->Act("profile", playerId);
}

void CustomRoomPlayerPopup::OnAddFriend() {
    PlayFabCloudScriptManager::Instance()->SendFriendRequest({.FriendPlayFabId = playerId});
    Object().SetActive(false);
}

void CustomRoomPlayerPopup::OnRemoveFriend() {
    // The callback captures nothing of the popup, which is hidden right after the call without
    // waiting for the answer.
    PlayFabCloudScriptManager::Instance()->RemoveFriend({.FriendPlayFabId = playerId}, playerName,
        [](const auto&) { PlayFabManager::Instance()->RefreshFriendList(); });
    Object().SetActive(false);
}

}  // namespace vorlan
