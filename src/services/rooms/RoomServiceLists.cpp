// What players hear of the rooms that are there.

#include "services/rooms/RoomService.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr size_t MaxListBytes = 48 * 1024;  // in one message

// Of all lists that a player asks for. On a busy evening a single one is as long as all that he may hear at once.
constexpr double ListBytesPerSecond = 200 * 1024, SecondsOfListsAtOnce = 15;
constexpr size_t CostOfFilter = 4;  // to read a letter of it for a room takes as long as to tell so many

}  // namespace

void RoomService::Handle(Client& client, const request::WatchRooms& request) {
    client.WatchesRooms = request.IsOn && !client.Room;
    client.KnowsRooms = false;
    TellRooms(client);
}

void RoomService::Handle(Client& client, const request::ListRooms& request) {
    client.Question = request;
    Answer(client);
}

// In the default lobby also a room whose match is over, to whoever had a place in it.
void RoomService::Answer(Client& client) {
    if (!client.Question || !MayAsk(client)) return;
    const request::ListRooms request = *std::exchange(client.Question, {});
    std::vector<RoomInfo> rooms;
    for (const auto& [name, room] : client.Realm->Rooms)
        if (room->IsListed(request.Lobby, request.Filter) ||
            (request.Lobby == DefaultLobby && room->HasPlaceFor(client.UserId)))
            rooms.push_back(room->Listed());
    CountFilter(client, request.Lobby, request.Filter);
    const auto missed = missedEnds.find(client.UserId);
    if (request.Lobby == DefaultLobby && missed != missedEnds.end()) rooms.push_back(missed->second.Room);
    TellList(client, std::move(rooms), true);
}

// Whoever has a place in a room finds it, even if it is hidden from others, until its match is over.
bool RoomService::IsListed(const Client& client, const HostedRoom& room) {
    if (client.Realm->Exclusions.IsOut(room, client.UserId)) return false;
    return room.IsListed(DefaultLobby, {}) || (room.HasPlaceFor(client.UserId) && !room.IsOverForAll());
}

// Who has asked for more than a slow line takes in waits, and gets one list then, however often he asks. Meanwhile he finds no
// room by a filter.
bool RoomService::MayAsk(const Client& client) const {
    const auto until = listening.find(client.UserId);
    return until == listening.end() || until->second <= time + SecondsOfListsAtOnce;
}

void RoomService::TellList(const Client& client, std::vector<RoomInfo> rooms, bool isWhole) {
    notice::RoomList list{.Rooms = {}, .IsWhole = isWhole};
    size_t bytes = 0, allBytes = 0;
    for (RoomInfo& room : rooms) {
        const size_t more = room.Name.size() + BytesOf(room.Properties);
        if (bytes + more > MaxListBytes && !list.Rooms.empty()) {
            list.HasMore = true;
            Tell(client, std::exchange(list, {}));
            bytes = 0;
        }
        bytes += more;
        allBytes += more;
        list.Rooms.push_back(std::move(room));
    }
    Tell(client, list);
    Count(client, allBytes);
}

void RoomService::Count(const Client& client, size_t listBytes) {
    double& until = listening[client.UserId];
    until = std::max(until, time) + double(listBytes) / ListBytesPerSecond;
}

// It is read for each of these rooms.
void RoomService::CountFilter(const Client& client, const std::string& lobby, const std::string& filter) {
    if (filter.empty()) return;
    const auto rooms =
        std::ranges::count_if(client.Realm->Rooms, [&](const auto& entry) { return entry.second->IsOpenIn(lobby); });
    Count(client, size_t(rooms) * filter.size() * CostOfFilter);
}

void RoomService::Change(const Client& client) { client.Realm->Changed[client.Room->Number()] = client.Room->Name(); }

// Rooms that change all the time are told less often.
void RoomService::TellChanges() {
    toldTime = time;
    std::map<const Realm*, std::map<int, std::string>> told;
    for (auto& [name, realm] : realms)
        std::erase_if(realm.Changed, [&](const auto& room) {
            return tellings.Take(std::to_string(room.first), time) && told[&realm].insert(room).second;
        });
    for (auto& [id, client] : clients) {
        if (!client.WatchesRooms) continue;
        client.Changed.merge(std::map(told[client.Realm]));
        TellRooms(client);
    }
}

// All of them at first, then only what changes.
void RoomService::TellRooms(Client& client) {
    if (!client.WatchesRooms || !MayAsk(client)) return;
    if (client.KnowsRooms) return TellChanges(client);
    client.KnowsRooms = true;
    client.Listed.clear();
    client.Changed.clear();
    std::vector<RoomInfo> rooms;
    for (const auto& [name, room] : client.Realm->Rooms) {
        if (!IsListed(client, *room)) continue;
        client.Listed.insert(room->Number());
        rooms.push_back(room->Listed());
    }
    TellList(client, std::move(rooms), true);
}

void RoomService::TellChanges(Client& client) {
    std::vector<RoomInfo> rooms;
    for (const auto& [number, name] : std::exchange(client.Changed, {})) {
        const auto found = client.Realm->Rooms.find(name);
        const bool isThere = found != client.Realm->Rooms.end() && found->second->Number() == number;
        if (isThere && IsListed(client, *found->second)) {
            client.Listed.insert(number);
            rooms.push_back(found->second->Listed());
        } else if (client.Listed.erase(number) > 0) {
            rooms.push_back({.Name = name});
        }
    }
    if (!rooms.empty()) TellList(client, std::move(rooms), false);
}

}  // namespace vorlan
