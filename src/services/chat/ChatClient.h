#pragma once

#include "net/GameConnection.h"
#include "services/chat/ChatMessages.h"

#include <memory>

namespace vorlan {

// What a chat client tells, within Service.
class ChatCallbacks {
public:
    virtual void OnConnected() {}
    virtual void OnDisconnected() {}
    virtual void OnStatusUpdate(const std::string& user, int status, const std::string& message) = 0;
    virtual void OnPrivateMessage(
        const std::string& sender, const std::string& message, const std::string& channel) = 0;
    virtual void OnGetMessages(const std::string& channel, const std::vector<std::string>& senders,
        const std::vector<std::string>& messages) = 0;

protected:
    ~ChatCallbacks() = default;
};

// A player's connection to the chat service. Calls return at once and do nothing without a connection.
class ChatClient {
public:
    explicit ChatClient(ChatCallbacks& callbacks);  // which must outlive it

    void Connect(std::unique_ptr<GameConnection> line, std::string version);  // only clients of one version meet
    void Disconnect();  // OnDisconnected comes with the next Service
    void Service();     // once a frame
    bool IsConnected() const { return isConnected; }

    void SetOnlineStatus(int status, std::string message);
    void AddFriends(const std::vector<std::string>& userIds);  // tells their presence now and whenever it changes
    void RemoveFriends(const std::vector<std::string>& userIds);
    void SendPrivateMessage(std::string target, std::string message);  // is told to both
    void PublishMessage(std::string channel, std::string message);  // to all who have subscribed, the sender included
    void Subscribe(std::vector<std::string> channels, int historyLength);
    void Unsubscribe(std::vector<std::string> channels);

private:
    void Send(const chat::Request& request);
    template <class Request>
    void SendForEach(const std::vector<std::string>& userIds);

    void Handle(const chat::Welcome& welcome);
    void Handle(const chat::PresenceChanged& change);
    void Handle(const chat::PrivateMessage& message);
    void Handle(const chat::ChannelMessages& messages);

    ChatCallbacks& callbacks;
    std::unique_ptr<GameConnection> connection;
    bool isConnected = false;
    bool isLeaving = false;
};

}  // namespace vorlan
