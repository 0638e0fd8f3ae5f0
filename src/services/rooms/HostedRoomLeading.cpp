// Who leads a room of friends, whose it is, and what only he may do.

#include "services/rooms/HostedRoom.h"

#include "base/JsonText.h"
#include "base/Log.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/SnapshotChunk.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr double SecondsToComeBack = 200;  // for a host whose line has broken. His game tries for 180
constexpr double SecondsToFallAsleep = 1;  // until then a device that is put away may still say something

}  // namespace

void HostedRoom::BelongTo(const std::string& newHost, std::set<std::string> itsFriends, double now) {
    time = hostTime = now;
    friends = std::move(itsFriends);
    if (!isOfStrangers) SetHost(newHost);
}

void HostedRoom::SetHost(const std::string& newHost) {
    host = newHost;
    if (!host.empty()) Write({{RoomKeys::HostPlayerId, host}});
}

// Whoever only watches leads nobody who fights, nor does a device that is put away. Then the host comes first, then his
// friends, and among equals whoever leads already. Whoever leads a match does so to its end, since he knows how it stands.
int HostedRoom::NextMaster(int preferred) const {
    const auto standing = [=, this](const RoomMember& player) {
        const int actor = player.ActorNumber;
        const bool isPreferred = actor == preferred;
        return std::tuple(!IsSpectator(player), !seats.at(actor).AwayTime, isPreferred && HasMatch(), IsHost(actor),
            friends.contains(UserIdOf(actor)), isPreferred);
    };
    return std::ranges::max_element(room.Players, {}, standing)->ActorNumber;
}

void HostedRoom::ChooseMaster(int preferred) {
    if (room.Players.empty()) return;
    const int next = NextMaster(preferred);
    if (std::exchange(room.MasterActor, next) != next) TellAll(notice::MasterChanged{next});
    TakeOver();
}

// A room that is nobody's any more belongs to whoever leads it, unless he only watches.
void HostedRoom::TakeOver() {
    if (host.empty() && !isOfStrangers && !IsSpectator(*Find(room.MasterActor))) SetHost(MasterId());
}

void HostedRoom::SetMaster(int writer, int actor) {
    if (writer != room.MasterActor || actor == writer || !Find(actor)) return;
    seats.at(writer).AwayTime = time;
    ChooseMaster(actor);
}

void HostedRoom::Hear(int actor) {
    std::optional<double>& awayTime = seats.at(actor).AwayTime;
    if (!awayTime || time < *awayTime + SecondsToFallAsleep) return;
    awayTime.reset();
    ChooseMaster(room.MasterActor);
}

void HostedRoom::FollowHost() {
    if (host.empty()) return;
    const auto isHost = [this](const auto& seat) { return seat.second.UserId == host; };
    if (std::ranges::any_of(seats, isHost)) hostTime = time;
    if (time >= hostTime + SecondsToComeBack) PassOn();
}

void HostedRoom::PassOn() {
    host.clear();
    ChooseMaster(room.MasterActor);
}

// Messages send players away, so only the host writes them. While another one leads, nobody makes the host a watcher. Whether
// somebody develops only his own game can tell.
bool HostedRoom::MayWriteTo(int other, int writer, const PropertyTable& changed) const {
    if (changed.contains(PlayerKeys::Develops)) return false;
    if (changed.contains(PlayerKeys::Message)) return IsHost(writer);
    return writer == room.MasterActor && !(IsHost(other) && changed.contains(PlayerKeys::Spectator));
}

void HostedRoom::TakeInvitations(const PropertyTable& told) try {
    const auto* text = FindProperty<std::string>(told, PlayerKeys::Invited);
    if (text && text->empty()) invited.clear();
    else if (text) invited = ParseRecord<std::vector<ExpectedPlayer>>("invited", *text);
} catch (const JsonError& error) { LogWarning("It can't be read whom a host has invited: {0}", error.what()); }

// Also those who may come back.
bool HostedRoom::AreAllDevelopers() const {
    const auto develops = [](const RoomMember& player) {
        const bool* saysSo = FindProperty<bool>(player.Properties, PlayerKeys::Develops);
        return saysSo && *saysSo;
    };
    return std::ranges::all_of(room.Players, develops) && std::ranges::all_of(keptPlaces, develops, &KeptPlace::Player);
}

// The host turns the match of his friends back to a moment that he has kept, to look into a fault. All enter it anew, each at
// his seat.
void HostedRoom::LoadMoment(int writer, const MatchOffer& wanted) {
    constexpr int32_t LatestTick = 10 * 60 * 60 * 60;
    const bool mayLoad = IsHost(writer) && writer == room.MasterActor && !isOfStrangers && match && !IsOver() &&
                         AreAllDevelopers() && moments.Take(host, time);
    const std::optional<int32_t> tick = mayLoad ? FindTick(wanted.Start) : std::nullopt;
    if (!tick || *tick <= 0 || *tick > LatestTick)
        return LogWarning("Member {0} of room {1} may not load that moment.", writer, room.Name);
    std::unique_lock lock(match->Mutex);
    fighters = match->Relay.Fighters();
    for (auto& [actor, seat] : seats)
        if (const auto place = std::exchange(seat.MatchPlace, {}))
            match->Relay.Leave(*place);  // and hears no more of it
    lock.unlock();
    match.reset();
    replay.reset();
    frameRequests = {};
    startTick = *tick;
    offer->Start = wanted.Start;
    TellAll(notice::MatchOffered{*offer});
}

}  // namespace vorlan
