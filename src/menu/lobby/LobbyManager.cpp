#include "menu/lobby/LobbyManager.h"

#include "app/LocalizationManager.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/platform/Preferences.h"
#include "match/flow/FrameSetup.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "menu/lobby/PlayerIntroduction.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/GamePreferences.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "player/rooms/RealtimeServices.h"
#include "ui/MenuManager.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

VORLAN_COMPONENT(LobbyManager, Component,
    (debug, connectingPanel, creatingRoomPanel, joiningRoomPanel, connectingTimeout, roomTimeout, maxAllowedPlayers),
    (OnLeaveRoom, OnCreateLobbyOffline))

LobbyManager* LobbyManager::Instance() { return MenuManager::Get<LobbyManager>(); }

std::string LobbyManager::PlayerNickName() {
    const PlayFabManager* backend = PlayFabManager::Instance();
    const std::string id = backend ? backend->Account.PlayFabId : "";
    return (id.empty() ? VorlanManager::PlayerName() : id) + "-" + accounts::AccountsClient::NewRequestId();
}

void LobbyManager::OnCreate() {
    news = Realtime().Add(*this);
    if (connectingTimeout > 0) ConnectingTimeout = connectingTimeout;
}

// A new wish takes the place of the one that is still being granted.
void LobbyManager::Begin(Routine routine) {
    PlayFabManager* backend = PlayFabManager::Instance();
    if (backend && backend->CheckAccountBanned()) return;
    StopRoutine(running);
    HidePanels();
    running = StartRoutine(std::move(routine));
}

void LobbyManager::HidePanels() {
    for (const auto& panel : {connectingPanel, creatingRoomPanel, joiningRoomPanel}) SetShown(panel, false);
}

void LobbyManager::End(bool hasSucceeded, const Action& success, const Action& failure) {
    HidePanels();
    if (hasSucceeded) {
        if (success) success();
    } else if (PlayFabManager::Instance()->CheckAccountBanned()) {
        return;  // since he set out
    } else if (failure) {
        failure();
    } else {
        ShowRoomError();
    }
}

// --- Connecting ---

void LobbyManager::InitialiseAndConnect(
    CloudRegionCode toRegion, Company company, Action success, Action failure, LineUse use) {
    Begin(CRConnect(toRegion, company, std::move(success), std::move(failure), use));
}

static void SayUnreachable(CloudRegionCode region) {
    const std::string code(EnumName(region));
    const std::string name = LocalizationManager::GetLocalizedValueWithPrefix("menu.region", code, code);
    const std::string text = LocalizationManager::GetLocalizedValue("toasts.room.unreachable_region");
    VorlanManager::Instance()->ShowToast(Format(text, {name}), false, {}, ToastLocation::Top);
}

// One that can't be reached leaves the player in the nearest.
void LobbyManager::SwitchToRegion(CloudRegionCode toRegion, Action callback) {
    if (toRegion == CloudRegionCode::none) return;
    MatchManager::Instance()->ChangeMind();
    const Company company = VorlanManager::HasInternet() ? Company::People : Company::Bots;
    const Action arrived = [=] {
        if (Realtime().CurrentRegion() != toRegion) SayUnreachable(toRegion);
        if (callback) callback();
    };
    RealtimeServices::Current().chosenRegion = toRegion;
    RealtimeServices::Current().leftRegion = CloudRegionCode::none;  // where he was before
    InitialiseAndConnect(toRegion, company, arrived, [=, this] {
        RealtimeServices::Current().chosenRegion = CloudRegionCode::none;
        Realtime().Disconnect();  // it may still try
        InitialiseAndConnect(CloudRegionCode::none, company, arrived, {});
    });
}

static RoomProperties OwnRules() {
    RoomProperties rules;
    GamePreferences::Load().ApplyTo(rules);
    return rules;
}

