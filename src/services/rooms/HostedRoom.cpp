#include "services/rooms/HostedRoom.h"

#include "base/Json.h"
#include "base/Log.h"
#include "services/rooms/RankedRoomScore.h"
#include "services/rooms/RoomFilter.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/RoomLimits.h"
#include "services/rooms/SnapshotChunk.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr int32_t QuickRoom = 2, RankedRoom = 3;  // kinds of rooms, as their table says
constexpr double SecondsToFindBack = 60;          // into a match that nobody is in any more
constexpr double SecondsToCount = 30;             // or matches that are left at once would pay best

// Where a member fights, and whether he does. Among strangers the service deals that out, among friends the master.
constexpr const char* Sides[] = {PlayerKeys::TeamId, PlayerKeys::RoomIndex, PlayerKeys::Spectator, PlayerKeys::Initial};
constexpr std::span<const char* const> Seats = std::span(Sides).subspan(1);  // a friend chooses his team himself

}  // namespace

template <class T>
static T PropertyOr(const PropertyTable& table, std::string_view key, T otherwise) {
    const T* value = FindProperty<T>(table, key);
    return value ? *value : otherwise;
}

bool HostedRoom::IsSpectator(const RoomMember& player) {
    return PropertyOr(player.Properties, PlayerKeys::Spectator, false);
}

static int KindOf(const request::CreateRoom& creation) {
    return PropertyOr(creation.Options.Properties, RoomKeys::Type, 0);
}

static bool Changes(const RoomMember& player, const request::SetProperties& change, std::span<const char* const> keys) {
    return std::ranges::any_of(keys, [&](const char* key) {
        const auto wanted = change.Changed.find(key), known = player.Properties.find(key);
        if (wanted == change.Changed.end()) return false;
        return known == player.Properties.end() ? !wanted->second.IsNone() : known->second != wanted->second;
    });
}

// Others read there whom to make friends with, so it isn't the player's to say.
static void CorrectUserId(PropertyTable& properties, const std::string& userId) {
    auto claimed = properties.find(PlayerKeys::UserId);
    if (claimed != properties.end() && !userId.empty()) claimed->second = userId;
}

static bool IsResult(const request::SetProperties& change) {
    return change.ActorNumber == 0 && std::ranges::any_of(change.Changed, [](const auto& entry) {
        return entry.first.starts_with(RankedRoomScore::Key);
    });
}

const RoomMember* Room::FindPlayer(int actorNumber) const {
    auto player = std::ranges::find(Players, actorNumber, &RoomMember::ActorNumber);
    return player == Players.end() ? nullptr : &*player;
}

HostedRoom::HostedRoom(const request::CreateRoom& creation, int number, const RoomAuthorities& asked)
    : number(number),
      authorities(asked),
      isRanked(KindOf(creation) == RankedRoom && asked.Referee),
      isOfStrangers(asked.Rules && (KindOf(creation) == QuickRoom || KindOf(creation) == RankedRoom)),
      identity(creation.Visitor.Identity()),
      lobby(creation.Lobby),
      lobbyKeys(creation.Options.LobbyKeys) {
    room.Name = creation.Name;
    room.MaxPlayers = creation.Options.MaxPlayers;
    room.Open = creation.Options.Open;
    room.Visible = creation.Options.Visible;
    ChangeProperties(room.Properties, creation.Options.Properties);
    ownKeys.insert(RoomKeys::NextRoomName);
    if (isRanked)  // or a match could be over before it has begun
        for (const char* key : {RoomKeys::RematchRoomName, RoomKeys::Winners}) {
            room.Properties.erase(key);
            ownKeys.insert(key);
        }
    if (!isOfStrangers) return;
    room.Properties.erase(RoomKeys::NextRoomName);  // that only friends have
    room.Open = room.Visible = true;
    Write(authorities.Rules->OpenRoom(KindOf(creation) == RankedRoom));
    Write({{RoomKeys::Type, KindOf(creation)}, {RoomKeys::Start, false}});
    room.MaxPlayers = Places();
}

bool HostedRoom::IsRunning() const { return PropertyOr(room.Properties, RoomKeys::Start, false); }

std::string HostedRoom::UserIdOf(int actor) const {
    const auto seat = seats.find(actor);
    return seat == seats.end() ? "" : seat->second.UserId;
}

