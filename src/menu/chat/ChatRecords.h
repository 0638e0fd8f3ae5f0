#pragma once

#include "services/chat/ChatPlayerStatus.h"

#include <string>

namespace vorlan {

enum class ChatFriendStatusMessageType { None, JoinRoom };
VORLAN_DESCRIBE_ENUM(ChatFriendStatusMessageType, None, JoinRoom)

// Tells friends the way to the room that somebody is in.
struct ChatFriendStatusMessage {
    ChatFriendStatusMessageType Type = ChatFriendStatusMessageType::None;
    std::string Message;
    friend bool operator==(const ChatFriendStatusMessage&, const ChatFriendStatusMessage&) = default;
};
VORLAN_DESCRIBE(ChatFriendStatusMessage, (), (Type, Message))

struct ChatFriendStatus {
    ChatPlayerStatus playerStatus = ChatPlayerStatus::Offline;
    ChatFriendStatusMessage message;
    friend bool operator==(const ChatFriendStatus&, const ChatFriendStatus&) = default;

    bool ShowsWay() const { return message.Type == ChatFriendStatusMessageType::JoinRoom && !message.Message.empty(); }
    bool Joinable() const { return playerStatus == ChatPlayerStatus::InRoom && ShowsWay(); }
    bool Spectatable() const {
        return (playerStatus == ChatPlayerStatus::Playing || playerStatus == ChatPlayerStatus::InRoom) && ShowsWay();
    }
    bool IsAboutToFight() const { return playerStatus == ChatPlayerStatus::InRoom && !ShowsWay(); }
    bool Invitable() const;          // from a room that others can reach, or to one that opens for it
    static bool CanInviteFriends();  // the player is in a room that others can reach
    static bool CanFollowFriends();  // there is nobody else in it whom he would leave
};

// An invitation is ended by its sender, who takes it back, or by the friend, who can't come.
enum class PhotonChatMessageTypes { Text, InviteForRoom, EndInvitation };
VORLAN_DESCRIBE_ENUM(PhotonChatMessageTypes, Text, InviteForRoom, EndInvitation)

struct PhotonChatMessage {
    std::string Username;  // as the sender calls himself
    std::string msg;
    PhotonChatMessageTypes Type = PhotonChatMessageTypes::Text;
    std::string DetailedCode;  // the way to the room of an invitation

    std::string ToMessageString() const { return Username + ": " + msg; }
};
VORLAN_DESCRIBE(PhotonChatMessage, (), (Username, msg, Type, DetailedCode))

}  // namespace vorlan
