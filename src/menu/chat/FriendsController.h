#pragma once

#include "engine/controls/InputField.h"
#include "menu/chat/FriendListRecord.h"
#include "ui/MenuScreen.h"

#include <map>

namespace vorlan {

// The player's friends, those who are there first.
class FriendsController : public Component {
public:
    static FriendsController* Instance();  // none outside the menu

    Ref<SceneObject> loadMask;
    Ref<SceneObject> errorPanel;
    Ref<SceneObject> nobodyYet;  // tells how to find friends
    Ref<Label> idToTell;         // the player's, for one of them
    Ref<SceneObject> friendslist;
    Ref<FriendListRecord> friendlistRecord;  // copied for each
    Ref<InputField> addFriendInputField;
    Ref<SceneObject> me;  // once somebody else is there
    Ref<Label> myName;
    Ref<Label> myId;
    std::vector<Ref<SceneObject>> copyButtons;  // for whoever has somewhere to paste it
    std::string invalidPlayerIDMessage;         // a text's key, as is the next
    std::string ownPlayerIDMessage;
    Ref<MenuScreen> roomScreen;                   // back to it once a friend is invited
    Listeners<const std::string&> OnOpenProfile;  // of a friend, by his id

    void Act(const std::string& action, const std::string& friendId);  // see FriendListRecord::Action
    void ShowRoom() const;  // that the player is in, if he has come here from it
    void OnAddFriend();
    void CopyMyId();

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

    void LoadFriendList();
    Routine CRLoadFriendListAgain();
    void Show(const std::map<std::string, accounts::FriendInfo>& friends);
    void OrderFriendsList();
    void BeginWith(const FriendListRecord& first);
    void WatchSoon(const std::string& friendId);
    void Invite(const std::string& friendId);
    void MeetAwaited();
    Routine CRMeet(std::string friendId);

    FriendRows friendListRecords;
    std::string awaited;             // a friend whose match begins in a moment, so that there is nothing to watch yet
    bool hasBegun = false;           // with somebody who is there, for whoever comes by keys
    std::optional<double> listedAt;  // when the friends of this visit were there
    std::vector<Subscription> news;  // while the screen is shown
};

}  // namespace vorlan