bool HostedRoom::HasPlaceFor(const std::string& userId) const {
    return !userId.empty() && std::ranges::find(keptPlaces, userId, &KeptPlace::UserId) != keptPlaces.end();
}

void HostedRoom::ForgetPlaceOf(const std::string& userId) {
    std::erase_if(keptPlaces, [&](const KeptPlace& place) { return place.UserId == userId; });
}

std::vector<std::string> HostedRoom::Present() const {
    std::vector<std::string> ids;
    for (const auto& [actor, seat] : seats) ids.push_back(seat.UserId);
    return ids;
}

std::vector<std::string> HostedRoom::Fighting() const {
    std::vector<std::string> ids;
    for (const auto& [actor, seat] : seats)
        if (IsRunning() && IsFighter(actor)) ids.push_back(seat.UserId);
    return ids;
}

std::vector<std::string> HostedRoom::Absent() const {
    std::vector<std::string> ids;
    for (const KeptPlace& place : keptPlaces) ids.push_back(place.UserId);
    return ids;
}

bool HostedRoom::IsFighter(int actor) const { return HasPlace(*room.FindPlayer(actor)); }

bool HostedRoom::IsOver() const { return room.Properties.contains(RoomKeys::RematchRoomName); }

bool HostedRoom::IsOverForAll() const { return IsOver() && (!replay || replay->ConfirmsEnd()); }

std::string HostedRoom::NextName() const {
    return hidesWayOn ? "" : PropertyOr(room.Properties, RoomKeys::NextRoomName, std::string());
}

std::vector<std::string> HostedRoom::Ways() const {
    std::vector<std::string> names{
        NextName(), SpareName(), PropertyOr(room.Properties, RoomKeys::RematchRoomName, std::string())};
    std::erase(names, "");
    return names;
}

bool HostedRoom::IsKept(double now) const {
    return !keptPlaces.empty() && match && authorities.Referee && !IsOverForAll() &&
           now < visitedTime + SecondsToFindBack;
}

std::optional<WayOn> HostedRoom::FindWayOn(int actor) const {
    const std::string next = NextName();
    const RoomMember& player = *room.FindPlayer(actor);
    if (next.empty() || !IsOver()) return std::nullopt;
    if (!HasPlace(player)) return WayOn{next, SpareName(), {}};
    const std::string name = PropertyOr(player.Properties, PlayerKeys::PlayerName, std::string());
    const int place = PropertyOr(player.Properties, PlayerKeys::RoomIndex, 0);
    return WayOn{next, SpareName(), ExpectedPlayer{seats.at(actor).UserId, name, place}};
}

void HostedRoom::Expect(const std::vector<ExpectedPlayer>& players) {
    if (isOfStrangers || IsRunning()) return;
    if (std::ranges::count(players, host, &ExpectedPlayer::UserId) > 0) hostTime = time;
    const std::string now = players.empty() ? "" : boost::json::serialize(WriteJson(players));
    if (now == PropertyOr(room.Properties, RoomKeys::Expected, std::string())) return;
    Write({{RoomKeys::Expected, now.empty() ? PropertyValue() : PropertyValue(now)}});
}

int HostedRoom::Places() const {
    return PropertyOr(room.Properties, RoomKeys::MaxPlayablePlayers, int(room.MaxPlayers));
}

// Of two in one place the one who came first has it.
bool HostedRoom::HasPlace(const RoomMember& player) const {
    const auto* place = FindProperty<int32_t>(player.Properties, PlayerKeys::RoomIndex);
    const auto isHere = [&](const RoomMember& other) {
        const auto* taken = FindProperty<int32_t>(other.Properties, PlayerKeys::RoomIndex);
        return taken && *taken == *place && !IsSpectator(other);
    };
    if (!place || IsSpectator(player)) return false;
    return std::ranges::find_if(room.Players, isHere)->ActorNumber == player.ActorNumber;
}

int HostedRoom::Fighters() const { return int(std::ranges::count_if(room.Players, std::not_fn(IsSpectator))); }

// Whoever has come to the match with partners alone has nobody to fight.
bool HostedRoom::HasRivals() const {
    std::set<int32_t> teams;
    for (const RoomMember& player : room.Players)
        if (!IsSpectator(player)) teams.insert(AsRelayMember(player).Origin.TeamId);
    return int(teams.size()) + offer->BotCount > 1;
}

