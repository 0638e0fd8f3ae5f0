#pragma once

#include "app/GameTypes.h"
#include "player/inventory/InventoryActiveCharacterGear.h"
#include "sim/frame/PlayerConfig.h"
#include "sim/frame/RuntimeConfig.h"
#include "sim/kernel/KernelJson.h"

namespace vorlan {

enum class RoomTypes { None, CustomRoom, QuickMatch, RankedMatch };
VORLAN_DESCRIBE_ENUM(RoomTypes, None, CustomRoom, QuickMatch, RankedMatch)

struct ArenaRoomConfig {
    std::string Arena;
    bool IsRandom = false;  // drawn when the match starts
};
VORLAN_DESCRIBE(ArenaRoomConfig, (), (Arena, IsRandom))

enum class RoomMessageKickReasons { None, Full };
VORLAN_DESCRIBE_ENUM(RoomMessageKickReasons, None, Full)

// What the master of a room tells one of its members.
struct RoomMessage {
    std::string Header;
    std::string Message;
    bool Silent = false;
    bool LeaveRoom = false;
    RoomMessageKickReasons Reason = RoomMessageKickReasons::None;
};
VORLAN_DESCRIBE(RoomMessage, (), (Header, Message, Silent, LeaveRoom, Reason))

// What a player's fighter has learned.
struct PhotonPlayerRpgValues {
    int32_t StarsLevel = 0;
    int32_t CharacterLevel = 0;
    int32_t CharacterEloRating = 0;
    std::vector<sim::PlayerModifierConfigurationLink> Modifiers;
    sim::PlayerEmpowerments Empowerments;
    sim::PlayerAttributes Attributes{};
};
VORLAN_DESCRIBE(
    PhotonPlayerRpgValues, (), (StarsLevel, CharacterLevel, CharacterEloRating, Modifiers, Empowerments, Attributes))

// The fighter that somebody asks for, with the look it is to wear.
struct RoomCharacterRequest {
    std::string Character;  // a name of `Characters`, which others have written
    bool IsRandom = false;
    InventoryActiveCharacterGear Gear;
    int32_t Rating = 0;  // of the player with that fighter
};
VORLAN_DESCRIBE(RoomCharacterRequest, (), (Character, IsRandom, Gear, Rating))

// A place of a custom room that a bot takes.
struct RoomAISpot {
    int32_t roomIndex = 0;
    int32_t colorPaletteIndex = 0;
    sim::NullableInt skinIndex;
    int32_t teamId = 0;
    RoomCharacterRequest characterRequest;
};
VORLAN_DESCRIBE(RoomAISpot, (), (roomIndex, colorPaletteIndex, skinIndex, teamId, characterRequest))

// Which items fall from the sky in a custom room.
struct RoomItemSettings {
    bool enabled = true;
    sim::ItemSpawnFrequency itemSpawnFrequency = sim::ItemSpawnFrequency::Normal;
    std::vector<std::string> disabledItemGuids;
};
VORLAN_DESCRIBE(RoomItemSettings, (), (enabled, itemSpawnFrequency, disabledItemGuids))

// How the host of a custom room has set it up.
struct RoomProperties {
    std::string BotDifficultyGuid;
    std::string GameModeGuid;
    vorlan::GameTypes GameType = GameTypes::FreeForAll;
    bool FriendlyFire = false;
    bool RpgEnabled = false;  // fighters bring what they have learned
    int32_t PlayablePlayersCount = 0;
    std::vector<int32_t> playerSpots;  // that are open
    std::vector<RoomAISpot> roomAISpots;
};
VORLAN_DESCRIBE(RoomProperties, (),
    (BotDifficultyGuid, GameModeGuid, GameType, FriendlyFire, RpgEnabled, PlayablePlayersCount, playerSpots,
        roomAISpots))

}  // namespace vorlan
