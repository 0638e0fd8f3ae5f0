#pragma once

#include "base/Describe.h"
#include "services/rooms/PropertyTable.h"

#include <vector>

namespace vorlan {

// A part of the world with rooms of its own. `none` stands for the nearest one.
enum class CloudRegionCode { eu, us, asia, jp, none, au, usw, sa, cae, kr, in, ru, rue, hk };
VORLAN_DESCRIBE_ENUM(CloudRegionCode, eu, us, asia, jp, none, au, usw, sa, cae, kr, in, ru, rue, hk)

// Somebody in a room. He keeps his number as long as the room lasts, also when he goes and comes back.
struct RoomMember {
    int32_t ActorNumber = 0;  // 0 outside a room
    std::string NickName;
    PropertyTable Properties;
};
VORLAN_DESCRIBE(RoomMember, (), (ActorNumber, NickName, Properties))

// What a list tells of a room. Its table holds only the keys that the room shows there.
struct RoomInfo {
    std::string Name;
    int32_t PlayerCount = 0;
    int32_t MaxPlayers = 0;  // 0 for any number
    bool Open = true;        // others may join
    bool Visible = true;     // in lists, and to those who join any room
    PropertyTable Properties;

    // Of the room where those meet who have fought in this one, when nobody could name another, or nobody gets into that.
    std::string SpareName() const { return Name + "+"; }
};
VORLAN_DESCRIBE(RoomInfo, (), (Name, PlayerCount, MaxPlayers, Open, Visible, Properties))

// A room as its members know it, with its whole table.
struct Room : RoomInfo {
    std::vector<RoomMember> Players;  // who has been here longest comes first
    int32_t MasterActor = 0;          // the member whose word counts

    const RoomMember* FindPlayer(int actorNumber) const;
};
VORLAN_DESCRIBE(Room, (RoomInfo), (Players, MasterActor))

struct RoomOptions {
    bool Open = true;
    bool Visible = true;
    uint8_t MaxPlayers = 0;
    std::vector<std::string> Plugins;    // what the service runs in the room: the match relay
    std::vector<std::string> LobbyKeys;  // of the table, shown in lists
    PropertyTable Properties;
};
VORLAN_DESCRIBE(RoomOptions, (), (Open, Visible, MaxPlayers, Plugins, LobbyKeys, Properties))

// The lobby without a name sends its list by itself whenever it changes; others only answer when asked.
inline constexpr const char* DefaultLobby = "";
inline constexpr const char* SimPlugin = "SimPlugin";

enum class RoomFillOrder { Oldest, Fullest };
VORLAN_DESCRIBE_ENUM(RoomFillOrder, Oldest, Fullest)

// Which room somebody wants who will take any.
struct RoomWish {
    std::string Lobby;
    PropertyTable Expected;  // the room's table must say the same
    uint8_t MaxPlayers = 0;  // of the room, 0 for any
    RoomFillOrder Order = RoomFillOrder::Oldest;
    std::string Filter;  // C0 = 3 AND (C3 <= 250 OR C5 = 'den')
};
VORLAN_DESCRIBE(RoomWish, (), (Lobby, Expected, MaxPlayers, Order, Filter))

}  // namespace vorlan
