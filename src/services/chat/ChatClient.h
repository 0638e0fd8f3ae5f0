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
    virtual void OnPrivateMessage(const chat::PrivateMessage& message) = 0;
    virtual void OnBefriended(const std::string& user) = 0;  // by somebody whom this player doesn't call a friend
    virtual void OnSubscribed(const std::vector<std::string>& /*channels*/, const std::vector<bool>& /*results*/) {}
    virtual void OnUnsubscribed(const std::vector<std::string>& /*channels*/) {}
    virtual void OnGetMessages(const chat::PublicMessages& /*messages*/) {}  // some may have come before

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
    bool HasLine() const { return connection != nullptr; }  // or is on his way, which may take long

    void SetOnlineStatus(int status, std::string message);
    // Who says the same of this player is told his presence now and whenever it changes, and tells his.
    void AddFriends(const std::vector<std::string>& userIds);
    void RemoveFriends(const std::vector<std::string>& userIds);
    void SendPrivateMessage(std::string target, std::string message);  // is told to both, at all their devices
    void Whisper(std::string target, std::string message, std::string id);
    // Public channels, where strangers talk. The last lines of each come at once, so many of them.
    void Subscribe(std::vector<std::string> channels, int historyLength);
    void Unsubscribe(std::vector<std::string> channels);
    void PublishMessage(std::string channel, std::string message);

private:
    void Send(const chat::Request& request);
    template <class Request>
    void SendForEach(const std::vector<std::string>& userIds);

    void Handle(const chat::Welcome& welcome);
    void Handle(const chat::PresenceChanged& change);
    void Handle(const chat::PrivateMessage& message);
    void Handle(const chat::Befriended& news);
    void Handle(const chat::Subscribed& answer);
    void Handle(const chat::Unsubscribed& answer);
    void Handle(const chat::PublicMessages& messages);

    ChatCallbacks& callbacks;
    std::unique_ptr<GameConnection> connection;
    bool isConnected = false;
    bool isLeaving = false;
};

}  // namespace vorlan
