/*
 * Hosts the rooms of all connected clients: it takes their requests, changes rooms and tells the
 * results over each client's line. Ordered messages pass through Receive to a Handle under
 * `mutex`, which guards clients, realms and rooms; fast ones go straight to a match's relay under
 * that match's own mutex. `matchesMutex` guards the two tables that lead there, and is taken after
 * `mutex` where both are needed. Update steps the matches in shares, and share 0 also looks after
 * rooms, accounts and lists. A client must greet first, as that gives him the Realm the other
 * handlers use.
 */
#include "services/rooms/RoomService.h"

#include "base/Log.h"
#include "base/Outlive.h"
#include "services/VariantMessage.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/RoomLimits.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr double SecondsBetweenLooks = 0.25;  // after each room
constexpr double SecondsBetweenLists = 1;
constexpr double SecondsToArrive = 20;     // from a match in the next room
constexpr double SecondsAlone = 60;        // for who has kept others waiting
constexpr double SecondsToReadEnd = 1800;  // how a match ended that somebody had left
constexpr size_t MostLists = 3;            // lines of one player's that only list

}  // namespace

static bool IsSearch(const RoomRequest& request) {
    return std::holds_alternative<request::WatchRooms>(request) ||
           std::holds_alternative<request::ListRooms>(request) ||
           std::holds_alternative<request::JoinRandomRoom>(request);
}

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
    // His place is kept, as a lost line may be followed by a new one. This has to come before the
    // realm's count falls and ForgetRealms runs, since LeaveRoom may close the room in that realm.
    LeaveRoom(found->second, true);
    const Client client = std::move(clients.extract(found).mapped());
    if (client.Realm) --client.Realm->Clients;
    if (client.Realm && !client.OnlyLists) --client.Realm->PlayersOnline;
    ForgetRealms();
}

// Where nobody is and nobody may come back to.
void RoomService::ForgetRealms() {
    std::erase_if(realms, [](const auto& entry) {
        const Realm& realm = entry.second;
        return realm.Rooms.empty() && realm.Clients == 0 && realm.Exclusions.IsEmpty();
    });
}

bool RoomService::Receive(int id, const GameMessage& message, double now) {
    if (message.channel == Channel::Fast) return ReceiveMatch(id, message.bytes, now);
    // Decoded before the lock, so that a long message holds up nobody else.
    const std::optional<RoomRequest> request = ReadRequest(message.bytes);
    std::lock_guard lock(mutex);
    time = std::max(time, now);
    auto found = clients.find(id);
    if (found == clients.end()) return true;  // on its way when his newer line took the place of this one
    Client& client = found->second;
    client.HeardTime = time;
    // Has to come before the next check, which would answer false if ReadRequest gave none for
    // such a message.
    if (IsOfNewerKind<RoomRequest>(message.bytes)) return true;
    if (!request || !IsSound(*request)) return false;
    // Refuses two cases at once: a second greeting, and anything else before the first. From here
    // on client.Realm is set for every handler but Greet's.
    if (std::holds_alternative<request::Greet>(*request) == (client.Realm != nullptr)) return false;
    // The three kinds of search draw on one budget, so switching between them gains nothing.
    if (IsSearch(*request) && !client.Searches.Take(time)) return false;
    if (client.Room) client.Room->Hear(client.Actor);
    // The client may be gone after this, since a greeting that gives way can remove him, so
    // nothing below may use `client`.
    std::visit([&](const auto& it) { Handle(client, it); }, *request);
    return true;
}

bool RoomService::ReceiveMatch(int id, std::span<const uint8_t> message, double now) {
    std::shared_lock lock(matchesMutex);
    auto found = players.find(id);
    if (found == players.end()) return true;  // on its way when he left
    // The copy holds the match by a shared pointer, so it stays alive even if the room closes
    // meanwhile. Only the match's own mutex is held while the relay works.
    const Player player = found->second;
    lock.unlock();
    std::lock_guard matchLock(player.Match->Mutex);
    return player.Match->Relay.Receive(player.Place, message, now);
}

bool RoomService::Update(double now, Share share) {
    const bool isAnyOn = UpdateMatches(now, share);
    if (share.Index == 0) UpdateLobbies(now);
    return isAnyOn;
}

