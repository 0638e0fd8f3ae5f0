#pragma once

#include "base/Budget.h"
#include "net/GameService.h"
#include "net/Limit.h"
#include "services/chat/ChatMessages.h"
#include "services/chat/PublicChannels.h"
#include "services/chat/RecentWhispers.h"

#include <deque>
#include <map>
#include <mutex>
#include <set>

namespace vorlan {

// Presence and whispers among friends, wherever they fight. A player may have the game open on several devices: all of them
// hear what he is told and what he says. Nobody can flood another one's game: what goes beyond a lively talk is dropped, and
// presence is told once a second at most. A line can be dead for ten seconds before anybody notices, so whoever comes back is
// told again what he and his friends have whispered meanwhile. Strangers hear each other in public channels, if there are any.
class ChatService : public GameService {
public:
    explicit ChatService(const std::vector<std::string>& channels = {}, PublicChannels::NameOf nameOf = {})
        : publicChannels(channels, std::move(nameOf)) {}

    int Connect(const std::string& userId, Line line) override;
    void Disconnect(int client) override;
    bool Receive(int client, const GameMessage& message, double now) override;
    bool Update(double now, Share share) override;

private:
    struct Client {
        int Id = 0;
        std::string UserId;
        Line TheLine;
        std::optional<std::string> Version;  // none before it has greeted
        double GreetedTime = 0;
        int Status = 0;
        std::string StatusText;
        Budget Lookups{4000, 100};  // of friends that it adds and removes
    };
    struct User {
        std::vector<int> Clients;       // that have greeted, the oldest first
        std::set<std::string> Friends;  // as the player says; each must name the other
    };

    void Forget(int client);
    static void Tell(const Client& client, const chat::Notice& notice);
    void Tell(const std::string& userId, const std::string& version, const chat::Notice& notice) const;
    bool MaySpeak(const std::string& userId, const std::string& listener);
    void Say(const Client& client, const std::string& target, const std::string& text, const std::string& id) const;
    void Remind(const Client& client, const std::vector<std::string>& friends);
    bool Names(const std::string& userId, const std::string& friendId) const;
    const Client* FindShown(const std::string& userId, const std::string& version) const;
    using Pair = std::pair<std::string, std::string>;  // a player and who hears of him
    void TellFriends(const std::string& userId);
    void TellPresence(const Pair& pair);
    void SendPresence(const Pair& pair);
    void TellPublicNews();

    void Handle(Client& client, const chat::Greet& greeting);
    void Handle(Client& client, const chat::SetPresence& presence);
    void Handle(Client& client, const chat::AddFriends& friends);
    void Handle(Client& client, const chat::RemoveFriends& friends);
    void Handle(Client& client, const chat::SendPrivate& message);
    void Handle(Client& client, const chat::Whisper& whisper);
    void Handle(Client& client, const chat::Subscribe& wish);
    void Handle(Client& client, const chat::Unsubscribe& wish);
    void Handle(Client& client, const chat::Publish& line);

    std::mutex mutex;  // for all that follows
    int lastClient = 0;
    std::map<int, Client> clients;
    std::map<std::string, User> users;             // by their ids, as long as they have clients
    double time = 0;                               // by the caller's clock
    Limit lines{10, std::chrono::seconds(1)};      // from one player to another
    Limit reminders{10, std::chrono::seconds(5)};  // of one player
    RecentWhispers whispers;
    PublicChannels publicChannels;
    std::map<Pair, bool> told;                     // within the last second, and whether it has changed again
    std::deque<std::pair<double, Pair>> tellings;  // when that second is over
};

}  // namespace vorlan
