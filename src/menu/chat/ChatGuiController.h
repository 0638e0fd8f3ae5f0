#pragma once

#include "engine/controls/InputField.h"
#include "engine/controls/ScrollView.h"
#include "menu/chat/FriendListRecord.h"

#include <map>

namespace vorlan {

// The window to talk in: with one friend, with all in the room, or with strangers in a public channel.
class ChatGuiController : public Component {
public:
    Ref<SceneObject> channelWrapper;
    Ref<VorlanButton> roomRow;  // above the friends
    Ref<Label> roomName;
    Ref<VorlanButton> publicRow;         // copied for each public channel, below the room
    Ref<FriendListRecord> channelItem;   // copied for each friend
    Ref<SceneObject> loadMask;           // stands there until the friends are known
    Ref<SceneObject> errorPanel;         // when they can't be
    Ref<SceneObject> nobodyYet;          // and without any
    Ref<SceneObject> alone;              // as long as there isn't a room to talk in either
    std::vector<Ref<SceneObject>> talk;  // whose place that takes
    Ref<Label> channelName;
    Ref<ScrollView> currentChannelText;
    Ref<SceneObject> othersLine, ownLine;  // copied for each line of the talk
    Ref<SceneObject> unsaidLine;           // the player's own, as long as it is on its way
    Ref<SceneObject> friendActions;        // what can be done with a friend, beside his name
    Ref<VorlanButton> inviteButton, joinButton, watchButton;
    Ref<InputField> inputFieldChat;
    Ref<VorlanButton> sendButton;

    void OnShow();  // to the room that the player is in, else to the friend with whom he has talked last
    void OnShowPopup(const std::string& channel, bool isPrivate);  // a channel, or a friend's id
    void OnRoomSelected();
    void OnClickSend();
    void OnFriendAction(std::string action);  // see FriendListRecord::Action

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

    void LoadFriends();
    Routine CRLoadFriendsAgain();
    void ShowFriends(const std::map<std::string, accounts::FriendInfo>& friends);
    std::string OrderFriendsList();  // returns the first one's id
    void UpdateFriends();
    void ShowChannel(const std::string& channel, bool isPrivate);
    void LeaveChannel();  // for the talk with a friend
    void ShowFirstChannel();
    void ShowText();
    void ShowLine(const std::string& line);
    void AddBubble(const SceneObject& original, const std::string& text);
    bool CanChat() const;
    void OfferWaysToMeet();
    void ShowRoomRow();
    void OnSubscribed(const std::vector<std::string>& channels, const std::vector<bool>& results);
    void ShowPublicRows();
    bool IsHeard() const;  // the public channel, or the room
    void OfferToType();
    bool Do(const std::string& command);
    std::string FriendId() const;  // of a private channel

    struct PublicRow {
        Ref<VorlanButton> button;
        Subscription clicked;
    };
    std::map<std::string, PublicRow> publicRows;  // by channel
    FriendRows channelSelectors;
    std::string selectedChannelName;
    std::string notice;  // an answer to a command, under the text
    bool isPrivate = false;
    bool hasOffered = false;         // to type, since the window opened
    bool hasSettled = false;         // friends without a talk keep their places from now on
    std::vector<Subscription> news;  // while the window is shown
};

}  // namespace vorlan
