#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "player/rooms/RoomProperties.h"
#include "services/rooms/Room.h"

namespace vorlan {

// What the list knows of a room.
struct ListedRoom {
    explicit ListedRoom(const RoomInfo& room);  // throws when its rules name what this game doesn't have

    RoomInfo Info;
    std::optional<RoomProperties> Rules;
    std::string RulesName;
    std::vector<std::string> Occupants;  // by their names
    bool IsPlayable = false;             // there is a place in it, and its match hasn't begun
    std::optional<double> GoneAt;        // since the list was opened
    int Place = INT_MAX;                 // in the list, once somebody may have seen it there
};

// One room in the list of rooms.
class UIRoomTemplate : public Component {
public:
    Ref<Label> roomNameText;
    Ref<Label> players;
    std::vector<Ref<Label>> occupants;  // a name each
    Ref<Label> gameMode;
    Ref<SceneObject> playableWrapper;  // the ways into a room with a free place
    Ref<SceneObject> fullWrapper;      // the only one into others: to watch
    Ref<Image> arenaPreview;
    Ref<CanvasGroup> all;  // fades when the room is gone

    void Show(const ListedRoom& room);

    void OnJoinRoom();
    void OnSpectateRoom();

private:
    std::string roomName;
};

}  // namespace vorlan
