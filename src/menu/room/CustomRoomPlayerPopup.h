#pragma once

#include "engine/objects/Rectangle.h"
#include "services/rooms/Room.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// The little popup above somebody else's seat that tells who he is and makes friends with him, or no longer.
class CustomRoomPlayerPopup : public Component {
public:
    Ref<Rectangle> popupBody;  // moves to the seat
    Ref<VorlanButton> addFriendButton;
    Ref<VorlanButton> removeFriendButton;

    void OnShow(const RoomMember& member, float horizontalPlace);
    void OnShowProfile();
    void OnAddFriend();
    void OnRemoveFriend();

private:
    void OnFrame() override;

    std::string playerId, playerName;
};

}  // namespace vorlan
