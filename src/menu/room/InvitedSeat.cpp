/*
 * Fills one seat with an invited friend: his portrait, name and the state of the invitation as
 * text, and a button to withdraw it. Show keeps nothing but the friend's id, and OnTakeBack hands
 * that id to the chat manager, so Show has to run before the button refers to anybody.
 */
#include "menu/room/InvitedSeat.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "menu/chat/FriendListRecord.h"
#include "menu/chat/PhotonChatManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

namespace vorlan {

VORLAN_COMPONENT(
    InvitedSeat, Component, (portrait, noPortrait, playerName, stateText, waitingWrapper, takeBackButton), (OnTakeBack))

static const char* KeyOf(InvitationState state) {
    switch (state) {
        case InvitationState::OnHisWay:
            return "menu.room.invited.on_his_way";
        case InvitationState::Waiting:
            return "menu.room.invited.waiting";
        case InvitationState::Refused:
            return "menu.room.invited.refused";
        case InvitationState::Unanswered:
            return "menu.room.invited.unanswered";
        case InvitationState::Offline:
            return "menu.room.invited.offline";
    }
    return "";
}

void InvitedSeat::Show(const InvitedFriend& invited) {
    friendId = invited.friendId;
    const accounts::FriendInfo* info = PlayFabManager::Instance()->FindFriend(friendId);
    ShowPortrait(info ? info->Profile.AvatarUrl : "", *portrait, *noPortrait);
    SetText(playerName, ToUpper(invited.name));
    SetText(stateText, LocalizationManager::GetLocalizedValue(KeyOf(invited.state)));
    SetShown(waitingWrapper, invited.MayCome());
    const bool isMaster = PhotonExtensionMethods::Realtime().IsMasterClient();
    // An invitation sent by others offers no button. One of the player's own does, except that
    // once the friend is on his way it takes the master client to call him back.
    SetShown(takeBackButton, !invited.isOfOthers && (isMaster || invited.state != InvitationState::OnHisWay));
}

void InvitedSeat::OnTakeBack() { PhotonChatManager::Instance()->TakeInvitationBack(friendId); }

}  // namespace vorlan
