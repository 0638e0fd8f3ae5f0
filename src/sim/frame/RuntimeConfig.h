#pragma once

#include "sim/frame/PlayerConfig.h"
#include "sim/kernel/SimCollider.h"

namespace vorlan::sim {

enum class ItemSpawnFrequency : int32_t { Low, Normal, High, Insane };
VORLAN_DESCRIBE_ENUM(ItemSpawnFrequency, Low, Normal, High, Insane)

// The rules of a match and the bots of its room.
struct GameConfig {
    bool InfiniteMode = false;
    bool FriendlyFire = false;
    bool ManuallySpawnPlayer = false;
    sim::ItemSpawnFrequency ItemSpawnFrequency = sim::ItemSpawnFrequency::Low;
    std::vector<ItemSpecLink> EnabledItems;
    TutorialDataLink Tutorial;
    std::vector<PlayerConfig> Bots;
    PlayerAttributesConfigurationLink AttributesOverrideConfiguration;

    bool TutorialEnabled() const { return !Tutorial.IsNone(); }
};
VORLAN_DESCRIBE(GameConfig, (),
    (InfiniteMode, FriendlyFire, ManuallySpawnPlayer, ItemSpawnFrequency, EnabledItems, Tutorial, Bots,
        AttributesOverrideConfiguration))

struct GameModeData {
    AbstractGameModeLink GameMode;
    AbstractGameTypeLink GameType;
};
VORLAN_DESCRIBE(GameModeData, (), (GameMode, GameType))

enum class RecordingFlags : int32_t { None = 0, Input = 1, Checksums = 2, Default = 3, All = 255 };
VORLAN_DESCRIBE_ENUM(RecordingFlags, None, Input, Checksums, Default, All)

// How a match is set up. Every client holds the same one for the whole session.
struct RuntimeConfig {
    GameDataLink GameData;
    BotDifficultyConfigurationLink BotDifficulty;
    BotDifficultyConfigurationLink PlayerNotPresentConfig;  // of the bot that stands in for an absent player
    MapConfigLink MapConfig;
    ItemConfigurationLink ItemConfig;
    KnockbackConfigurationLink KnockbackConfig;
    SystemLoggerLink SystemLogger;
    sim::GameConfig GameConfig;
    sim::GameModeData GameModeData;
    int32_t Seed = 0;
    AssetLink<SimMapAsset> Map;
    AssetLink<SimAsset> SimulationConfig;  // has a place in what clients exchange, nothing more
    sim::RecordingFlags RecordingFlags = sim::RecordingFlags::None;

    std::vector<uint8_t> ToByteArray() const;
    static std::optional<RuntimeConfig> FromByteArray(std::span<const uint8_t> bytes);  // none when they are refused
    std::string Dump() const;

    // The override of the match when it has one, else that of the game data.
    const PlayerAttributesConfiguration* AttributesConfiguration() const;

    void Serialize(SimBitStream& stream);
};
VORLAN_DESCRIBE(RuntimeConfig, (),
    (GameData, BotDifficulty, PlayerNotPresentConfig, MapConfig, ItemConfig, KnockbackConfig, SystemLogger, GameConfig,
        GameModeData, Seed, Map, SimulationConfig, RecordingFlags))

}  // namespace vorlan::sim
