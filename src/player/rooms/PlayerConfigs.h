#pragma once

#include "player/rooms/RoomProperties.h"
#include "services/rooms/Room.h"

#include <vector>

// What players and bots bring into a match, out of the room's properties, the player's progress or a bot's difficulty.
namespace vorlan {

class CharacterConfig;

namespace PhotonExtensionMethods {

// Without a settled fighter it has only the player's name, ratings and team. His place in the room is never in it.
sim::PlayerConfig AsPlayerConfig(const RoomMember& player);
std::vector<sim::PlayerConfig> AsPlayerConfigs(const std::vector<const RoomMember*>& players);
sim::PlayerConfig AsSeatedPlayer(const RoomMember& player);  // the same with his place

// Takes over a fighter that somebody asks for, unless nobody knows him.
bool SetFighter(sim::PlayerConfig& config, const RoomCharacterRequest& request);

PhotonPlayerRpgValues RpgValuesOf(const sim::PlayerConfig& config);
// By which others know the player, beside the fighter that he asks for.
PropertyTable IntroductionOf(const sim::PlayerConfig& player);

// A fighter as somebody asks for him. Behind a random one stands a real one, whom nobody sees before the match.
RoomCharacterRequest AskFor(const CharacterConfig& character, bool isRandom, InventoryActiveCharacterGear gear);

// These give the configuration with other levels, stars and powers.
sim::PlayerConfig SetRpgValues(sim::PlayerConfig config, const PhotonPlayerRpgValues& values);
sim::PlayerConfig SetRpgValuesUsingBotDifficulty(
    sim::PlayerConfig config, const CharacterConfig& character, const sim::BotDifficultyConfigurationLink& difficulty);

// A bot as the rules of his room want him, in the fighter that his place there asks for; nothing happens when nobody knows
// that one.
bool SetBot(sim::PlayerConfig& bot, const RoomCharacterRequest& request, const RoomProperties& rules);

CharacterConfig* GetCharacterConfig(const sim::PlayerConfig& config);
std::string GetCharacterId(const sim::PlayerConfig& config);  // of the player's own fighter; empty without one

}  // namespace PhotonExtensionMethods

// The name a fighter is shown by: the player's, or else his own.
std::string NameOf(const sim::PlayerConfig& config);

}  // namespace vorlan
