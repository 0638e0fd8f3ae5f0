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
        client.Status = 0;
        client.StatusText.clear();
        TellFriends(client);
        users.erase(user);
    }
    clients.erase(found);
}

bool ChatService::Receive(int id, const GameMessage& message, double now) {
    std::lock_guard lock(mutex);
    time = std::max(time, now);
    auto found = clients.find(id);
    if (found == clients.end() || message.channel != Channel::Ordered) return false;
    Client& client = found->second;
    const std::optional<chat::Request> request = ReadMessage<chat::Request>(message.bytes);
    if (message.bytes.size() > chat::MaxMessageBytes || !request) return false;
    if (std::holds_alternative<chat::Greet>(*request) == client.Version.has_value()) return false;
    const auto* presence = std::get_if<chat::SetPresence>(&*request);
    if (presence && presence->Text.size() > chat::MaxPresenceBytes) return false;
    std::visit([&](const auto& it) { Handle(client, it); }, *request);
    return true;
}

bool ChatService::Update(double now, Share) {
    std::lock_guard lock(mutex);
    time = std::max(time, now);
    while (!tellings.empty() && tellings.front().first <= time) {
        const Pair pair = std::move(tellings.front().second);
        tellings.pop_front();
        if (told.extract(pair).mapped()) TellPresence(pair);
    }
    return false;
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
    TellFriends(client);
}

// It says how to get to the player, so it is for those whom he calls friends, too.
void ChatService::TellFriends(const Client& client) {
    for (const std::string& userId : client.Friends) {
        const Client* other = FindUser(userId, *client.Version);
        if (other && other->Friends.contains(client.UserId)) TellPresence({client.UserId, userId});
    }
}

// Whatever changes within a second is told at its end.
void ChatService::TellPresence(const Pair& pair) {
    const auto [known, isNew] = told.try_emplace(pair, false);
    if (!isNew) {
        known->second = true;
        return;
    }
    tellings.emplace_back(time + 1, pair);
    SendPresence(pair);
}

void ChatService::SendPresence(const Pair& pair) {
    const auto& [userId, listener] = pair;
    const auto found = users.find(listener);
    if (found == users.end()) return;
    const Client& other = clients.at(found->second);
    if (!other.Friends.contains(userId)) return;
    const Client* client = FindUser(userId, *other.Version);
    const bool isKnown = client && client->Friends.contains(listener);
    Tell(other, isKnown ? chat::PresenceChanged{userId, client->Status, client->StatusText}
                        : chat::PresenceChanged{userId, 0, ""});
}

bool ChatService::MaySpeak(const std::string& userId, const std::string& listener) {
    return lines.Take(userId + " " + listener, time);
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
        if (other->Friends.contains(client.UserId)) {
            TellPresence({userId, client.UserId});
            TellPresence({client.UserId, userId});
        } else if (MaySpeak(client.UserId, userId)) {
            Tell(*other, chat::Befriended{client.UserId});
        }
    }
}

void ChatService::Handle(Client& client, const chat::RemoveFriends& friends) {
    for (const std::string& userId : friends.UserIds) {
        const Client* other = FindUser(userId, *client.Version);
        const bool isHeard = other && other->Friends.contains(client.UserId);
        if (client.Friends.erase(userId) > 0 && isHeard) TellPresence({client.UserId, userId});
    }
}

// The sender hears his own words, so that both see the same talk: he sees what is dropped, too.
void ChatService::Handle(Client& client, const chat::SendPrivate& message) {
    const std::string &sender = client.UserId, &target = message.Target;
    if (!MaySpeak(sender, target)) return;
    Tell(client, chat::PrivateMessage{sender, message.Text, sender + ":" + target});
    const Client* other = FindUser(target, *client.Version);
    if (other && other != &client) Tell(*other, chat::PrivateMessage{sender, message.Text, target + ":" + sender});
}

}  // namespace vorlan