void LobbyManager::OnCreateLobbyOffline(bool trainingMode) {
    MatchManager::Instance()->ChangeMind();
    InitialiseAndConnect(CloudRegionCode::none, Company::Bots, [=, this] { trainsInNextRoom = trainingMode; }, {});
}

void LobbyManager::OnArenaSelected() {
    if (!trainsInNextRoom) return;
    RoomProperties rules = OwnRules();
    if (*trainsInNextRoom) rules.BotDifficultyGuid = VorlanManager::Instance()->trainingBotDifficulty.Guid;
    CreateRoom(Company::Bots, rules);
}

Routine LobbyManager::CRConnect(
    CloudRegionCode toRegion, Company company, Action success, Action failure, LineUse use) {
    const auto isThere = [=] { return HasLineTo(toRegion) && Realtime().ConnectedAndReady(); };
    if (company == Company::People && HasLineTo(toRegion))
        co_await UntilOrAfter(1, isThere);  // he may just leave a room
    SetShown(connectingPanel, company == Company::People && !isThere());
    co_await CRReachRooms(company, toRegion, use);
    End(Realtime().ConnectedAndReady(), success, failure);
}

// The player's rating is listed where he fights.
void LobbyManager::OnConnectedToPhoton() {
    PlayFabAccount::Instance().LeaderboardData.UpdateLocalStatistics(std::string(EnumName(Realtime().CurrentRegion())));
}

// --- Rooms ---

// The one that the player chose last.
static const ArenaConfig& PreferredArena() {
    const VorlanManager& root = *VorlanManager::Instance();
    const std::string name = Preferences::Current().GetString("ARENA", root.defaultArena);
    const ArenaConfig* arena =
        name == root.randomArenaConfig.name ? &root.randomArenaConfig : root.GetArenaConfig(name);
    return arena ? *arena : *root.GetArenaConfig(root.defaultArena);
}

RoomOptions LobbyManager::GetCustomRoomOptions(const RoomProperties& rules) const {
    const VorlanManager& root = *VorlanManager::Instance();
    const MatchManager* match = MatchManager::Instance();
    const ArenaConfig& last = PreferredArena();
    const ArenaRoomConfig arena{
        last.GetArena().name, last.IsRandom()};  // a random one is drawn now, and stays a surprise
    const PlayFabManager* backend = PlayFabManager::Instance();
    const PropertyTable names = GamePreferences::Load().RoomNames();
    return {.Open = VorlanManager::onlineMode,
        .Visible = VorlanManager::onlineMode,
        .MaxPlayers = uint8_t(match ? match->roomMaxPlayers : maxAllowedPlayers),
        .Plugins = {SimPlugin},
        .LobbyKeys = {RoomKeys::Platform, RoomKeys::CrossPlatform, RoomKeys::Type, RoomKeys::Name, RoomKeys::HostName,
            RoomKeys::Occupants, RoomKeys::Arena, RoomKeys::Settings, RoomKeys::Private, RoomKeys::MaxPlayablePlayers,
            RoomKeys::Start, RoomKeys::HostPlayerId},
        .Properties = {{RoomKeys::Name, names.at(RoomKeys::Name)}, {RoomKeys::HostName, names.at(RoomKeys::HostName)},
            {RoomKeys::Type, int(RoomTypes::CustomRoom)}, {RoomKeys::MaxPlayablePlayers, maxAllowedPlayers},
            {RoomKeys::Start, false}, {RoomKeys::Settings, AsJson(rules)},
            {RoomKeys::Items, AsJson(LoadItemSettings())}, {RoomKeys::Arena, AsJson(arena)},
            {RoomKeys::Platform, int(root.Platform())}, {RoomKeys::CrossPlatform, int(root.CrossPlatformEnabled())},
            {RoomKeys::HostPlayerId, backend ? backend->Account.PlayFabId : std::string()},
            {RoomKeys::NextRoomName, accounts::AccountsClient::NewRequestId()}}};
}

