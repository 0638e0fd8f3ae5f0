#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "menu/chat/RoomInvitations.h"

namespace vorlan {

// On a free place of a room: a friend who has been asked to come, or why he doesn't.
class InvitedSeat : public Component {
public:
    Ref<Image> portrait;
    Ref<SceneObject> noPortrait;  // in its place
    Ref<Label> playerName;
    Ref<Label> stateText;
    Ref<SceneObject> waitingWrapper;  // as long as he may still come

    void Show(const InvitedFriend& invited);
    void OnTakeBack();

private:
    std::string friendId;
};

}  // namespace vorlan
