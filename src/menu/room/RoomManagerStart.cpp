// From the start signal to the match: everybody works out the same rules from the room's table.

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "match/flow/MatchManager.h"
#include "menu/room/RoomManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/FighterInMatch.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "services/accounts/AccountsClient.h"
#include "sim/rules/Matchmaking.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

// Serves both the bots gathered in MatchConfiguration and the local player in CRStartMatch, so the
// two kinds differ only in how they are equipped: a bot from its request and the room's rules, a
// person from the gear in his request.
sim::PlayerConfig RoomManager::ConfigurePlayer(const RoomPlayer& player) const {
    const RoomProperties& rules = room->Settings();
    sim::PlayerConfig config;
    if (player.IsAI()) {
        SetBot(config, player.characterRequest, rules);
    } else {
        // This assignment replaces the whole configuration, so the random flag, team and place
        // have to be set after it or they would be lost.
        config = PlayerInMatch(player.characterRequest.Gear, rules.RpgEnabled);
        config.IsRandom = player.characterRequest.IsRandom;
    }
    config.TeamId = player.teamId;
    config.IndexInRoom = player.roomIndex;
    return config;
}

sim::RuntimeConfig RoomManager::MatchConfiguration() const {
    const VorlanManager& root = *VorlanManager::Instance();
    const Room& current = *Realtime().CurrentRoom();
    const RoomProperties& rules = room->Settings();
    sim::RuntimeConfig config;
    config.GameData = root.GameData;
    config.ItemConfig = root.ItemConfiguration;
    config.KnockbackConfig = root.KnockbackConfiguration;
    config.SystemLogger = root.SystemLogger;
    config.PlayerNotPresentConfig = root.trainingBotDifficulty;
    // Training mode on this client overrides the difficulty that the room's rules name.
    config.BotDifficulty = GamePreferences::TrainingMode ? root.trainingBotDifficulty
                                                         : root.GetBotDifficulty(rules.BotDifficultyGuid, true);
    // Whoever made the room may have left it without rules.
    config.GameModeData = {root.versusGameMode, GamePreferences{.gameMode = rules.GameModeGuid}.GameMode()};
    // Taken from the room and not drawn here, so that clients building this configuration
    // separately can agree on it.
    config.Seed = GetSeed(&current);

    sim::GameConfig& game = config.GameConfig;
    // People are left out; CRStartMatch hands over the local one separately.
    for (const auto& [place, player] : room->Players())
        if (player.IsAI()) game.Bots.push_back(ConfigurePlayer(player));
    // Has to follow the loop, since it works on the finished list of bots.
    DressApart(game.Bots, AsPlayerConfigs(GetPlayablePlayers(&current)), true);
    // In training mode with one bot both conditions hold and the match is infinite; with no bots
    // it isn't, whatever the difficulty.
    game.InfiniteMode = config.BotDifficulty.Guid == root.trainingBotDifficulty.Guid && !game.Bots.empty();
    game.FriendlyFire = rules.FriendlyFire;
    itemManager->ConfigureItemConfig(game);
    const MatchManager* match = MatchManager::Instance();
    if (!rules.RpgEnabled) game.AttributesOverrideConfiguration = match->attributesDisabledConfiguration;
    return config;
}

Routine RoomManager::CRStartMatch() {
    SetShown(loadingGameOverlay, true);
    co_await NextFrame();  // it is seen before the arena is loaded
    // The player may have left during the frame just waited for, and the next line dereferences
    // the current room.
    if (!Realtime().InRoom()) co_return SetShown(loadingGameOverlay, false);
    const Room& current = *Realtime().CurrentRoom();
    const std::string arena = GetArena(&current).value_or(ArenaRoomConfig()).Arena;
    const ArenaConfig* known = VorlanManager::Instance()->GetArenaConfig(arena);
    SimStartParameters parameters{.RuntimeConfig = MatchConfiguration()};
    // An arena that isn't known here falls back to the random configuration. The name is resolved
    // once, so UseArena and StartCustomMatch get the same one.
    const std::string name = (known ? *known : VorlanManager::Instance()->randomArenaConfig).GetArena().name;
    MatchManager::UseArena(parameters.RuntimeConfig, name);

    const RoomPlayer* local = room->LocalPlayer();
    // Stays empty if the local client holds no place in the room; the match is then started
    // without a player of its own.
    std::optional<sim::RuntimePlayer> player;
    if (local) player = sim::RuntimePlayer{ConfigurePlayer(*local)};
    // Who plays against bots alone needs nobody else for it.
    if (local && current.Players.size() == 1) VorlanManager::onlineMode = false;
    // Asked only after onlineMode may have been switched off above.
    parameters.Mode = MatchManager::LocalGame() ? sim::SimGameMode::Local : sim::SimGameMode::Multiplayer;
    SetShown(content, false);
    // The overlay is captured by itself rather than through this manager, so the callback doesn't
    // depend on the manager still existing.
    MatchManager::Instance()->StartCustomMatch(accounts::AccountsClient::NewRequestId(), player, std::move(parameters),
        true, name, false, [overlay = loadingGameOverlay] { SetShown(overlay, false); });
}

}  // namespace vorlan
