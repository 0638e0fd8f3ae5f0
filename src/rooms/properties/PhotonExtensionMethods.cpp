/*
 * Reads and writes what the game keeps in the property tables of rooms and their members. The
 * getters put a default in place of a value that is missing or of the wrong kind, so callers
 * needn't check for that. The setters send their change through Realtime(), the client that
 * belongs to the current engine.
 */
#include "rooms/properties/PhotonExtensionMethods.h"

#include "rooms/properties/RealtimeServices.h"

namespace vorlan::PhotonExtensionMethods {

RoomClient& Realtime() { return RealtimeServices::Current().rooms; }

RoomTypes GetRoomType(const Room* room) {
    if (!room) return RoomTypes::CustomRoom;
    return RoomTypes(TryGetProperty<int>(room->Properties, "C0").value_or(0));
}

bool IsMatchReplacedWithBots(const Room* room) {
    // An empty optional never equals 1, so a missing property means no.
    return room && TryGetProperty<int>(room->Properties, "ReplacedWithBots") == 1;
}

std::optional<RoomProperties> GetRoomProperties(const PropertyTable& table) {
    return TryGetRecord<RoomProperties>(table, "RoomProperties");
}

void SetRoomProperties(const RoomProperties& properties) {
    // The whole record travels under one key, so a caller who changes one field must fill in the
    // others too.
    Realtime().SetRoomProperties({{"RoomProperties", AsJson(properties)}});
}

int GetSpectatorsAmount(const Room* room) {
    return room ? TryGetProperty<int>(room->Properties, "SpectatorsAmount").value_or(0) : 0;
}

int GetRoomIndex(const RoomMember& player) { return TryGetProperty<int>(player.Properties, "RoomIndex").value_or(0); }

bool IsSpectator(const RoomMember& player) {
    return TryGetProperty<bool>(player.Properties, "Spectator").value_or(false);
}

int GetTeamId(const RoomMember& player) { return TryGetProperty<int>(player.Properties, "TeamId").value_or(0); }

bool GetRematch(const PropertyTable& table) { return TryGetProperty<bool>(table, "Rematch").value_or(false); }

void SetRematch(const RoomMember& player, bool value) {
    Realtime().SetPlayerProperties(player.ActorNumber, {{"Rematch", value}});
}

// The pointers lead into room->Players and hold only until that list changes. Its order is kept.
std::vector<const RoomMember*> GetPlayablePlayers(const Room* room) {
    std::vector<const RoomMember*> players;
    if (!room) return players;
    for (const RoomMember& player : room->Players) {
        if (!IsSpectator(player)) players.push_back(&player);
    }
    return players;
}

}  // namespace vorlan::PhotonExtensionMethods
