#pragma once

#include "player/account/PlayFabManager.h"

namespace vorlan {

// What can be done about somebody whose profile is open: befriend him, leave him, talk to him.
class PlayerProfileFriendWrapperManager : public DebuggableComponent {
public:
    Ref<SceneObject> isFriendWrapper;
    Ref<SceneObject> isNotAFriendWrapper;
    std::string notChattableMls;  // the text's key for a friend who isn't there

    void UpdateUsingProfile(const accounts::PlayerProfileModel& shown);
    void HideAll();
    void OnAddFriend();
    void OnChatWithFriend();
    void OnRemoveFriend();

private:
    void RefreshComponent();

    accounts::PlayerProfileModel player;
};

}  // namespace vorlan
