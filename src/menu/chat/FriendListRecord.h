#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "menu/chat/ChatRecords.h"
#include "services/accounts/Records.h"
#include "ui/Deck.h"
#include "ui/VorlanButton.h"

#include <functional>

namespace vorlan {

bool IsInSameRoom(const std::string& friendId);
void ShowPortrait(const std::string& avatar, Image& portrait, SceneObject& noPortrait);  // one of the two

// A friend in a list: who he is, where he is, and what a press does.
class FriendListRecord : public Component {
public:
    Ref<VorlanButton> button;
    Ref<Deck> background;
    Ref<Image> portrait;          // whom he fights with most
    Ref<Plate> portraitGround;    // tells by its colour where he is
    Ref<SceneObject> noPortrait;  // in its place
    Ref<Label> playerName;
    Ref<Label> friendStatus;
    Ref<Label> rating;
    Ref<Label> action;
    Ref<Image> actionIcon;
    std::map<std::string, Ref<Sprite>> actionIcons;            // by what a press does: "join"
    std::map<std::string, glm::vec4> friendStatusBackgrounds;  // by status: "Online"

    std::string recordId;  // the friend's id
    std::string placeInAlphabet;
    ChatFriendStatus status;
    bool isSelected = false;

    void Initialise(const accounts::FriendInfo& info, std::function<void()> onClick);
    void UpdateFriendStatus(const ChatFriendStatus& newStatus);
    std::string Action() const;  // what a press does: the first of `WaysToMeet`

private:
    Subscription clicked;
};

// What leads to a friend now, the best first; "profile" when nothing does. Each is one of the texts of actions: "join".
std::vector<std::string> WaysToMeet(const std::string& friendId, const ChatFriendStatus& status);

void Arrange(const std::vector<FriendListRecord*>& rows, int first);  // from that place in their list

using FriendRows = std::map<std::string, Ref<FriendListRecord>>;  // by the friend's id

// Everybody keeps his row, and with it whoever has selected it. New ones are copies of the original.
void ShowFriends(const std::map<std::string, accounts::FriendInfo>& friends, FriendRows& rows,
    const FriendListRecord& original, SceneObject& list, const std::function<void(const std::string& id)>& onClick);

}  // namespace vorlan
