// The next match with the same players: in the same room when one plays alone, else in a new one.

#include "app/VorlanManager.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/FighterInMatch.h"
#include "player/inventory/InventoryManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "services/accounts/AccountsClient.h"

namespace vorlan {

using namespace PhotonExtensionMethods;

// Whoever leaves his fighter to chance gets another one.
void MatchManager::AskForRematch() {
    sim::PlayerConfig& player = playerConfig.PlayerConfig;
    if (player.IsRandom) {
        const CharacterConfig& character = *VorlanManager::UnlockedRandomCharacterConfig();
        characterActiveGear = InventoryManager::Instance()->GetCharacterGear(character.characterName);
        player.SetCharacterData(character.characterName);
        player.ColorPaletteIndex = characterActiveGear.ColorPaletteIndex;
        player.SkinIndex = character.GetSkinIndex(characterActiveGear.SkinItemId);
        ConfigurePlayerGear(characterActiveGear, player.GearConfig);
        const bool countsProgress =
            currentRuntimeConfig && currentRuntimeConfig->GameConfig.AttributesOverrideConfiguration.IsNone();
        if (countsProgress) player = SetRpgValues(player, character);
        Realtime().SetLocalProperties({{PlayerKeys::Character, AsJson(AskFor(character, true, characterActiveGear))},
            {PlayerKeys::RpgValues, AsJson(RpgValuesOf(player))}});
    }
    SetRematch(Realtime().LocalPlayer(), true);
    if (!Realtime().InRoom()) GameManager::Instance()->CheckForRematch();  // there is nobody else to ask
}

bool MatchManager::StartRematch() {
    const SimRunner* runner = SimRunner::Default();
    if (!runner || !currentRuntimeConfig || startRoutine.IsRunning() || IsLeaving()) return false;
    Realtime().SetLocalProperties({{PlayerKeys::Rematch, false}, {PlayerKeys::SceneLoaded, false}});
    if (Realtime().IsMasterClient()) SetStarted(false);
    // The bots may have changed since the last match. Its place among others and its snapshot are of no use any more.
    startRoutine = StartRoutine(CRStartRematch({.RuntimeConfig = *currentRuntimeConfig,
        .SessionConfig = runner->Parameters().SessionConfig,
        .Mode = runner->Parameters().Mode}));
    return true;
}

Routine MatchManager::CRStartRematch(SimStartParameters parameters) {
    const std::string& map = parameters.RuntimeConfig.MapConfig.Guid;
    const std::string arena = map.substr(0, map.rfind("MapConfig"));
    const bool isShared = parameters.Mode == sim::SimGameMode::Multiplayer;
    ShutdownSim();
    if (isShared) co_await CRMoveToRematchRoom(*Realtime().CurrentRoom(), Realtime().IsMasterClient());
    else co_await NextFrame();  // then this is known to run, and the match takes its place
    parameters.RuntimeConfig.Seed = isShared ? GetSeed(Realtime().CurrentRoom()) : parameters.RuntimeConfig.Seed + 1;
    StartCustomMatch(accounts::AccountsClient::NewRequestId(), playerConfig, std::move(parameters), true, arena);
}

// The master of the old room makes the new one, all others follow as soon as it is there.
Routine MatchManager::CRMoveToRematchRoom(Room old, bool wasMaster) {
    RoomClient& realtime = Realtime();
    rematchRoomName = GetRematchRoomName(&old);
    if (rematchRoomName.empty()) rematchRoomName = old.Name + "+";  // who should have named one was gone by then
    const size_t playerCount = GetPlayablePlayers(&old).size();
    realtime.LeaveRoom();
    co_await UntilOrAfter(maxRejoinWaitTime, [&] { return realtime.MayEnterRoom(); });
    if (wasMaster) {
        RoomOptions options{.Visible = false, .MaxPlayers = uint8_t(roomMaxPlayers), .Plugins = {SimPlugin}};
        for (const char* key : {RoomKeys::Arena, RoomKeys::Settings, RoomKeys::MaxPlayablePlayers, RoomKeys::Platform,
                 RoomKeys::CrossPlatform, RoomKeys::HostPlayerId}) {
            if (auto value = old.Properties.find(key); value != old.Properties.end()) options.Properties.insert(*value);
        }
        options.Properties[RoomKeys::Type] = int(RoomTypes::CustomRoom);
        realtime.CreateRoom(rematchRoomName, std::move(options));
    }
    const double end = Time().unscaledElapsed + 2 * maxRejoinWaitTime;
    while (!realtime.InRoom() && Time().unscaledElapsed < end) {
        if (!wasMaster) realtime.JoinRoom(rematchRoomName);  // refused until it is there
        co_await UntilOrAfter(1, [&] { return realtime.InRoom(); });
    }
    co_await UntilOrAfter(
        4 * maxRejoinWaitTime, [&] { return !realtime.InRoom() || GetPlayablePlayerCount() >= int(playerCount); });
    rematchRoomName.clear();
    if (realtime.InRoom() && GetPlayablePlayerCount() >= int(playerCount)) co_return;
    ShowToast("toasts.room.rematch_failed");
    OnCancelSearching();
    co_await NextFrame();  // which ends the rematch
}

}  // namespace vorlan
