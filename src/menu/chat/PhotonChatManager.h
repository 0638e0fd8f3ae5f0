#pragma once

#include "app/DebuggableComponent.h"
#include "menu/chat/ChatHistory.h"
#include "menu/chat/ChatRecords.h"
#include "menu/chat/RoomInvitations.h"
#include "services/chat/ChatClient.h"
#include "services/rooms/RoomCallbacks.h"

#include <functional>
#include <map>
#include <optional>
#include <set>

namespace vorlan {

// Talk among friends, in rooms, and among strangers where the content names public channels. It connects by itself once the
// player is known, tells his friends where he is, and shows what is said where no window does.
class PhotonChatManager : public DebuggableComponent, ChatCallbacks, RoomCallbacks {
public:
    PhotonChatManager() : client(*this) {}
    static PhotonChatManager* Instance() { return instance.Get(); }
    static constexpr size_t MaxLetters = 500;  // of a line

    bool chatEnabled = true;
    CloudRegionCode chatRegion = CloudRegionCode::eu;  // friends talk here wherever they fight
    int maxMessageInMemory = 100;                      // lines of each channel
    float minRetryWaitTime = 5;                        // seconds between two tries to connect
    std::vector<ChatPlayerStatus> chattablePlayerStatusses;
    std::string inviteForRoomMessage;  // keys of texts
    std::string helpText;
    bool channelsEnabled = false;
    std::vector<std::string> channelsToJoinOnConnect;  // public ones; the service has to know them as well
    int historyLengthToFetch = 0;                      // lines that were said there before
    int maxMessages = 2;                               // of those that arrive there together, as notices

    bool IsConnected() const { return client.IsConnected(); }
    std::map<std::string, ChatFriendStatus> friendsStatus;  // by the friend's id
    ChatFriendStatus StatusOf(const std::string& friendId) const;
    bool IsChattableStatus(ChatPlayerStatus status) const;

    const vorlan::ChatHistory& History() const { return history; }
    void ClearHistory(const std::string& channel);
    bool HasUnread(const std::string& friendId) const;
    void MarkAsRead(const std::string& channel) { MarkUnread(channel, false); }
    std::string NewestTalk() const;  // its channel, with a friend; empty when the player hasn't talked to any

    void SendPrivateMessage(const std::string& target, const std::string& text);
    void PublishMessage(const std::string& channel, const std::string& text);  // to all in the room, or a public one
    static void ShowChatPopup(const std::string& channel, bool isPrivate);     // nothing outside the menu
    static std::string GetPrivateChannelName(const std::string& friendId);
    static std::string RoomChatChannelName();  // empty outside a room with friends

    // Public channels, in PhotonChatManagerChannels.cpp
    void Subscribe(std::string channel);
    void UnSubscribe(std::string channel);
    const std::vector<std::string>& PublicChannels() const { return publicChannels; }  // that the player hears
    bool HearsInPublic(const std::string& channel) const;
    Listeners<const std::vector<std::string>&, const std::vector<bool>&> OnSubscribedAction;  // and whether it worked
    Listeners<const std::vector<std::string>&> OnUnsubscribedAction;

    // Into the room that the player is in, in PhotonChatManagerInvitations.cpp
    RoomInvitations Invitations;
    void InviteFriend(const std::string& target);
    void TakeInvitationBack(const std::string& target);
    std::vector<InvitedFriend> InvitedToRoom() const;  // by anybody in it

    // A view that shows the line says so, and then there is no toast.
    std::function<bool(const std::string& channel)> OnMessage;
    // The match's, for whoever is invited out of it: asks him whether he means that, as long as there is anywhere to go, and
    // then follows his friend.
    std::function<void(const std::string& why, std::function<void()> follow, std::function<bool()> isOpen)>
        AskToLeaveMatch;
    Listeners<const std::string&, const ChatFriendStatus&> OnPlayerStatusChange;

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnQuit() override;

