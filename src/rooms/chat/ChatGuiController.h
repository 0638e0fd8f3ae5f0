#pragma once

#include "engine/controls/InputField.h"
#include "rooms/chat/FriendListRecord.h"

#include <map>

namespace vorlan {

// The window to talk in: with one friend, or with all in the room.
class ChatGuiController : public Component {
public:
    Ref<SceneObject> channelWrapper;
    Ref<FriendListRecord> channelItem;  // copied for each friend
    Ref<Label> channelName;
    Ref<Label> currentChannelText;
    Ref<InputField> inputFieldChat;
    Ref<VorlanButton> sendButton;

    void OnShowPopup(const std::string& channel, bool isPrivate);  // a channel, or a friend's id
    void OnClickSend();

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

    void ShowFriends(const std::map<std::string, std::string>& names);  // by id
    std::string OrderFriendsList();                                     // returns the first one's id
    void ShowChannel(const std::string& channel, bool isPrivate);
    void ShowText();
    bool CanChat() const;
    bool Do(const std::string& command);
    std::string FriendId() const;  // of a private channel

    std::map<std::string, Ref<FriendListRecord>> channelSelectors;  // by the friend's id
    std::string selectedChannelName;
    std::string notice;  // an answer to a command, under the text
    bool isPrivate = false;
};

}  // namespace vorlan
