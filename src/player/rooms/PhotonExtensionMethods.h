#pragma once

#include "base/Json.h"
#include "base/Log.h"
#include "player/rooms/RoomProperties.h"
#include "services/rooms/ExpectedPlayer.h"
#include "services/rooms/RoomClient.h"
#include "services/rooms/RoomKeys.h"

#include <span>

// The properties of rooms and players by their meaning. Other clients write them, so what has the wrong kind counts as
// absent. Absent numbers are 0 and absent switches are off.
//
// Rooms are the joined one or one of a list; none stands for being in no room. What is set goes to everybody.
namespace vorlan::PhotonExtensionMethods {

RoomClient& Realtime();  // the game's own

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
    const std::string* text = FindProperty<std::string>(table, key);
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

// --- Players ---
std::string GetPlayerName(const RoomMember& player);
std::string GetUserId(const RoomMember& player);
int64_t GetTotalValueToDate(const RoomMember& player);
int GetRating(const RoomMember& player);
int GetTeamId(const RoomMember& player);
int GetRoomIndex(const RoomMember& player);  // his place among the fighters
int GetColorPaletteIndex(const RoomMember& player);
std::optional<int> GetSkinIndex(const RoomMember& player);
std::optional<RoomCharacterRequest> GetCharacterConfig(const PropertyTable& table);  // none until it is settled
int GetCharacterRating(const RoomMember& player);
PhotonPlayerRpgValues GetRpgValues(const RoomMember& player);
bool IsSceneLoaded(const PropertyTable& table);
bool GetRematch(const PropertyTable& table);
bool HasGoneOn(const PropertyTable& table);  // after a match, and wants no other one
bool IsSpectator(const RoomMember& player);
bool IsSpectator(const PropertyTable& table);
std::vector<ExpectedPlayer> GetInvitedPlayers(const RoomMember& player);  // whom he has asked into the room
bool IsInitial(const PropertyTable& table);                               // has only watched since he came

void SetValueToDate(const RoomMember& player, int64_t value);
void SetRematch(const RoomMember& player, bool value);
void SetSpectator(const RoomMember& player, bool spectator, bool initial);
void ClearSpectator(const RoomMember& player, bool removeInitial);
void SendMessage(const RoomMember& player, const RoomMessage& message);
void ClearCustomProperties(const RoomMember& player, std::span<const std::string> keys);
// All but his id, the `kept` ones, and those of the three that are not to be reset.
void ClearAllCustomProperties(const RoomMember& player, bool resetName, bool resetValueToDate, bool resetSpectator,
    std::span<const std::string> kept);

// --- Rooms ---
std::string GetRoomName(const RoomInfo& room);                // in the player's language, unless its host has named it
std::vector<std::string> GetOccupants(const RoomInfo& room);  // who sit in it, as its host tells
RoomTypes GetRoomType(const RoomInfo* room);                  // no room counts as a custom one
std::optional<ArenaRoomConfig> GetArena(const RoomInfo* room);
std::optional<RoomProperties> GetRoomProperties(const PropertyTable& table);
bool IsPrivate(const RoomInfo& room);
int GetMaxPlayablePlayers(const RoomInfo* room);
bool IsStarted(const RoomInfo* room);
std::string GetHostPlayerId(const RoomInfo& room);
int GetSeed(const RoomInfo* room);
bool IsMatchReplacedWithBots(const RoomInfo* room);  // the places that stayed empty went to bots
int GetSpectatorsAmount(const RoomInfo* room);
std::string GetRematchRoomName(const RoomInfo* room);
std::string GetWinners(const RoomInfo* room);
std::string GetNextRoomName(const RoomInfo* room);  // none where strangers have met
std::vector<ExpectedPlayer> GetExpectedPlayers(const RoomInfo* room);
const RoomMember* FindPlayer(const Room& room, const std::string& userId);
std::vector<const RoomMember*> GetPlayablePlayers(const Room* room);  // those who don't only watch
std::vector<const RoomMember*> GetPlayersWhoStay(const Room* room);   // those of them who may want a rematch
int GetPlayablePlayerCount();                                         // of the joined room
void LogProperties(const RoomInfo& room);                             // as they stand, for whoever looks for a fault

bool HasOnlyWeb();                         // some networks let nothing else through, as in schools and hotels
void ShowRoomError();                      // there was no way in
bool CanJoin(const RoomInfo& room);        // from a list, on this kind of device
bool CanPlayInRoom(const RoomInfo& room);  // there is a place for one more fighter
bool RoomIsFull(const RoomProperties& settings);

void SetArena(const ArenaRoomConfig& arena);
void SetRoomProperties(const RoomProperties& properties);
void SetIsPrivate(bool value);
void SetStarted(bool value);
void SetSeed(int seed);
void SetRematchRoomName(const std::string& name);
void SetWinners(const std::string& names);
void SetSpectatorsAmount(int amount);

}  // namespace vorlan::PhotonExtensionMethods
