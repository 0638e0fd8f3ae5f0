#pragma once

// The names under which a room's table and those of its members hold their values. All clients must use the same.
namespace vorlan::RoomKeys {

inline constexpr const char* Type = "C0";  // a number of `RoomTypes`
inline constexpr const char* Arena = "C1";
inline constexpr const char* Rating = "C2";  // of a ranked room, and which ratings it takes
inline constexpr const char* LowestRating = "C3";
inline constexpr const char* HighestRating = "C4";
inline constexpr const char* Name = "C5";
inline constexpr const char* HostName = "HostName";  // whose room it is, as long as he hasn't named it himself
inline constexpr const char* Platform = "C6";
inline constexpr const char* CrossPlatform = "C7";
inline constexpr const char* TotalAttributes = "C9";  // of the fighter of who made it
inline constexpr const char* Occupants = "RoomPlayers";
inline constexpr const char* Settings = "RoomProperties";
inline constexpr const char* Items = "RoomItemSettings";
inline constexpr const char* Private = "Private";
inline constexpr const char* MaxPlayablePlayers = "MaxPlayablePlayers";
inline constexpr const char* Start = "Start";
inline constexpr const char* HostPlayerId = "HostPlayerId";
inline constexpr const char* Seed = "Seed";
inline constexpr const char* StartTimer = "StartTimer";
inline constexpr const char* TeamRatings = "RP";
inline constexpr const char* ReplacedWithBots = "ReplacedWithBots";
inline constexpr const char* SpectatorsAmount = "SpectatorsAmount";
inline constexpr const char* RematchRoomName = "REMATCH_ROOM_NAME";
inline constexpr const char* Winners = "Winners";            // of the match that is over, by name
inline constexpr const char* NextRoomName = "NextRoomName";  // where its friends meet again after the match
inline constexpr const char* Expected = "Expected";          // who come from their last match; the service tells
inline constexpr const char* GameType = "GameType";

}  // namespace vorlan::RoomKeys

namespace vorlan::PlayerKeys {

inline constexpr const char* PlayerName = "PlayerName";
inline constexpr const char* UserId = "UserId";
inline constexpr const char* ValueToDate = "ValueToDate";
inline constexpr const char* Rating = "Rating";
inline constexpr const char* CharacterRequest = "CharacterRequest";  // what somebody asks for
inline constexpr const char* Character = "Character";                // and what he plays
inline constexpr const char* ColorPalette = "ColorPalette";
inline constexpr const char* SkinIndex = "SkinIndex";
inline constexpr const char* RpgValues = "RpgValues";
inline constexpr const char* TeamId = "TeamId";
inline constexpr const char* RoomIndex = "RoomIndex";
inline constexpr const char* Ready = "Ready";
inline constexpr const char* Rematch = "Rematch";
inline constexpr const char* Invited = "Invited";  // whom somebody has asked to come, as JSON
inline constexpr const char* Spectator = "Spectator";
inline constexpr const char* Initial = "Initial";
inline constexpr const char* Message = "Message";
inline constexpr const char* SceneLoaded = "SceneLoaded";
inline constexpr const char* HasSeenEnd = "HasSeenEnd";  // of the match
inline constexpr const char* Develops = "Develops";      // his is a development build

}  // namespace vorlan::PlayerKeys
