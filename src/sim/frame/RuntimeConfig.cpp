/*
 * Turns a match configuration into bytes and back, picks the player attributes that apply and
 * prints a short summary. ToByteArray and FromByteArray leave the work to generic helpers, while
 * Serialize names its fields one by one. Dump shows just the seed, two guids and the recording
 * flags.
 */
#include "sim/frame/RuntimeConfig.h"

#include "sim/kernel/Serialize.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/PlayerAttributesConfiguration.h"

namespace vorlan::sim {

std::vector<uint8_t> RuntimeConfig::ToByteArray() const { return ToBytes(*this); }

std::optional<RuntimeConfig> RuntimeConfig::FromByteArray(std::span<const uint8_t> bytes) {
    // A refused buffer may leave this partly filled, so it is dropped and the caller gets nullopt
    // instead.
    RuntimeConfig config;
    if (!FromBytes(bytes, config)) return std::nullopt;
    return config;
}

const PlayerAttributesConfiguration* RuntimeConfig::AttributesConfiguration() const {
    const PlayerAttributesConfiguration* override = GameConfig.AttributesOverrideConfiguration.Instance();
    // GameData is reached only without an override, and its link must resolve then.
    return override ? override : GameData->AttributesConfiguration.Instance();
}

// Clients exchange this: the order is its own.
void RuntimeConfig::Serialize(SimBitStream& stream) {
    int32_t enabledItemsCount = int32_t(GameConfig.EnabledItems.size());
    int32_t botsCount = int32_t(GameConfig.Bots.size());
    // A fold over the comma runs from left to right, so the order of the arguments is the order in
    // the stream.
    auto pass = [&](auto&... values) { (sim::Serialize(stream, values), ...); };
    pass(Seed, Map, SimulationConfig, RecordingFlags);
    pass(GameData, MapConfig, BotDifficulty, PlayerNotPresentConfig, ItemConfig, KnockbackConfig, SystemLogger);
    pass(GameConfig.InfiniteMode, GameConfig.FriendlyFire, GameConfig.ManuallySpawnPlayer,
        GameConfig.ItemSpawnFrequency, enabledItemsCount, GameConfig.EnabledItems, botsCount, GameConfig.Bots,
        GameConfig.Tutorial, GameConfig.AttributesOverrideConfiguration);
    pass(GameModeData.GameMode, GameModeData.GameType);
}

std::string RuntimeConfig::Dump() const {
    std::string flags(EnumName(RecordingFlags));
    // A value without an enumerator, such as 5, is printed as its number when it yields no name.
    if (flags.empty()) flags = std::to_string(int(RecordingFlags));
    return "\nSeed: " + std::to_string(Seed) + "\nMap.Guid: " + Map.Guid +
           "\nSimulationConfig.Guid: " + SimulationConfig.Guid + "\nRecordingFlags: " + flags + "\n";
}

}  // namespace vorlan::sim
