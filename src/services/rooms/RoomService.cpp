#include "services/rooms/RoomService.h"

#include "services/rooms/RoomLimits.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr double SecondsToMakeRoom = 1;
constexpr double SecondsBetweenLists = 0.25;

bool AreAlike(const RoomWish& a, const RoomWish& b) {
    return a.Lobby == b.Lobby && a.Expected == b.Expected && a.MaxPlayers == b.MaxPlayers && a.Filter == b.Filter;
}

}  // namespace

int RoomService::Connect(const std::string& userId, Line line) {
    std::lock_guard lock(mutex);
    const int id = ++lastClient;
    clients[id] = {.Id = id, .UserId = userId, .TheLine = std::move(line)};
    return id;
}

void RoomService::Disconnect(int id) {
    std::lock_guard lock(mutex);
    Forget(id);
}

void RoomService::Forget(int id) {
    auto found = clients.find(id);
    if (found == clients.end()) return;
    LeaveRoom(found->second, true);
    if (found->second.Realm && !found->second.OnlyLists) --found->second.Realm->PlayersOnline;
    std::erase_if(makers, [=](const Search& search) { return search.Client == id; });
    std::erase_if(waiting, [=](const Search& search) { return search.Client == id; });
    clients.erase(found);
}

bool RoomService::Receive(int id, const GameMessage& message, double now) {
    if (message.channel == Channel::Fast) return ReceiveMatch(id, message.bytes, now);
    const std::optional<RoomRequest> request = ReadRequest(message.bytes);
    std::lock_guard lock(mutex);
    time = std::max(time, now);
    auto found = clients.find(id);
    if (found == clients.end() || !request || !IsSound(*request)) return false;
    Client& client = found->second;
    if (std::holds_alternative<request::Greet>(*request) == (client.Realm != nullptr)) return false;
    std::visit([&](const auto& it) { Handle(client, it); }, *request);
    return true;
}

bool RoomService::ReceiveMatch(int id, std::span<const uint8_t> message, double now) {
    std::shared_lock lock(matchesMutex);
    auto found = players.find(id);
    if (found == players.end()) return true;  // on its way when he left
    const Player player = found->second;
    lock.unlock();
    std::lock_guard matchLock(player.Match->Mutex);
    return player.Match->Relay.Receive(player.Place, message, now);
}

void RoomService::Update(double now, Share share) {
    UpdateMatches(now, share);
    if (share.Index == 0) UpdateLobbies(now);
}

int RoomService::MostRooms() const {
    std::lock_guard lock(mutex);
    return mostRooms;
}

void RoomService::UpdateMatches(double now, Share share) {
    std::vector<std::shared_ptr<RoomMatch>> mine;
    {
        std::shared_lock lock(matchesMutex);
        for (const auto& [number, match] : matches) {
            if (number % share.Count == share.Index) mine.push_back(match);
        }
    }
    for (const auto& match : mine) {
        std::lock_guard lock(match->Mutex);
        match->Relay.Update(now);
    }
}

void RoomService::UpdateLobbies(double now) {
    std::lock_guard lock(mutex);
    time = std::max(time, now);
    std::erase_if(makers, [=](const Search& search) { return search.Deadline <= now; });
    SearchAgain();
    if (now < listedTime + SecondsBetweenLists) return;
    listedTime = now;
    for (auto& [name, realm] : realms) {
        for (auto& [roomName, room] : realm.Rooms) room->FollowMatch(now);
    }
    for (auto& [id, client] : clients) {
        if (client.Realm && client.Realm->HasNews && client.Lobby == DefaultLobby)
            Tell(client, ListRooms(client, DefaultLobby, {}));
    }
    for (auto& [name, realm] : realms) realm.HasNews = false;
}

void RoomService::Tell(const Client& client, const RoomNotice& notice) const {
    client.TheLine.Send({Channel::Ordered, ToMessage(notice)});
}

void RoomService::Fail(const Client& client, RoomFailure what, std::string reason) const {
    Tell(client, notice::Failed{what, std::move(reason)});
}

