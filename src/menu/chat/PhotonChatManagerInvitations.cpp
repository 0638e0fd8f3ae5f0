// How friends ask each other into their rooms.

#include "app/LocalizationManager.h"
#include "app/VorlanManager.h"
#include "match/flow/MatchManager.h"
#include "menu/chat/FriendsController.h"
#include "menu/chat/PhotonChatManager.h"
#include "menu/lobby/LobbyManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "ui/MenuManager.h"
#include "ui/PopupScreen.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace vorlan {

using namespace PhotonExtensionMethods;

// Nobody comes in any more once it counts down. Empty where there is no such room.
static std::string WayToRoom() {
    const Room* room = Realtime().CurrentRoom();
    const bool isOpen = VorlanManager::onlineMode && room && room->Open && !IsStarted(room);
    return isOpen ? MatchManager::GetJoinRoomMessage(RoomTypes::CustomRoom) : "";
}

bool PhotonChatManager::IsWaiting(const ReceivedInvitation& received) const {
    return Time().unscaledElapsed < received.time + RoomInvitations::SecondsToAnswer;
}

void PhotonChatManager::InviteFriend(const std::string& target) {
    const auto received = invitedBy.find(target);
    const bool isInvited = received != invitedBy.end() && IsWaiting(received->second);
    if (isInvited && Realtime().OtherPlayers().empty()) return AcceptInvitation(target);
    const std::string text =
        Format("{0} {1}!", {VorlanManager::PlayerName(), LocalizationManager::GetLocalizedValue(inviteForRoomMessage)});
    invitedTo = MatchManager::GetJoinRoomMessage(RoomTypes::CustomRoom);
    client.SendPrivateMessage(target, AsJson(PhotonChatMessage{.Username = VorlanManager::PlayerName(),
                                          .msg = text,
                                          .Type = PhotonChatMessageTypes::InviteForRoom,
                                          .DetailedCode = invitedTo}));
    Invitations.Add(target, PlayFabManager::Instance()->FriendName(target));
    missed.erase(target);
    VorlanManager::Instance()->ShowToast("menu.chat.invite_sent", true, {}, ToastLocation::Top);
}

// Two may have invited each other, so it says which invitation has ended.
void PhotonChatManager::EndInvitation(const std::string& target, const std::string& way) {
    client.SendPrivateMessage(target, AsJson(PhotonChatMessage{.Username = VorlanManager::PlayerName(),
                                          .Type = PhotonChatMessageTypes::EndInvitation,
                                          .DetailedCode = way}));
}

void PhotonChatManager::TakeInvitationBack(const std::string& target) {
    if (Invitations.IsWaitingFor(target)) EndInvitation(target, invitedTo);
    Invitations.Remove(target);
    missed.erase(target);
}

// Whoever has come back to something else isn't called away from it, nor afterwards.
void PhotonChatManager::AskAgain() {
    std::erase_if(missed, IsInSameRoom);
    for (const std::string& friendId : std::set(missed)) {
        const ChatFriendStatus status = StatusOf(friendId);
        if (status.Invitable()) InviteFriend(friendId);
        else if (status.playerStatus != ChatPlayerStatus::Offline) missed.erase(friendId);
    }
}

// Everybody in the room sees for whom they wait.
void PhotonChatManager::TellInvitations() const {
    std::vector<ExpectedPlayer> waiting;
    for (const InvitedFriend& invited : Invitations.Friends())
        if (invited.state == InvitationState::Waiting) waiting.push_back({invited.friendId, invited.name});
    const std::string text = waiting.empty() ? "" : AsJson(waiting);
    const PropertyTable& told = Realtime().LocalPlayer().Properties;
    if (Realtime().InRoom() && text != TryGetProperty<std::string>(told, PlayerKeys::Invited).value_or(""))
        Realtime().SetLocalProperties({{PlayerKeys::Invited, text}});
}

// Nobody can put out who only watches. So he keeps no seats free.
std::vector<InvitedFriend> PhotonChatManager::InvitedToRoom() const {
    std::vector<InvitedFriend> all = Invitations.Friends();
    for (const RoomMember* other : GetPlayablePlayers(Realtime().CurrentRoom()))
        for (const ExpectedPlayer& invited : GetInvitedPlayers(*other))
            if (!IsInSameRoom(invited.UserId) && std::ranges::count(all, invited.UserId, &InvitedFriend::friendId) == 0)
                all.push_back({.friendId = invited.UserId, .name = invited.Name, .isOfOthers = true});
    return all;
}

// A room is gone while its host's device sleeps, or has no line, and opens again afterwards.
static bool IsComingBack() {
    const LobbyManager* lobby = LobbyManager::Instance();
    return !Realtime().InRoom() && lobby && lobby->IsBusy();
}