bool HostedRoom::IsFull() const {
    if (isOfStrangers && (closedTime || Fighters() >= Places())) return true;
    return room.MaxPlayers > 0 && int(room.Players.size()) >= room.MaxPlayers;
}

// Until the match begins they leave the places of those who fight free.
bool HostedRoom::IsFullOfWatchers() const {
    const int places = room.MaxPlayers - Places();
    return places > 0 && !IsRunning() && int(room.Players.size()) - Fighters() >= places;
}

// Whoever searches must find a free place to play; a room with friends has seats for watchers too.
bool HostedRoom::Suits(const RoomWish& wish, const sim::SimIdentity& seeker) const {
    if (wish.Lobby != lobby || !room.Open || !room.Visible || offer || isAlone || !seeker.Fits(identity)) return false;
    if (IsFull() || (Places() > 0 && Fighters() >= Places())) return false;
    if (wish.MaxPlayers != 0 && wish.MaxPlayers != Places()) return false;
    const bool isExpected = std::ranges::all_of(wish.Expected, [&](const auto& entry) {
        auto found = room.Properties.find(entry.first);
        return found != room.Properties.end() && found->second == entry.second;
    });
    return isExpected && PassesFilter(room.Properties, wish.Filter);
}

bool HostedRoom::IsOpenIn(const std::string& inLobby) const {
    return room.Visible && !isAlone && !room.Players.empty() && !(isOfStrangers && (offer || IsFull())) &&
           lobby == inLobby;
}

// Nobody fills the list with what no game would tell there.
bool HostedRoom::IsListed(const std::string& inLobby, const std::string& filter) const {
    constexpr size_t MostBytes = 3 * 1024;
    return IsOpenIn(inLobby) && PassesFilter(room.Properties, filter) && BytesOf(Listed().Properties) <= MostBytes;
}

// Who may come back counts when nobody else does: an empty room is none.
RoomInfo HostedRoom::Listed() const {
    const size_t players = room.Players.empty() ? keptPlaces.size() : room.Players.size();
    RoomInfo listed{room.Name, int32_t(players), room.MaxPlayers, room.Open, room.Visible, {}};
    std::vector<std::string> keys = lobbyKeys;
    keys.emplace_back(RoomKeys::Winners);
    for (const std::string& key : keys)
        if (auto found = room.Properties.find(key); found != room.Properties.end()) listed.Properties.insert(*found);
    // Who comes back too late reads there that it is over, but no stranger where they fight again.
    if (IsOverForAll()) listed.Properties[RoomKeys::RematchRoomName] = room.Name;
    return listed;
}

// Whoever leads a room while its host is away neither closes nor fills it for him.
std::string HostedRoom::ReasonToRefuse(const std::string& userId, const request::Visitor& visitor) {
    if (!visitor.Identity().Fits(identity)) return OtherContent;
    const bool isHis = !host.empty() && userId == host && !IsRunning();
    if (!HasPlaceFor(userId) && !isHis) {
        if (!room.Open || isAlone || room.Players.empty()) return "The room is closed.";
        if (isOfStrangers && offer) return "The match has begun.";
        const bool watches = IsSpectator(visitor.Player) || Fighters() >= Places();
        if (IsFull() || (watches && IsFullOfWatchers())) return "The room is full.";
    }
    return entries.Take(userId, time) ? "" : "The player comes and goes all the time.";
}

