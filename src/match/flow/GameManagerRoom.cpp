// What the others in the room tell the game manager.

#include "app/VorlanManager.h"
#include "base/Log.h"
#include "match/flow/GameManager.h"
#include "match/flow/MatchManager.h"
#include "player/ads/AdvertisementManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "sim/character/CharacterData.h"
#include "sim/rules/Matchmaking.h"

#include <algorithm>
#include <set>

namespace vorlan {

using namespace PhotonExtensionMethods;

void GameManager::OnCreate() {
    instance = this;
    roomNews = Realtime().Add(*this);
}

// After a match those who were drawn have become others. Each bot sits where it sat before.
static void ConfigureBots(const RoomProperties& settings, std::vector<sim::PlayerConfig>& bots) {
    for (const RoomAISpot& spot : settings.roomAISpots) {
        const auto bot = std::ranges::find(bots, spot.roomIndex, &sim::PlayerConfig::IndexInRoom);
        if (bot == bots.end() || !spot.characterRequest.IsRandom) continue;
        if (!SetBot(*bot, spot.characterRequest, settings))
            LogWarning("A bot can't play {0}.", spot.characterRequest.Character);
    }
    DressApart(bots, AsPlayerConfigs(GetPlayablePlayers(Realtime().CurrentRoom())), true);
}

static std::optional<RankedResult> GetRankedResult(const PropertyTable& table) {
    auto ratings = TryGetRecord<RankedRoomRatings>(table, RoomKeys::TeamRatings);
    return ratings ? std::optional<RankedResult>(RankedResult(ratings->Ratings(), MatchManager::Ranked()))
                   : std::nullopt;
}

void GameManager::ForgetLastMatch() {
    gameEnded = false;
    gameEndData = {};
    secondsUntilOut.reset();
    endGameTeamResult.clear();
    statisticValues.reset();
    ++matchNumber;
    isRewardPending = false;
    // The ratings of this match may have come before it began here.
    const Room* room = Realtime().CurrentRoom();
    rankedResult = room ? GetRankedResult(room->Properties) : std::nullopt;
}

void GameManager::OnPhotonCustomRoomPropertiesChanged(const PropertyTable& changed) {
    MatchManager* match = MatchManager::Instance();
    if (!match) return;
    if (auto settings = GetRoomProperties(changed); settings && match->currentRuntimeConfig)
        ConfigureBots(*settings, match->currentRuntimeConfig->GameConfig.Bots);
    if (!match->IsRankedMatch() || match->ScoresCalculated()) return;
    if (auto result = GetRankedResult(changed)) rankedResult = std::move(result);
    for (int team : {0, 1}) {
        auto score = TryGetRecord<RankedRoomScore>(changed, RankedRoomScore::Key + std::to_string(team));
        if (score) endGameTeamResult[team] = *score;
    }
}

void GameManager::UpdateTeamWin(int teamId, bool hasWon) {
    Realtime().SetRoomProperties(
        {{RankedRoomScore::Key + std::to_string(teamId), AsJson(RankedRoomScore{teamId, hasWon})}});
}

void GameManager::OnPhotonPlayerPropertiesChanged(const RoomMember& player, const PropertyTable& changed) {
    const MatchManager* match = MatchManager::Instance();
    if (!match || match->GameRunning() || !changed.contains(PlayerKeys::Rematch)) return;
    const bool hasFought = !IsSpectator(player);
    if (hasFought && GetRematch(changed)) RematchWanted.Call(player);
    CheckForRematch();
    if (hasFought && HasGoneOn(changed)) PlayerLeftAfterMatch.Call(player);
}

void GameManager::CloseRoom(const std::string& rematchRoom) const {
    if (!Realtime().IsMasterClient()) return;
    Realtime().SetOpen(false);
    SetWinners(WinnersOf(*CurrentFrame(), gameEndData));
    SetRematchRoomName(rematchRoom);
}

// The last one was lost when the match ended, and nobody knows that it is over. Some may have set out for a rematch already,
// to the name that everybody can think of.
void GameManager::OnMasterClientSwitched(const RoomMember&) {
    const Room* room = Realtime().CurrentRoom();
    if (gameEnded && SimRunning() && GetRematchRoomName(room).empty()) CloseRoom(room->SpareName());
}

bool GameManager::HasRivals(const sim::RuntimeConfig& config) { return HasRivals(config, Realtime().CurrentRoom()); }

// Whoever has fought beside friends wants to go on with them, who wait in their next room, and not with the bots alone.
static bool HasFoughtWithFriends(const Room* room) {
    const auto rules = room ? GetRoomProperties(room->Properties) : std::nullopt;
    return rules && rules->PlayablePlayersCount > 1 && !GetNextRoomName(room).empty();
}

bool GameManager::HasRivals(const sim::RuntimeConfig& config, const Room* room) {
    const std::vector<sim::PlayerConfig>& bots = config.GameConfig.Bots;
    const std::vector<const RoomMember*> players = GetPlayersWhoStay(room);
    std::set<int> teams;  // whose only opponents have gone on would win at once
    for (const RoomMember* player : players) teams.insert(GetTeamId(*player));
    for (const sim::PlayerConfig& bot : bots) teams.insert(bot.TeamId);
    const size_t fewest = bots.empty() || HasFoughtWithFriends(room) ? 2 : 1;
    return !VorlanManager::onlineMode || (players.size() >= fewest && teams.size() > 1);
}

void GameManager::CheckForRematch() {
    MatchManager* match = MatchManager::Instance();
    if (!match || !match->currentRuntimeConfig || match->GameRunning()) return;
    if (!HasRivals(*match->currentRuntimeConfig) || HasGoneOn(Realtime().LocalPlayer().Properties)) return;
    const std::vector<const RoomMember*> players = GetPlayersWhoStay(Realtime().CurrentRoom());
    if (!std::ranges::all_of(players, [](const RoomMember* player) { return GetRematch(player->Properties); })) return;
    if (match->StartRematch()) RematchStarting.Call();
}

void GameManager::OnPhotonPlayerDisconnected(const RoomMember& player) {
    const MatchManager* match = MatchManager::Instance();
    if (!match) return;
    const Room* room = Realtime().CurrentRoom();
    const int team = GetTeamId(player);
    const bool isTeamGone =
        room && std::ranges::none_of(room->Players, [=](const RoomMember& other) { return GetTeamId(other) == team; });
    if (match->RankedEloGrant() && isTeamGone) UpdateTeamWin(team, false);
    CheckForRematch();
    if (!match->GameRunning() && !IsSpectator(player)) PlayerLeftAfterMatch.Call(player);
}

void GameManager::OnConnectionFail() {
    const MatchManager* match = MatchManager::Instance();
    if (MatchManager::LocalGame() || (match && match->IsWarmingUp())) return;  // it goes on without a line
    auto* advertisements = AdvertisementManager::Instance();
    if (advertisements) advertisements->IncrementMatchesPlayed();
    if (!advertisements || !advertisements->IsWatchingAdvertisement) MatchManager::TellWhyLineEnded();
    if (!match || !match->IsBetweenRooms()) LeaveMatch(false);  // else the rematch finds out by itself
}

}  // namespace vorlan
