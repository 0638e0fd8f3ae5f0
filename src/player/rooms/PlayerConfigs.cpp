#include "player/rooms/PlayerConfigs.h"

#include "app/VorlanManager.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/FighterInMatch.h"
#include "player/levels/BotProgression.h"
#include "player/levels/RankedBots.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/character/CharacterData.h"

#include <algorithm>
#include <limits>
#include <set>
#include <tuple>

namespace vorlan::PhotonExtensionMethods {

sim::PlayerConfig AsPlayerConfig(const RoomMember& player) {
    constexpr int64_t Most = std::numeric_limits<uint32_t>::max();
    sim::PlayerConfig config;
    config.UserName = GetPlayerName(player);
    config.TotalValueToDate = uint32_t(std::clamp<int64_t>(GetTotalValueToDate(player), 0, Most));
    config.EloRating = GetRating(player);
    config.TeamId = GetTeamId(player);
    const auto request = GetCharacterConfig(player.Properties);
    const auto character = request ? sim::FindCharacters(request->Character) : std::nullopt;
    if (!character) return config;
    const InventoryActiveCharacterGear& gear = request->Gear;
    config.SetCharacterData(*character);
    config.IsRandom = request->IsRandom;
    config.ColorPaletteIndex = gear.ColorPaletteIndex;
    if (const vorlan::CharacterConfig* known = VorlanManager::GetCharacterConfig(*character))
        config.SkinIndex = known->GetSkinIndex(gear.SkinItemId);
    config.GearConfig = {gear.HeadGearItemId, gear.WeaponItemId, gear.BackItemId};
    return SetRpgValues(std::move(config), GetRpgValues(player));
}

std::vector<sim::PlayerConfig> AsPlayerConfigs(const std::vector<const RoomMember*>& players) {
    std::vector<sim::PlayerConfig> configs;
    for (const RoomMember* player : players) configs.push_back(AsPlayerConfig(*player));
    return configs;
}

PhotonPlayerRpgValues RpgValuesOf(const sim::PlayerConfig& config) {
    return {config.CharacterStars, config.CharacterLevel, config.CharacterEloRating, config.Modifiers,
        config.Empowerments, config.Attributes};
}

PhotonPlayerRpgValues RpgValuesOf(const CharacterConfig& character) {
    PhotonPlayerRpgValues values = RpgValuesOf(SetRpgValues(sim::PlayerConfig(), character));
    values.CharacterEloRating = character.CharacterInstance()->Statistics.GlobalStatistic();
    return values;
}

RoomCharacterRequest AskFor(const CharacterConfig& character, bool isRandom, InventoryActiveCharacterGear gear) {
    gear.Character = character.characterName;
    return {std::string(EnumName(character.characterName)), isRandom, std::move(gear),
        character.CharacterInstance()->Statistics.GlobalStatistic()};
}

sim::PlayerConfig SetRpgValues(sim::PlayerConfig config, const PhotonPlayerRpgValues& values) {
    config.CharacterEloRating = values.CharacterEloRating;
    config.CharacterLevel = values.CharacterLevel;
    config.CharacterStars = values.StarsLevel;
    config.Attributes = values.Attributes;
    config.Empowerments = values.Empowerments;
    config.Modifiers = values.Modifiers;
    return config;
}

static sim::PlayerConfig SetBotValues(sim::PlayerConfig config, const CharacterConfig& character,
    const BotRpgLevelConfiguration& bots, const CharacterTitleDataLevel& level) {
    const CharacterAssetConfig* assets = character.CharacterAssetConfig();
    const auto* talents = assets ? assets->talentTree.Get() : nullptr;
    return SetRpgValues(std::move(config), character, level, GetTalentTree(bots, talents, level));
}

sim::PlayerConfig SetRpgValuesUsingBotDifficulty(
    sim::PlayerConfig config, const CharacterConfig& character, const sim::BotDifficultyConfigurationLink& difficulty) {
    const BotRpgLevelConfiguration bots = GetRpgLevel(difficulty);
    return SetBotValues(std::move(config), character, bots, GetCharacterLevel(bots));
}

sim::PlayerConfig SetRpgValuesUsingRankedBotConfig(sim::PlayerConfig config, const CharacterConfig& character,
    const RankedConfigBotConfig& bracket, int playersLevel) {
    const BotRpgLevelConfiguration bots = GetRpgLevel(GetDifficulty(bracket));
    const int level = CalculateBotLevel(bracket.LevelConfig, playersLevel);
    return SetBotValues(std::move(config), character, bots, GetCharacterLevel(level));
}

void DressApart(std::vector<sim::PlayerConfig>& bots, const std::vector<const RoomMember*>& players) {
    std::set<std::tuple<std::string, bool, int>> worn;
    auto isNew = [&](const sim::PlayerConfig& config) {
        const bool hasSkin = config.SkinIndex.HasValue;
        return worn.emplace(config.Character, hasSkin, hasSkin ? config.SkinIndex.Value : config.ColorPaletteIndex)
            .second;
    };
    for (const sim::PlayerConfig& player : AsPlayerConfigs(players)) isNew(player);
    constexpr int Palettes = 4;  // of every fighter
    for (sim::PlayerConfig& bot : bots) {
        for (int colours = 0; colours < Palettes && !isNew(bot); ++colours) {
            bot.SkinIndex = {};
            bot.ColorPaletteIndex = colours;
        }
    }
}

CharacterConfig* GetCharacterConfig(const sim::PlayerConfig& config) {
    const auto* data = config.CharacterData.Instance();
    const auto character = data ? data->TemplateAsCharacters() : sim::FindCharacters(config.Character);
    return character ? VorlanManager::GetCharacterConfig(*character) : nullptr;
}

std::string GetCharacterId(const sim::PlayerConfig& config) {
    const CharacterConfig* character = GetCharacterConfig(config);
    const auto record = character ? character->CharacterInstance() : nullptr;
    return record && record->CharacterResult ? record->CharacterResult->CharacterId : "";
}

}  // namespace vorlan::PhotonExtensionMethods
