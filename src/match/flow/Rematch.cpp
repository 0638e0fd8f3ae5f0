#include "match/flow/Rematch.h"

#include "app/VorlanManager.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/FighterInMatch.h"
#include "player/inventory/InventoryManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

// Whoever leaves his fighter to chance gets another one.
static void DrawFighter(sim::PlayerConfig& player, bool countsProgress) {
    const CharacterConfig& character = *VorlanManager::UnlockedRandomCharacterConfig();
    const auto look = InventoryManager::Instance()->GetCharacterGear(character.characterName);
    sim::PlayerConfig drawn = PlayerInMatch(look, countsProgress);
    drawn.IsRandom = true;
    drawn.IndexInRoom = player.IndexInRoom;
    drawn.TeamId = player.TeamId;
    player = std::move(drawn);
    Realtime().SetLocalProperties({{PlayerKeys::Character, AsJson(AskFor(character, true, look))},
        {PlayerKeys::RpgValues, AsJson(RpgValuesOf(player))}});
}

void Rematch::Ask() {
    const auto& last = match.currentRuntimeConfig;
    sim::PlayerConfig& player = match.playerConfig.PlayerConfig;
    if (player.IsRandom) DrawFighter(player, last && last->GameConfig.AttributesOverrideConfiguration.IsNone());
    SetRematch(Realtime().LocalPlayer(), true);
    if (MatchManager::LocalGame()) GameManager::Instance()->CheckForRematch();  // nobody has to answer
}

// Everybody gets the place that he had. A friend who has just come in finds none, nor does whoever has watched.
static void GiveSeats(const Room& old) {
    for (const RoomMember* player : GetPlayablePlayers(Realtime().CurrentRoom())) {
        const RoomMember* before = FindPlayer(old, GetUserId(*player));
        if (!before || IsSpectator(*before)) SetSpectator(*player, true, true);
        else if (!player->Properties.contains(PlayerKeys::RoomIndex))
            Realtime().SetPlayerProperties(player->ActorNumber,
                {{PlayerKeys::RoomIndex, GetRoomIndex(*before)}, {PlayerKeys::TeamId, GetTeamId(*before)}});
    }
}

static bool AreSeated(const Room& old) {
    const Room& room = *Realtime().CurrentRoom();
    return std::ranges::all_of(GetPlayersWhoStay(&old), [&](const RoomMember* before) {
        const RoomMember* player = FindPlayer(room, GetUserId(*before));
        return player && player->Properties.contains(PlayerKeys::RoomIndex);
    });
}

// The master, or the first of those who come along when he doesn't.
static bool MakesRoom(const Room& old) {
    const std::vector<const RoomMember*> coming = GetPlayersWhoStay(&old);
    auto maker = std::ranges::find(coming, old.MasterActor, &RoomMember::ActorNumber);
    if (maker == coming.end()) maker = coming.begin();
    return maker != coming.end() && (*maker)->ActorNumber == Realtime().LocalPlayer().ActorNumber;
}

void Rematch::OnPlayerLeft(const RoomMember& player) {
    if (player.Properties.contains(PlayerKeys::Rematch)) gone.insert(player.ActorNumber);
}

// Whoever sets out takes his wish back. Somebody who had it too may have gone on just then, or lost his line, or his time was
// over; he still has his scene. Nobody waits for who has only watched.
Routine Rematch::CRWaitForOthers() {
    const RoomClient& realtime = Realtime();
    const auto isAwaited = [](const RoomMember* player) { return GetRematch(player->Properties); };
    gone.clear();
    co_await UntilOrAfter(3 * match.maxRejoinWaitTime,
        [&] { return std::ranges::none_of(GetPlayablePlayers(realtime.CurrentRoom()), isAwaited); });
    for (const RoomMember* player : GetPlayablePlayers(realtime.CurrentRoom()))
        if (HasGoneOn(player->Properties) || (!isAwaited(player) && IsSceneLoaded(player->Properties)))
            gone.insert(player->ActorNumber);
}

// He may still be on his way out of the old one.
bool Rematch::IsThere() const {
    const Room* room = Realtime().CurrentRoom();
    return room && room->Name == roomName;
}

// Ends whoever waits for it when there is no way.
Routine Rematch::CRMoveToRoom() {
    const Room old = *Realtime().CurrentRoom();
    roomName = GetRematchRoomName(&old);
    if (roomName.empty()) roomName = old.SpareName();  // who should have named one was gone by then
    co_await CRWaitForOthers();
    Room moving = old;
    std::erase_if(moving.Players, [this](const RoomMember& player) { return gone.contains(player.ActorNumber); });
    const bool isPossible = GameManager::HasRivals(*match.currentRuntimeConfig, &moving);
    if (isPossible) co_await CREnterRoom(moving);
    const bool areThere = IsThere() && AreSeated(moving);
    roomName.clear();
    if (areThere) co_return;
    MatchManager::ShowToast("toasts.room.rematch_failed");
    match.MeetAgain(old);
    co_await NextFrame();
}

// One of them makes the new room, all others follow as soon as it is there.
Routine Rematch::CREnterRoom(const Room& old) {
    const bool makesRoom = MakesRoom(old);
    RoomClient& realtime = Realtime();
    realtime.LeaveRoom();
    co_await UntilOrAfter(match.maxRejoinWaitTime, [&] { return realtime.MayEnterRoom(); });
    RoomOptions options{.Visible = false, .MaxPlayers = uint8_t(match.roomMaxPlayers), .Plugins = {SimPlugin}};
    for (const char* key :
        {RoomKeys::Name, RoomKeys::HostName, RoomKeys::Arena, RoomKeys::Settings, RoomKeys::MaxPlayablePlayers,
            RoomKeys::Platform, RoomKeys::CrossPlatform, RoomKeys::Items, RoomKeys::NextRoomName}) {
        if (auto value = old.Properties.find(key); value != old.Properties.end()) options.Properties.insert(*value);
    }
    options.Properties[RoomKeys::Type] = int(RoomTypes::CustomRoom);
    const FrameTime& time = Engine::Current().time;
    const double end = time.unscaledElapsed + 2 * match.maxRejoinWaitTime;
    while (!IsThere() && !realtime.IsIdle() && time.unscaledElapsed < end) {
        if (makesRoom) realtime.CreateRoom(roomName, options);
        else realtime.JoinRoom(roomName);  // refused until it is there
        co_await UntilOrAfter(1, [&] { return IsThere() || realtime.IsIdle(); });
    }
    co_await UntilOrAfter(4 * match.maxRejoinWaitTime, [&] {
        if (IsThere() && realtime.IsMasterClient()) GiveSeats(old);
        return !IsThere() || AreSeated(old);
    });
}

}  // namespace vorlan
