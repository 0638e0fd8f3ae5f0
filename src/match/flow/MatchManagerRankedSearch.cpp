// Ranked players look for others of like rating. Each waits in a room of his own and looks further and further around;
// of two who find each other, one moves.

#include "app/VorlanManager.h"
#include "engine/objects/Random.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/levels/RankedBots.h"
#include "player/rooms/MatchmakingPhotonConnecter.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "services/accounts/AccountsClient.h"
#include "sim/records/PlayerAttributeSums.h"

#include <algorithm>
#include <cstdlib>

namespace vorlan {

using namespace PhotonExtensionMethods;

// Finds a ranked opponent by comparing ratings both ways: the other's rating must lie in the
// player's window, and his own in the other's. JoinRandomRankedRoom sets currentMargin to its
// first step and asks for a fitting room, and CreateRankedMatchRoom opens one with the same
// window. While the player waits there, CRIncreaseBounderies widens the window and
// CRSearchForRankedRoom reads room lists over a connection of their own. Both end once the room is
// full or is being closed for replacement. A find leads to CRMoveToRankedRoom, which gives up the
// old room for the one found.
static const std::string SqlLobby = "myLobby";  // whose rooms are found by filters

// The window, the room entry and the filters use this rating, while bot brackets are chosen by the
// plain PlayerElo.
int MatchManager::RankedEloToUseForMatchMaking() const {
    return CalculateMatchMakingRating(PlayerElo(), playerConfig.PlayerConfig.CharacterEloRating);
}
// The lower end stops at 0: a rating of 30 with a margin of 50 gives a window from 0 to 80.
int MatchManager::LowerBoundery() const { return std::max(RankedEloToUseForMatchMaking() - currentMargin, 0); }
int MatchManager::UpperBoundery() const { return RankedEloToUseForMatchMaking() + currentMargin; }

// This is an average, not a sum. Without a character config it is 0, and the filter then looks for
// strengths around 0.
int MatchManager::CharacterTotalAttributes() const {
    const CharacterConfig* character = GetCharacterConfig(playerConfig.PlayerConfig);
    return character ? sim::Average(character->GetLevelAndStarsAttributes(VorlanManager::onlineMode)).ToInt() : 0;
}

bool MatchManager::ForcedBotReplacement() {
    const RankedConfigBotConfig* bracket = Ranked().GetBotConfig(PlayerElo());
    return Ranked().ReplaceWithBotsEnabled && bracket && bracket->ForcedReplaceWithBots();
}

// Asks the service for what FilterRoom checks again on the listed rooms, and for platform and
// strength besides. The own rating stands in {2} twice, because the room's window must take him
// too: 1000 with a margin of 50 asks for C2 from 950 to 1050 and for C3 <= 1000 <= C4.
std::string MatchManager::RankedRoomFilter() const {
    const int rating = RankedEloToUseForMatchMaking(), strength = CharacterTotalAttributes();
    const int platform = int(VorlanManager::Platform());
    const std::string platforms = VorlanManager::CrossPlatformEnabled() ? Format(" (C6 == {0} OR C7 == 1) ", {platform})
                                                                        : Format(" C6 == {0} ", {platform});
    const std::string characters = Format(
        " (C9 >= {0} AND C9 <= {1}) ", {strength - characterAttributesMargin, strength + characterAttributesMargin});
    return Format("C0 == 3 AND (C2 >= {0} AND C2 <= {1}) AND ({2} >= C3 AND {2} <= C4) AND {3} AND {4}",
        {LowerBoundery(), UpperBoundery(), rating, platforms, characters});
}

bool MatchManager::JoinRandomRankedRoom() {
    // Set even if bots are forced and no room is asked for, because CreateRankedMatchRoom builds
    // its window from the same margin. It also undoes the widening of an earlier search.
    currentMargin = Ranked().MarginIncrement;
    return !ForcedBotReplacement() &&
           Realtime().JoinRandomRoom(
               {.Lobby = SqlLobby, .MaxPlayers = 2, .Order = RoomFillOrder::Fullest, .Filter = RankedRoomFilter()});
}

PropertyTable MatchManager::RankedRoomEntry() const {
    return {{RoomKeys::Rating, RankedEloToUseForMatchMaking()}, {RoomKeys::LowestRating, LowerBoundery()},
        {RoomKeys::HighestRating, UpperBoundery()}, {RoomKeys::TotalAttributes, CharacterTotalAttributes()},
        {RoomKeys::HostPlayerId, PlayFabAccount::Instance().PlayFabId}};
}

void MatchManager::CreateRankedMatchRoom() {
    const RankedConfigBotConfig* bracket = Ranked().GetBotConfig(PlayerElo());
    const sim::AbstractGameTypeLink& usual = rankedMatchConfig.GameModeData.GameType;
    const std::string name = accounts::AccountsClient::NewRequestId();
    RoomOptions options = MatchRoomOptions(RoomTypes::RankedMatch, 2);
    // FilterRoom and FindRankedMatch read ratings, window and host id from listed rooms, so those
    // keys have to be named here.
    options.LobbyKeys = {RoomKeys::Type, RoomKeys::Arena, RoomKeys::Rating, RoomKeys::LowestRating,
        RoomKeys::HighestRating, RoomKeys::Name, RoomKeys::Platform, RoomKeys::CrossPlatform, RoomKeys::Private,
        RoomKeys::MaxPlayablePlayers, RoomKeys::HostPlayerId, RoomKeys::TotalAttributes};
    options.Properties.merge(RankedRoomEntry());
    options.Properties.insert(
        {{RoomKeys::Name, name}, {RoomKeys::GameType, (bracket ? GetGameType(*bracket, usual) : usual).Guid}});
    ShowRatingWindow();
    if (!Realtime().CreateRoom(name, std::move(options), SqlLobby)) OnRoomFailed("the service can't be asked");
}

void MatchManager::ShowRatingWindow() {
    if (preGameHud && preGameHud->eloRatingText)
        preGameHud->eloRatingText->text = Format("{0}-{1}", {LowerBoundery(), UpperBoundery()});
}

// Also those who look may be found, so the room says whom it takes.
Routine MatchManager::CRIncreaseBounderies() {
    // A copy, so that the steps stay the same across the waits below.
    const RankedConfig rules = Ranked();
    // The test comes before the step. With an increment of 50 and a Margin of 200 the margin goes
    // 50, 100, 150, 200 and ends at 250.
    while (currentMargin <= rules.Margin) {
        co_await Seconds(rules.WaitTimeToIncreaseBounderies);
        // Much can happen during the wait, so this is asked after it and before the room is
        // changed.
        if (!Realtime().IsMasterClient() || betweenClosingAndReplacing || RoomIsFull()) co_return;
        currentMargin += rules.MarginIncrement;
        ShowRatingWindow();
        Realtime().SetRoomProperties(
            {{RoomKeys::LowestRating, LowerBoundery()}, {RoomKeys::HighestRating, UpperBoundery()}});
    }
}

Routine MatchManager::CRSearchForRankedRoom() {
    MatchmakingPhotonConnecter* lists = Object().GetComponent<MatchmakingPhotonConnecter>();
    if (!lists) co_return;
    lists->Connect(Realtime().CurrentRegion());
    bool hasCome = false;
    const Subscription news = lists->RoomListUpdated.Add([&] { hasCome = true; });
    while (true) {
        co_await Seconds(RandomFloat(minWaitTimeForSearching, maxWaitTimeForSearching));
        const bool isAlone = Realtime().InRoom() && Realtime().CurrentRoom()->Players.size() == 1;
        if (betweenClosingAndReplacing || RoomIsFull()) co_return;
        // Cleared before the request, so that news of an earlier list doesn't count as its answer.
        hasCome = false;
        const std::string filter = RankedRoomFilter() + Format(" AND C5 != '{0}'", {roomName});
        if (!isAlone || !lists->GetCustomRoomList(SqlLobby, filter)) continue;
        co_await UntilOrAfter(maxRejoinWaitTime, [&] { return hasCome; });
        // After a timeout the list is read as it stands, which is one more reason for FilterRoom
        // to check its entries.
        const RoomInfo* room = FindRankedMatch(lists->GetRoomList());
        // Somebody may have come in while the list was on its way, and he must not be left alone.
        if (room && Realtime().CurrentRoom()->Players.size() == 1) {
            StopRoutine(startRoutine);
            startRoutine = StartRoutine(CRMoveToRankedRoom(room->Name));
            co_return;
        }
    }
}

// A missing number counts as 0, so a room without its highest rating takes nobody rated above 0.
bool MatchManager::FilterRoom(const RoomInfo& room) const {
    auto number = [&](const char* key) { return TryGetProperty<int>(room.Properties, key).value_or(0); };
    const int rating = RankedEloToUseForMatchMaking(), theirs = number(RoomKeys::Rating);
    return room.Name != roomName && GetRoomType(&room) == RoomTypes::RankedMatch && CanJoin(room) &&
           CanPlayInRoom(room) && theirs >= LowerBoundery() && theirs <= UpperBoundery() &&
           rating >= number(RoomKeys::LowestRating) && rating <= number(RoomKeys::HighestRating);
}

// The better one moves, and of equals the one whose id comes later, so that two who wait don't swap places.
const RoomInfo* MatchManager::FindRankedMatch(const std::vector<RoomInfo>& rooms) const {
    const int rating = RankedEloToUseForMatchMaking();
    auto distance = [&](const RoomInfo* room) {
        return std::abs(rating - TryGetProperty<int>(room->Properties, RoomKeys::Rating).value_or(0));
    };
    const RoomInfo* nearest = nullptr;
    for (const RoomInfo& room : rooms)
        if (FilterRoom(room) && (!nearest || distance(&room) < distance(nearest))) nearest = &room;
    // Just the nearest room is weighed. At 1000, with rooms of 1040 and 950 in reach, he stays and
    // waits for the one at 1040 to come, though he would have moved to 950.
    if (!nearest) return nullptr;
    const int theirs = TryGetProperty<int>(nearest->Properties, RoomKeys::Rating).value_or(0);
    const bool moves =
        theirs != rating ? rating > theirs : GetHostPlayerId(*nearest) < PlayFabAccount::Instance().PlayFabId;
    return moves ? nearest : nullptr;
}

// The routines that work on the old room stop before it is left. The margin stays as wide as it
// has grown, so if the join can't be asked for, the new room starts with that window.
Routine MatchManager::CRMoveToRankedRoom(std::string name) {
    RoomClient& realtime = Realtime();
    StopRoutine(replaceRoutine);
    StopRoutine(widenRoutine);
    ShutdownSim();
    roomType = RoomTypes::None;  // it is left on purpose
    realtime.SetLocalProperties(
        {{PlayerKeys::SceneLoaded, false}, {PlayerKeys::RoomIndex, {}}, {PlayerKeys::TeamId, {}}});
    realtime.LeaveRoom();
    co_await UntilOrAfter(maxRejoinWaitTime, [&] { return realtime.MayEnterRoom(); });
    if (!realtime.JoinRoom(std::move(name))) CreateRankedMatchRoom();
}

}  // namespace vorlan