bool LobbyManager::MayOpenRoom() {
    if (PlayFabManager::Instance()->CheckAccountBanned()) return false;
    if (VorlanManager::IsOnNewestVersion()) return true;
    VorlanManager::Instance()->ShowUpdatePopup();
    return false;
}

void LobbyManager::OpenOwnRoom(std::optional<RoomProperties> rules, Action success, LineUse use) {
    if (!MayOpenRoom()) return;
    MatchManager::Instance()->ChangeMind();
    if (!rules) rules = OwnRules();
    const Action openHere = [=, this] {
        if (use == LineUse::Return && Realtime().IsReplaced()) MatchManager::TellWhyLineEnded();
        awaitsLine = true;
        CreateRoom(Company::Bots, rules, success);
    };
    if (!VorlanManager::HasInternet() || !PlayFabManager::Instance()->LoggedIn()) return openHere();
    InitialiseAndConnect(
        CloudRegionCode::none, Company::People, [=, this] { CreateRoom(Company::People, rules, success, openHere); },
        openHere, use);
}

static bool HasAnswered() { return Realtime().ConnectedAndReady() || Realtime().IsIdle(); }

void LobbyManager::CreateRoom(
    Company company, const std::optional<RoomProperties>& rules, Action success, Action failure) {
    if (Realtime().InRoom() || (creatingRoomPanel && creatingRoomPanel->IsActive())) return;
    MatchManager::Instance()->ChangeMind();
    Begin(CRCreateRoom(company, rules, std::move(success), std::move(failure)));
}

Routine LobbyManager::CRCreateRoom(
    Company company, std::optional<RoomProperties> rules, Action success, Action failure) {
    SetShown(creatingRoomPanel, true);
    co_await CRReachRooms(company);
    RoomClient& client = Realtime();
    if (client.CreateRoom(GamePreferences::Load().NameNewRoom(), GetCustomRoomOptions(rules ? *rules : OwnRules())))
        co_await UntilOrAfter(roomTimeout, HasAnswered);
    End(client.InRoom(), success, failure);
}

void LobbyManager::JoinRoom(const std::string& roomName, Action success, Action failure, bool watches) {
    MatchManager::Instance()->ChangeMind();
    Begin(CRJoinRoom(roomName, std::move(success), std::move(failure), watches));
}

Routine LobbyManager::CRJoinRoom(std::string roomName, Action success, Action failure, bool watches) {
    SetShown(joiningRoomPanel, true);
    co_await CRReachRooms(Company::People);
    RoomClient& client = Realtime();
    if (watches) SetSpectator(client.LocalPlayer(), true, true);
    if (client.JoinRoom(roomName)) co_await UntilOrAfter(roomTimeout, HasAnswered);
    if (!client.InRoom() && failure) failure();
    End(client.InRoom(), success, {});
}

// Under the rules of the last one. What was left to chance is drawn again.
RoomOptions LobbyManager::OptionsLike(const Room& last) const {
    RoomOptions options = GetCustomRoomOptions(GetRoomProperties(last.Properties).value_or(RoomProperties()));
    if (const auto items = last.Properties.find(RoomKeys::Items); items != last.Properties.end())
        options.Properties[RoomKeys::Items] = items->second;
    if (std::optional<ArenaRoomConfig> arena = GetArena(&last)) {
        if (arena->IsRandom) arena->Arena = VorlanManager::Instance()->randomArenaConfig.GetArena().name;
        options.Properties[RoomKeys::Arena] = AsJson(*arena);
    }
    return options;
}

// Whoever comes first makes it.
Routine LobbyManager::CRMakeOrJoinRoom(std::string name, RoomOptions options) {
    RoomClient& client = Realtime();
    if (client.CreateRoom(name, std::move(options))) co_await UntilOrAfter(roomTimeout, HasAnswered);
    if (client.JoinRoom(name)) co_await UntilOrAfter(roomTimeout, HasAnswered);
}

