#pragma once

#include "base/Json.h"
#include "base/Log.h"
#include "rooms/RoomProperties.h"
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

bool IsSpectator(const RoomPlayer& player);
int GetRoomIndex(const RoomPlayer& player);  // his place among the fighters
int GetTeamId(const RoomPlayer& player);
bool GetRematch(const PropertyTable& table);
void SetRematch(const RoomPlayer& player, bool value);
std::vector<const RoomPlayer*> GetPlayablePlayers(const Room* room);  // those who don't only watch

template <class T>
std::optional<T> TryGetProperty(const PropertyTable& table, std::string_view key) {
    const boost::json::value* value = table.if_contains(key);
    if constexpr (std::is_same_v<T, bool>) {
        return value && value->is_bool() ? std::optional(value->get_bool()) : std::nullopt;
    } else if constexpr (std::is_same_v<T, int>) {
        boost::system::error_code error;
        const int number = value && value->is_number() ? value->to_number<int>(error) : 0;
        return value && value->is_number() && !error ? std::optional(number) : std::nullopt;
    } else {
        return value && value->is_string() ? std::optional(T(std::string_view(value->get_string()))) : std::nullopt;
    }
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