CloudRegionCode RoomService::RegionFor(CloudRegionCode wanted) const {
    if (std::ranges::count(regions, wanted) > 0 || (regions.empty() && wanted != CloudRegionCode::none)) return wanted;
    return regions.empty() ? CloudRegionCode::eu : regions.front();
}

// A player's new connection takes the place of his old one, which he may have lost in a crash.
void RoomService::Handle(Client& client, const request::Greet& greeting) {
    const CloudRegionCode region = RegionFor(greeting.Region);
    client.Realm = &realms[{region, greeting.Version}];
    client.OnlyLists = greeting.OnlyLists;
    if (!client.OnlyLists) ++client.Realm->PlayersOnline;
    std::vector<int> old;
    for (const auto& [id, other] : clients) {
        const bool isSame = id != client.Id && other.Realm && other.OnlyLists == client.OnlyLists;
        if (isSame && !client.UserId.empty() && other.UserId == client.UserId) old.push_back(id);
    }
    for (int id : old) {
        const std::function<void()> close = clients.at(id).TheLine.Close;
        Forget(id);
        close();
    }
    Tell(client, notice::Welcome{region, time});
}

void RoomService::Handle(Client& client, const request::Ping& ping) {
    Tell(client, notice::Pong{ping.SentTime, time, client.Realm->PlayersOnline});
}

void RoomService::Handle(Client& client, const request::JoinLobby& request) {
    if (client.Room) return;
    client.Lobby = request.Lobby;
    Tell(client, notice::LobbyJoined{request.Lobby});
    if (request.Lobby == DefaultLobby) Tell(client, ListRooms(client, DefaultLobby, {}));
}

void RoomService::Handle(Client& client, const request::ListRooms& request) {
    Tell(client, ListRooms(client, request.Lobby, request.Filter));
}

// Whoever has a place in a room finds it, even if it is hidden from others.
notice::RoomList RoomService::ListRooms(
    const Client& client, const std::string& lobby, const std::string& filter) const {
    notice::RoomList list;
    for (const auto& [name, room] : client.Realm->Rooms) {
        if (room->IsListed(lobby, filter) || room->HasPlaceFor(client.UserId)) list.Rooms.push_back(room->Listed());
    }
    return list;
}

void RoomService::Handle(Client& client, const request::CreateRoom& request) {
    if (client.Room || client.OnlyLists) return Fail(client, RoomFailure::Create, "The player is in a room already.");
    std::unique_ptr<HostedRoom>& place = client.Realm->Rooms[request.Name];
    if (place) return Fail(client, RoomFailure::Create, "There is a room of that name.");
    place = std::make_unique<HostedRoom>(request, ++lastRoom, referee);
    mostRooms = std::max(mostRooms, ++roomCount);
    Enter(client, *place, request.Player, true);
    std::erase_if(makers, [&](const Search& search) { return search.Client == client.Id; });
    SearchAgain();
}

void RoomService::Handle(Client& client, const request::JoinRoom& request) {
    if (client.Room || client.OnlyLists) return Fail(client, RoomFailure::Join, "The player is in a room already.");
    auto found = client.Realm->Rooms.find(request.Name);
    if (found == client.Realm->Rooms.end()) return Fail(client, RoomFailure::Join, "There is no such room.");
    const std::string reason = found->second->ReasonToRefuse(client.UserId);
    if (!reason.empty()) return Fail(client, RoomFailure::Join, reason);
    Enter(client, *found->second, request.Player, false);
}

void RoomService::Handle(Client& client, const request::JoinRandomRoom& request) {
    if (client.Room || client.OnlyLists)
        return Fail(client, RoomFailure::JoinRandom, "The player is in a room already.");
    if (HostedRoom* room = FindRoom(client, request.Wish)) return Enter(client, *room, request.Player, false);
    auto maker = std::ranges::find_if(makers, [&](const Search& search) {
        return search.Client != client.Id && clients.at(search.Client).Realm == client.Realm &&
               AreAlike(search.Request.Wish, request.Wish);
    });
    if (maker != makers.end()) return waiting.push_back({client.Id, request, maker->Deadline});
    makers.push_back({client.Id, request, time + SecondsToMakeRoom});
    Fail(client, RoomFailure::JoinRandom, "There is no such room.");
}