// Some had gone ahead into this room, and out of it again before he came.
static void TellWhoHasLeft() {
    const Room& room = *Realtime().CurrentRoom();
    const std::vector<ExpectedPlayer> expected = GetExpectedPlayers(&room);
    for (const RoomMember& player : MatchManager::Instance()->goneAhead) {
        const std::string id = GetUserId(player);
        const bool stillComes = std::ranges::find(expected, id, &ExpectedPlayer::UserId) != expected.end();
        if (!stillComes && !FindPlayer(room, id)) MatchManager::ShowToast(player, "toasts.room.left_game");
    }
}

static bool MayFightOn(const Room& last) { return MatchManager::Instance()->LeadsWayBackTo(last.Name); }

void LobbyManager::MeetAgain(Room last, CloudRegionCode itsRegion) { Begin(CRMeetAgain(std::move(last), itsRegion)); }

Routine LobbyManager::CRMeetAgain(Room last, CloudRegionCode itsRegion) {
    const auto mayGoOn = [=] { return HasLineTo(itsRegion) && !MayFightOn(last); };
    SetShown(joiningRoomPanel, mayGoOn());
    co_await Until([] { return !MatchManager::Instance()->IsLeaving(); });
    if (mayGoOn()) {
        co_await UntilOrAfter(roomTimeout, HasAnswered);  // he may still be on his way out of the last one
        co_await CREnterNextRoom(last);
    }
    HidePanels();
    if (!mayGoOn()) co_await CRComeBack(last, itsRegion, &LobbyManager::CREnterNextRoom);
}

void LobbyManager::RejoinLastMatch() {
    MatchManager& match = *MatchManager::Instance();
    match.RejoinLastMatch();
    if (match.SnapshotLoading() && lostRoom && MayFightOn(*lostRoom))
        Begin(CRComeBack(*lostRoom, FrameSetup::Instance()->FrameData().Region, &LobbyManager::CREnterNextRoom));
}

// The player as he was in his last match, unless he has only watched.
static const RoomMember* FindFighter(const Room& last) {
    const RoomMember* player = FindPlayer(last, GetUserId(Realtime().LocalPlayer()));
    return player && !IsSpectator(*player) ? player : nullptr;
}

// It is still called after who has led the last one.
Routine LobbyManager::CREnterNextRoom(Room last) {
    RoomOptions options = OptionsLike(last);
    for (const char* key : {RoomKeys::Name, RoomKeys::HostName})
        if (const auto known = last.Properties.find(key); known != last.Properties.end())
            options.Properties[key] = known->second;
    RoomClient& client = Realtime();
    co_await CRMakeOrJoinRoom(GetNextRoomName(&last), options);
    // One of them may fight bots there already. The others meet in a room that only those can make who have fought, so whoever has
    // watched waits a little for them.
    const bool hasFought = FindFighter(last);
    if (hasFought) co_await CRMakeOrJoinRoom(last.SpareName(), options);
    for (int tries = hasFought ? 0 : 5; tries > 0 && client.JoinRoom(last.SpareName()); --tries) {
        co_await UntilOrAfter(roomTimeout, HasAnswered);
        if (!client.InRoom()) co_await RealSeconds(2);
    }
    if (!client.Connected()) co_return;
    if (!client.InRoom()) co_return End(false, {}, [this] { OpenOwnRoom(); });  // they may play there already
    TellWhoHasLeft();
    HidePanels();
    co_await CRTakeSeat(last);
}

// Everybody gets a place from the room's master, whose line may be slow, and the team of that place. Who fought in a team
// goes back to it. Nobody but the master chooses his place.
Routine LobbyManager::CRTakeSeat(const Room& last) {
    RoomClient& client = Realtime();
    const RoomMember* before = FindFighter(last);
    if (!before) co_return;
    const auto hasPlace = [&] { return client.LocalPlayer().Properties.contains(PlayerKeys::RoomIndex); };
    co_await UntilOrAfter(roomTimeout, [&] { return !client.InRoom() || hasPlace(); });
    if (!client.InRoom() || !hasPlace()) co_return;
    if (client.IsMasterClient()) client.SetLocalProperties({{PlayerKeys::RoomIndex, GetRoomIndex(*before)}});
    const auto rules = GetRoomProperties(client.CurrentRoom()->Properties);
    const bool isInOldPlace = GetRoomIndex(client.LocalPlayer()) == GetRoomIndex(*before);
    if (isInOldPlace || (rules && rules->GameType == GameTypes::Teams))
        client.SetLocalProperties({{PlayerKeys::TeamId, GetTeamId(*before)}});
}

