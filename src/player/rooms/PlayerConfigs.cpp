#include "player/rooms/PlayerConfigs.h"

#include "app/VorlanManager.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/account/PlayFabAccount.h"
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
    if (!request || !SetFighter(config, *request)) return config;
    return SetRpgValues(std::move(config), GetRpgValues(player));
}

bool SetFighter(sim::PlayerConfig& config, const RoomCharacterRequest& request) {
    const std::optional<sim::Characters> character = sim::FindCharacters(request.Character);
    if (!character) return false;
    InventoryActiveCharacterGear look = request.Gear;
    look.Character = *character;
    sim::PlayerConfig changed = config;
    SetFighter(changed, look);
    changed.IsRandom = request.IsRandom;
    if (!changed.CharacterData.Instance()) return false;
    config = std::move(changed);
    return true;
}

PropertyTable IntroductionOf(const sim::PlayerConfig& player) {
    return {{PlayerKeys::PlayerName, player.UserName}, {PlayerKeys::UserId, PlayFabAccount::Instance().PlayFabId},
        {PlayerKeys::ValueToDate, int64_t(player.TotalValueToDate)}, {PlayerKeys::Rating, player.EloRating},
        {PlayerKeys::RpgValues, AsJson(RpgValuesOf(player))}};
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

void DressApart(
    std::vector<sim::PlayerConfig>& bots, const std::vector<const RoomMember*>& players, bool areSomeChosen) {
    std::set<std::tuple<std::string, bool, int>> worn;
    auto isNew = [&](const sim::PlayerConfig& config) {
        const bool hasSkin = config.SkinIndex.HasValue;
        return worn.emplace(config.Character, hasSkin, hasSkin ? config.SkinIndex.Value : config.ColorPaletteIndex)
            .second;
    };
    auto isChosen = [=](const sim::PlayerConfig& bot) { return areSomeChosen && !bot.IsRandom; };
    for (const sim::PlayerConfig& player : AsPlayerConfigs(players)) isNew(player);
    for (const sim::PlayerConfig& bot : bots)
        if (isChosen(bot)) isNew(bot);
    constexpr int Palettes = 4;  // of every fighter
    for (sim::PlayerConfig& bot : bots) {
        if (isChosen(bot)) continue;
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
