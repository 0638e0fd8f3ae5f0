/*
 * Finds a stranger for the player to fight: it connects, publishes his fighter, asks for a room
 * where somebody waits, and opens one of his own if that can't be asked for. In a ranked room its
 * master runs two routines, one that widens and publishes the range of ratings he accepts, and one
 * that searches the rooms of others and may move him there. Both work from match.playerConfig and
 * currentMargin, which CRFindRoom sets on its way to the first room.
 */
#include "match/flow/OpponentSearch.h"

#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/Random.h"
#include "match/flow/MatchManager.h"
#include "match/flow/UntilOrAfter.h"
#include "player/account/PlayFabManager.h"
#include "player/fighters/CharacterConfig.h"
#include "player/fighters/FighterInMatch.h"
#include "player/inventory/InventoryManager.h"
#include "player/rooms/MatchmakingPhotonConnecter.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/PlayerConfigs.h"
#include "player/rooms/RealtimeServices.h"
#include "services/accounts/AccountsClient.h"
#include "sim/records/PlayerAttributeSums.h"

#include <algorithm>
#include <cstdlib>

namespace vorlan {

using namespace PhotonExtensionMethods;

static const std::string SqlLobby = "myLobby";  // whose rooms are found by filters
static constexpr int MostMoves = 3;

static bool KnowsOwnFighter() {
    const CharacterConfig* fighter =
        VorlanManager::GetCharacterConfig(InventoryManager::Instance()->SelectedCharacterGear().Character);
    return fighter && PlayFabAccount::Instance().HasLoaded(fighter->CharacterInstance());
}

// Right after the start the service may still be telling the rules, and what others see of the player. It lets nobody into a
// match whose fighter he can't name.
Routine OpponentSearch::CRFindRoom(LineUse use) {
    // A new search gets its three moves back. With Return the rest is kept, so coming here again
    // from CRMoveToRoom can't refill them.
    if (use == LineUse::Play) movesLeft = MostMoves;  // else he goes on searching by another line
    // This wait has no limit. The next one gives up after maxRejoinWaitTime, and the search then
    // goes on even if the fighter hasn't loaded.
    co_await Until([] { return PlayFabManager::Instance()->FullyLoggedIn(); });
    co_await UntilOrAfter(match.maxRejoinWaitTime, KnowsOwnFighter);
    if (match.IsRankedMatch() && !MatchManager::Ranked().Enabled)
        co_return match.OnRoomFailed("nobody can be ranked now");
    do {  // until he has had enough
        co_await match.CRJoinLobby(RealtimeServices::Current().chosenRegion, use);
        // Without these two exits the loop would go on connecting although another device has
        // taken over or the network lets only the web through.
        if (Realtime().IsReplaced()) co_return match.GiveWay();
        if (HasOnlyWeb()) co_return match.OnRoomFailed("only the web gets through");
        use = LineUse::Return;  // his press may be long ago by now
    } while (!Realtime().ConnectedAndReady());
    if (match.IsRankedMatch())
        PlayFabAccount::Instance().LeaderboardData.UpdateLocalStatistics(
            std::string(EnumName(Realtime().CurrentRegion())));
    // Has to come before any search: the ranked filter and the room's entry are worked out from
    // the match.playerConfig filled here.
    PreparePlayer();
    if (!JoinRandomRoom()) CreateRoom();  // else the match hears whether there was one
}

// Everything about the player that others see, and what he brings into the match.
void OpponentSearch::PreparePlayer() {
    const InventoryManager& inventory = *InventoryManager::Instance();
    const InventoryActiveCharacterGear look = inventory.SelectedCharacterGear();
    match.playerConfig = {PlayerInMatch(look)};
    RoomClient& room = Realtime();
    // Stands before the new properties are set, since clearing afterwards would take them away
    // again.
    ClearAllCustomProperties(room.LocalPlayer(), false, false, true, match.persistentPlayerKeys);
    room.SetNickName(PlayFabAccount::Instance().PlayFabId);
    const CharacterConfig& character = *VorlanManager::GetCharacterConfig(look.Character);
    room.SetLocalProperties(IntroductionOf(match.playerConfig.PlayerConfig));
    room.SetLocalProperties({{PlayerKeys::Character, AsJson(AskFor(character, false, look))}});
}

// Either of the two may want to meet nobody but players of his own platform.
static std::string PlatformFilter() {
    // With cross-platform play on, a room fits if it is of his platform or if its host admits
    // others. With it off only the platform counts, whatever the host admits.
    return Format(VorlanManager::CrossPlatformEnabled() ? " ({0} == {1} OR {2} == 1) " : " {0} == {1} ",
        {RoomKeys::Platform, int(VorlanManager::Platform()), RoomKeys::CrossPlatform});
}

bool OpponentSearch::JoinRandomRoom() {
    if (!match.IsRankedMatch())
        return Realtime().JoinRandomRoom({.Lobby = DefaultLobby,
            .Expected = {{RoomKeys::Type, int(RoomTypes::QuickMatch)}},
            .Order = RoomFillOrder::Fullest,
            .Filter = PlatformFilter()});
    // The range starts afresh even when bots are forced: then nothing is asked for, and CreateRoom
    // publishes the range that this margin gives.
    currentMargin = MatchManager::Ranked().MarginIncrement;
    return !ForcedBotReplacement() &&
           Realtime().JoinRandomRoom(
               {.Lobby = SqlLobby, .MaxPlayers = 2, .Order = RoomFillOrder::Fullest, .Filter = RankedRoomFilter()});
}

// The service decides where they fight, and keeps the places.
void OpponentSearch::CreateRoom() {
    const bool isRanked = match.IsRankedMatch();
    const std::string name = accounts::AccountsClient::NewRequestId();
    RoomOptions options{.Plugins = {SimPlugin},
        .LobbyKeys = {RoomKeys::Type, RoomKeys::Arena, RoomKeys::Platform, RoomKeys::CrossPlatform,
            RoomKeys::MaxPlayablePlayers, RoomKeys::HostPlayerId, RoomKeys::TotalAttributes},
        .Properties = {{RoomKeys::Type, int(isRanked ? RoomTypes::RankedMatch : RoomTypes::QuickMatch)},
            {RoomKeys::Platform, int(VorlanManager::Platform())},
            {RoomKeys::CrossPlatform, int(VorlanManager::CrossPlatformEnabled())},
            {RoomKeys::HostPlayerId, PlayFabAccount::Instance().PlayFabId}}};
    if (isRanked) {
        for (const char* key :
            {RoomKeys::Rating, RoomKeys::LowestRating, RoomKeys::HighestRating, RoomKeys::Name, RoomKeys::Private})
            options.LobbyKeys.emplace_back(key);
        options.Properties.merge(RoomEntry());
        // The name is a property as well, because CRSearchForRankedRoom leaves out the player's
        // own room by this key.
        options.Properties[RoomKeys::Name] = name;
        ShowRatingWindow();
    }
    if (!Realtime().CreateRoom(name, std::move(options), isRanked ? SqlLobby : DefaultLobby))
        match.OnRoomFailed("the service can't be asked");
}

// Takes the name by value, since the routine sleeps in between and the list it came from may have
// changed by then.
Routine OpponentSearch::CRMoveToRoom(std::string name) {
    RoomClient& realtime = Realtime();
    match.ShutdownSim();
    // Set before he goes, or the next room could take the scene of the last one for its own.
    realtime.SetLocalProperties({{PlayerKeys::SceneLoaded, false}});
    realtime.LeaveRoom();
    co_await UntilOrAfter(match.maxRejoinWaitTime, [&] { return realtime.MayEnterRoom(); });
    if (!realtime.JoinRoom(std::move(name))) co_await CRFindRoom(LineUse::Return);  // his line has broken
}

// Ranked matches

int OpponentSearch::RankedEloToUseForMatchMaking() const {
    return CalculateMatchMakingRating(MatchManager::PlayerElo(), match.playerConfig.PlayerConfig.CharacterEloRating);
}
// Stops at 0: a rating of 60 with a margin of 100 takes from 0 to 160.
int OpponentSearch::LowerBoundery() const { return std::max(RankedEloToUseForMatchMaking() - currentMargin, 0); }
int OpponentSearch::UpperBoundery() const { return RankedEloToUseForMatchMaking() + currentMargin; }

// An average of the fighter's attributes at his level and stars, not their sum; 0 without a
// config.
int OpponentSearch::CharacterTotalAttributes() const {
    const CharacterConfig* character = GetCharacterConfig(match.playerConfig.PlayerConfig);
    return character ? sim::Average(character->GetLevelAndStarsAttributes(VorlanManager::onlineMode)).ToInt() : 0;
}

// When true, JoinRandomRoom asks for nothing and LookAround returns at once. A rating without a
// bracket gives false.
bool OpponentSearch::ForcedBotReplacement() {
    const RankedConfigBotConfig* bracket = MatchManager::Ranked().GetBotConfig(MatchManager::PlayerElo());
    return MatchManager::Ranked().ReplaceWithBotsEnabled && bracket && bracket->ForcedReplaceWithBots();
}

std::string OpponentSearch::RankedRoomFilter() const {
    const int rating = RankedEloToUseForMatchMaking(), strength = CharacterTotalAttributes();
    // Both must suit each other. At a rating of 1200 and a margin of 100, the other's rating must
    // lie from 1100 to 1300, and 1200 between the other's own lowest and highest.
    const std::string ratings = Format("({0} >= {1} AND {0} <= {2}) AND ({3} >= {4} AND {3} <= {5})",
        {RoomKeys::Rating, LowerBoundery(), UpperBoundery(), rating, RoomKeys::LowestRating, RoomKeys::HighestRating});
    const std::string characters =
        Format(" ({0} >= {1} AND {0} <= {2}) ", {RoomKeys::TotalAttributes, strength - match.characterAttributesMargin,
                                                    strength + match.characterAttributesMargin});
    return Format("{0} == {1} AND {2} AND {3} AND {4}",
        {RoomKeys::Type, int(RoomTypes::RankedMatch), ratings, PlatformFilter(), characters});
}

PropertyTable OpponentSearch::RoomEntry() const {
    return {{RoomKeys::Rating, RankedEloToUseForMatchMaking()}, {RoomKeys::LowestRating, LowerBoundery()},
        {RoomKeys::HighestRating, UpperBoundery()}, {RoomKeys::TotalAttributes, CharacterTotalAttributes()},
        {RoomKeys::HostPlayerId, PlayFabAccount::Instance().PlayFabId}};
}

// Only one in a room does. Whoever has gone to others in vain stays, and they come to him.
void OpponentSearch::LookAround() {
    if (!MatchManager::IsRankedRoom() || !Realtime().IsMasterClient() || match.RoomIsFull() || ForcedBotReplacement())
        return;
    // He may have become master of a room that somebody else opened, whose entry still tells of
    // the former host.
    Realtime().SetRoomProperties(RoomEntry());
    // The handles keep repeated calls from starting a routine twice, while one that has ended can
    // start again.
    if (!widenRoutine.IsRunning()) widenRoutine = match.StartRoutine(CRIncreaseBounderies());
    if (movesLeft > 0 && !searchRoutine.IsRunning()) searchRoutine = match.StartRoutine(CRSearchForRankedRoom());
}

void OpponentSearch::Stop() {
    match.StopRoutine(widenRoutine);
    match.StopRoutine(searchRoutine);
}

void OpponentSearch::ShowRatingWindow() const {
    if (match.preGameHud)
        SetText(match.preGameHud->eloRatingText,
            Format("{0}-{1}", {InThousands(LowerBoundery()), InThousands(UpperBoundery())}));
}

// Also those who look may be found, so the room says whom it takes.
Routine OpponentSearch::CRIncreaseBounderies() {
    // A copy, so that one set of rules holds through all the pauses below.
    const RankedConfig rules = MatchManager::Ranked();
    // A step may begin at Margin itself and so end above it: with an increment of 50 and a Margin
    // of 100 the range grows from 50 to 100 and then 150.
    while (currentMargin <= rules.Margin) {
        co_await Seconds(rules.WaitTimeToIncreaseBounderies);
        if (!Realtime().IsMasterClient() || match.RoomIsFull()) co_return;
        currentMargin += rules.MarginIncrement;
        ShowRatingWindow();
        Realtime().SetRoomProperties(
            {{RoomKeys::LowestRating, LowerBoundery()}, {RoomKeys::HighestRating, UpperBoundery()}});
    }
}

Routine OpponentSearch::CRSearchForRankedRoom() {
    MatchmakingPhotonConnecter* lists = match.Object().GetComponent<MatchmakingPhotonConnecter>();
    if (!lists) co_return;
    lists->Connect(Realtime().CurrentRegion());
    bool hasCome = false;
    // Declared after hasCome and so destroyed before it, as the callback writes to that local.
    const Subscription news = lists->RoomListUpdated.Add([&] { hasCome = true; });
    while (true) {
        co_await Seconds(RandomFloat(match.minWaitTimeForSearching, match.maxWaitTimeForSearching));
        const bool isAlone = Realtime().InRoom() && Realtime().CurrentRoom()->Players.size() == 1;
        if (match.RoomIsFull()) co_return;
        // Reset before the request, so that a list which came during the pause isn't taken for the
        // answer.
        hasCome = false;
        const std::string filter = RankedRoomFilter() + Format(" AND {0} != '{1}'", {RoomKeys::Name, match.roomName});
        if (!isAlone || !lists->GetCustomRoomList(SqlLobby, filter)) continue;
        co_await UntilOrAfter(match.maxRejoinWaitTime, [&] { return hasCome; });
        // If the time has run out this may still be an older list, so FilterRoom tests each room
        // against the present range.
        const RoomInfo* room = FindRankedMatch(lists->GetRoomList());
        // Somebody may have come in during the wait, and would be left behind.
        if (!room || Realtime().CurrentRoom()->Players.size() > 1) continue;
        // Counted before he goes, so a move that leads to nobody costs as much.
        --movesLeft;
        co_return match.SetOut(CRMoveToRoom(room->Name));
    }
}

bool OpponentSearch::FilterRoom(const RoomInfo& room) const {
    auto number = [&](const char* key) { return TryGetProperty<int>(room.Properties, key).value_or(0); };
    const int rating = RankedEloToUseForMatchMaking(), theirs = number(RoomKeys::Rating);
    // Tested both ways again: at 1200 with a margin of 100, a room rated 1250 is near enough, but
    // not if it takes only 1225 to 1275.
    return room.Name != match.roomName && GetRoomType(&room) == RoomTypes::RankedMatch && CanJoin(room) &&
           CanPlayInRoom(room) && theirs >= LowerBoundery() && theirs <= UpperBoundery() &&
           rating >= number(RoomKeys::LowestRating) && rating <= number(RoomKeys::HighestRating);
}

// The better one moves, and of equals the one whose id comes later, so that two who wait don't swap places.
const RoomInfo* OpponentSearch::FindRankedMatch(const std::vector<RoomInfo>& rooms) const {
    const int rating = RankedEloToUseForMatchMaking();
    auto distance = [&](const RoomInfo* room) {
        return std::abs(rating - TryGetProperty<int>(room->Properties, RoomKeys::Rating).value_or(0));
    };
    const RoomInfo* nearest = nullptr;
    for (const RoomInfo& room : rooms)
        if (FilterRoom(room) && (!nearest || distance(&room) < distance(nearest))) nearest = &room;
    if (!nearest) return nullptr;
    const int theirs = TryGetProperty<int>(nearest->Properties, RoomKeys::Rating).value_or(0);
    // Only the nearest room is judged. At 1200 he moves to a room of 1150, while its host sees
    // 1200 above him and stays. If the nearest is rated higher he waits, even when a lower one
    // lies further off.
    const bool moves =
        theirs != rating ? rating > theirs : GetHostPlayerId(*nearest) < PlayFabAccount::Instance().PlayFabId;
    return moves ? nearest : nullptr;
}

}  // namespace vorlan
