/*
 * Converts between the properties that room members publish and the sim::PlayerConfig that a match
 * runs with. For a player, AsPlayerConfig reads the properties, SetFighter adds the fighter he
 * asks for, and SetRpgValues adds what that fighter has learned. IntroductionOf and AskFor go the
 * other way and build what gets published. Bots pass through the same SetFighter, but their level
 * and powers are drawn at random from a difficulty. On both paths the fighter comes first, and
 * levels are applied only once he is known.
 */
#include "player/rooms/PlayerConfigs.h"

#include "app/Text.h"
#include "app/VorlanManager.h"
#include "engine/objects/Engine.h"
#include "engine/objects/Random.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/account/PlayFabAccount.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/FighterInMatch.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/character/CharacterData.h"

#include <algorithm>
#include <limits>

namespace vorlan::PhotonExtensionMethods {

sim::PlayerConfig AsPlayerConfig(const RoomMember& player) {
    constexpr int64_t Most = std::numeric_limits<uint32_t>::max();
    sim::PlayerConfig config;
    config.UserName = GetPlayerName(player);
    // Another client wrote the number, so it is limited before the cast, which would otherwise
    // wrap around: -5 becomes 0 and 5000000000 becomes 4294967295.
    config.TotalValueToDate = uint32_t(std::clamp<int64_t>(GetTotalValueToDate(player), 0, Most));
    config.EloRating = GetRating(player);
    config.TeamId = GetTeamId(player);
    const auto request = GetCharacterConfig(player.Properties);
    if (!request || !SetFighter(config, *request)) return config;
    return SetRpgValues(std::move(config), GetRpgValues(player));
}

sim::PlayerConfig AsSeatedPlayer(const RoomMember& player) {
    sim::PlayerConfig config = AsPlayerConfig(player);
    config.IndexInRoom = GetRoomIndex(player);
    return config;
}

bool SetFighter(sim::PlayerConfig& config, const RoomCharacterRequest& request) {
    const std::optional<sim::Characters> character = sim::FindCharacters(request.Character);
    if (!character) return false;
    InventoryActiveCharacterGear look = request.Gear;
    // The name in the request decides, whichever fighter the gear that came with it is marked for.
    look.Character = *character;
    // The changes go to a copy because the last check can still fail after the look is applied.
    // AsPlayerConfig returns its config even after a failure, so that one has to stay untouched.
    sim::PlayerConfig changed = config;
    SetFighter(changed, look);
    changed.IsRandom = request.IsRandom;
    if (!changed.CharacterData.Instance()) return false;
    config = std::move(changed);
    return true;
}

PropertyTable IntroductionOf(const sim::PlayerConfig& player) {
    // The id is that of the logged-in account and doesn't come from the argument, so this fits
    // only the configuration of the player on this device.
    return {{PlayerKeys::PlayerName, player.UserName}, {PlayerKeys::UserId, PlayFabAccount::Instance().PlayFabId},
        {PlayerKeys::ValueToDate, int64_t(player.TotalValueToDate)}, {PlayerKeys::Rating, player.EloRating},
        {PlayerKeys::RpgValues, AsJson(RpgValuesOf(player))}};
}

// Gives one configuration for each member in the same order, so an index into one list fits the
// other. The pointers must not be null.
std::vector<sim::PlayerConfig> AsPlayerConfigs(const std::vector<const RoomMember*>& players) {
    std::vector<sim::PlayerConfig> configs;
    for (const RoomMember* player : players) configs.push_back(AsPlayerConfig(*player));
    return configs;
}

PhotonPlayerRpgValues RpgValuesOf(const sim::PlayerConfig& config) {
    // The values are matched by position with the fields of PhotonPlayerRpgValues. The first three
    // are all 32-bit numbers, so swapping two of them would still compile.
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

sim::PlayerConfig SetRpgValuesUsingBotDifficulty(
    sim::PlayerConfig config, const CharacterConfig& character, const sim::BotDifficultyConfigurationLink& difficulty) {
    const auto draw = [](const std::array<int32_t, 2>& range) { return RandomInt(range[0], range[1]); };
    const sim::BotDifficultyConfiguration* known = difficulty.Instance();
    // A difficulty that leads to no configuration falls back to the default ranges, so the bot
    // still gets a level.
    const sim::BotRpgLevelConfiguration bots = known ? known->RpgLevel : sim::BotRpgLevelConfiguration();
    // The level has its own statement because C++ leaves the order of arguments open; this way it
    // is drawn before the empowerments.
    const int level = draw(bots.CharacterLevel);
    return character.Growth().GrowBot(
        std::move(config), level, draw(bots.MinMaxEmpowerments), Engine::Current().random);
}

bool SetBot(sim::PlayerConfig& bot, const RoomCharacterRequest& request, const RoomProperties& rules) {
    if (!SetFighter(bot, request)) return false;
    const CharacterConfig* character = GetCharacterConfig(bot);
    // Without a CharacterConfig the bot still counts as set, but he keeps the name he had and gets
    // no levels.
    if (!character) return true;
    bot.UserName = bot.Character;  // which each player reads in his own language
    if (!rules.RpgEnabled) return true;
    const auto difficulty = VorlanManager::Instance()->GetBotDifficulty(rules.BotDifficultyGuid, true);
    bot = SetRpgValuesUsingBotDifficulty(std::move(bot), *character, difficulty);
    return true;
}

CharacterConfig* GetCharacterConfig(const sim::PlayerConfig& config) {
    const auto* data = config.CharacterData.Instance();
    // The linked data goes before the name, which counts only where the link leads nowhere.
    const auto character = data ? data->TemplateAsCharacters() : sim::FindCharacters(config.Character);
    return character ? VorlanManager::GetCharacterConfig(*character) : nullptr;
}

std::string GetCharacterId(const sim::PlayerConfig& config) {
    const CharacterConfig* character = GetCharacterConfig(config);
    const auto record = character ? character->CharacterInstance() : nullptr;
    return record && record->CharacterResult ? record->CharacterResult->CharacterId : "";
}

}  // namespace vorlan::PhotonExtensionMethods

namespace vorlan {

std::string NameOf(const sim::PlayerConfig& config) {
    const std::string name = OneLine(config.UserName);
    // SetBot names a bot after his Character, so a name equal to it counts as no name and gives
    // way to the fighter's display name.
    if (!name.empty() && name != config.Character) return name;
    const CharacterConfig* fighter = PhotonExtensionMethods::GetCharacterConfig(config);
    return fighter ? fighter->CharacterDisplayName() : config.Character;
}

}  // namespace vorlan