void RoomService::FinishMatches() {
    const std::lock_guard lock(mutex);
    for (auto& [region, realm] : realms)
        for (auto& [name, room] : realm.Rooms) room->FinishMatch();
    for (const auto& match : abandoned) match->Finish();
}

int RoomService::MostRooms() const {
    std::lock_guard lock(mutex);
    return mostRooms;
}

bool RoomService::UpdateMatches(double now, Share share) {
    std::shared_lock lock(matchesMutex);
    // Holding the table keeps its matches alive through the loop. One whose room closes meanwhile
    // may still get this last step.
    const std::shared_ptr<const Matches> all = matches;
    lock.unlock();
    for (const auto& [number, match] : *all) {
        // With a Count of 4, Index 1 steps rooms 1, 5 and 9, so two shares never meet in one
        // match.
        if (number % share.Count != share.Index) continue;
        Outlive("A match's step", [&] {
            std::lock_guard matchLock(match->Mutex);
            match->Relay.Update(now);
        });
    }
    return !all->empty();
}

// The table is replaced and never changed: all threads go through it, a thousand times a second.
void RoomService::SetMatch(int room, std::shared_ptr<RoomMatch> match) {
    // Read without `matchesMutex`: the callers hold `mutex`, so no other replacement comes between
    // this copy and the swap.
    auto changed = std::make_shared<Matches>(*matches);
    if (match) changed->insert_or_assign(room, std::move(match));
    else changed->erase(room);
    std::shared_ptr<const Matches> next = std::move(changed);
    // `next` is declared before this lock, so the old table is released only after the lock is.
    std::lock_guard lock(matchesMutex);
    matches.swap(next);
}

// Matches don't wait for somebody who is busy with the lobbies.
void RoomService::UpdateLobbies(double now) {
    const std::unique_lock lock(mutex, std::try_to_lock);
    if (!lock) return;
    time = std::max(time, now);
    HearAccounts();
    if (now < followedTime + SecondsBetweenLooks) return;
    followedTime = now;
    // Questions that failed are repeated here, behind the wait above, not on each update.
    for (const int id : std::exchange(toAskAgain, {}))
        if (const auto found = clients.find(id); found != clients.end()) AskAccount(found->second);
    FollowRooms(now);
    for (auto& [id, client] : clients) Answer(client);
    std::erase_if(abandoned, [now](const auto& match) {
        Outlive("A match's end", [&] { match->Update(now); });
        return match->IsSettled();
    });
    if (now >= toldTime + SecondsBetweenLists) TellChanges();
}

void RoomService::FollowRooms(double now) {
    std::vector<std::pair<const HostedRoom*, int>> toPutOut;
    const auto expected = FindExpected();
    for (auto& [name, realm] : realms) {
        for (auto& [roomName, room] : realm.Rooms) {
            const auto players = expected.find({&realm, roomName});
            Outlive("A room's step", [&] {
                room->Expect(players == expected.end() ? std::vector<ExpectedPlayer>() : players->second);
                const bool hadMatch = room->HasMatch();
                for (int actor : room->Follow(now)) toPutOut.emplace_back(room.get(), actor);
                if (hadMatch && !room->HasMatch()) realm.Exclusions.EndMatch(*room, room->MasterId());  // nobody came
                for (const std::string& fighter : room->TakeFighters()) NoteMatch(fighter);
            });
        }
        realm.Exclusions.ForgetOldNames(realm.Rooms, now);
    }
    // Done only after the loop: leaving can close a room and erase it from the map that the loop
    // goes through.
    for (const auto& [room, actor] : toPutOut) PutOut(*room, actor);
    CloseEmptyRooms(now);
    for (auto* times : {&late, &listening})
        std::erase_if(*times, [=](const auto& entry) { return entry.second < now; });
    std::erase_if(missedEnds, [=](const auto& entry) { return entry.second.Deadline < now; });
}

