#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "services/rooms/Room.h"

namespace vorlan {

// One room in the list of rooms.
class UIRoomTemplate : public Component {
public:
    Ref<Label> roomNameText;
    Ref<Label> players;
    Ref<Label> gameMode;
    Ref<SceneObject> playableWrapper;  // the ways into a room with a free place
    Ref<SceneObject> fullWrapper;      // the only one into others: to watch
    Ref<Image> arenaPreview;

    const RoomInfo& LinkedRoom() const { return linkedRoom; }
    bool IsPlayable() const { return isPlayable; }  // there is a place in it, and its match hasn't begun
    void Refresh(const RoomInfo& room);             // throws when its rules name what this game doesn't have

    void OnJoinRoom();
    void OnSpectateRoom();

private:
    RoomInfo linkedRoom;
    bool isPlayable = false;
};

}  // namespace vorlan