// Until the service has heard of the start nobody fights.
static const Room* RoomOfFriends() {
    const Room* room = Realtime().CurrentRoom();
    const bool hasBegun = IsStarted(room) && Realtime().IsSettled(RoomKeys::Start);
    return room && GetRoomType(room) == RoomTypes::CustomRoom && !hasBegun ? room : nullptr;
}

// His line has broken, not his wish to be with his friends, unless he goes on elsewhere or somebody else is here now. Whoever is
// on his way into the arena by then meets them after their match.
void LobbyManager::OnConnectionFail() {
    const RoomClient& client = Realtime();
    const bool isHere = GetUserId(client.LocalPlayer()) == PlayFabAccount::Instance().PlayFabId;
    const bool wantsToStay = isHere && client.ConnectedAndReady() && !client.IsReplaced();
    if (!wantsToStay || !client.InRoom()) return;
    const Room& room = *client.CurrentRoom();
    const bool isNextKnown = !GetNextRoomName(&room).empty() && !MatchManager::LocalGame();
    if (RoomOfFriends()) Begin(CRComeBack(room, client.CurrentRegion(), &LobbyManager::CREnterAgain));
    else if (isNextKnown) Begin(CRComeBack(room, client.CurrentRegion(), &LobbyManager::CREnterNextRoom));
}

// Whoever is alone leaves his room when his device sleeps, unless he goes on elsewhere. He may only have told a friend of it.
void LobbyManager::OnPause(bool paused) {
    const RoomClient& client = Realtime();
    const Room* room = RoomOfFriends();
    const bool isAlone = !client.OfflineMode() && client.OtherPlayers().empty();
    const bool leavesForThat = client.ConnectedAndReady() || MatchManager::Instance()->IsLeaving();
    if (paused && room && isAlone && leavesForThat)
        Begin(CRComeBack(*room, client.CurrentRegion(), &LobbyManager::CREnterAgain));
}

// A line that only ends may come back, so his friends would wait with the room for him.
void LobbyManager::OnQuit() {
    if (RoomOfFriends()) Realtime().LeaveRoom();
}

// What has opened by itself is read first.
static bool IsAtHome() {
    return !Realtime().InRoom() && MenuManager::Instance()->InMainMenu() && !MatchManager::Instance()->IsBusy();
}
static bool LooksForNothingElse() { return IsAtHome() && !MenuManager::Instance()->IsPopupOpen(); }

Routine LobbyManager::CREnterAgain(Room lost) { return CRMakeOrJoinRoom(lost.Name, OptionsLike(lost)); }