RoomService::ExpectedPlayers RoomService::FindExpected() const {
    ExpectedPlayers expected;
    for (const auto& [id, client] : clients) {
        if (!client.Realm) continue;
        // Who is in a room is expected where that room leads; who has left one, by the way he took
        // along, until the 20 seconds of SecondsToArrive are over.
        const auto way = client.Room ? client.Room->FindWayOn(client.Actor) : client.WayOn;
        if (!way || !way->Player || (!client.Room && time >= client.WayOnDeadline)) continue;
        expected[{client.Realm, way->Room}].push_back(*way->Player);
        // He may end up in either room, so one player can stand in two lists.
        if (client.Realm->Exclusions.MayLeadTo(way->SpareRoom, client.UserId))
            expected[{client.Realm, way->SpareRoom}].push_back(*way->Player);
    }
    for (auto& [room, players] : expected) std::ranges::sort(players, {}, &ExpectedPlayer::Place);
    return expected;
}

void RoomService::PutOut(const HostedRoom& room, int actor) {
    for (auto& [id, client] : clients) {
        if (client.Room != &room || client.Actor != actor) continue;
        if (room.IsOfStrangers()) Isolate(client);
        LeaveRoom(client, false);
        return Tell(client, notice::RoomLeft{});
    }
}

void RoomService::Isolate(const Client& client) {
    // Whoever is late is refused by strangers' rooms and random joins, and a room he makes stays
    // alone. The entry goes when FollowRooms finds its time past, 60 seconds from now. A player
    // without an id can't be remembered, so he is never late.
    if (!client.UserId.empty()) late[client.UserId] = time + SecondsAlone;
}

bool RoomService::IsLate(const Client& client) const { return late.contains(client.UserId); }

void RoomService::AskAccount(Client& client) {
    // One open question is enough: HearAccounts hands its answer to the room the client is in.
    if (!authorities.Accounts || client.Record.valid()) return;
    asked.insert(client.Id);
    // The task takes copies of what it needs, as the client may be gone before it runs.
    client.Record = clerk.Do([accounts = authorities.Accounts, id = client.UserId] { return accounts->RecordOf(id); });
}

void RoomService::NoteMatch(const std::string& fighter) {
    if (!authorities.Accounts) return;
    writer.Do([accounts = authorities.Accounts, fighter] {
        try {
            accounts->NoteMatch(fighter);
        } catch (const std::exception& error) { LogWarning("A match can't be noted: {0}", error.what()); }
    });
}

void RoomService::HearAccounts() {
    // Goes through a copy, as the loop takes ids out of `asked`. An id stays there until a later
    // pass finds its Record spent by get().
    for (const int id : std::set(asked)) {
        const auto found = clients.find(id);
        if (found == clients.end() || !found->second.Record.valid()) {
            asked.erase(id);
            continue;
        }
        Client& client = found->second;
        if (!HasAnswer(client.Record)) continue;
        try {
            accounts::MatchRecord record = client.Record.get();
            if (client.Room) client.Room->Learn(client.Actor, std::move(record));
        } catch (const std::exception& error) {
            LogWarning("An account can't be asked: {0}", error.what());
            // `Entry` is kept, so the player still gets into his match once a repeated question is
            // answered.
            toAskAgain.insert(id);
            continue;
        }
        if (const auto entry = std::exchange(client.Entry, {})) EnterMatch(client, *entry);
    }
}

void RoomService::Tell(const Client& client, const RoomNotice& notice) const {
    client.TheLine.Send({Channel::Ordered, ToMessage(notice)});
}

void RoomService::Fail(const Client& client, RoomFailure what, std::string reason) const {
    Tell(client, notice::Failed{what, std::move(reason)});
}

CloudRegionCode RoomService::RegionFor(CloudRegionCode wanted) const {
    // Without a list of regions any but `none` is granted, and `none` becomes eu; with a list, an
    // unlisted wish becomes its first entry.
    if (std::ranges::count(regions, wanted) > 0 || (regions.empty() && wanted != CloudRegionCode::none)) return wanted;
    return regions.empty() ? CloudRegionCode::eu : regions.front();
}

