#pragma once

#include "sim/kernel/Serialize.h"

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

// What a client and the chat service tell each other.
namespace vorlan::chat {

// Longer ones are refused.
inline constexpr size_t MaxMessageBytes = 8 * 1024, MaxPresenceBytes = 1024, MaxPublicBytes = 2560;

struct Greet {
    std::string Version;  // only clients of one version meet
};
VORLAN_DESCRIBE(Greet, (), (Version))

struct SetPresence {
    int32_t Status = 0;  // a ChatPlayerStatus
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

// The same, but friends who had no line just then are told when they come back. Said again under its id it counts once.
struct Whisper {
    std::string Target;
    std::string Text;
    std::string Id;
};
VORLAN_DESCRIBE(Whisper, (), (Target, Text, Id))

// To hear what is said in public channels from now on, and so many of the last lines.
struct Subscribe {
    std::vector<std::string> Channels;
    int32_t HistoryLength = 0;
};
VORLAN_DESCRIBE(Subscribe, (), (Channels, HistoryLength))

struct Unsubscribe {
    std::vector<std::string> Channels;
};
VORLAN_DESCRIBE(Unsubscribe, (), (Channels))

// To all who hear the channel, as whoever says it does.
struct Publish {
    std::string Channel;
    std::string Text;
};
VORLAN_DESCRIBE(Publish, (), (Channel, Text))

// New ones stand at the end: games know them by their places.
using Request =
    std::variant<Greet, SetPresence, AddFriends, RemoveFriends, SendPrivate, Whisper, Subscribe, Unsubscribe, Publish>;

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
    std::string Channel;         // the receiver's id, a colon and the other's
    sim::Newer<std::string> Id;  // of a whisper, which may be told several times
};
VORLAN_DESCRIBE(PrivateMessage, (), (Sender, Text, Channel, Id))

// Somebody calls this player his friend, who doesn't do so himself. He may not have heard of it yet.
struct Befriended {
    std::string UserId;
};
VORLAN_DESCRIBE(Befriended, (), (UserId))

struct Subscribed {
    std::vector<std::string> Channels;
    std::vector<uint8_t> Results;  // of each: 0 for one that doesn't exist or is full
};
VORLAN_DESCRIBE(Subscribed, (), (Channels, Results))

struct Unsubscribed {
    std::vector<std::string> Channels;
};
VORLAN_DESCRIBE(Unsubscribed, (), (Channels))

struct PublicMessage {
    std::string Sender;
    std::string Name;  // of the sender, as the accounts have it
    std::string Text;
    std::string Id;  // of the line, which may be told several times
};
VORLAN_DESCRIBE(PublicMessage, (), (Sender, Name, Text, Id))

struct PublicMessages {
    std::string Channel;
    std::vector<PublicMessage> Messages;
};
VORLAN_DESCRIBE(PublicMessages, (), (Channel, Messages))

using Notice =
    std::variant<Welcome, PresenceChanged, PrivateMessage, Befriended, Subscribed, Unsubscribed, PublicMessages>;

}  // namespace vorlan::chat
