#include "services/chat/ChatService.h"

#include "services/VariantMessage.h"
#include "services/chat/ChatPlayerStatus.h"

#include <algorithm>

namespace vorlan {

constexpr size_t MaxFriends = 2000;     // of a player; nobody hears of more
constexpr size_t MaxIdBytes = 64;       // nobody has a longer one
constexpr size_t MaxDevices = 3;        // of a player
constexpr int MaxTellingsAtOnce = 200;  // the next ones a moment later
constexpr double LongTime = 3600;       // seconds that a device has been here
constexpr const char* Everybody = "";   // among his friends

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
    const auto gone = clients.extract(id);
    if (!gone || !gone.mapped().Version) return;
    publicChannels.Leave(id);
    const std::string& userId = gone.mapped().UserId;
    const auto user = users.find(userId);
    std::erase(user->second.Clients, id);
    TellFriends(userId);
    if (user->second.Clients.empty()) users.erase(user);
}

static size_t NamesIn(const chat::AddFriends& it) { return it.UserIds.size(); }
static size_t NamesIn(const chat::RemoveFriends& it) { return it.UserIds.size(); }
static size_t NamesIn(const chat::Subscribe& it) { return it.Channels.size(); }
static size_t NamesIn(const chat::Unsubscribe& it) { return it.Channels.size(); }
static size_t NamesIn(const auto&) { return 0; }

bool ChatService::Receive(int id, const GameMessage& message, double now) {
    std::lock_guard lock(mutex);
    time = std::max(time, now);
    auto found = clients.find(id);
    if (found == clients.end()) return true;  // on its way when a newer device took the place of this one
    Client& client = found->second;
    if (message.channel != Channel::Ordered || message.bytes.size() > chat::MaxMessageBytes) return false;
    if (IsOfNewerKind<chat::Request>(message.bytes)) return true;
    const std::optional<chat::Request> request = ReadMessage<chat::Request>(message.bytes);
    if (!request || std::holds_alternative<chat::Greet>(*request) == client.Version.has_value()) return false;
    const auto* presence = std::get_if<chat::SetPresence>(&*request);
    if (presence && presence->Text.size() > chat::MaxPresenceBytes) return false;
    const auto* line = std::get_if<chat::Publish>(&*request);
    if (line && line->Text.size() > chat::MaxPublicBytes) return false;
    const size_t names = std::visit([](const auto& it) { return NamesIn(it); }, *request);
    if (!client.Lookups.Take(time, double(names))) return false;
    std::visit([&](const auto& it) { Handle(client, it); }, *request);
    return true;
}

// Matches don't wait for those who talk.
bool ChatService::Update(double now, Share) {
    const std::unique_lock lock(mutex, std::try_to_lock);
    if (!lock) return false;
    time = std::max(time, now);
    whispers.ForgetOld(time);
    for (int left = MaxTellingsAtOnce; left > 0 && !tellings.empty() && tellings.front().first <= time; --left) {
        const Pair pair = std::move(tellings.front().second);
        tellings.pop_front();
        if (told.extract(pair).mapped()) TellPresence(pair);
    }
    TellPublicNews();
    return false;
}

void ChatService::Tell(const Client& client, const chat::Notice& notice) {
    client.TheLine.Send({Channel::Ordered, WriteMessage(notice)});
}

// At all his devices that have this version.
void ChatService::Tell(const std::string& userId, const std::string& version, const chat::Notice& notice) const {
    const auto user = users.find(userId);
    if (user == users.end()) return;
    for (const int id : user->second.Clients)
        if (const Client& client = clients.at(id); client.Version == version) Tell(client, notice);
}

