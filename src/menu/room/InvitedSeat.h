#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "menu/chat/RoomInvitations.h"

namespace vorlan {

// On a free place of a room: a friend who comes or has been asked to, or why he doesn't.
class InvitedSeat : public Component {
public:
    Ref<Image> portrait;
    Ref<SceneObject> noPortrait;  // in its place
    Ref<Label> playerName;
    Ref<Label> stateText;
    Ref<SceneObject> waitingWrapper;  // as long as he may still come
    Ref<SceneObject> takeBackButton;  // of whoever has asked him, or leads the room that he comes into

    void Show(const InvitedFriend& invited);
    void OnTakeBack();

private:
    std::string friendId;
};

}  // namespace vorlan
