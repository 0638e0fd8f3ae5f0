#pragma once

#include "base/Json.h"
#include "base/Log.h"
#include "rooms/properties/RoomProperties.h"
#include "services/rooms/RoomClient.h"

// The properties of rooms and players by their meaning. Other clients write them, so what has the wrong kind counts as
// absent.
namespace vorlan::PhotonExtensionMethods {

RoomClient& Realtime();  // the game's own

// None outside a room, which counts as a custom one.
RoomTypes GetRoomType(const Room* room);
bool IsMatchReplacedWithBots(const Room* room);  // the places that stayed empty went to bots
std::optional<RoomProperties> GetRoomProperties(const PropertyTable& table);
void SetRoomProperties(const RoomProperties& properties);

int GetSpectatorsAmount(const Room* room);

bool IsSpectator(const RoomMember& player);
int GetRoomIndex(const RoomMember& player);  // his place among the fighters
int GetTeamId(const RoomMember& player);
bool GetRematch(const PropertyTable& table);
void SetRematch(const RoomMember& player, bool value);
std::vector<const RoomMember*> GetPlayablePlayers(const Room* room);  // those who don't only watch

template <class T>
std::optional<T> TryGetProperty(const PropertyTable& table, std::string_view key) {
    const T* value = FindProperty<T>(table, key);
    return value ? std::optional(*value) : std::nullopt;
}

// Records travel as text.
template <class Record>
std::string AsJson(const Record& record) {
    return boost::json::serialize(WriteJson(record));
}
template <class Record>
std::optional<Record> TryGetRecord(const PropertyTable& table, const std::string& key) {
    auto text = TryGetProperty<std::string>(table, key);
    if (!text) return std::nullopt;
    try {
        const JsonDocument document = ParseJson(key, *text);
        Record record;
        ReadJson(JsonPlace(document), record);
        return record;
    } catch (const JsonError& error) {
        LogWarning("A property of the room can't be read: {0}", error.what());
        return std::nullopt;
    }
}

}  // namespace vorlan::PhotonExtensionMethods
