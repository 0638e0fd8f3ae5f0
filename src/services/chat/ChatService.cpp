#include "services/chat/ChatService.h"

#include "services/VariantMessage.h"

#include <algorithm>

namespace vorlan {

constexpr size_t LinesKept = 100;  // of each channel
constexpr size_t LinesInMessage = 10;
constexpr size_t MaxFriends = 2000, MaxChannels = 8;  // of a client; nobody hears of more

int ChatService::Connect(const std::string& userId, Line line) {
    std::lock_guard lock(mutex);
    const int id = ++lastClient;
    clients[id] = {.Id = id, .UserId = userId, .TheLine = std::move(line)};
    return id;
}

void ChatService::Disconnect(int id) {
    std::lock_guard lock(mutex);
    Forget(id);
}

void ChatService::Forget(int id) {
    auto found = clients.find(id);
    if (found == clients.end()) return;
    Client& client = found->second;
    if (auto user = users.find(client.UserId); user != users.end() && user->second == id) {
        Handle(client, chat::SetPresence{});
        users.erase(user);
    }
    while (!client.Channels.empty()) LeaveChannel(client, std::string(*client.Channels.begin()));
    clients.erase(found);
}

bool ChatService::Receive(int id, const GameMessage& message, double) {
    std::lock_guard lock(mutex);
    auto found = clients.find(id);
    if (found == clients.end() || message.channel != vorlan::Channel::Ordered) return false;
    Client& client = found->second;
    const std::optional<chat::Request> request = ReadMessage<chat::Request>(message.bytes);
    if (message.bytes.size() > chat::MaxMessageBytes || !request) return false;
    if (std::holds_alternative<chat::Greet>(*request) == client.Version.has_value()) return false;
    std::visit([&](const auto& it) { Handle(client, it); }, *request);
    return true;
}

void ChatService::Tell(const Client& client, const chat::Notice& notice) const {
    client.TheLine.Send({vorlan::Channel::Ordered, WriteMessage(notice)});
}

// A player's new connection takes the place of his old one.
void ChatService::Handle(Client& client, const chat::Greet& greeting) {
    if (auto user = users.find(client.UserId); user != users.end()) {
        const int old = user->second;
        const std::function<void()> close = clients.at(old).TheLine.Close;
        Forget(old);
        close();
    }
    users[client.UserId] = client.Id;
    client.Version = greeting.Version;
    Tell(client, chat::Welcome{});
}

void ChatService::Handle(Client& client, const chat::SetPresence& presence) {
    client.Status = presence.Status;
    client.StatusText = presence.Text;
    for (const auto& [id, other] : clients)
        if (other.Version == client.Version && other.Friends.contains(client.UserId))
            Tell(other, chat::PresenceChanged{client.UserId, presence.Status, presence.Text});
}

ChatService::Client* ChatService::FindUser(const std::string& userId, const std::string& version) {
    auto user = users.find(userId);
    if (user == users.end()) return nullptr;
    Client& client = clients.at(user->second);
    return client.Version == version ? &client : nullptr;
}

void ChatService::Handle(Client& client, const chat::AddFriends& friends) {
    for (const std::string& userId : friends.UserIds) {
        if (client.Friends.size() >= MaxFriends) return;
        client.Friends.insert(userId);
        const Client* other = FindUser(userId, *client.Version);
        Tell(client, chat::PresenceChanged{userId, other ? other->Status : 0, other ? other->StatusText : ""});
    }
}

void ChatService::Handle(Client& client, const chat::RemoveFriends& friends) {
    for (const std::string& userId : friends.UserIds) client.Friends.erase(userId);
}

// The sender hears his own words, so that both see the same talk.
void ChatService::Handle(Client& client, const chat::SendPrivate& message) {
    const std::string &sender = client.UserId, &target = message.Target;
    Tell(client, chat::PrivateMessage{sender, message.Text, sender + ":" + target});
    const Client* other = FindUser(target, *client.Version);
    if (other && other != &client) Tell(*other, chat::PrivateMessage{sender, message.Text, target + ":" + sender});
}

void ChatService::Handle(Client& client, const chat::Publish& message) {
    auto channel = channels.find({*client.Version, message.Channel});
    if (channel == channels.end() || !channel->second.Members.contains(client.Id)) return;
    auto& past = channel->second.Past;
    past.emplace_back(client.UserId, message.Text);
    if (past.size() > LinesKept) past.pop_front();
    const chat::ChannelMessages line{message.Channel, {client.UserId}, {message.Text}};
    for (int member : channel->second.Members) Tell(clients.at(member), line);
}

void ChatService::Handle(Client& client, const chat::Subscribe& wish) {
    for (const std::string& name : wish.Channels) {
        if (client.Channels.size() >= MaxChannels) return;
        client.Channels.insert(name);
        Channel& channel = channels[{*client.Version, name}];
        channel.Members.insert(client.Id);
        TellPast(client, name, channel, size_t(std::max(0, wish.HistoryLength)));
    }
}

void ChatService::TellPast(const Client& client, const std::string& name, const Channel& channel, size_t length) {
    const auto& past = channel.Past;
    chat::ChannelMessages lines{name};
    for (size_t i = past.size() - std::min(past.size(), length); i < past.size(); ++i) {
        lines.Senders.push_back(past[i].first);
        lines.Texts.push_back(past[i].second);
        if (lines.Texts.size() == LinesInMessage || i + 1 == past.size()) Tell(client, std::exchange(lines, {name}));
    }
}

void ChatService::Handle(Client& client, const chat::Unsubscribe& wish) {
    for (const std::string& name : wish.Channels) LeaveChannel(client, name);
}

void ChatService::LeaveChannel(Client& client, const std::string& name) {
    if (client.Channels.erase(name) == 0) return;
    auto channel = channels.find({*client.Version, name});
    channel->second.Members.erase(client.Id);
    if (channel->second.Members.empty()) channels.erase(channel);
}

}  // namespace vorlan
