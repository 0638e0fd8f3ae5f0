#pragma once

#include "net/GameService.h"
#include "services/chat/ChatMessages.h"

#include <deque>
#include <map>
#include <mutex>
#include <set>

namespace vorlan {

// Presence, whispers and channels of one region.
class ChatService : public GameService {
public:
    int Connect(const std::string& userId, Line line) override;
    void Disconnect(int client) override;
    bool Receive(int client, const GameMessage& message, double now) override;
    void Update(double, Share) override {}

private:
    struct Client {
        int Id = 0;
        std::string UserId;
        Line TheLine;
        std::optional<std::string> Version;  // none before it has greeted
        int Status = 0;
        std::string StatusText;
        std::set<std::string> Friends;  // whose presence it hears of
        std::set<std::string> Channels;
    };
    struct Channel {
        std::set<int> Members;
        std::deque<std::pair<std::string, std::string>> Past;  // senders and texts
    };
    using ChannelName = std::pair<std::string, std::string>;  // the version of those who meet there, and the name

    void Forget(int client);
    void Tell(const Client& client, const chat::Notice& notice) const;
    void LeaveChannel(Client& client, const std::string& name);
    void TellPast(const Client& client, const std::string& name, const Channel& channel, size_t length);
    Client* FindUser(const std::string& userId, const std::string& version);

    void Handle(Client& client, const chat::Greet& greeting);
    void Handle(Client& client, const chat::SetPresence& presence);
    void Handle(Client& client, const chat::AddFriends& friends);
    void Handle(Client& client, const chat::RemoveFriends& friends);
    void Handle(Client& client, const chat::SendPrivate& message);
    void Handle(Client& client, const chat::Publish& message);
    void Handle(Client& client, const chat::Subscribe& wish);
    void Handle(Client& client, const chat::Unsubscribe& wish);

    std::mutex mutex;  // for all that follows
    int lastClient = 0;
    std::map<int, Client> clients;
    std::map<std::string, int> users;  // by their id, once they have greeted
    std::map<ChannelName, Channel> channels;
};

}  // namespace vorlan
