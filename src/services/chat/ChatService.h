#pragma once

#include "net/GameService.h"
#include "services/chat/ChatMessages.h"

#include <map>
#include <mutex>
#include <set>

namespace vorlan {

// Presence and whispers among friends, wherever they fight.
class ChatService : public GameService {
public:
    int Connect(const std::string& userId, Line line) override;
    void Disconnect(int client) override;
    bool Receive(int client, const GameMessage& message, double now) override;
    bool Update(double, Share) override { return false; }

private:
    struct Client {
        int Id = 0;
        std::string UserId;
        Line TheLine;
        std::optional<std::string> Version;  // none before it has greeted
        int Status = 0;
        std::string StatusText;
        std::set<std::string> Friends;  // as the player says; each must name the other
    };

    void Forget(int client);
    void Tell(const Client& client, const chat::Notice& notice) const;
    void TellPresence(const Client& client, const Client& listener) const;
    Client* FindUser(const std::string& userId, const std::string& version);

    void Handle(Client& client, const chat::Greet& greeting);
    void Handle(Client& client, const chat::SetPresence& presence);
    void Handle(Client& client, const chat::AddFriends& friends);
    void Handle(Client& client, const chat::RemoveFriends& friends);
    void Handle(Client& client, const chat::SendPrivate& message);

    std::mutex mutex;  // for all that follows
    int lastClient = 0;
    std::map<int, Client> clients;
    std::map<std::string, int> users;  // by their id, once they have greeted
};

}  // namespace vorlan
