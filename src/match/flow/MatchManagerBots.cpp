// Bots, as long as others are missing.

#include "app/AssetBundleManager.h"
#include "app/VorlanManager.h"
#include "match/flow/MatchManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "sim/rules/Matchmaking.h"

namespace vorlan {

using namespace PhotonExtensionMethods;

// The fighter is loaded before its data is set, so the caller has to await each bot. Place serves
// as seat and as team, which leaves every bot without an ally. Both references are used after the
// wait and have to outlive it.
Routine MatchManager::CRSetBot(const CharacterConfig& character, sim::PlayerConfig& bot, int place) {
    co_await AssetBundleManager::Instance()->CRLoadCharacter(character.characterName);
    bot.SetCharacterData(character.characterName);
    bot.IndexInRoom = bot.TeamId = place;
    bot.UserName = character.CharacterDisplayName();
}

// One for each that the configuration asks for, beside the player.
Routine MatchManager::CRGetRandomBots(sim::RuntimeConfig& config) {
    const int own = GetRoomIndex(Realtime().LocalPlayer());
    int place = -1;
    for (sim::PlayerConfig& bot : config.GameConfig.Bots) {
        // The player's own seat is skipped: if he sits at 1, three bots get 0, 2 and 3.
        if (++place == own) ++place;
        const CharacterConfig& character = *VorlanManager::AllRandomCharacterConfig();
        // Emptied first, so that nothing of the configured entry stays beside what is set below.
        bot = {};
        co_await CRSetBot(character, bot, place);
        bot = SetRpgValuesUsingBotDifficulty(bot, character, config.BotDifficulty);
    }
    DressApart(config.GameConfig.Bots, {AsPlayerConfig(Realtime().LocalPlayer())});
}

}  // namespace vorlan