// Those who were with him may have lost theirs too. Whoever has turned to something else meanwhile isn't called away from it,
// nor is somebody else who is here by then, and Home is his until there is a line. The first try may come before anybody knows
// that the server is gone. As long as he may fight on in the match that he has lost, he isn't taken anywhere else, and looks at
// other pages only to pass the time.
Routine LobbyManager::CRComeBack(Room lost, CloudRegionCode itsRegion, Routine (LobbyManager::*enter)(Room)) {
    constexpr float Patience = 180, Pause = 2;  // of the others, and between two tries
    const auto hasLine = [] { return VorlanManager::HasInternet() && PlayFabManager::Instance()->LoggedIn(); };
    const auto isWanted = [player = PlayFabAccount::Instance().PlayFabId] {
        return player == PlayFabAccount::Instance().PlayFabId && LooksForNothingElse();
    };
    const double end = Time().unscaledElapsed + Patience;
    const bool mayLookRound = MayFightOn(lost);
    lostRoom = lost;
    co_await UntilOrAfter(Patience, LooksForNothingElse);
    while (Time().unscaledElapsed < end) {
        co_await Until([=, this] {
            const bool hasTurnedAway = !IsAtHome() && !mayLookRound;
            return hasTurnedAway || (hasLine() && LooksForNothingElse()) || Time().unscaledElapsed >= end;
        });
        if (!hasLine() || !isWanted()) co_return;
        co_await CRReachRooms(Company::People, itsRegion, LineUse::Return, isWanted);
        if (Realtime().IsReplaced()) co_return MatchManager::TellWhyLineEnded();
        const auto isReady = [=] { return Realtime().ConnectedAndReady() && isWanted(); };
        co_await Until([=, this] { return !isReady() || !MayFightOn(lost) || Time().unscaledElapsed >= end; });
        if (isReady() && !MayFightOn(lost)) {
            SetShown(joiningRoomPanel, true);
            co_await (this->*enter)(lost);
            HidePanels();
            if (Realtime().Connected()) co_return;
        }
        co_await RealSeconds(Pause);
    }
}

void LobbyManager::LeaveRoomAnd(Action onLeftRoom, bool silent) {
    if (!Realtime().InRoom()) return;  // else the next one would be left like this
    silentDisconnect = silent;
    onLeftRoomCallback = std::move(onLeftRoom);
    Realtime().LeaveRoom();
}

// A room to train in is known by its bots, also after a match.
void LobbyManager::OnJoinedRoom() {
    const Room* room = Realtime().CurrentRoom();
    if (debug) LogProperties(*room);
    if (GetRoomType(room) != RoomTypes::CustomRoom) return;
    const RoomProperties rules = GetRoomProperties(room->Properties).value_or(RoomProperties());
    GamePreferences::TrainingMode = Realtime().OfflineMode() && !rules.BotDifficultyGuid.empty() &&
                                    rules.BotDifficultyGuid == VorlanManager::Instance()->trainingBotDifficulty.Guid;
    IntroducePlayer();
}

// What the player was in one room he isn't in the next.
static void ForgetRoom() {
    GamePreferences::TrainingMode = false;
    if (const MatchManager* match = MatchManager::Instance())
        ClearAllCustomProperties(Realtime().LocalPlayer(), false, false, true, match->persistentPlayerKeys);
}

void LobbyManager::OnStart() {
    mindChanged = MatchManager::Instance()->MindChanged.Add([this] {
        StopRoutine(running);
        HidePanels();
        trainsInNextRoom.reset();
        if (std::exchange(onLeftRoomCallback, {})) silentDisconnect = false;  // nothing else opens on his screen
    });
    if (Realtime().InRoom()) return;
    ForgetRoom();  // after a match he has left it before the menu was here
    PlayFabManager* backend = PlayFabManager::Instance();
    if (backend && backend->LoggedIn()) backend->ClientGetTitleData();  // there may be something new since then
}

// Whoever enters a room is known there from the first moment.
void LobbyManager::OnConnectedToMaster() {
    if (!MatchManager::Instance()->IsMatchMaking()) IntroducePlayer();
}

// Whoever moves from one searched room to another may do so before his arena has taken the menu's place.
void LobbyManager::OnLeftRoom() {
    awaitsLine = false;
    const bool isSilent = std::exchange(silentDisconnect, false);
    const Action callback = std::exchange(onLeftRoomCallback, {});
    const MatchManager* match = MatchManager::Instance();
    if (match && match->IsMatchMaking()) return;
    ForgetRoom();
    MenuManager* menu = MenuManager::Instance();
    if (!isSilent && menu && menu->mainMenu) menu->mainMenu->ShowScreen(1);
    if (menu) menu->ResetHistory();
    if (callback) callback();
}

}  // namespace vorlan
