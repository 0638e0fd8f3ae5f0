// How the player hears strangers, and they him.

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "menu/chat/PhotonChatManager.h"
#include "player/account/PlayFabManager.h"

#include <algorithm>

namespace vorlan {

// The first call copies channelsToJoinOnConnect, or nothing if channels are disabled. From then on
// the list is the player's own, so one that he has emptied stays empty instead of being filled
// again.
std::vector<std::string>& PhotonChatManager::WantedChannels() {
    if (!wantedChannels) wantedChannels = channelsEnabled ? channelsToJoinOnConnect : std::vector<std::string>();
    return *wantedChannels;
}

void PhotonChatManager::Subscribe(std::string channel) {
    std::vector<std::string>& wanted = WantedChannels();
    if (std::ranges::count(wanted, channel) == 0) wanted.push_back(channel);
    // This comes last because it moves the name away. It is sent even when the channel was wanted
    // already; publicChannels grows only once OnSubscribed brings the answer.
    client.Subscribe({std::move(channel)}, historyLengthToFetch);
}

void PhotonChatManager::UnSubscribe(std::string channel) {
    std::erase(WantedChannels(), channel);
    client.Unsubscribe({std::move(channel)});
}

bool PhotonChatManager::HearsInPublic(const std::string& channel) const {
    return std::ranges::count(publicChannels, channel) > 0;
}

// With each line anew, and without those that he has left while he had none.
void PhotonChatManager::JoinWantedChannels() {
    const std::vector<std::string>& wanted = WantedChannels();
    std::vector<std::string> left = publicChannels;
    // What stays is heard but not wanted: with {a, b} heard and {b} wanted, left becomes {a}.
    std::erase_if(left, [&](const std::string& channel) { return std::ranges::count(wanted, channel) > 0; });
    if (!left.empty()) OnUnsubscribed(left);
    if (!wanted.empty()) client.Subscribe(wanted, historyLengthToFetch);
}

// The next player hears what he wants himself.
void PhotonChatManager::ForgetPublicChannels() {
    wantedChannels.reset();
    // A copy, since OnUnsubscribed erases from publicChannels while it walks through its argument.
    if (!publicChannels.empty()) OnUnsubscribed(std::vector(publicChannels));
}

void PhotonChatManager::OnSubscribed(const std::vector<std::string>& channels, const std::vector<bool>& results) {
    for (size_t i = 0; i < channels.size(); ++i) {
        // Both lists run in parallel. A channel joined again on a new line is there already and
        // mustn't be added twice.
        if (results[i] && !HearsInPublic(channels[i])) publicChannels.push_back(channels[i]);
        if (results[i]) continue;
        std::erase(publicChannels, channels[i]);
        ::vorlan::LogWarning("The chat has no channel {0}, or no place in it.", channels[i]);
    }
    OnSubscribedAction.Call(channels, results);
}

void PhotonChatManager::OnUnsubscribed(const std::vector<std::string>& channels) {
    for (const std::string& channel : channels) std::erase(publicChannels, channel);
    // Listeners are called while the history still holds the channel's lines.
    OnUnsubscribedAction.Call(channels);
    for (const std::string& channel : channels) history.Remove(channel);
    isHistoryNew = true;
}

// Whatever a stranger calls himself, he passes for nobody whom the player knows.
std::string PhotonChatManager::NameInPublic(const chat::PublicMessage& line) const {
    const PlayFabManager& backend = *PlayFabManager::Instance();
    const std::string own = VorlanManager::PlayerName();
    if (line.Sender == backend.Account.PlayFabId) return own;
    if (backend.IsFriend(line.Sender)) {
        const std::string name = backend.FriendName(line.Sender);
        // OnGetMessages tells the player's own lines by their name, so a friend with the same name
        // needs another one.
        return name == own ? name + " (2)" : name;
    }
    std::string name = OneLine(line.Name);
    std::ranges::replace(name, ':', ' ');  // which ends names
    if (WithoutBlanks(name).empty()) name = "?";
    const auto isHis = [&](const std::string& known) {
        return EqualsIgnoreCase(WithoutBlanks(known), WithoutBlanks(name));
    };
    // The lambda holds name by reference and compares the longer one in the next round. If the
    // player is "Ann" and a friend "ann (2)", a stranger "ANN" ends as "ANN (2) (2)".
    while (isHis(own) || std::ranges::any_of(friends, [&](const auto& id) { return isHis(backend.FriendName(id)); }))
        name += " (2)";
    return name;
}

// The last lines come again with each line to the service. Strangers never stop talking, so they are announced until the
// player has something to read, and then no more.
void PhotonChatManager::OnGetMessages(const chat::PublicMessages& messages) {
    const std::string& channel = messages.Channel;
    if (!HearsInPublic(channel)) return;
    std::vector<PhotonChatMessage> lines;
    for (const chat::PublicMessage& each : messages.Messages) {
        std::optional<PhotonChatMessage> line = Read(each.Text);
        // Hear comes first in the condition, so it is told the id even of a line that can't be
        // read or isn't text.
        if (!history.Hear(channel, each.Id) || !line || line->Type != PhotonChatMessageTypes::Text) continue;
        line->Username = NameInPublic(each);
        line->msg = OneLine(line->msg, MaxLetters);
        if (!line->msg.empty()) lines.push_back(std::move(*line));
    }
    if (lines.empty()) return;
    // Read before the loop below marks the channel, or the first line of a batch would silence the
    // second.
    const bool isAnnounced = IsUnread(channel), isShown = Remember(channel, lines);
    int notices = 0;
    for (const PhotonChatMessage& line : lines) {
        const bool isOwn = line.Username == VorlanManager::PlayerName();
        // The last line decides: a batch that ends with the player's own leaves the channel read.
        MarkUnread(channel, !isOwn && !isShown);
        // The count goes up last, so lines that get no notice for another reason don't use up
        // maxMessages. With 2, five new lines give two notices.
        if (!isOwn && !isShown && !isAnnounced && ShowMessageToast() && notices++ < maxMessages)
            ShowNotice(line, channel, false);
    }
}

}  // namespace vorlan