int HostedRoom::Enter(const std::string& userId, RoomMember player, Line line, bool isCreator) {
    const bool watches = !isOfStrangers && (IsSpectator(player) || IsRunning());
    for (const char* key : Sides) player.Properties.erase(key);  // what he was elsewhere he isn't here
    auto kept = std::ranges::find(keptPlaces, userId, &KeptPlace::UserId);
    if (kept != keptPlaces.end() && !userId.empty()) {
        PropertyTable table = std::move(kept->Player.Properties);
        ChangeProperties(table, player.Properties);
        player.Properties = std::move(table);
        player.ActorNumber = kept->Player.ActorNumber;
        keptPlaces.erase(kept);
    } else {
        player.ActorNumber = ++lastActor;
        if (isOfStrangers) TakePlace(player);
        if (watches) ChangeProperties(player.Properties, {{PlayerKeys::Spectator, true}, {PlayerKeys::Initial, true}});
    }
    CorrectUserId(player.Properties, userId);
    if (std::ranges::count(invited, userId, &ExpectedPlayer::UserId) > 0) friends.insert(userId);
    const int actor = player.ActorNumber;
    if (room.Players.empty()) room.MasterActor = actor;
    TellAll(notice::PlayerEntered{player});
    room.Players.push_back(std::move(player));
    room.PlayerCount = int32_t(room.Players.size());
    const Seat& seat = seats[actor] = {userId, std::move(line), {}, {}};
    Room told = room;
    if (!IsOverForAll()) told.Properties.erase(RoomKeys::RematchRoomName);
    seat.Line.Tell(notice::RoomEntered{std::move(told), actor, isCreator});
    if (offer) seat.Line.Tell(notice::MatchOffered{*offer});
    ChooseMaster(room.MasterActor);
    return actor;
}

// Each of them fights alone, so the place is the team too.
void HostedRoom::TakePlace(RoomMember& player) const {
    int place = 0;
    const auto isTaken = [&](const RoomMember& other) {
        return PropertyOr(other.Properties, PlayerKeys::RoomIndex, -1) == place;
    };
    while (std::ranges::any_of(room.Players, isTaken)) ++place;
    player.Properties[PlayerKeys::RoomIndex] = player.Properties[PlayerKeys::TeamId] = place;
}

bool HostedRoom::HasFighter(const Seat& seat) const {
    if (!match || !seat.MatchPlace) return false;
    const std::lock_guard lock(match->Mutex);
    return match->Relay.HasRecordOf(*seat.MatchPlace);
}

bool HostedRoom::IsAwaited(int actor) const {
    if (!isOfStrangers || !offer || room.Players.size() < 2 || HasFighter(seats.at(actor))) return false;
    if (!match) return true;
    const std::lock_guard lock(match->Mutex);
    return !match->Relay.HasStarted();  // who comes back into a running match has his fighter there already
}

void HostedRoom::Leave(int actor, bool keepPlace) {
    RoomMember* player = Find(actor);
    if (!player) return;
    const bool isLeftToOthers = !keepPlace && !IsRunning() && room.Players.size() > 1;
    if (IsHost(actor) && isLeftToOthers) host.clear();
    auto seat = seats.extract(actor);
    frameRequests.Forget(actor);
    if (match && seat.mapped().MatchPlace) {
        std::lock_guard lock(match->Mutex);
        match->Relay.Leave(*seat.mapped().MatchPlace, keepPlace);
    }
    if (rankedMatch && seat.mapped().MatchPlace) rankedMatch->Leave(seat.mapped().MatchPlace->Seat, keepPlace);
    if (keepPlace && IsRunning() && !IsSpectator(*player)) {
        keptPlaces.push_back({seat.mapped().UserId, std::move(*player)});
        hasLostAnybody = true;
    }
    std::erase_if(room.Players, [=](const RoomMember& other) { return other.ActorNumber == actor; });
    room.PlayerCount = int32_t(room.Players.size());
    if (room.Players.empty()) return;
    room.MasterActor = NextMaster(room.MasterActor);
    TellAll(notice::PlayerLeft{actor, room.MasterActor});
    TakeOver();
}

void HostedRoom::FinishMatch() {
    if (rankedMatch) rankedMatch->Finish();
}

std::unique_ptr<RankedMatch> HostedRoom::AbandonMatch() {
    if (rankedMatch) rankedMatch->Abandon();
    return std::move(rankedMatch);
}

// The master has the last word, but not on who wins, nor on anybody once there is a match. Among strangers each speaks for
// himself. Nobody takes a place by himself, and once the match begins all stay what they are.
bool HostedRoom::MayWrite(int writer, const request::SetProperties& change) const {
    const bool isMaster = writer == room.MasterActor;
    if (change.ActorNumber == writer) {
        const RoomMember& player = *room.FindPlayer(writer);
        if (isOfStrangers || IsRunning()) return !Changes(player, change, Sides);
        return isMaster || !Changes(player, change, Seats);
    }
    if (change.ActorNumber != 0)
        return !isOfStrangers && !offer && MayWriteTo(change.ActorNumber, writer, change.Changed);
    if (IsResult(change)) return !isRanked && (isMaster || isOfStrangers);
    if (change.Changed.contains(RoomKeys::RematchRoomName) && AwaitsFighters()) return false;  // as if it were over
    return isMaster &&
           std::ranges::none_of(change.Changed, [this](const auto& entry) { return ownKeys.contains(entry.first); });
}