// A player's new connection takes the place of his old one, which he may have lost in a crash. A few of his devices may list.
void RoomService::Handle(Client& client, const request::Greet& greeting) {
    const CloudRegionCode region = RegionFor(greeting.Region);
    client.Realm = &realms[{region, greeting.Version}];
    client.OnlyLists = greeting.OnlyLists;
    // Counted before the old lines go: if one of them was the realm's last client, Forget could
    // otherwise erase the realm that `client` points to.
    ++client.Realm->Clients;
    if (!client.OnlyLists) ++client.Realm->PlayersOnline;
    std::vector<int> old;
    for (const auto& [id, other] : clients) {
        const bool isSame = id != client.Id && other.Realm && other.OnlyLists == client.OnlyLists;
        if (isSame && !client.UserId.empty() && other.UserId == client.UserId) old.push_back(id);
    }
    // Leaves in `old` only those to be replaced. With three older lists, 3 - min(3, 2) = 1
    // remains; with two or fewer, none does.
    if (client.OnlyLists) old.resize(old.size() - std::min(old.size(), MostLists - 1));  // the oldest come first
    constexpr double LongestPause = 3;                                                   // of a line that is alive
    const bool isElsewhere =
        std::ranges::any_of(old, [&](int id) { return time < clients.at(id).HeardTime + LongestPause; });
    // Removes the very client that is being handled, so `client` is dead after it.
    if (greeting.GivesWay && isElsewhere) return Replace(client.Id);
    for (int id : old) Replace(id);
    Tell(client, notice::Welcome{region, time});
}

void RoomService::Replace(int id) {
    Tell(clients.at(id), notice::LineReplaced{});
    // Copied, because Forget destroys the client and his line with him. The notice goes out first,
    // while the line is open.
    const std::function<void()> close = clients.at(id).TheLine.Close;
    Forget(id);
    close();
}

void RoomService::Handle(Client& client, const request::Ping& ping) {
    Tell(client, notice::Pong{ping.SentTime, time, client.Realm->PlayersOnline});
}

void RoomService::Handle(Client& client, const request::JoinLobby& request) {
    if (!client.Room) Tell(client, notice::LobbyJoined{request.Lobby});
}

// A room waits for those who are on their way to it, and keeps out whom their host has put out. So whoever names one that is
// there, or where others go, has to be one of them.
bool RoomService::MayLeadOn(const Client& client, const request::CreateRoom& request) {
    const auto* next = FindProperty<std::string>(request.Options.Properties, RoomKeys::NextRoomName);
    return !next || client.Realm->Exclusions.MayLeadTo(*next, client.UserId);
}

// Whoever has fought bots in their next room may be gone by now, and the others wait beside it. A rematch leads there itself.
bool RoomService::DoFriendsMeetBeside(const Client& client, const request::CreateRoom& next) {
    if (!client.WayOn || client.WayOn->Room != next.Name) return false;
    const auto spare = client.Realm->Rooms.find(client.WayOn->SpareRoom);
    // True only if the spare room would take him now; otherwise he could get into neither.
    return spare != client.Realm->Rooms.end() && spare->second->NextName() != next.Name &&
           spare->second->ReasonToRefuse(client.UserId, next.Visitor).empty();
}

void RoomService::Handle(Client& client, const request::CreateRoom& request) {
    if (client.Room || client.OnlyLists) return Fail(client, RoomFailure::Create, "The player is in a room already.");
    // Taken before the checks below, so attempts that fail use up the budget too.
    if (!openings.Take(client.UserId, time)) return Fail(client, RoomFailure::Create, "He opens too many rooms.");
    if (client.Realm->Rooms.contains(request.Name))
        return Fail(client, RoomFailure::Create, "There is a room of that name.");
    if (DoFriendsMeetBeside(client, request))
        return Fail(client, RoomFailure::Create, "His friends meet in another room.");
    // Built before the last checks, because they need the room itself; until it is in Rooms it is
    // simply dropped on return. Its number is then skipped.
    auto room = std::make_unique<HostedRoom>(request, ++lastRoom, authorities);
    if (room->IsOfStrangers() && !request.Visitor.Identity().Fits(authorities.Rules->Identity()))
        return Fail(client, RoomFailure::Create, OtherContent);
    if (HostedRoom* other = FindRoomInstead(client, *room, request.Visitor.Identity()))
        return Enter(client, *other, request.Visitor.Player, false);
    // He isn't refused for naming a way he has no right to: the room is made, but without it.
    if (!MayLeadOn(client, request)) room->HideWayOn();
    if (!client.Realm->Exclusions.Open(*room, client.UserId, time))
        return Fail(client, RoomFailure::Create, PutOutByHost);
    if (IsLate(client)) room->StayAlone();
    // Comes after the last refusal, as CloseRoom takes one off and only rooms in the table get
    // there.
    mostRooms = std::max(mostRooms, ++roomCount);
    // Has to come before FindExpected, or he could be expected in the room he is making.
    client.WayOn.reset();
    room->Expect(FindExpected()[{client.Realm, request.Name}]);  // so that he never sees their seats free
    HostedRoom& made = *(client.Realm->Rooms[request.Name] = std::move(room));
    for (const auto& [id, other] : clients)  // its host may have gone elsewhere before
        if (other.Room && other.UserId == made.Host()) LeaveOwnRooms(other, *other.Room);
    Enter(client, made, request.Visitor.Player, true);
}

