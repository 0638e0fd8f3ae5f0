#include "services/chat/ChatService.h"

#include "services/VariantMessage.h"

#include <algorithm>

namespace vorlan {

constexpr size_t MaxFriends = 2000;  // of a client; nobody hears of more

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
    clients.erase(found);
}

bool ChatService::Receive(int id, const GameMessage& message, double) {
    std::lock_guard lock(mutex);
    auto found = clients.find(id);
    if (found == clients.end() || message.channel != Channel::Ordered) return false;
    Client& client = found->second;
    const std::optional<chat::Request> request = ReadMessage<chat::Request>(message.bytes);
    if (message.bytes.size() > chat::MaxMessageBytes || !request) return false;
    if (std::holds_alternative<chat::Greet>(*request) == client.Version.has_value()) return false;
    std::visit([&](const auto& it) { Handle(client, it); }, *request);
    return true;
}

void ChatService::Tell(const Client& client, const chat::Notice& notice) const {
    client.TheLine.Send({Channel::Ordered, WriteMessage(notice)});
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
    for (const auto& [id, other] : clients)  // some may have made friends with him before he came
        if (other.Version == client.Version && other.Friends.contains(client.UserId))
            Tell(client, chat::Befriended{other.UserId});
}

void ChatService::Handle(Client& client, const chat::SetPresence& presence) {
    client.Status = presence.Status;
    client.StatusText = presence.Text;
    for (const std::string& userId : client.Friends)
        if (const Client* other = FindUser(userId, *client.Version)) TellPresence(client, *other);
}

// It says how to get to the player, so it is for those whom he calls friends, too.
void ChatService::TellPresence(const Client& client, const Client& listener) const {
    if (client.Friends.contains(listener.UserId) && listener.Friends.contains(client.UserId))
        Tell(listener, chat::PresenceChanged{client.UserId, client.Status, client.StatusText});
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
        const bool isNew = client.Friends.insert(userId).second;
        const Client* other = FindUser(userId, *client.Version);
        if (!other || !isNew) continue;
        TellPresence(*other, client);
        TellPresence(client, *other);
        if (!other->Friends.contains(client.UserId)) Tell(*other, chat::Befriended{client.UserId});
    }
}

void ChatService::Handle(Client& client, const chat::RemoveFriends& friends) {
    for (const std::string& userId : friends.UserIds) {
        const Client* other = FindUser(userId, *client.Version);
        const bool isHeard = other && other->Friends.contains(client.UserId);
        if (client.Friends.erase(userId) > 0 && isHeard) Tell(*other, chat::PresenceChanged{client.UserId, 0, ""});
    }
}

// The sender hears his own words, so that both see the same talk.
void ChatService::Handle(Client& client, const chat::SendPrivate& message) {
    const std::string &sender = client.UserId, &target = message.Target;
    Tell(client, chat::PrivateMessage{sender, message.Text, sender + ":" + target});
    const Client* other = FindUser(target, *client.Version);
    if (other && other != &client) Tell(*other, chat::PrivateMessage{sender, message.Text, target + ":" + sender});
}

}  // namespace vorlan
