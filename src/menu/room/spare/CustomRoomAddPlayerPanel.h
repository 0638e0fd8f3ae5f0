#pragma once

#include "menu/chat/FriendListRecord.h"
#include "menu/room/RoomManager.h"

namespace vorlan {

// Whom a free place of the room could be for: a bot, or a friend who has time.
class CustomRoomAddPlayerPanel : public Component {
public:
    Ref<RoomManager> roomManager;
    Ref<RoomPlayerSpotPortrait> linkedPlayerSpot;  // the place
    Ref<VorlanButton> addBotButton;                // as long as the player may
    Ref<SceneObject> playersWrapper;
    Ref<FriendListRecord> playerItem;  // copied there for each friend
    Ref<SceneObject> noFriendsOnline;  // in their place
    std::vector<ChatPlayerStatus> invitableStatusses{ChatPlayerStatus::Online};

    void OnAddBot() { roomManager->OnAddBot(linkedPlayerSpot->indexInRoom); }

private:
    void OnCreate() override;
    void OnEnable() override { ListFriends(); }
    void OnFrame() override;

    void ListFriends();
    bool IsInvitable(const std::string& friendId) const;

    FriendRows rows;
    std::vector<Subscription> news;
};

}  // namespace vorlan