void HostedRoom::SetProperties(int writer, request::SetProperties change) {
    RoomMember* player = Find(change.ActorNumber);
    if (change.ActorNumber != 0 && !player) return;
    if (player) CorrectUserId(change.Changed, seats.at(change.ActorNumber).UserId);
    PropertyTable& table = player ? player->Properties : room.Properties;
    PropertyTable after = table;
    ChangeProperties(after, change.Changed);
    const bool isTooMuch = writer != room.MasterActor && !writes.Take(seats.at(writer).UserId, time);
    if (IsSound(after) && !isTooMuch && MayWrite(writer, change)) {
        table = std::move(after);
        TellAll(notice::PropertiesChanged{change.ActorNumber, writer, change.Changed});
        if (change.Changed.contains(PlayerKeys::Spectator)) ChooseMaster(room.MasterActor);
        if (change.ActorNumber == writer && IsHost(writer)) TakeInvitations(change.Changed);
        return;
    }
    // Every game's master tells these when a match ends, also where the service does so itself.
    const bool isTold = isRanked && (IsResult(change) || change.Changed.contains(RoomKeys::Winners) ||
                                        change.Changed.contains(RoomKeys::RematchRoomName));
    if (!isTold && !isTooMuch) LogWarning("Member {0} of room {1} may not write that.", writer, room.Name);
    // The writer has changed his own copy already.
    notice::PropertiesChanged truth{change.ActorNumber, writer, {}};
    for (const auto& [key, value] : change.Changed) {
        auto found = table.find(key);
        truth.Changed[key] = found == table.end() ? PropertyValue() : found->second;
    }
    seats.at(writer).Line.Tell(truth);
}

void HostedRoom::SetAccess(int writer, const request::SetAccess& access) {
    if (writer == room.MasterActor && !isOfStrangers) {
        room.Open = access.Open;
        room.Visible = access.Visible;
    }
    TellAll(notice::AccessChanged{room.Open, room.Visible});
}

void HostedRoom::Call(int caller, const request::CallProcedure& call) {
    const int actor = call.ActorNumber == request::Master ? room.MasterActor : call.ActorNumber;
    if (call.Name == SnapshotChunk::AskCall) return AskForFrame(caller, actor);
    if (call.Name == SnapshotChunk::Call) return frameRequests.Hear(caller, call.Arguments, time);
    if (!lines.Take(seats.at(caller).UserId, time)) return;
    const notice::ProcedureCalled notice{caller, call.Name, call.Arguments};
    if (actor == request::AllOthers) return TellAll(notice, caller);
    if (auto seat = seats.find(actor); seat != seats.end()) seat->second.Line.Tell(notice);
}

// Whichever member was asked, he may be silent, or lie. So the service answers.
void HostedRoom::AskForFrame(int caller, int asked) {
    if (replay) frameRequests.Add(caller, asked, replay->Frame(time), time);
}

// Who may know the frame of the match where the referee doesn't. In one for ratings who comes back could be given a false one
// by his opponent.
std::vector<int> HostedRoom::Witnesses() const {
    std::vector<int> actors;
    if (isRanked) return actors;
    for (const RoomMember& player : room.Players) actors.push_back(player.ActorNumber);
    const std::lock_guard lock(match->Mutex);
    std::ranges::sort(actors, {}, [this](int actor) {
        const std::optional<sim::SimRelayPlace>& place = seats.at(actor).MatchPlace;
        const bool isHeard = place && match->Relay.IsHeard(*place);
        return std::tuple(!isHeard, !IsFighter(actor), actor != room.MasterActor, actor);
    });
    return actors;
}

// All who fight have lost their lines. Until they are back whoever watches has no say in their match.
bool HostedRoom::AwaitsFighters() const {
    const auto fights = [this](const RoomMember& player) { return HasPlace(player); };
    return match && std::ranges::none_of(room.Players, fights) && !keptPlaces.empty();
}

