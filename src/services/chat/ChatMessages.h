#pragma once

#include "base/Describe.h"

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

// What a client and the chat service tell each other.
namespace vorlan::chat {

// Longer ones are refused.
inline constexpr size_t MaxMessageBytes = 8 * 1024;

struct Greet {
    std::string Version;  // only clients of one version meet
};
VORLAN_DESCRIBE(Greet, (), (Version))

struct SetPresence {
    int32_t Status = 0;  // 0 is offline
    std::string Text;
};
VORLAN_DESCRIBE(SetPresence, (), (Status, Text))

struct AddFriends {
    std::vector<std::string> UserIds;
};
VORLAN_DESCRIBE(AddFriends, (), (UserIds))

struct RemoveFriends {
    std::vector<std::string> UserIds;
};
VORLAN_DESCRIBE(RemoveFriends, (), (UserIds))

struct SendPrivate {
    std::string Target;
    std::string Text;
};
VORLAN_DESCRIBE(SendPrivate, (), (Target, Text))

struct Publish {
    std::string Channel;
    std::string Text;
};
VORLAN_DESCRIBE(Publish, (), (Channel, Text))

struct Subscribe {
    std::vector<std::string> Channels;
    int32_t HistoryLength = 0;  // of past lines that follow
};
VORLAN_DESCRIBE(Subscribe, (), (Channels, HistoryLength))

struct Unsubscribe {
    std::vector<std::string> Channels;
};
VORLAN_DESCRIBE(Unsubscribe, (), (Channels))

using Request =
    std::variant<Greet, SetPresence, AddFriends, RemoveFriends, SendPrivate, Publish, Subscribe, Unsubscribe>;

struct Welcome {};
VORLAN_DESCRIBE(Welcome, (), ())

struct PresenceChanged {
    std::string UserId;
    int32_t Status = 0;
    std::string Text;
};
VORLAN_DESCRIBE(PresenceChanged, (), (UserId, Status, Text))

struct PrivateMessage {
    std::string Sender;
    std::string Text;
    std::string Channel;  // the receiver's id, a colon and the other's
};
VORLAN_DESCRIBE(PrivateMessage, (), (Sender, Text, Channel))

struct ChannelMessages {
    std::string Channel;
    std::vector<std::string> Senders;  // of each text
    std::vector<std::string> Texts;
};
VORLAN_DESCRIBE(ChannelMessages, (), (Channel, Senders, Texts))

using Notice = std::variant<Welcome, PresenceChanged, PrivateMessage, ChannelMessages>;

}  // namespace vorlan::chat
