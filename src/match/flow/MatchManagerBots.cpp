// Bots, as long as others are missing.

#include "app/AssetBundleManager.h"
#include "app/UsernameManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/Random.h"
#include "match/flow/MatchManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/levels/RankedBots.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"

namespace vorlan {

using namespace PhotonExtensionMethods;

Routine MatchManager::CRSetBot(const CharacterConfig& character, sim::PlayerConfig& bot, int place) {
    co_await AssetBundleManager::Instance()->CRLoadCharacter(character.characterName);
    bot.SetCharacterData(character.characterName);
    bot.IndexInRoom = bot.TeamId = place;
    bot.UserName = character.CharacterDisplayName();
}

// One for each that the configuration asks for, beside the player.
Routine MatchManager::CRGetRandomBots(sim::RuntimeConfig& config) {
    int place = 0;
    for (sim::PlayerConfig& bot : config.GameConfig.Bots) {
        const CharacterConfig& character = *VorlanManager::AllRandomCharacterConfig();
        bot = {};
        co_await CRSetBot(character, bot, ++place);
        bot = SetRpgValuesUsingBotDifficulty(bot, character, config.BotDifficulty);
    }
    DressApart(config.GameConfig.Bots, {&Realtime().LocalPlayer()});
}

// They pass for players and are about as good as the one who chooses them.
Routine MatchManager::CRFillMatchWithBots(sim::RuntimeConfig& config) {
    const RankedConfigBotConfig* found = Ranked().GetBotConfig(PlayerElo());
    if (!found) co_return;
    const RankedConfigBotConfig bracket = *found;
    const sim::BotDifficultyConfigurationLink difficulty = GetDifficulty(bracket);
    config.GameConfig.Bots.clear();
    for (const int place : std::vector(roomProperties.openSpots)) {
        const CharacterConfig& character = *VorlanManager::AllRandomCharacterConfig();
        sim::PlayerConfig bot;
        co_await CRSetBot(character, bot, place);
        bot.TotalValueToDate = uint32_t(RandomInt(0, 5000));
        bot = SetRpgValuesUsingRankedBotConfig(bot, character, bracket, playerConfig.PlayerConfig.CharacterLevel);
        bot.BotConfig.HideBotInformation = true;
        const bool includeNumbers = RandomInt(0, 2) == 0;
        const bool addSpace = RandomInt(0, 2) == 0;
        if (const auto* names = UsernameManager::Instance())
            bot.UserName = names->GenerateRandomName(includeNumbers, addSpace);
        bot.EloRating = GetRandomBotElo(bracket, PlayerElo());
        bot.CharacterEloRating = GetRandomBotElo(bracket, playerConfig.PlayerConfig.CharacterEloRating);
        bot.BotConfig.Difficulty = difficulty;
        config.GameConfig.Bots.push_back(std::move(bot));
    }
    DressApart(config.GameConfig.Bots, GetPlayablePlayers(Realtime().CurrentRoom()));
}

}  // namespace vorlan
