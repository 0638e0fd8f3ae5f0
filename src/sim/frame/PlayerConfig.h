#pragma once

#include "sim/frame/Characters.h"
#include "sim/kernel/SimBitStream.h"
#include "sim/records/PlayerAttributes.h"
#include "sim/records/References.h"

#include <optional>
#include <string>
#include <vector>

namespace vorlan::sim {

struct PlayerEmpowerments {
    int32_t Attack = 0;
    int32_t Defence = 0;
    int32_t Agility = 0;
};
VORLAN_DESCRIBE(PlayerEmpowerments, (), (Attack, Defence, Agility))

struct BotConfig {
    BotDifficultyConfigurationLink Difficulty;
    int32_t InitialDamage = 0;        // damage percentage at the start
    bool HideBotInformation = false;  // the name is shown without the mark of a bot
};
VORLAN_DESCRIBE(BotConfig, (), (Difficulty, InitialDamage, HideBotInformation))

// An index or none.
struct NullableInt {
    int32_t Value = 0;
    bool HasValue = false;

    NullableInt() = default;
    NullableInt(std::optional<int32_t> value) : Value(value.value_or(0)), HasValue(value.has_value()) {}
    operator std::optional<int32_t>() const { return HasValue ? std::optional(Value) : std::nullopt; }
};
VORLAN_DESCRIBE(NullableInt, (), (Value, HasValue))

// Inventory ids.
struct PlayerConfigGear {
    std::string HeadGearItemId;
    std::string WeaponGearItemId;
    std::string BackGearItemId;
};
VORLAN_DESCRIBE(PlayerConfigGear, (), (HeadGearItemId, WeaponGearItemId, BackGearItemId))

// What a player or a bot brings into a match.
struct PlayerConfig {
    PlayerDataLink CharacterData;
    std::string Character;  // a name of `Characters`
    bool Debug = false;
    bool IsRandom = false;  // the character was drawn
    int32_t ColorPaletteIndex = 0;
    std::string UserName;
    uint32_t TotalValueToDate = 0;  // purchases so far, in US dollars
    int32_t IndexInRoom = 0;
    int32_t TeamId = 0;
    int32_t EloRating = 0;
    int32_t CharacterEloRating = 0;
    int32_t CharacterLevel = 0;
    int32_t CharacterStars = 0;
    PlayerAttributes Attributes{};
    PlayerEmpowerments Empowerments;
    std::vector<PlayerModifierConfigurationLink> Modifiers;
    sim::BotConfig BotConfig;
    NullableInt SkinIndex;
    PlayerConfigGear GearConfig;

    static const PlayerConfig Empty;

    void SetCharacterData(Characters character) { SetCharacterData(EnumName(character)); }
    void SetCharacterData(std::string_view characterName);
    Characters CharactersAsEnum() const;  // throws when there is none of that name
    void Serialize(SimBitStream& stream);
};
VORLAN_DESCRIBE(PlayerConfig, (),
    (CharacterData, Character, Debug, IsRandom, ColorPaletteIndex, UserName, TotalValueToDate, IndexInRoom, TeamId,
        EloRating, CharacterEloRating, CharacterLevel, CharacterStars, Attributes, Empowerments, Modifiers, BotConfig,
        SkinIndex, GearConfig))

// A player's record as clients send it to each other.
struct RuntimePlayer {
    sim::PlayerConfig PlayerConfig;

    std::vector<uint8_t> ToByteArray() const;
    // As a player sends it into a match: with who he is behind it, which the relay puts right.
    std::vector<uint8_t> ToPayload(int32_t actorNumber) const;
    static std::optional<RuntimePlayer> FromByteArray(std::span<const uint8_t> bytes);  // none when they are refused
};
VORLAN_DESCRIBE(RuntimePlayer, (), (PlayerConfig))

}  // namespace vorlan::sim
