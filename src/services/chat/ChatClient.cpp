/*
 * Turns calls into requests for the chat service, and its notices into callbacks, over a single
 * line that it owns. Requests go through Send, which drops them while there is no line or once
 * Disconnect has been called. Notices wait until Service reads them and passes each to the Handle
 * for its type, so callbacks run inside Service. The end of a line, wished for or not, is told
 * there as well.
 */
#include "services/chat/ChatClient.h"

#include "base/Log.h"
#include "services/VariantMessage.h"

#include <algorithm>

namespace vorlan {

ChatClient::ChatClient(ChatCallbacks& itsCallbacks) : callbacks(itsCallbacks) {}

void ChatClient::Connect(std::unique_ptr<GameConnection> line, std::string version) {
    // An earlier line is replaced without OnDisconnected. isLeaving has to be false again before
    // Send, or the greeting would be dropped, and the service hangs up on whoever says something
    // else first.
    connection = std::move(line);
    isConnected = isLeaving = false;
    Send(chat::Greet{std::move(version)});
}

void ChatClient::Disconnect() { isLeaving = connection != nullptr; }

void ChatClient::Service() {
    constexpr int MostAtOnce = 10;  // each may make a notice, and the game goes on meanwhile
    // A callback may call Disconnect or Connect, so the line is looked at anew before each
    // message.
    for (int i = 0; i < MostAtOnce && connection && !isLeaving; ++i) {
        const std::optional<GameMessage> message = connection->Receive();
        if (!message) break;
        const std::optional<chat::Notice> notice = ReadMessage<chat::Notice>(message->bytes);
        if (notice) std::visit([this](const auto& it) { Handle(it); }, *notice);
        else LogWarning("The chat service sent something unknown.");
    }
    if (!connection || (!isLeaving && connection->CurrentState() != GameConnection::State::Lost)) return;
    // Cleared before the callback, so that it can call Connect at once. Cleared afterwards, the
    // new line would be thrown away.
    connection.reset();
    isConnected = isLeaving = false;
    callbacks.OnDisconnected();
}

void ChatClient::Send(const chat::Request& request) {
    if (connection && !isLeaving) connection->Send({Channel::Ordered, WriteMessage(request)});
}

void ChatClient::SetOnlineStatus(int status, std::string message) {
    Send(chat::SetPresence{status, std::move(message)});
}

// Somebody may have more friends than fit into a message.
template <class Request>
void ChatClient::SendForEach(const std::vector<std::string>& userIds) {
    constexpr size_t IdsInMessage = 100;
    // 250 names go out as 100, 100 and 50, and an empty list sends nothing.
    for (size_t from = 0; from < userIds.size(); from += IdsInMessage) {
        const auto first = userIds.begin() + ptrdiff_t(from);
        Send(Request{{first, first + ptrdiff_t(std::min(IdsInMessage, userIds.size() - from))}});
    }
}

void ChatClient::AddFriends(const std::vector<std::string>& userIds) { SendForEach<chat::AddFriends>(userIds); }

void ChatClient::RemoveFriends(const std::vector<std::string>& userIds) { SendForEach<chat::RemoveFriends>(userIds); }

void ChatClient::SendPrivateMessage(std::string target, std::string message) {
    Send(chat::SendPrivate{std::move(target), std::move(message)});
}

void ChatClient::Whisper(std::string target, std::string message, std::string id) {
    Send(chat::Whisper{std::move(target), std::move(message), std::move(id)});
}

void ChatClient::Subscribe(std::vector<std::string> channels, int historyLength) {
    Send(chat::Subscribe{std::move(channels), historyLength});
}

void ChatClient::Unsubscribe(std::vector<std::string> channels) { Send(chat::Unsubscribe{std::move(channels)}); }

void ChatClient::PublishMessage(std::string channel, std::string message) {
    Send(chat::Publish{std::move(channel), std::move(message)});
}

void ChatClient::Handle(const chat::Welcome&) {
    // Requests can go out before this, since Send asks only for a line.
    isConnected = true;
    callbacks.OnConnected();
}

void ChatClient::Handle(const chat::PresenceChanged& change) {
    callbacks.OnStatusUpdate(change.UserId, change.Status, change.Text);
}

void ChatClient::Handle(const chat::PrivateMessage& message) { callbacks.OnPrivateMessage(message); }

void ChatClient::Handle(const chat::Befriended& news) { callbacks.OnBefriended(news.UserId); }

void ChatClient::Handle(const chat::Subscribed& answer) {
    std::vector<bool> results(answer.Results.begin(), answer.Results.end());
    // A short answer is filled up with false, so that callbacks can index the results by channel:
    // two channels with the single result 1 give true and false.
    results.resize(answer.Channels.size());
    callbacks.OnSubscribed(answer.Channels, results);
}

void ChatClient::Handle(const chat::Unsubscribed& answer) { callbacks.OnUnsubscribed(answer.Channels); }

void ChatClient::Handle(const chat::PublicMessages& messages) { callbacks.OnGetMessages(messages); }

}  // namespace vorlan