// Those of his devices that have long been here come in anew. Whoever has stolen the account can't, once its owner has set a new
// password.
void ChatService::Handle(Client& client, const chat::Greet& greeting) {
    client.Version = greeting.Version;
    User& user = users[client.UserId];
    user.Clients.push_back(client.Id);
    client.GreetedTime = time;
    for (const int id : std::vector(user.Clients)) {
        const bool isOld = clients.at(id).GreetedTime + LongTime < time;
        if (user.Clients.size() <= MaxDevices && !isOld) continue;
        const std::function<void()> close = clients.at(id).TheLine.Close;
        Forget(id);
        close();
    }
    Tell(client, chat::Welcome{});
    for (const auto& [userId, other] : users)  // some may have made friends with him before he came
        if (other.Friends.contains(client.UserId) && !user.Friends.contains(userId) &&
            FindShown(userId, greeting.Version))
            Tell(client, chat::Befriended{userId});
}

void ChatService::Handle(Client& client, const chat::SetPresence& presence) {
    client.Status = presence.Status;
    client.StatusText = presence.Text;
    TellPresence({client.UserId, Everybody});
}

bool ChatService::Names(const std::string& userId, const std::string& friendId) const {
    const auto user = users.find(userId);
    return user != users.end() && user->second.Friends.contains(friendId);
}