// Whoever is in a friends' room leaves it once the other one takes him in. So two who go to each other at once meet in one.
void RoomService::Handle(Client& client, const request::JoinRoom& request) {
    const bool isBound =
        client.Room && (client.Room->IsOfStrangers() || client.Room->HasMatch() || client.Room->Name() == request.Name);
    if (isBound || client.OnlyLists) return Fail(client, RoomFailure::Join, "The player is in a room already.");
    auto found = client.Realm->Rooms.find(request.Name);
    if (found == client.Realm->Rooms.end()) return Fail(client, RoomFailure::Join, "There is no such room.");
    if (client.Realm->Exclusions.IsOut(*found->second, client.UserId))
        return Fail(client, RoomFailure::Join, PutOutByHost);
    const bool isLateStranger = found->second->IsOfStrangers() && IsLate(client);
    const std::string reason =
        isLateStranger ? "He kept others waiting." : found->second->ReasonToRefuse(client.UserId, request.Visitor);
    if (!reason.empty()) return Fail(client, RoomFailure::Join, reason);
    // Only after every refusal, so that who isn't let in stays where he is. His old room can't be
    // the one found, as isBound has ruled that out.
    if (client.Room) Handle(client, request::LeaveRoom{});
    Enter(client, *found->second, request.Visitor.Player, false);
}

void RoomService::Handle(Client& client, const request::JoinRandomRoom& request) {
    if (client.Room || client.OnlyLists)
        return Fail(client, RoomFailure::JoinRandom, "The player is in a room already.");
    if (IsLate(client)) return Fail(client, RoomFailure::JoinRandom, "He kept others waiting.");
    // Only a search with a filter counts here; a plain one costs no more than Receive has taken
    // already.
    if (!request.Wish.Filter.empty() && !MayAsk(client))
        return Fail(client, RoomFailure::JoinRandom, "He searches all the time.");
    if (HostedRoom* room = FindRoom(client, request.Wish, request.Visitor.Identity()))
        return Enter(client, *room, request.Visitor.Player, false);
    client.Missing = request.Wish;
    Fail(client, RoomFailure::JoinRandom, "There is no such room.");
}

// Of those who search in the same moment each hears that there is no room, and sets out to make one. The first one does, and the
// others meet in his. So nobody waits for somebody who may never make any.
HostedRoom* RoomService::FindRoomInstead(Client& client, const HostedRoom& own, const sim::SimIdentity& identity) {
    const std::optional<RoomWish> wish = std::exchange(client.Missing, {});
    // The wish is used up by one attempt. His own room must suit it too, so who makes something
    // other than he searched for isn't led into a room of the old kind.
    return wish && own.Suits(*wish, identity) ? FindRoom(client, *wish, identity) : nullptr;
}

HostedRoom* RoomService::FindRoom(const Client& client, const RoomWish& wish, const sim::SimIdentity& identity) {
    CountFilter(client, wish.Lobby, wish.Filter);
    HostedRoom* best = nullptr;
    for (const auto& [name, room] : client.Realm->Rooms) {
        if (!room->Suits(wish, identity)) continue;
        if (client.Realm->Exclusions.IsOut(*room, client.UserId)) continue;
        // Numbers grow with each new room, so the lowest is the oldest one. Under Fullest, of two
        // equally full ones the first found stays.
        const bool isBetter = !best || (wish.Order == RoomFillOrder::Fullest ? room->PlayerCount() > best->PlayerCount()
                                                                             : room->Number() < best->Number());
        if (isBetter) best = room.get();
    }
    return best;
}

