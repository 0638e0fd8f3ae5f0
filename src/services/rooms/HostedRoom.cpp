#include "services/rooms/HostedRoom.h"

#include "base/Json.h"
#include "base/Log.h"
#include "services/rooms/RankedRoomScore.h"
#include "services/rooms/RoomFilter.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/RoomLimits.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr int32_t QuickRoom = 2, RankedRoom = 3;  // kinds of rooms, as their table says

}  // namespace

template <class T>
static T PropertyOr(const PropertyTable& table, std::string_view key, T otherwise) {
    const T* value = FindProperty<T>(table, key);
    return value ? *value : otherwise;
}

static bool IsSpectator(const RoomMember& player) {
    return PropertyOr(player.Properties, PlayerKeys::Spectator, false);
}

// Among strangers the master alone deals out places and teams.
static bool ChangesSides(const RoomMember& player, const request::SetProperties& change) {
    return std::ranges::any_of(change.Changed, [&](const auto& entry) {
        auto known = player.Properties.find(entry.first);
        return (entry.first == PlayerKeys::RoomIndex || entry.first == PlayerKeys::TeamId) &&
               known != player.Properties.end() && known->second != entry.second;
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

HostedRoom::HostedRoom(const request::CreateRoom& creation, int itsNumber, Referee* itsReferee)
    : number(itsNumber),
      referee(PropertyOr(creation.Options.Properties, RoomKeys::Type, 0) == RankedRoom ? itsReferee : nullptr),
      lobby(creation.Lobby),
      lobbyKeys(creation.Options.LobbyKeys) {
    room.Name = creation.Name;
    room.MaxPlayers = creation.Options.MaxPlayers;
    room.Open = creation.Options.Open;
    room.Visible = creation.Options.Visible;
    ChangeProperties(room.Properties, creation.Options.Properties);
}

bool HostedRoom::IsSearched() const {
    const int kind = PropertyOr(room.Properties, RoomKeys::Type, 0);
    return kind == QuickRoom || kind == RankedRoom;
}

bool HostedRoom::IsRunning() const { return PropertyOr(room.Properties, RoomKeys::Start, false); }

bool HostedRoom::HasPlaceFor(const std::string& userId) const {
    return !userId.empty() && std::ranges::find(keptPlaces, userId, &KeptPlace::UserId) != keptPlaces.end();
}

// Whoever searches must find a free place to play; a room with friends has seats for watchers too.
bool HostedRoom::IsFull() const {
    const auto playing = std::ranges::count_if(room.Players, std::not_fn(IsSpectator));
    if (IsSearched() && playing >= PropertyOr(room.Properties, RoomKeys::MaxPlayablePlayers, INT32_MAX)) return true;
    return room.MaxPlayers > 0 && int(room.Players.size()) >= room.MaxPlayers;
}

bool HostedRoom::Suits(const RoomWish& wish) const {
    if (wish.Lobby != lobby || !room.Open || !room.Visible || offer || IsFull()) return false;
    const int places = PropertyOr(room.Properties, RoomKeys::MaxPlayablePlayers, int(room.MaxPlayers));
    if (wish.MaxPlayers != 0 && wish.MaxPlayers != places) return false;
    const bool isExpected = std::ranges::all_of(wish.Expected, [&](const auto& entry) {
        auto found = room.Properties.find(entry.first);
        return found != room.Properties.end() && found->second == entry.second;
    });
    return isExpected && PassesFilter(room.Properties, wish.Filter);
}

bool HostedRoom::IsListed(const std::string& inLobby, const std::string& filter) const {
    return room.Visible && lobby == inLobby && PassesFilter(room.Properties, filter);
}

RoomInfo HostedRoom::Listed() const {
    RoomInfo listed{room.Name, int32_t(room.Players.size()), room.MaxPlayers, room.Open, room.Visible, {}};
    for (const std::string& key : lobbyKeys)
        if (auto found = room.Properties.find(key); found != room.Properties.end()) listed.Properties.insert(*found);
    return listed;
}

std::string HostedRoom::ReasonToRefuse(const std::string& userId) const {
    if (HasPlaceFor(userId)) return {};
    if (!room.Open) return "The room is closed.";
    if (IsSearched() && offer) return "The match has begun.";
    return IsFull() ? "The room is full." : "";
}

int HostedRoom::Enter(const std::string& userId, RoomMember player, Line line, bool isCreator) {
    auto kept = std::ranges::find(keptPlaces, userId, &KeptPlace::UserId);
    if (kept != keptPlaces.end() && !userId.empty()) {
        PropertyTable table = std::move(kept->Player.Properties);
        ChangeProperties(table, player.Properties);
        player.Properties = std::move(table);
        player.ActorNumber = kept->Player.ActorNumber;
        keptPlaces.erase(kept);
    } else {
        player.ActorNumber = ++lastActor;
    }
    CorrectUserId(player.Properties, userId);
    const int actor = player.ActorNumber;
    if (room.Players.empty()) room.MasterActor = actor;
    TellAll(notice::PlayerEntered{player});
    room.Players.push_back(std::move(player));
    room.PlayerCount = int32_t(room.Players.size());
    const Seat& seat = seats[actor] = {userId, std::move(line), {}};
    seat.Line.Tell(notice::RoomEntered{room, actor, isCreator});
    if (offer) seat.Line.Tell(notice::MatchOffered{*offer});
    return actor;
}

void HostedRoom::Leave(int actor, bool keepPlace) {
    RoomMember* player = Find(actor);
    if (!player) return;
    auto seat = seats.extract(actor);
    if (match && seat.mapped().MatchPlace) {
        std::lock_guard lock(match->Mutex);
        match->Relay.Leave(*seat.mapped().MatchPlace);
    }
    if (rankedMatch) rankedMatch->Leave(seat.mapped().UserId);
    if (keepPlace && IsRunning()) keptPlaces.push_back({seat.mapped().UserId, std::move(*player)});
    std::erase_if(room.Players, [=](const RoomMember& other) { return other.ActorNumber == actor; });
    room.PlayerCount = int32_t(room.Players.size());
    if (rankedMatch && room.Players.empty()) rankedMatch->Abandon();
    if (room.MasterActor == actor && !room.Players.empty()) room.MasterActor = room.Players.front().ActorNumber;
    TellAll(notice::PlayerLeft{actor, room.MasterActor});
}

// The master has the last word, but not on who wins. Where players were thrown together, each may also report what he
// sees.
bool HostedRoom::MayWrite(int writer, const request::SetProperties& change) const {
    if (referee && IsResult(change)) return false;
    if (writer == room.MasterActor) return true;
    if (change.ActorNumber != 0)
        return change.ActorNumber == writer && !(IsSearched() && ChangesSides(*room.FindPlayer(writer), change));
    return IsSearched() && std::ranges::all_of(change.Changed, [](const auto& entry) {
        return entry.first == RoomKeys::Start || entry.first == RoomKeys::Private ||
               entry.first.starts_with(RankedRoomScore::Key);
    });
}

void HostedRoom::SetProperties(int writer, request::SetProperties change) {
    RoomMember* player = Find(change.ActorNumber);
    if (change.ActorNumber != 0 && !player) return;
    if (player) CorrectUserId(change.Changed, seats.at(change.ActorNumber).UserId);
    PropertyTable& table = player ? player->Properties : room.Properties;
    PropertyTable after = table;
    ChangeProperties(after, change.Changed);
    if (IsSound(after) && MayWrite(writer, change)) {
        table = std::move(after);
        return TellAll(notice::PropertiesChanged{change.ActorNumber, writer, change.Changed});
    }
    if (rankedMatch && IsResult(change)) rankedMatch->AskForResult();
    else LogWarning("Member {0} of room {1} may not write that.", writer, room.Name);
    // The writer has changed his own copy already.
    notice::PropertiesChanged truth{change.ActorNumber, writer, {}};
    for (const auto& [key, value] : change.Changed) {
        auto found = table.find(key);
        truth.Changed[key] = found == table.end() ? PropertyValue() : found->second;
    }
    seats.at(writer).Line.Tell(truth);
}

void HostedRoom::SetAccess(int writer, const request::SetAccess& access) {
    if (writer == room.MasterActor || IsSearched()) {
        room.Open = access.Open;
        room.Visible = access.Visible;
    }
    TellAll(notice::AccessChanged{room.Open, room.Visible});
}

void HostedRoom::SetMaster(int writer, int actor) {
    if (writer != room.MasterActor || actor == writer || !Find(actor)) return;
    room.MasterActor = actor;
    TellAll(notice::MasterChanged{actor});
}

void HostedRoom::Call(int caller, const request::CallProcedure& call) {
    const notice::ProcedureCalled notice{caller, call.Name, call.Arguments};
    if (call.ActorNumber == request::AllOthers) return TellAll(notice, caller);
    const int actor = call.ActorNumber == request::Master ? room.MasterActor : call.ActorNumber;
    if (auto seat = seats.find(actor); seat != seats.end()) seat->second.Line.Tell(notice);
}

void HostedRoom::OfferMatch(int writer, const MatchOffer& newOffer) {
    if (writer != room.MasterActor || match) return;
    offer = newOffer;
    TellAll(notice::MatchOffered{*offer});
}

std::optional<sim::SimRelayPlace> HostedRoom::EnterMatch(int actor, const request::EnterMatch& entry) {
    Seat& seat = seats.at(actor);
    auto refuse = [&](const char* reason) {
        seat.Line.Tell(notice::MatchRefused{reason});
        return std::nullopt;
    };
    if (!offer) return refuse("The room has no match yet.");
    if (entry.ContentHash != offer->ContentHash) return refuse("This game has other content than the room's master.");
    if (referee && entry.ContentHash != referee->ContentHash())
        return refuse("This game has other content than the service.");
    if (!match) {
        // Nobody wins because his only opponent has left on the way.
        const int players =
            std::max(int(std::ranges::count_if(room.Players, std::not_fn(IsSpectator))), 2 - int(offer->BotCount));
        match = std::make_shared<RoomMatch>(sim::SimRelaySetup{.Session = offer->Session,
            .ExpectedPlayers = players,
            .BotCount = offer->BotCount,
            .KeepsWholeMatch = referee != nullptr});
        if (referee) rankedMatch.emplace(*referee, *offer, match);
    }
    std::lock_guard lock(match->Mutex);
    const RoomMember& member = *Find(actor);
    const int32_t place = PropertyOr(member.Properties, PlayerKeys::RoomIndex, int32_t(&member - room.Players.data()));
    const sim::SimRecordOrigin origin{place, PropertyOr(member.Properties, PlayerKeys::TeamId, place), actor};
    seat.MatchPlace = match->Relay.Enter({std::to_string(actor), origin, IsSpectator(member)}, seat.Line.SendMatch);
    if (!seat.MatchPlace) return refuse("The match is full.");
    if (rankedMatch && !IsSpectator(member)) rankedMatch->Enter({seat.UserId, entry.CharacterId, origin.TeamId});
    seat.Line.Tell(notice::MatchEntered{{seat.MatchPlace->Seat, seat.MatchPlace->ClosedTick}});
    return seat.MatchPlace;
}

void HostedRoom::FollowMatch(double now) {
    if (!match) return;
    if (std::unique_lock lock(match->Mutex); match->Relay.IsCalledOff()) {
        lock.unlock();
        return CallOffMatch();
    }
    if (!rankedMatch) return;
    if (const std::optional<int> winner = rankedMatch->Update(now)) TellWinner(*winner);
}

// Nobody came whom the first player could fight.
void HostedRoom::CallOffMatch() {
    rankedMatch.reset();
    match.reset();
    offer.reset();
    for (auto& [actor, seat] : seats) seat.MatchPlace.reset();
    TellAll(notice::MatchRefused{"Nobody else came to fight."});
}

void HostedRoom::TellWinner(int team) {
    PropertyTable results;
    for (int each : {0, 1})
        results[RankedRoomScore::Key + std::to_string(each)] =
            boost::json::serialize(WriteJson(RankedRoomScore{each, each == team}));
    ChangeProperties(room.Properties, results);
    TellAll(notice::PropertiesChanged{.Changed = results});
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