// It says how to get to the player, so it is for those whom he calls friends, too.
void ChatService::TellFriends(const std::string& userId) {
    const auto user = users.find(userId);
    if (user == users.end()) return;  // they have been told that he is gone
    for (const std::string& friendId : user->second.Friends)
        if (Names(friendId, userId)) TellPresence({userId, friendId});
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

// Whoever has opened the game on several devices is where he meets others, or else at the one that he has opened last.
const ChatService::Client* ChatService::FindShown(const std::string& userId, const std::string& version) const {
    const auto rank = [](const Client& client) {
        const bool isWithOthers =
            client.Status == int(ChatPlayerStatus::Playing) || client.Status == int(ChatPlayerStatus::InRoom);
        return isWithOthers ? 2 : int(client.Status != int(ChatPlayerStatus::Offline));
    };
    const Client* shown = nullptr;
    const auto user = users.find(userId);
    if (user == users.end()) return nullptr;
    for (const int id : user->second.Clients) {
        const Client& client = clients.at(id);
        if (client.Version == version && (!shown || rank(client) >= rank(*shown))) shown = &client;
    }
    return shown;
}

void ChatService::SendPresence(const Pair& pair) {
    const auto& [userId, listener] = pair;
    if (listener == Everybody) return TellFriends(userId);
    if (!Names(listener, userId)) return;
    for (const int id : users.at(listener).Clients) {
        const Client& client = clients.at(id);
        const Client* shown = Names(userId, listener) ? FindShown(userId, *client.Version) : nullptr;
        Tell(client, shown ? chat::PresenceChanged{userId, shown->Status, shown->StatusText}
                           : chat::PresenceChanged{userId, int(ChatPlayerStatus::Offline), ""});
    }
}

bool ChatService::MaySpeak(const std::string& userId, const std::string& listener) {
    return lines.Take(userId + " " + listener, time);
}

// A device that comes later names those whom another one has named, and wants to know where they are as well.
void ChatService::Handle(Client& client, const chat::AddFriends& friends) {
    const std::string& own = client.UserId;
    std::set<std::string>& known = users.at(own).Friends;
    for (const std::string& userId : friends.UserIds) {
        const bool isNew = !known.contains(userId);
        if (userId.size() > MaxIdBytes || (isNew && known.size() >= MaxFriends)) continue;
        known.insert(userId);
        if (Names(userId, own)) {
            TellPresence({userId, own});
            if (isNew) TellPresence({own, userId});
        } else if (isNew && FindShown(userId, *client.Version) && MaySpeak(own, userId)) {
            Tell(userId, *client.Version, chat::Befriended{own});
        }
    }
    Remind(client, friends.UserIds);
}

// He may have heard some of it, and leaves that out.
void ChatService::Remind(const Client& client, const std::vector<std::string>& friends) {
    constexpr size_t MostBytes = 64 * 1024;
    std::vector<chat::PrivateMessage> said;
    size_t bytes = 0;
    for (const std::string& userId : friends)
        for (const RecentWhispers::Whisper* whisper : whispers.Between(client.UserId, userId)) {
            bytes += whisper->Text.size();
            if (whisper->Version == client.Version && bytes <= MostBytes)
                said.push_back({whisper->Speaker, whisper->Text, client.UserId + ":" + userId, whisper->Id});
        }
    if (said.empty() || !reminders.Take(client.UserId, time)) return;
    for (const chat::PrivateMessage& message : said) Tell(client, message);
}

void ChatService::Handle(Client& client, const chat::RemoveFriends& friends) {
    for (const std::string& userId : friends.UserIds)
        if (users.at(client.UserId).Friends.erase(userId) > 0 && Names(userId, client.UserId))
            TellPresence({client.UserId, userId});
}

// The sender hears his own words, so that both see the same talk: he sees what is dropped, too.
void ChatService::Say(
    const Client& client, const std::string& target, const std::string& text, const std::string& id) const {
    const std::string& sender = client.UserId;
    Tell(sender, *client.Version, chat::PrivateMessage{sender, text, sender + ":" + target, id});
    if (target != sender) Tell(target, *client.Version, chat::PrivateMessage{sender, text, target + ":" + sender, id});
}

void ChatService::Handle(Client& client, const chat::SendPrivate& message) {
    if (message.Target.size() <= MaxIdBytes && MaySpeak(client.UserId, message.Target))
        Say(client, message.Target, message.Text, "");
}

// A friend who isn't here calls the sender one as soon as he comes, or isn't told.
void ChatService::Handle(Client& client, const chat::Whisper& whisper) {
    const std::string &sender = client.UserId, &target = whisper.Target;
    if (std::max(target.size(), whisper.Id.size()) > MaxIdBytes) return;
    if (whispers.Contains(sender, target, whisper.Id))  // he hasn't heard himself
        return Tell(client, chat::PrivateMessage{sender, whisper.Text, sender + ":" + target, whisper.Id});
    if (!MaySpeak(sender, target)) return;
    Say(client, target, whisper.Text, whisper.Id);
    if (Names(sender, target) && (!users.contains(target) || Names(target, sender)))
        whispers.Keep(target, {time, sender, *client.Version, whisper.Id, whisper.Text});
}

// --- Strangers ---

void ChatService::Handle(Client& client, const chat::Subscribe& wish) {
    chat::Subscribed answer{.Channels = wish.Channels};
    for (const std::string& channel : wish.Channels) answer.Results.push_back(publicChannels.Enter(channel, client.Id));
    Tell(client, answer);
    for (size_t i = 0; i < wish.Channels.size() && wish.HistoryLength > 0; ++i) {
        const std::string& channel = wish.Channels[i];
        if (!answer.Results[i] || !reminders.Take(client.UserId, time)) continue;
        auto lines = publicChannels.LastLines(channel, *client.Version, wish.HistoryLength);
        if (!lines.empty()) Tell(client, chat::PublicMessages{channel, std::move(lines)});
    }
}

void ChatService::Handle(Client& client, const chat::Unsubscribe& wish) {
    for (const std::string& channel : wish.Channels) publicChannels.Leave(channel, client.Id);
    Tell(client, chat::Unsubscribed{wish.Channels});
}

void ChatService::Handle(Client& client, const chat::Publish& line) {
    publicChannels.Say(client.Id, client.UserId, *client.Version, line, time);
}

void ChatService::TellPublicNews() {
    for (const PublicChannels::News& news : publicChannels.TakeNews(time)) {
        const std::vector<uint8_t> bytes = WriteMessage(chat::Notice(news.Messages));
        for (const int id : publicChannels.Listeners(news.Messages.Channel))
            if (const Client& client = clients.at(id); client.Version == news.Version)
                client.TheLine.Send({Channel::Ordered, bytes});
    }
}

}  // namespace vorlan
