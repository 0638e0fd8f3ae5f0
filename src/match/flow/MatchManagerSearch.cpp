// Searching for others to play with: a room of theirs or one's own, until it is full or bots take the free places.

#include "app/AssetBundleManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/Random.h"
#include "engine/objects/SceneObject.h"
#include "match/flow/GameManager.h"
#include "match/flow/LoadingScreenManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/FighterInMatch.h"
#include "player/inventory/InventoryManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "services/accounts/AccountsClient.h"

#include <algorithm>
#include <numeric>

namespace vorlan {

using namespace PhotonExtensionMethods;

int MatchManager::PlayerElo() { return PlayFabAccount::Instance().LeaderboardData.RankedElo(); }

void MatchManager::JoinOrCreateQuickMatch() { Search(false); }

void MatchManager::JoinOrCreateRankedMatch() {
    if (Ranked().Enabled) return Search(true);
    if (const auto* root = VorlanManager::Instance(); root && root->unknownErrorPopup)
        root->unknownErrorPopup->SetActive(true);
}

void MatchManager::Search(bool ranked) {
    if (isMatchMaking || IsLeaving()) return;  // the button was pressed twice
    ForgetMatchMaking();
    VorlanManager::onlineMode = true;
    isMatchMaking = true;
    isRankedMatch = ranked;
    mainGameStarted = rankedEloGrant = false;
    startRoutine = StartRoutine(CRSearch());
}

Routine MatchManager::CRSearch() {
    co_await CRJoinLobby();
    if (isRankedMatch)
        PlayFabAccount::Instance().LeaderboardData.UpdateLocalStatistics(
            std::string(EnumName(Realtime().CurrentRegion())));
    PreparePlayer();
    const bool isSearching = isRankedMatch ? JoinRandomRankedRoom()
                                           : Realtime().JoinRandomRoom({.Lobby = DefaultLobby,
                                                 .Expected = {{RoomKeys::Type, int(RoomTypes::QuickMatch)}},
                                                 .Order = RoomFillOrder::Fullest});
    if (!isSearching) CreateMatchRoom();  // else OnJoinedRoom or OnPhotonRandomJoinFailed follows
}

// Connects first when nothing has yet, or when the last match was played without a service. Right after the start the
// addresses may not be known yet, so it tries again.
Routine MatchManager::CRJoinLobby(CloudRegionCode region) {
    RoomClient& room = Realtime();
    const bool isElsewhere = region != CloudRegionCode::none && region != room.CurrentRegion();
    if (room.OfflineMode() || (isElsewhere && room.Connected())) room.Disconnect();
    else if (room.InRoom()) room.LeaveRoom();
    co_await UntilOrAfter(maxRejoinWaitTime, [&] { return room.IsIdle() || room.MayEnterRoom(); });
    const double end = Time().unscaledElapsed + 2 * maxRejoinWaitTime;
    while (!room.ConnectedAndReady() && Time().unscaledElapsed < end) {
        if (room.IsIdle()) room.Connect(region, VorlanManager::Instance()->PhotonGameVersion());
        co_await UntilOrAfter(1, [&] { return room.ConnectedAndReady(); });
    }
    if (!room.InsideLobby()) room.JoinLobby();
    co_await UntilOrAfter(maxRejoinWaitTime, [&] { return room.InsideLobby() || !room.ConnectedAndReady(); });
}

// Everything about the player that others see, and what he brings into the match.
void MatchManager::PreparePlayer() {
    const InventoryManager& inventory = *InventoryManager::Instance();
    const bool isRandom = inventory.SelectedCharacter() == sim::Characters::Random;
    const CharacterConfig& character = isRandom ? *VorlanManager::UnlockedRandomCharacterConfig()
                                                : *VorlanManager::GetCharacterConfig(inventory.SelectedCharacter());
    characterActiveGear = inventory.GetCharacterGear(character.characterName);
    const PlayFabAccount& account = PlayFabAccount::Instance();

    sim::PlayerConfig player;
    player.SetCharacterData(character.characterName);
    player.IsRandom = isRandom;
    player.UserName = VorlanManager::PlayerName();
    player.TotalValueToDate = account.TotalValueToDateInUSD();
    player.EloRating = PlayerElo();
    player.ColorPaletteIndex = characterActiveGear.ColorPaletteIndex;
    player.SkinIndex = character.GetSkinIndex(characterActiveGear.SkinItemId);
    ConfigurePlayerGear(characterActiveGear, player.GearConfig);
    player = SetRpgValues(player, character);
    const RoomCharacterRequest request = AskFor(character, isRandom, characterActiveGear);
    player.CharacterEloRating = request.Rating;
    playerConfig = {player};

    RoomClient& room = Realtime();
    ClearAllCustomProperties(room.LocalPlayer(), false, false, true, persistentPlayerKeys);
    room.SetNickName(account.PlayFabId);
    room.SetLocalProperties({{PlayerKeys::PlayerName, player.UserName}, {PlayerKeys::UserId, account.PlayFabId},
        {PlayerKeys::ValueToDate, int64_t(player.TotalValueToDate)}, {PlayerKeys::Rating, player.EloRating},
        {PlayerKeys::Character, AsJson(request)}, {PlayerKeys::RpgValues, AsJson(RpgValuesOf(player))}});
}

void MatchManager::OnPhotonRandomJoinFailed(const std::string&) {
    if (AwaitsRoom()) CreateMatchRoom();
}

void MatchManager::CreateMatchRoom() {
    if (isRankedMatch) CreateRankedMatchRoom();
    else CreateQuickMatchRoom();
}

RoomOptions MatchManager::MatchRoomOptions(RoomTypes type, int places) {
    const VorlanManager& root = *VorlanManager::Instance();
    std::vector<ArenaConfig> arenas;
    std::ranges::copy_if(root.arenas, std::back_inserter(arenas), &ArenaConfig::enabled);
    roomProperties.openSpots.resize(size_t(places));
    std::iota(roomProperties.openSpots.begin(), roomProperties.openSpots.end(), 0);
    return {.MaxPlayers = uint8_t(roomMaxPlayers),
        .Plugins = {SimPlugin},
        .Properties = {{RoomKeys::Type, int(type)}, {RoomKeys::MaxPlayablePlayers, places},
            {RoomKeys::Arena, AsJson(ArenaRoomConfig{GetRandomElement(arenas).name})},
            {RoomKeys::Platform, int(VorlanManager::Platform())},
            {RoomKeys::CrossPlatform, int(VorlanManager::CrossPlatformEnabled())},
            {RoomKeys::HostPlayerId, PlayFabAccount::Instance().PlayFabId}}};
}

void MatchManager::CreateQuickMatchRoom() {
    RoomOptions options = MatchRoomOptions(RoomTypes::QuickMatch, 4);
    options.LobbyKeys = {RoomKeys::CrossPlatform, RoomKeys::Platform, RoomKeys::Arena, RoomKeys::Type,
        RoomKeys::MaxPlayablePlayers, RoomKeys::HostPlayerId, RoomKeys::TotalAttributes};
    if (!Realtime().CreateRoom(accounts::AccountsClient::NewRequestId(), std::move(options)))
        OnRoomFailed("the service can't be asked");
}

bool MatchManager::RoomIsFull() const {
    const Room* room = Realtime().CurrentRoom();
    return GetPlayablePlayerCount() == GetMaxPlayablePlayers(room) || (countdownTimerStarted && countdownTimer <= 0) ||
           IsMatchReplacedWithBots(room);
}

void MatchManager::LookForOthers() {
    if (Realtime().OfferedMatch()) return;  // it begins without those who have left
    if (!replaceRoutine.IsRunning()) replaceRoutine = StartRoutine(CRReplacePlayersWithBots());
    if (!IsRankedRoom() || ForcedBotReplacement()) return;
    if (!widenRoutine.IsRunning()) widenRoutine = StartRoutine(CRIncreaseBounderies());
    if (!rankedSearchRoutine.IsRunning()) rankedSearchRoutine = StartRoutine(CRSearchForRankedRoom());
}

void MatchManager::StopLookingForOthers() {
    for (RoutineHandle* routine : {&replaceRoutine, &widenRoutine, &rankedSearchRoutine}) StopRoutine(*routine);
}

// The room vanishes from the lists first, so that nobody is on his way in when it closes.
Routine MatchManager::CRReplacePlayersWithBots() {
    const RankedConfigBotConfig* bracket = Ranked().GetBotConfig(PlayerElo());
    if (!Ranked().ReplaceWithBotsEnabled || !bracket) co_return;
    if (bracket->HasTimeToReplace())
        co_await Seconds(RandomFloat(bracket->TimeToReplaceMin, bracket->TimeToReplaceMax));
    if (!Realtime().InRoom() || RoomIsFull()) co_return;
    betweenClosingAndReplacing = true;
    Realtime().SetVisible(false);
    co_await Seconds(secondsBetweenClosingAndReplacing);
    betweenClosingAndReplacing = false;
    if (!Realtime().IsMasterClient() || RoomIsFull()) co_return;
    SetIsPrivate(true);
    Realtime().SetOpen(false);
    SetMatchReplacedWithBots(true);
}

void MatchManager::OnCancelSearching() {
    if (!IsLeaving()) cancelRoutine = StartRoutine(CRCancelSearching());
}

void MatchManager::GiveUp() {
    if (snapshotLoading && roomSnapshotErrorPanel) roomSnapshotErrorPanel->SetActive(true);
    else ShowToast(unableToConnectToRoom);
    OnCancelSearching();
}

// A place is kept only in a match that goes on. He may still be on his way into a room, and leaves that one too.
Routine MatchManager::CRCancelSearching() {
    SetShown(cancelOverlay, true);
    ForgetMatchMaking();
    RoomClient& room = Realtime();
    const GameManager* arena = GameManager::Instance();
    room.LeaveRoom(!arena || !arena->gameEnded);
    co_await UntilOrAfter(2, [&] { return room.IsIdle() || room.MayEnterRoom(); });
    OnDisconnectedUpdateEloRating();  // if the service hasn't answered yet
    ShutdownSim();
    if (auto* screen = LoadingScreenManager::Instance()) screen->StopLoadingScreen();
    co_await CRLoadMenu();
    SetShown(cancelOverlay, false);
}

void MatchManager::ForgetMatchMaking() {
    isMatchMaking = snapshotLoading = false;
    roomType = RoomTypes::None;  // the room is left on purpose
    rematchRoomName.clear();
    StopCountdownRoutine();
    StopLookingForOthers();
    StopRoutine(startRoutine);
    StopRoutine(timeOutRoutine);
    for (const auto& overlay : {loadingOverlay, roomSnapshotOverlay}) SetShown(overlay, false);
}

Routine MatchManager::CRLoadMenu() {
    const VorlanManager& root = *VorlanManager::Instance();
    if (root.MenuConfig.menuScene.empty()) co_return Engine::Current().Quit();
    if (root.InMenuScene()) co_return CancelSceneLoad();  // an arena may be on its way
    std::shared_ptr<SceneLoad> load;
    co_await AssetBundleManager::Instance()->CRLoadSceneAsync(
        root.MenuConfig.menuScene, [&load](const auto& scene) { load = scene; });
    if (load) co_await load;
}

}  // namespace vorlan
