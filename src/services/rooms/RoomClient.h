#pragma once

#include "base/Listeners.h"

#include <boost/json/object.hpp>

#include <optional>
#include <string>
#include <vector>

namespace vorlan {

// What everybody in a room knows about the room or about one of its players: numbers, switches and texts.
using PropertyTable = boost::json::object;

struct RoomPlayer {
    int ActorNumber = 0;  // never given twice in one room
    std::string NickName;
    PropertyTable Properties;
};

struct Room {
    std::string Name;
    PropertyTable Properties;
    std::vector<RoomPlayer> Players;  // who has been here longest comes first and is the master
};

// This device's place in a room, and the room as it knows it. There is no room server yet: the room is its own, and
// changes are true at once.
class RoomClient {
public:
    const Room* CurrentRoom() const { return room ? &*room : nullptr; }
    const RoomPlayer* LocalPlayer() const;  // none outside a room
    bool IsMasterClient() const;

    void Enter(Room newRoom, int actorNumber);
    void Leave();

    // A value of null removes the key. Nothing happens outside a room.
    void SetRoomProperties(const PropertyTable& changed);
    void SetPlayerProperties(int actorNumber, const PropertyTable& changed);

    // News of the others.
    void AddPlayer(RoomPlayer player);
    void RemovePlayer(int actorNumber);
    void LoseConnection();

    Listeners<const PropertyTable&> RoomPropertiesChanged;
    Listeners<const RoomPlayer&, const PropertyTable&> PlayerPropertiesChanged;
    Listeners<const RoomPlayer&> PlayerLeft;
    Listeners<> ConnectionLost;

private:
    std::optional<Room> room;
    int localActor = 0;
};

}  // namespace vorlan