// Whoever has lost his line and goes elsewhere doesn't come back to his friends, unless he gets to them from there.
void RoomService::LeaveOwnRooms(const Client& client, const HostedRoom& next) {
    const std::vector<std::string> ways = next.Ways();
    for (auto& [name, room] : client.Realm->Rooms) {
        const bool isHis = !client.UserId.empty() && room->Host() == client.UserId && !room->HasMatch();
        if (isHis && room.get() != &next && std::ranges::count(ways, name) == 0) room->PassOn();
    }
}

void RoomService::Enter(Client& client, HostedRoom& room, RoomMember player, bool isCreator) {
    LeaveOwnRooms(client, room);
    client.WatchesRooms = false;
    client.WayOn.reset();
    client.Missing.reset();
    client.Realm->Exclusions.Enter(room, client.UserId);
    // The lambdas below copy the line, so what the room sends doesn't depend on whether this
    // Client still exists.
    const RoomService::Line& line = client.TheLine;
    client.Actor = room.Enter(client.UserId, std::move(player),
        {[line](const RoomNotice& notice) { line.Send({Channel::Ordered, ToMessage(notice)}); },
            [line](std::vector<uint8_t> message) { line.Send({Channel::Fast, std::move(message)}); }},
        isCreator);
    client.Room = &room;  // not before, or after a fault he would still know it when it is gone
    Change(client);
    if (room.IsOfStrangers()) AskAccount(client);
}

void RoomService::LeaveRoom(Client& client, bool keepPlace) {
    if (!client.Room) return;
    Change(client);
    HostedRoom* room = std::exchange(client.Room, nullptr);
    // An entry that still waits for the account belongs to this room. Were it and the question
    // kept, a late answer could act on the next room he is in.
    client.Entry.reset();
    client.Record = {};
    {
        std::lock_guard lock(matchesMutex);
        players.erase(client.Id);
    }
    // The way on and whether he is awaited are asked while he is still a member, before Leave.
    client.WayOn = room->FindWayOn(client.Actor);
    client.WayOnDeadline = time + SecondsToArrive;
    if (room->IsAwaited(client.Actor)) Isolate(client);
    room->Leave(client.Actor, keepPlace);
    if (room->HasPlaceFor(client.UserId)) ForgetOtherPlaces(client.UserId, *room);
    // Has to be last: the room is destroyed here if nobody is in it and it isn't kept.
    if (room->PlayerCount() == 0 && !room->IsKept(time)) CloseRoom(*client.Realm, *room);
}

// He comes back to the match from which he has vanished last. Nobody keeps rooms open that he has gone through.
void RoomService::ForgetOtherPlaces(const std::string& userId, const HostedRoom& last) {
    // Goes through all regions and versions, not just the client's own. It closes nothing itself;
    // rooms that are no longer kept go with CloseEmptyRooms.
    for (auto& [name, realm] : realms)
        for (auto& [roomName, room] : realm.Rooms)
            if (room.get() != &last) room->ForgetPlaceOf(userId);
}

void RoomService::CloseRoom(RoomService::Realm& realm, HostedRoom& room) {
    if (room.IsOver())
        for (const std::string& id : room.Absent()) missedEnds[id] = {room.Listed(), time + SecondsToReadEnd};
    if (auto match = room.AbandonMatch()) abandoned.push_back(std::move(match));
    --roomCount;
    realm.Exclusions.Close(room, time);
    realm.Changed[room.Number()] = room.Name();
    SetMatch(room.Number(), nullptr);
    std::shared_ptr<RoomMatch> match = room.Match();
    // `room` is gone after this, so everything that needs it has to stand above.
    realm.Rooms.erase(room.Name());
    // The ticks of a long one lie in thousands of pieces. Nobody here waits until all are given back.
    if (match) clerk.Do([match = std::move(match)]() mutable { match.reset(); });
}

void RoomService::CloseEmptyRooms(double now) {
    // Collected first, as CloseRoom erases from the maps that these loops go through.
    std::vector<std::pair<RoomService::Realm*, HostedRoom*>> closing;
    for (auto& [name, realm] : realms)
        for (auto& [roomName, room] : realm.Rooms)
            if (room->PlayerCount() == 0 && !room->IsKept(now)) closing.emplace_back(&realm, room.get());
    for (const auto& [realm, room] : closing) CloseRoom(*realm, *room);
    ForgetRealms();
}