// Friends whose host has gone may play another match than his. That one is called, so that nobody waits outside.
void HostedRoom::OfferMatch(int writer, const MatchOffer& newOffer) {
    if (!newOffer.Start.empty()) return LoadMoment(writer, newOffer);
    const bool isAnybodyIn =
        std::ranges::any_of(seats, [](const auto& seat) { return seat.second.MatchPlace.has_value(); });
    if (writer != room.MasterActor || isOfStrangers || isAnybodyIn || AwaitsFighters()) return;
    match.reset();
    replay.reset();
    frameRequests = {};  // of the last match
    startTick = 0;
    Write({{RoomKeys::Start, true}});
    Offer(newOffer);
}

// Whoever vanishes from now on leaves his fighter to a bot.
void HostedRoom::Offer(MatchOffer newOffer) {
    std::vector<sim::SimRelayFighter> its;
    for (const RoomMember& player : room.Players)
        if (authorities.Rules && HasPlace(player))
            its.push_back({AsRelayMember(player), authorities.Rules->StandInFor(newOffer, AsContestant(player))});
    fighters = std::move(its);
    offer = std::move(newOffer);
    TellAll(notice::MatchOffered{*offer});
}

sim::SimRelayMember HostedRoom::AsRelayMember(const RoomMember& player) const {
    const int actor = player.ActorNumber;
    const std::string& userId = seats.at(actor).UserId;
    const int32_t place = PropertyOr(player.Properties, PlayerKeys::RoomIndex, 0);
    const int32_t team = PropertyOr(player.Properties, PlayerKeys::TeamId, place);
    const bool isTeam = team >= 0 && team < Places();
    return {.ClientId = userId.empty() ? std::to_string(actor) : userId,
        .Origin = {place, isTeam ? team : place, actor},
        .IsWatcher = !HasPlace(player)};
}

std::optional<sim::SimRelayPlace> HostedRoom::EnterMatch(
    int actor, const request::EnterMatch& entry, const sim::SimRelayBudget& told) {
    Seat& seat = seats.at(actor);
    auto refuse = [&](const char* reason) {
        seat.Line.Tell(notice::MatchRefused{reason});
        return std::nullopt;
    };
    if (!offer) return refuse("The room has no match yet.");
    if (!match) {
        fought.clear();
        // Nobody wins because his only opponent has left on the way.
        const bool hasRivals = HasRivals();
        const int players = hasRivals ? Fighters() : Fighters() + 1;
        match = std::make_shared<RoomMatch>(sim::SimRelaySetup{.Session = offer->Session,
            .ExpectedPlayers = players,
            .FewestPlayers = hasRivals ? 2 : players,
            .BotCount = offer->BotCount,
            .StartTick = startTick,
            .StopsForPauses = room.Properties.contains(RoomKeys::NextRoomName),  // friends know that bots are bots
            .Fighters = fighters});
        if (isRanked) rankedMatch = std::make_unique<RankedMatch>(*authorities.Referee, *offer, bots, match);
        // With other content he would see another match.
        const bool isKnown = !authorities.Rules || identity.Fits(authorities.Rules->Identity());
        replay = isRanked ? std::make_unique<MatchReplay>(match, *authorities.Referee, rankedMatch->Judged())
                          : std::make_unique<MatchReplay>(match, isKnown ? authorities.Referee : nullptr, *offer);
        if (isOfStrangers) Write({{RoomKeys::Start, true}});
    }
    // Who has left and comes back finds his fighter as he is by now.
    sim::SimRelayMember entering = AsRelayMember(*Find(actor));
    if (authorities.Rules && seat.Record)
        entering.Correct = authorities.Rules->CorrectionFor(*offer, *seat.Record, entry.CharacterId);
    entering.Told = told;
    if (!isOfStrangers) seat.Record.reset();  // by the next match he may have learned more
    std::lock_guard lock(match->Mutex);
    seat.MatchPlace = match->Relay.Enter(entering, seat.Line.SendMatch);
    if (!seat.MatchPlace) return refuse("The match is full.");
    if (rankedMatch && !entering.IsWatcher)
        rankedMatch->Enter({seat.UserId, entry.CharacterId, entering.Origin.TeamId}, seat.MatchPlace->Seat);
    seat.Line.Tell(notice::MatchEntered{{seat.MatchPlace->Seat, seat.MatchPlace->ClosedTick}});
    return seat.MatchPlace;
}

