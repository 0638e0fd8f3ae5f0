// From the first stranger in a room to the match of all.

#include "services/rooms/HostedRoom.h"

#include "services/rooms/RoomKeys.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr double LongestWait = 15;  // for a member, once all are there who will come

}  // namespace

std::vector<int> HostedRoom::Gather(double now) {
    if (!isOfStrangers || offer || room.Players.empty()) return {};
    CountDown(now);
    if (!closedTime) return {};
    std::vector<int> late;
    for (const RoomMember& player : room.Players)
        if (!IsReady(player)) late.push_back(player.ActorNumber);
    if (late.empty()) PrepareMatch();
    const bool isAnybodyWaiting = late.size() < room.Players.size();
    return isAnybodyWaiting && now > *closedTime + LongestWait ? late : std::vector<int>();
}

// The room closes when it is full. For the places that are free by then come bots, either since nobody was found for so
// long, or since those who were have waited enough.
void HostedRoom::CountDown(double now) {
    const bool isFull = Fighters() >= Places(), isAlone = Fighters() < 2;
    const RoomMember& first = room.Players.front();
    if (!botsTime && Knows(first.ActorNumber))
        botsTime = now + authorities.Rules->SecondsUntilBots(AsContestant(first));
    if (isAlone && countdownEnd) Write({{RoomKeys::StartTimer, {}}});
    if (!isAlone && !countdownEnd) Write({{RoomKeys::StartTimer, now}});
    if (isAlone) countdownEnd.reset();
    else if (!countdownEnd) countdownEnd = now + authorities.Rules->TotalCountdown();
    const bool isOver = isFull || now >= botsTime.value_or(now + 1) || now >= countdownEnd.value_or(now + 1);
    if (!isOver) closedTime.reset();
    else if (!closedTime) closedTime = now;
}

bool HostedRoom::IsReady(const RoomMember& player) const {
    const bool* isLoaded = FindProperty<bool>(player.Properties, PlayerKeys::SceneLoaded);
    return isLoaded && *isLoaded && player.Properties.contains(PlayerKeys::Character) && Knows(player.ActorNumber);
}

Contestant HostedRoom::AsContestant(const RoomMember& player) const {
    const std::optional<accounts::MatchRecord>& record = seats.at(player.ActorNumber).Record;
    return {player, record ? &*record : nullptr};
}

void HostedRoom::PrepareMatch() {
    std::vector<Contestant> players;
    for (const RoomMember& player : room.Players) players.push_back(AsContestant(player));
    PreparedMatch prepared = authorities.Rules->Prepare(room, players);
    Write(prepared.Told);
    bots = std::move(prepared.Bots);
    Offer(std::move(prepared.Offer));
}

// Nobody came whom the first player could fight, or nobody is left who could come.
bool HostedRoom::IsCalledOff() const {
    const auto isHere = [this](const RoomMember& player) {
        return !HasPlace(player) || HasFighter(seats.at(player.ActorNumber));
    };
    const bool isDeserted = !HasRivals() && std::ranges::all_of(room.Players, isHere);
    const std::lock_guard lock(match->Mutex);
    return match->Relay.IsCalledOff() || (isDeserted && !match->Relay.HasStarted());
}

// Returns those strangers who should have come.
std::vector<int> HostedRoom::CallOffMatch() {
    std::vector<int> late;
    for (const auto& [actor, seat] : seats)
        if (isOfStrangers && !HasFighter(seat)) late.push_back(actor);
    for (auto& [actor, seat] : seats) seat.MatchPlace.reset();
    match.reset();
    rankedMatch.reset();
    replay.reset();
    frameRequests = {};  // of this match
    offer.reset();
    if (isOfStrangers) {
        keptPlaces.clear();  // there is nothing to come back to, and others may have them
        Write({{RoomKeys::Start, false}});
    }
    TellAll(notice::MatchRefused{"Nobody else came to fight."});
    return late;
}

}  // namespace vorlan