// Whoever has come is seen in the room itself.
void PhotonChatManager::FollowInvitations() {
    Invitations.Expect(GetExpectedPlayers(Realtime().CurrentRoom()));
    const std::vector<InvitedFriend> all = Invitations.Friends();
    const std::string way = all.empty() && missed.empty() ? "" : WayToRoom();
    if (way != invitedTo && !IsComingBack()) missed.clear();
    for (const InvitedFriend& invited : all) {
        const std::string& friendId = invited.friendId;
        if (IsInSameRoom(friendId)) Invitations.Remove(friendId);
        else if (invited.state == InvitationState::OnHisWay) continue;
        else if (way != invitedTo) {
            TakeInvitationBack(friendId);
            if (IsComingBack() && invited.state == InvitationState::Waiting) missed.insert(friendId);
        } else if (invited.state == InvitationState::Waiting &&
                   StatusOf(friendId).playerStatus == ChatPlayerStatus::Offline) {
            Invitations.End(friendId, InvitationState::Offline);
            missed.insert(friendId);
        }
    }
    if (way == invitedTo) AskAgain();
    Invitations.Wait(Time().unscaledDelta);
    std::erase_if(invitedBy, [](const auto& received) { return IsInSameRoom(received.first); });
    TellInvitations();
}

// The room would open below them.
static void ShowRoom() {
    for (PopupScreen* popup : FindAll<PopupScreen>()) popup->OnCancel();
    if (const FriendsController* friends = FriendsController::Instance()) friends->ShowRoom();
}

// As far as is known: the service tells where a friend is a moment after he has said it himself, or the player is back.
bool PhotonChatManager::LeadsToFriend(const ReceivedInvitation& received, const std::string& sender) const {
    constexpr double SecondsUntilHeard = 3;
    const bool isKnown =
        IsConnected() && Time().unscaledElapsed > std::max(received.time, connectedTime) + SecondsUntilHeard;
    const ChatFriendStatus status = StatusOf(sender);
    return !isKnown || (status.Joinable() && status.message.Message == received.way);
}

void PhotonChatManager::AcceptInvitation(const std::string& sender) {
    const auto found = invitedBy.extract(sender);
    if (!found) return;
    const ReceivedInvitation& invitation = found.mapped();
    EndInvitation(PlayFabManager::Instance()->Account.PlayFabId, invitation.way);
    const auto follow = [sender, way = invitation.way] {
        MatchManager::Instance()->JoinRoom(way, sender, ShowRoom, {});
    };
    if (!MatchManager::Instance()->GameRunning() || !AskToLeaveMatch) return MenuManager::LeaveFor(follow);
    const std::string why = PlayFabManager::Instance()->FriendName(sender) + " " +
                            LocalizationManager::GetLocalizedValue(inviteForRoomMessage);
    AskToLeaveMatch(why, follow, [=, this] { return LeadsToFriend(invitation, sender); });
}

void PhotonChatManager::HandleInvitation(const std::string& sender, const PhotonChatMessage& invitation) {
    if (invitation.DetailedCode.empty())
        return ::vorlan::LogWarning(
            "Message is not of type InviteForRoom or DetailedCode is null: {0}", invitation.DetailedCode);
    ReceivedInvitation& received = invitedBy[sender];
    const bool isSeen = IsWaiting(received) && !received.notice.expired();
    received.way = invitation.DetailedCode;
    received.time = Time().unscaledElapsed;
    // Each has asked the other: one of them goes, and the other sees him come.
    const bool isAlone = Realtime().OtherPlayers().empty();
    if (isAlone && Invitations.IsWaitingFor(sender) && PlayFabManager::Instance()->Account.PlayFabId < sender)
        return AcceptInvitation(sender);
    if (isSeen) return;  // the next one only renews it
    const auto notice = std::make_shared<int>();
    received.notice = notice;
    const auto isWaiting = [=, this] {
        const auto found = invitedBy.find(sender);
        return found != invitedBy.end() && found->second.notice.lock() == notice && IsWaiting(found->second);
    };
    const auto refuse = [=, this] {
        if (const auto refused = invitedBy.extract(sender)) EndInvitation(sender, refused.mapped().way);
    };
    // In the language of whoever reads it, below the friend's name.
    VorlanManager::Instance()->ShowToast({.text = LocalizationManager::GetLocalizedValue(inviteForRoomMessage),
                                             .header = invitation.Username,
                                             .onClick = [=, this] { AcceptInvitation(sender); },
                                             .onRefuse = refuse,
                                             .isTrue = isWaiting,
                                             .seconds = std::numeric_limits<float>::infinity()},
        ToastLocation::Top);
}

// Either of them can have ended it, or the player himself at another device.
void PhotonChatManager::HandleEndOfInvitation(const std::string& sender, const std::string& way) {
    if (sender == PlayFabManager::Instance()->Account.PlayFabId) {
        std::erase_if(invitedBy, [&](const auto& received) { return received.second.way == way; });
        return;
    }
    if (way == invitedTo) {
        missed.erase(sender);
        return Invitations.End(sender, InvitationState::Refused);
    }
    const auto received = invitedBy.find(sender);
    if (received != invitedBy.end() && received->second.way == way) invitedBy.erase(received);
}

}  // namespace vorlan
