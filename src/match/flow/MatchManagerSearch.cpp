// Searching for others to play with: a room of theirs or one's own, until it is full or bots take the free places.

#include "app/AssetBundleManager.h"
#include "app/LastArena.h"
#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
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

namespace vorlan {

using namespace PhotonExtensionMethods;

int MatchManager::PlayerElo() { return PlayFabAccount::Instance().LeaderboardData.RankedElo(); }

void MatchManager::JoinOrCreateQuickMatch() { Search(RoomTypes::QuickMatch); }

void MatchManager::JoinOrCreateRankedMatch() { Search(RoomTypes::RankedMatch); }

void MatchManager::Search(RoomTypes type) {
    if (IsMatchMaking() || IsLeaving()) return;  // the button was pressed twice
    StopStarting();
    VorlanManager::onlineMode = true;
    phase = MatchPhase::Searching;
    roomType = type;
    startRoutine = StartRoutine(CRSearch());
}

// The line has broken, not his wish to fight. Whoever warms up needs none for that.
void MatchManager::SearchOn() {
    if (const auto* root = VorlanManager::Instance(); root && IsWarmingUp())
        root->ShowToast({.text = LocalizationManager::GetLocalizedValue("toasts.room.search_goes_on.text"),
                            .isTrue = [this] { return IsWarmingUp(); }},
            ToastLocation::Top);
    phase = MatchPhase::Searching;
    StopCountdownRoutine();
    rankedSearch.Stop();
    StopRoutine(startRoutine);
    startRoutine = StartRoutine(CRSearch());
}

static bool KnowsOwnFighter() {
    const CharacterConfig* fighter =
        VorlanManager::GetCharacterConfig(InventoryManager::Instance()->SelectedCharacterGear().Character);
    return fighter && PlayFabAccount::Instance().HasLoaded(fighter->CharacterInstance());
}

// Right after the start the service may still be telling the rules, and what others see of the player. It lets nobody into a
// match whose fighter he can't name.
Routine MatchManager::CRSearch() {
    co_await Until([] { return PlayFabManager::Instance()->FullyLoggedIn(); });
    co_await UntilOrAfter(maxRejoinWaitTime, KnowsOwnFighter);
    if (IsRankedMatch() && !Ranked().Enabled) co_return OnRoomFailed("nobody can be ranked now");
    do co_await CRJoinLobby();
    while (!Realtime().ConnectedAndReady());  // until he has had enough
    if (IsRankedMatch())
        PlayFabAccount::Instance().LeaderboardData.UpdateLocalStatistics(
            std::string(EnumName(Realtime().CurrentRegion())));
    PreparePlayer();
    const bool isSearching = IsRankedMatch() ? rankedSearch.JoinRandomRoom()
                                             : Realtime().JoinRandomRoom({.Lobby = DefaultLobby,
                                                   .Expected = {{RoomKeys::Type, int(RoomTypes::QuickMatch)}},
                                                   .Order = RoomFillOrder::Fullest});
    if (!isSearching) OpenRoom();  // else OnJoinedRoom or OnPhotonRandomJoinFailed follows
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
    const InventoryActiveCharacterGear look = inventory.SelectedCharacterGear();
    playerConfig = {PlayerInMatch(look)};
    RoomClient& room = Realtime();
    ClearAllCustomProperties(room.LocalPlayer(), false, false, true, persistentPlayerKeys);
    room.SetNickName(PlayFabAccount::Instance().PlayFabId);
    const CharacterConfig& character = *VorlanManager::GetCharacterConfig(look.Character);
    room.SetLocalProperties(IntroductionOf(playerConfig.PlayerConfig));
    room.SetLocalProperties({{PlayerKeys::Character, AsJson(AskFor(character, false, look))}});
}

void MatchManager::OnPhotonRandomJoinFailed(const std::string&) {
    if (AwaitsRoom()) OpenRoom();
}

void MatchManager::OpenRoom() {
    if (IsRankedMatch()) rankedSearch.CreateRoom();
    else CreateQuickMatchRoom();
}

void MatchManager::CreateMatchRoom(std::string name, RoomOptions options, const std::string& lobby) {
    if (!Realtime().CreateRoom(std::move(name), std::move(options), lobby)) OnRoomFailed("the service can't be asked");
}

// The service decides where they fight, other than where this player has just been, and keeps the places.
RoomOptions MatchManager::MatchRoomOptions(RoomTypes type) {
    return {.Plugins = {SimPlugin},
        .Properties = {{RoomKeys::Type, int(type)}, {RoomKeys::Platform, int(VorlanManager::Platform())},
            {RoomKeys::CrossPlatform, int(VorlanManager::CrossPlatformEnabled())},
            {RoomKeys::HostPlayerId, PlayFabAccount::Instance().PlayFabId},
            {RoomKeys::Arena, AsJson(ArenaRoomConfig{LastArena::Name()})}}};
}

void MatchManager::CreateQuickMatchRoom() {
    RoomOptions options = MatchRoomOptions(RoomTypes::QuickMatch);
    options.LobbyKeys = {RoomKeys::CrossPlatform, RoomKeys::Platform, RoomKeys::Arena, RoomKeys::Type,
        RoomKeys::MaxPlayablePlayers, RoomKeys::HostPlayerId, RoomKeys::TotalAttributes};
    CreateMatchRoom(accounts::AccountsClient::NewRequestId(), std::move(options), DefaultLobby);
}

bool MatchManager::RoomIsFull() const {
    return Realtime().OfferedMatch() || GetPlayablePlayerCount() == GetMaxPlayablePlayers(Realtime().CurrentRoom());
}

void MatchManager::MoveToRoom(std::string name) {
    StopRoutine(startRoutine);
    startRoutine = StartRoutine(CRMoveToRoom(std::move(name)));
}

Routine MatchManager::CRMoveToRoom(std::string name) {
    RoomClient& realtime = Realtime();
    phase = MatchPhase::Searching;
    rankedSearch.Stop();
    ShutdownSim();
    realtime.SetLocalProperties({{PlayerKeys::SceneLoaded, false}});
    realtime.LeaveRoom();
    co_await UntilOrAfter(maxRejoinWaitTime, [&] { return realtime.MayEnterRoom(); });
    if (!realtime.JoinRoom(std::move(name))) co_await CRSearch();  // his line has broken
}

void MatchManager::OnCancelSearching() {
    if (IsLeaving()) return;
    const bool isOver = HasEnded();
    OnDisconnectedUpdateEloRating();
    phase = MatchPhase::Leaving;
    StartRoutine(CRCancelSearching(!isOver));  // a place is kept only in a match that goes on
}

void MatchManager::GiveUp() {
    if (SnapshotLoading() && roomSnapshotErrorPanel) roomSnapshotErrorPanel->SetActive(true);
    else ShowToast(unableToConnectToRoom);
    OnCancelSearching();
}

// He may still be on his way into a room, and leaves that one too.
Routine MatchManager::CRCancelSearching(bool keepsPlace) {
    SetShown(cancelOverlay, !isReadingRewards);
    StopStarting();
    RoomClient& room = Realtime();
    room.LeaveRoom(keepsPlace);
    co_await UntilOrAfter(2, [&] { return room.IsIdle() || room.MayEnterRoom(); });
    ShutdownSim();
    if (auto* screen = LoadingScreenManager::Instance()) screen->StopLoadingScreen();
    co_await Until([this] { return !isReadingRewards; });
    co_await CRLoadMenu();
    SetShown(cancelOverlay, false);
    phase = MatchPhase::None;
    roomType = RoomTypes::None;
}

void MatchManager::StopStarting() {
    rematch.Forget();
    StopCountdownRoutine();
    rankedSearch.Stop();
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