void RoomService::SearchAgain() {
    for (const Search& search : std::exchange(waiting, {})) {
        Client& client = clients.at(search.Client);
        if (!client.Room) Handle(client, search.Request);
    }
}

HostedRoom* RoomService::FindRoom(const Client& client, const RoomWish& wish) const {
    HostedRoom* best = nullptr;
    for (const auto& [name, room] : client.Realm->Rooms) {
        if (!room->Suits(wish)) continue;
        const bool isBetter = !best || (wish.Order == RoomFillOrder::Fullest ? room->PlayerCount() > best->PlayerCount()
                                                                             : room->Number() < best->Number());
        if (isBetter) best = room.get();
    }
    return best;
}

void RoomService::Enter(Client& client, HostedRoom& room, RoomMember player, bool isCreator) {
    client.Lobby.reset();
    client.Room = &room;
    const RoomService::Line& line = client.TheLine;
    client.Actor = room.Enter(client.UserId, std::move(player),
        {[line](const RoomNotice& notice) { line.Send({Channel::Ordered, ToMessage(notice)}); },
            [line](std::vector<uint8_t> message) { line.Send({Channel::Fast, std::move(message)}); }},
        isCreator);
    client.Realm->HasNews = true;
}

void RoomService::LeaveRoom(Client& client, bool keepPlace) {
    HostedRoom* room = std::exchange(client.Room, nullptr);
    if (!room) return;
    room->Leave(client.Actor, keepPlace);
    client.Realm->HasNews = true;
    std::lock_guard lock(matchesMutex);
    players.erase(client.Id);
    if (room->PlayerCount() > 0) return;
    --roomCount;
    matches.erase(room->Number());
    client.Realm->Rooms.erase(room->Name());
}

void RoomService::Handle(Client& client, const request::LeaveRoom& request) {
    if (!client.Room) return;
    LeaveRoom(client, request.BecomeInactive);
    Tell(client, notice::RoomLeft{});
}

void RoomService::Handle(Client& client, const request::SetProperties& request) {
    if (!client.Room) return;
    client.Room->SetProperties(client.Actor, request);
    client.Realm->HasNews |= request.ActorNumber == 0;
}

void RoomService::Handle(Client& client, const request::SetAccess& request) {
    if (!client.Room) return;
    client.Room->SetAccess(client.Actor, request);
    client.Realm->HasNews = true;
}

void RoomService::Handle(Client& client, const request::SetMaster& request) {
    if (client.Room) client.Room->SetMaster(client.Actor, request.ActorNumber);
}

void RoomService::Handle(Client& client, const request::CloseConnection& request) {
    if (!client.Room || !client.Room->IsMaster(client.Actor)) return;
    for (auto& [id, other] : clients) {
        if (other.Room != client.Room || other.Actor != request.ActorNumber) continue;
        LeaveRoom(other, false);
        return Tell(other, notice::RoomLeft{});
    }
}

void RoomService::Handle(Client& client, const request::CallProcedure& request) {
    if (client.Room) client.Room->Call(client.Actor, request);
}

void RoomService::Handle(Client& client, const request::OfferMatch& request) {
    if (client.Room) client.Room->OfferMatch(client.Actor, request.Offer);
}

void RoomService::Handle(Client& client, const request::EnterMatch& request) {
    if (!client.Room) return;
    const std::optional<sim::SimRelayPlace> place = client.Room->EnterMatch(client.Actor, request);
    if (!place) return;
    std::lock_guard lock(matchesMutex);
    matches[client.Room->Number()] = client.Room->Match();
    players[client.Id] = {client.Room->Match(), *place};
}

}  // namespace vorlan