void RoomService::Handle(Client& client, const request::LeaveRoom& request) {
    if (!client.Room) return;
    LeaveRoom(client, request.BecomeInactive);
    Tell(client, notice::RoomLeft{});
}

// From the moment in which friends know the room of their rematch nobody else makes it.
void RoomService::Handle(Client& client, const request::SetProperties& request) {
    if (!client.Room) return;
    client.Room->SetProperties(client.Actor, request);
    const bool begins = request.ActorNumber == 0 && request.Changed.contains(RoomKeys::Start);
    if (begins) client.Realm->Exclusions.BeginMatch(*client.Room);
    // Only what a player says of himself counts, not what somebody writes into another's table.
    const bool tellsEnd = request.ActorNumber == client.Actor && request.Changed.contains(PlayerKeys::HasSeenEnd);
    if (tellsEnd && client.Room->HasMatch()) client.Realm->Exclusions.EndMatch(*client.Room, client.UserId);
    const bool leadsOn = request.ActorNumber == 0 && request.Changed.contains(RoomKeys::RematchRoomName);
    // Draws on the same budget as opening rooms; once that is spent the names just stay
    // unreserved.
    if (leadsOn && openings.Take(client.UserId, time)) client.Realm->Exclusions.ReserveNames(*client.Room, time);
    const bool invites = request.Changed.contains(PlayerKeys::Invited) && client.Room->IsHost(client.Actor);
    const bool isForgiving = invites && client.Realm->Exclusions.Forgive(*client.Room);
    if (request.ActorNumber == 0 || isForgiving) Change(client);
}

void RoomService::Handle(Client& client, const request::SetAccess& request) {
    if (!client.Room) return;
    client.Room->SetAccess(client.Actor, request);
    Change(client);
}

void RoomService::Handle(Client& client, const request::SetMaster& request) {
    if (client.Room) client.Room->SetMaster(client.Actor, request.ActorNumber);
}

// Who is behind can't get rid of his opponent.
void RoomService::Handle(Client& client, const request::CloseConnection& request) {
    const HostedRoom* room = client.Room;
    if (!room || !room->IsHost(client.Actor) || room->HasMatch()) return;
    const std::string userId = room->UserIdOf(request.ActorNumber);
    // Without an id there is nothing to keep him out by, so he is only put out for now.
    if (!userId.empty()) client.Realm->Exclusions.PutOut(*room, userId);
    PutOut(*room, request.ActorNumber);
}

void RoomService::Handle(Client& client, const request::CallProcedure& request) {
    const bool asksForFrame = request.Name == SnapshotChunk::AskCall;
    // Only this one call has a budget; beyond it the call is dropped without a word to the caller.
    if (client.Room && (!asksForFrame || questions.Take(client.UserId, time))) client.Room->Call(client.Actor, request);
}

void RoomService::Handle(Client& client, const request::OfferMatch& request) {
    if (!client.Room) return;
    client.Room->OfferMatch(client.Actor, request.Offer);
    Change(client);
}

void RoomService::Handle(Client& client, const request::EnterMatch& request) {
    if (!client.Room) return;
    if (client.Room->Knows(client.Actor)) return EnterMatch(client, request);
    // Waits for HearAccounts, which enters him once the room has learnt his record. A second
    // request before that replaces the first, and AskAccount doesn't ask twice.
    client.Entry = request;
    AskAccount(client);
}

// Who enters one match after the other doesn't hear much at once in each.
void RoomService::EnterMatch(Client& client, const request::EnterMatch& entry) {
    sim::SimRelayBudget told;
    // Beyond the budget of entries he still gets in, but what he may be told at once is already
    // spent.
    if (!matchEntries.Take(client.UserId, time)) told.Take(time, sim::SimRelayBudget::AtOnce);
    const std::optional<sim::SimRelayPlace> place = client.Room->EnterMatch(client.Actor, entry, told);
    if (!place) return;
    if (client.Room->IsFighter(client.Actor)) client.Realm->Exclusions.AddFighter(*client.Room, client.UserId);
    // SetMatch locks `matchesMutex` itself, so it has to be done before the lock below.
    SetMatch(client.Room->Number(), client.Room->Match());
    std::lock_guard lock(matchesMutex);
    players[client.Id] = {client.Room->Match(), *place};
}

}  // namespace vorlan