// Friends see which bots are bots. Whoever fights those alone has no company there.
std::vector<std::string> HostedRoom::TakeFighters() {
    const double passed = std::min(time - std::exchange(countedTime, time), 1.0);  // the room may be new
    std::vector<std::string> heard, fighters;
    if (!match || rankedMatch) return fighters;
    const std::lock_guard lock(match->Mutex);
    const sim::SimRelay& relay = match->Relay;
    if (!relay.HasStarted()) return fighters;
    for (const auto& [actor, seat] : seats) {
        if (seat.UserId.empty() || !seat.MatchPlace || !relay.HasRecordOf(*seat.MatchPlace)) continue;
        fought.try_emplace(seat.UserId);
        if (relay.IsHeard(*seat.MatchPlace)) heard.push_back(seat.UserId);
    }
    if (!isOfStrangers && fought.size() < 2) return fighters;
    for (const std::string& id : heard) {
        double& seconds = fought[id];
        const bool wasShort = seconds < SecondsToCount;
        seconds += passed;
        if (wasShort && seconds >= SecondsToCount) fighters.push_back(id);
    }
    return fighters;
}

std::vector<int> HostedRoom::Follow(double now) {
    time = now;
    if (!room.Players.empty()) visitedTime = now;
    FollowHost();
    if (!match) return Gather(now);
    if (IsCalledOff()) return CallOffMatch();
    TellFrames();
    replay->Update();
    if (IsOver() && hasLostAnybody && !replay->ConfirmsEnd()) CheckEnd();
    if (!rankedMatch) return {};
    // Who comes back knows a match that is over by the room of the next one.
    if (rankedMatch->HasEnded() && !IsOver()) Write({{RoomKeys::RematchRoomName, room.SpareName()}});
    if (rankedMatch->Update(now)) TellWinner(rankedMatch->Winner());
    return {};
}

// Whoever leads a match might be a stranger who says so in the middle of it, and those who have lost their lines would have
// nothing to come back to.
void HostedRoom::CheckEnd() {
    const PropertyValue next = room.Properties.at(RoomKeys::RematchRoomName);
    if (const std::optional<bool> hasEnded = replay->CheckEnd())
        Change({{RoomKeys::RematchRoomName, *hasEnded ? next : PropertyValue()}});
}

void HostedRoom::TellFrames() {
    if (frameRequests.IsEmpty()) return;
    for (const FrameRequests::Call& call : frameRequests.Update(time, Witnesses()))
        seats.at(call.Actor).Line.Tell(call.What);
}

// Of a draw that both have lost.
void HostedRoom::TellWinner(std::optional<int> team) {
    PropertyTable results;
    for (int each : {0, 1})
        results[RankedRoomScore::Key + std::to_string(each)] =
            boost::json::serialize(WriteJson(RankedRoomScore{each, team == each}));
    std::string names;
    const auto addName = [&](const RoomMember& player) {
        if (PropertyOr(player.Properties, PlayerKeys::TeamId, -1) != team || IsSpectator(player)) return;
        names += (names.empty() ? "" : ", ") + PropertyOr(player.Properties, PlayerKeys::PlayerName, std::string());
    };
    for (const RoomMember& player : room.Players) addName(player);
    for (const KeptPlace& place : keptPlaces) addName(place.Player);
    if (!names.empty()) results[RoomKeys::Winners] = names;
    Write(results);
}

void HostedRoom::Write(const PropertyTable& changed) {
    for (const auto& [key, value] : changed) ownKeys.insert(key);
    Change(changed);
}

void HostedRoom::Change(const PropertyTable& changed) {
    ChangeProperties(room.Properties, changed);
    TellAll(notice::PropertiesChanged{.Changed = changed});
}

RoomMember* HostedRoom::Find(int actor) {
    auto player = std::ranges::find(room.Players, actor, &RoomMember::ActorNumber);
    return player == room.Players.end() ? nullptr : &*player;
}

void HostedRoom::TellAll(const RoomNotice& notice, int exceptActor) const {
    for (const auto& [actor, seat] : seats)
        if (actor != exceptActor) seat.Line.Tell(notice);
}

}  // namespace vorlan