    void OnConnected() override;
    void OnDisconnected() override;
    void OnStatusUpdate(const std::string& user, int status, const std::string& message) override;
    void OnPrivateMessage(const chat::PrivateMessage& message) override;
    void OnBefriended(const std::string& user) override;
    void OnSubscribed(const std::vector<std::string>& channels, const std::vector<bool>& results) override;
    void OnUnsubscribed(const std::vector<std::string>& channels) override;
    void OnGetMessages(const chat::PublicMessages& messages) override;
    void OnRpc(const RoomMember& caller, const std::string& name, std::span<const uint8_t> arguments) override;

    void SaveHistory();
    void Connect();
    ChatFriendStatus Presence() const;  // as friends should see the player now
    void TellPresence();
    void FollowRoom();
    void SyncFriends(const std::set<std::string>& now);
    void LookForNewFriends();
    void LookAgain(const std::set<std::string>& befriended, const std::vector<chat::PrivateMessage>& whispers);
    void Welcome(const std::string& newFriend) const;
    static std::optional<PhotonChatMessage> Read(const std::string& text);  // none of what no game writes
    void HearRoom(const std::string& sender, const std::string& text);
    void FollowName();
    bool Remember(
        const std::string& channel, const std::vector<PhotonChatMessage>& messages);  // whether a view shows it
    bool IsUnread(const std::string& channel) const;
    void MarkUnread(const std::string& channel, bool isUnread);
    void SayUnsaid();
    Routine CRTrust(std::string friendId, std::string lineId);
    void HandleWhisper(const chat::PrivateMessage& whisper);
    void Announce(const PhotonChatMessage& message, const std::string& channel, bool isPrivate);
    void ShowNotice(const PhotonChatMessage& message, const std::string& channel, bool isPrivate);
    bool ShowMessageToast() const;

    std::vector<std::string>& WantedChannels();
    void JoinWantedChannels();
    void ForgetPublicChannels();
    std::string NameInPublic(const chat::PublicMessage& line) const;

    void FollowInvitations();
    void AskAgain();
    void TellInvitations() const;
    void HandleInvitation(const std::string& sender, const PhotonChatMessage& invitation);
    void HandleEndOfInvitation(const std::string& sender, const std::string& way);
    void EndInvitation(const std::string& target, const std::string& way);
    void AcceptInvitation(const std::string& sender);

    static inline Ref<PhotonChatManager> instance;
    ChatClient client;
    vorlan::ChatHistory history;
    bool isHistoryNew = false;       // and isn't stored yet
    std::set<std::string> justSaid;  // ids of unsure lines, while the friend still seems to be there
    int noticesInFrame = 0;          // of messages
    std::string connectedAs;         // the player's id
    std::string ownName;             // that his lines begin with
    double triedTime = -1e9, connectedTime = -1e9, saidTime = -1e9;
    std::set<std::string> friends;
    std::set<std::string> newFriends;  // who say that they are, and aren't among them
    std::set<std::string> toWelcome;   // among them, once the accounts know them
    double befriendedTime = -1e9;
    std::vector<chat::PrivateMessage> ofStrangers;  // who may be friends by now
    std::optional<ChatFriendStatus> toldPresence;
    std::string roomChannel;
    std::optional<std::vector<std::string>> wantedChannels;  // also without a line; none before anybody has asked
    std::vector<std::string> publicChannels;
    std::string invitedTo;         // the way to the room that friends are invited to
    std::set<std::string> missed;  // since they, or the player, were away; they are asked again afterwards
    struct ReceivedInvitation {
        std::string way;  // to the room
        double time = -1e9;
        std::weak_ptr<int> notice;  // as long as the player sees one
    };
    bool IsWaiting(const ReceivedInvitation& received) const;
    bool LeadsToFriend(const ReceivedInvitation& received, const std::string& sender) const;
    std::map<std::string, ReceivedInvitation> invitedBy;  // those that wait for the player's answer, by their senders
    std::vector<Subscription> subscriptions;
};

}  // namespace vorlan
