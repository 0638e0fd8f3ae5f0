/*
 * Keeps a player's copy of what the room service says and turns his calls into requests. Update
 * first takes in what the line has brought, with notices changing the fields before the listeners
 * hear of them, then looks whether the line is lost. Calls that take him elsewhere move `state` on
 * as they send, so another one is refused until an answer moves it again. What he writes shows in
 * the copies at once, while `ownWrites` and `accessWrites` count the echoes still to come, so that
 * an old one doesn't undo it. Offline mode runs the same path against a service inside this
 * object.
 */
#include "services/rooms/RoomClient.h"

#include "services/rooms/RoomKeys.h"
#include "services/rooms/RoomService.h"

#include <algorithm>

namespace vorlan {

constexpr double SecondsBetweenPings = 1;
constexpr double LongestPing = 60;  // in seconds

RoomClient::RoomClient(Connector itsConnector) : connector(std::move(itsConnector)) {}

Subscription RoomClient::Add(RoomCallbacks& listener) {
    return callbacks.Add([&listener](const auto& tell) { tell(listener); });
}

template <class Method, class... Arguments>
void RoomClient::Tell(Method method, const Arguments&... arguments) {
    callbacks.Call([&](RoomCallbacks& listener) { (listener.*method)(arguments...); });
}

void RoomClient::Update(double now) {
    time = now;
    if (alone) alone->Update(now);
    // Stands before ReceiveAll, so what came after he gave up is dropped with the line and not
    // told.
    if (state == State::Disconnecting) return EndConnection();
    ReceiveAll();
    CheckLine();
    // `pingTime` is the time of the last ping: after one at 100 the next goes out in the first
    // frame at 101 or later.
    if (!Connected() || now < pingTime + SecondsBetweenPings) return;
    pingTime = now;
    Send(request::Ping{now});
}

void RoomClient::ReceiveAll() {
    // A listener may disconnect while he hears of a message, so this is asked again before each
    // one.
    while (connection && state != State::Disconnecting) {
        std::optional<GameMessage> message = connection->Receive();
        if (!message) return;
        // Messages of the match aren't told to listeners; they wait here until the match fetches
        // them through MatchLine.
        if (message->channel == Channel::Fast) matchConnection.Messages.push_back(std::move(message->bytes));
        else if (std::optional<RoomNotice> notice = ReadNotice(message->bytes))
            std::visit([this](auto& it) { Handle(it); }, *notice);
        else LogWarning("The room service sent something unknown.");
    }
}

// Runs after ReceiveAll, so what arrived before the break has been told first. A line that breaks
// before the welcome counts as a failed attempt, and OnDisconnectedFromPhoton isn't told for it.
void RoomClient::CheckLine() {
    if (!connection || connection->CurrentState() != GameConnection::State::Lost) return;
    if (state == State::Connecting) {
        isCutOff = connection->IsCutOff();
        connection.reset();
        state = State::Disconnected;
        region = CloudRegionCode::none;
        return Tell(&RoomCallbacks::OnFailedToConnectToPhoton);
    }
    Tell(&RoomCallbacks::OnConnectionFail);
    EndConnection();
}

void RoomClient::Connect(CloudRegionCode toRegion, std::string version, LineUse use) {
    if (!IsIdle()) return;
    state = State::Connecting;
    region = toRegion;
    isReplaced = isCutOff = false;
    Open(connector(toRegion), {toRegion, std::move(version), use == LineUse::List, use == LineUse::Return});
}

void RoomClient::Open(std::unique_ptr<GameConnection> line, const request::Greet& greeting) {
    connection = std::move(line);
    Send(greeting);
}

// Only marks the wish, since a listener may call this while ReceiveAll is using the line. The next
// Update closes it.
void RoomClient::Disconnect() {
    if (!IsIdle()) state = State::Disconnecting;
}

void RoomClient::EndConnection() {
    connection.reset();
    alone.reset();
    state = State::Disconnected;
    region = CloudRegionCode::none;
    lobby.reset();
    roomList.clear();
    watchesRooms = knowsRooms = false;
    refusal.clear();
    playersOnline = 0;
    // Otherwise a value from a join that never ended would be written into the first room of the
    // next connection.
    writtenWhileJoining.clear();
    if (room) {
        ForgetRoom();
        Tell(&RoomCallbacks::OnLeftRoom);
    }
    Tell(&RoomCallbacks::OnDisconnectedFromPhoton);
}

void RoomClient::SetOfflineMode(bool isOffline) {
    if (isOffline == OfflineMode()) return;
    if (!isOffline) return Disconnect();
    alone = std::make_unique<EmbeddedService>(std::make_unique<RoomService>());
    alone->Update(time);
    state = State::Connecting;
    Open(alone->Connect({}), {});
    // Takes in the welcome now, so that he is ready before this call returns.
    ReceiveAll();
}

void RoomClient::Send(const RoomRequest& request) {
    if (connection) connection->Send({Channel::Ordered, ToMessage(request)});
}

// Asks for the identity each time, so a change of it counts from the next attempt to enter a room.
request::Visitor RoomClient::Visitor() const {
    const sim::SimIdentity own = Identity();
    return {local, own.Content, own.Sources};
}

// Goes on only from Ready and leaves that at once if `next` is another state: after CreateRoom a
// JoinRoom in the same frame returns false.
bool RoomClient::Ask(const RoomRequest& request, State next) {
    if (state != State::Ready) return false;
    Send(request);
    state = next;
    return true;
}

bool RoomClient::JoinLobby(std::string name) { return Ask(request::JoinLobby{std::move(name)}, State::Ready); }

// Entering a room ends the watching, so it has to be switched on again afterwards.
void RoomClient::WatchRooms(bool isOn) {
    if (!Connected() || InRoom() || isOn == watchesRooms) return;
    watchesRooms = isOn;
    knowsRooms = false;
    Send(request::WatchRooms{isOn});
}

bool RoomClient::GetCustomRoomList(std::string name, std::string filter) {
    return Ask(request::ListRooms{std::move(name), std::move(filter)}, State::Ready);
}

bool RoomClient::CreateRoom(std::string name, RoomOptions options, std::string inLobby) {
    return Ask(request::CreateRoom{std::move(name), std::move(options), std::move(inLobby), Visitor()}, State::Joining);
}

bool RoomClient::JoinRoom(std::string name) {
    return Ask(request::JoinRoom{std::move(name), Visitor()}, State::Joining);
}

// Whoever has come to watch here hasn't come there for that.
bool RoomClient::MoveToRoom(std::string name) {
    if (state != State::InRoom) return false;
    request::Visitor visitor = Visitor();
    visitor.Player.Properties.erase(PlayerKeys::Spectator);
    Send(request::JoinRoom{std::move(name), std::move(visitor)});
    // The old room stays until RoomLeft comes, so he can still write in it and hear its members.
    state = State::Moving;
    return true;
}

bool RoomClient::JoinRandomRoom(RoomWish wish) {
    return Ask(request::JoinRandomRoom{std::move(wish), Visitor()}, State::Joining);
}

bool RoomClient::LeaveRoom(bool becomeInactive) {
    if (state != State::InRoom) return false;
    Send(request::LeaveRoom{becomeInactive});
    state = State::Leaving;
    return true;
}

// In a room changes go to his entry in the list, and `local` may keep an older table until
// ForgetRoom. The reference lasts only as long as that list stays as it is.
const RoomMember& RoomClient::LocalPlayer() const {
    const RoomMember* player = room ? room->FindPlayer(local.ActorNumber) : nullptr;
    return player ? *player : local;
}

std::vector<const RoomMember*> RoomClient::OtherPlayers() const {
    std::vector<const RoomMember*> others;
    if (!room) return others;
    for (const RoomMember& player : room->Players)
        if (player.ActorNumber != local.ActorNumber) others.push_back(&player);
    return others;
}

RoomMember* RoomClient::FindPlayer(int actorNumber) {
    return room ? const_cast<RoomMember*>(room->FindPlayer(actorNumber)) : nullptr;
}

// Number 0 means the room itself. Each key is counted before the request goes, so the echo finds
// its count.
void RoomClient::Change(int actorNumber, const PropertyTable& changed) {
    RoomMember* player = FindPlayer(actorNumber);
    if (!room || (actorNumber != 0 && !player)) return;
    ChangeProperties(player ? player->Properties : room->Properties, changed);
    for (const auto& [key, value] : changed) ++ownWrites[{actorNumber, key}];
    Send(request::SetProperties{actorNumber, changed});
}

void RoomClient::SetRoomProperties(const PropertyTable& changed) { Change(0, changed); }

void RoomClient::SetPlayerProperties(int actorNumber, const PropertyTable& changed) {
    if (actorNumber == local.ActorNumber) SetLocalProperties(changed);
    else Change(actorNumber, changed);
}

void RoomClient::SetLocalProperties(const PropertyTable& changed) {
    if (room) return Change(local.ActorNumber, changed);
    ChangeProperties(local.Properties, changed);
    // The request to join has already taken his table along, so what he writes now is kept and
    // sent when he is in.
    if (state != State::Joining) return;
    for (const auto& [key, value] : changed) writtenWhileJoining[key] = value;
}

void RoomClient::SetOpen(bool open) {
    if (!room) return;
    room->Open = open;
    ++accessWrites;
    Send(request::SetAccess{room->Open, room->Visible});
}

// With a closing still on its way somebody may yet come in, so SetOpen(false) makes this true only
// when `accessWrites` is back at 0.
bool RoomClient::IsClosed() const { return room && !room->Open && accessWrites == 0; }

void RoomClient::SetVisible(bool visible) {
    if (!room) return;
    room->Visible = visible;
    ++accessWrites;
    Send(request::SetAccess{room->Open, room->Visible});
}

bool RoomClient::SetMasterClient(int actorNumber) {
    if (!IsMasterClient() || !FindPlayer(actorNumber)) return false;
    Send(request::SetMaster{actorNumber});
    return true;
}

void RoomClient::CloseConnection(int actorNumber) {
    if (room) Send(request::CloseConnection{actorNumber});
}

void RoomClient::Rpc(std::string name, int target, std::vector<uint8_t> arguments) {
    if (room) Send(request::CallProcedure{target, std::move(name), std::move(arguments)});
}

void RoomClient::OfferMatch(const MatchOffer& newOffer) {
    if (IsMasterClient()) Send(request::OfferMatch{newOffer});
}

void RoomClient::EnterMatch(std::string characterId) {
    // What is left of an earlier match must not be read as part of this one.
    matchConnection.Messages.clear();
    if (room) Send(request::EnterMatch{std::move(characterId)});
}

void RoomClient::MatchLine::Send(std::vector<uint8_t> message) {
    if (client.connection && client.room) client.connection->Send({Channel::Fast, std::move(message)});
}

std::optional<std::vector<uint8_t>> RoomClient::MatchLine::Receive() {
    if (Messages.empty()) return std::nullopt;
    std::vector<uint8_t> message = std::move(Messages.front());
    Messages.pop_front();
    return message;
}

// His table has to be copied while the room and his number are still there, as LocalPlayer needs
// both to find it.
void RoomClient::ForgetRoom() {
    local.Properties = LocalPlayer().Properties;
    local.ActorNumber = 0;
    room.reset();
    offer.reset();
    ownWrites.clear();
    accessWrites = 0;
    matchConnection.Messages.clear();
}

void RoomClient::Handle(const notice::Welcome& welcome) {
    state = State::Ready;
    region = welcome.Region;
    serverOffset = welcome.ServerTime - time;
    shortestWay = LongestPing;
    if (!OfflineMode()) Tell(&RoomCallbacks::OnConnectedToPhoton);
    Tell(&RoomCallbacks::OnConnectedToMaster);
}

// The fastest answer says best what time it is at the service.
void RoomClient::Handle(const notice::Pong& pong) {
    // A ping sent at 100 and answered at 100.25 with the service's time 500 has a way of 0.25.
    // Half of that is added, so the offset is 500.125 - 100.25 = 399.875 and the ping 250. A
    // slower answer later changes the ping but not the offset.
    const double way = time - pong.SentTime;
    if (!(way >= 0 && way <= LongestPing)) return;  // also what is no number
    if (way <= shortestWay) {
        shortestWay = way;
        serverOffset = pong.ServerTime + way / 2 - time;
    }
    ping = int(way * 1000);
    playersOnline = pong.PlayersOnline;
}

void RoomClient::Handle(const notice::LobbyJoined& joined) {
    lobby = joined.Lobby;
    Tell(&RoomCallbacks::OnJoinedLobby);
}

void RoomClient::Handle(notice::RoomList& list) {
    if (list.IsWhole) roomList.clear();
    for (RoomInfo& listed : list.Rooms) {
        // Takes out the older entry first, so a name stands in the list once; a count of 0 says
        // that the room is no longer listed.
        std::erase_if(roomList, [&](const RoomInfo& known) { return known.Name == listed.Name; });
        if (listed.PlayerCount > 0) roomList.push_back(std::move(listed));
    }
    // A long list comes in parts, and listeners hear of it once, with the last.
    if (list.HasMore) return;
    knowsRooms = watchesRooms;
    Tell(&RoomCallbacks::OnReceivedRoomListUpdate);
}

void RoomClient::Handle(notice::RoomEntered& entered) {
    room = std::move(entered.Room);
    local.ActorNumber = entered.ActorNumber;
    state = State::InRoom;
    watchesRooms = knowsRooms = false;
    refusal.clear();
    // Comes after the room and his number are set, since these writes go to the service through
    // Change.
    if (!writtenWhileJoining.empty()) SetLocalProperties(std::exchange(writtenWhileJoining, {}));
    if (std::exchange(lobby, {})) Tell(&RoomCallbacks::OnLeftLobby);
    if (entered.IsCreated) Tell(&RoomCallbacks::OnCreatedRoom);
    Tell(&RoomCallbacks::OnJoinedRoom);
}

void RoomClient::Handle(const notice::Failed& failure) {
    if (state == State::Joining) state = State::Ready;
    // The old room may already be left when the new one refuses him; then he is in none.
    if (state == State::Moving) state = room ? State::InRoom : State::Ready;
    writtenWhileJoining.clear();
    refusal = failure.Reason;
    switch (failure.What) {
        case RoomFailure::Create:
            return Tell(&RoomCallbacks::OnPhotonCreateRoomFailed, failure.Reason);
        case RoomFailure::Join:
            return Tell(&RoomCallbacks::OnPhotonJoinRoomFailed, failure.Reason);
        case RoomFailure::JoinRandom:
            return Tell(&RoomCallbacks::OnPhotonRandomJoinFailed, failure.Reason);
    }
}

void RoomClient::Handle(const notice::RoomLeft&) {
    if (!room) return;
    ForgetRoom();
    // On a move the answer of the new room is still to come, so he must not ask for another.
    if (state != State::Moving) state = State::Ready;
    Tell(&RoomCallbacks::OnLeftRoom);
    Tell(&RoomCallbacks::OnConnectedToMaster);
}

void RoomClient::Handle(const notice::PlayerEntered& entered) {
    if (!room) return;
    room->Players.push_back(entered.Player);
    room->PlayerCount = int32_t(room->Players.size());
    Tell(&RoomCallbacks::OnPhotonPlayerConnected, entered.Player);
}

void RoomClient::Handle(const notice::PlayerLeft& left) {
    RoomMember* player = FindPlayer(left.ActorNumber);
    if (!player) return;
    const RoomMember leaver = std::move(*player);
    std::erase_if(room->Players, [&](const RoomMember& other) { return other.ActorNumber == left.ActorNumber; });
    room->PlayerCount = int32_t(room->Players.size());
    // The service answers none of those that came after he had left.
    std::erase_if(ownWrites, [&](const auto& write) { return write.first.first == left.ActorNumber; });
    const bool hasNewMaster = room->MasterActor != left.MasterActor;
    room->MasterActor = left.MasterActor;
    Tell(&RoomCallbacks::OnPhotonPlayerDisconnected, leaver);
    if (hasNewMaster) Handle(notice::MasterChanged{left.MasterActor});
}

void RoomClient::Handle(const notice::MasterChanged& changed) {
    const RoomMember* master = FindPlayer(changed.ActorNumber);
    if (!master) return;
    room->MasterActor = changed.ActorNumber;
    Tell(&RoomCallbacks::OnMasterClientSwitched, RoomMember(*master));
}

// The service gives back every write, this client's too. One that has been overtaken by a newer write of this client's
// is told, but changes nothing here.
void RoomClient::Handle(const notice::PropertiesChanged& changed) {
    RoomMember* player = FindPlayer(changed.ActorNumber);
    if (!room || (changed.ActorNumber != 0 && !player)) return;
    PropertyTable& table = player ? player->Properties : room->Properties;
    for (const auto& [key, value] : changed.Changed) {
        if (changed.Writer == local.ActorNumber) EndOwnWrite({changed.ActorNumber, key});
        // An own write counts for more than what others wrote before it reached the service, as
        // its echo comes last. Write `kick` and then `again` to one key and the count is 2: the
        // first echo lowers it to 1 and is skipped, the second to 0 and sets `again`.
        if (!ownWrites.contains({changed.ActorNumber, key})) ChangeProperties(table, {{key, value}});
    }
    if (player) Tell(&RoomCallbacks::OnPhotonPlayerPropertiesChanged, RoomMember(*player), changed.Changed);
    else Tell(&RoomCallbacks::OnPhotonCustomRoomPropertiesChanged, changed.Changed);
}

void RoomClient::EndOwnWrite(const std::pair<int, std::string>& key) {
    auto own = ownWrites.find(key);
    // Takes the entry away at 0, since the others only ask whether there is one.
    if (own != ownWrites.end() && --own->second == 0) ownWrites.erase(own);
}

void RoomClient::Handle(const notice::AccessChanged& changed) {
    accessWrites = std::max(accessWrites - 1, 0);
    if (!room || accessWrites > 0) return;
    room->Open = changed.Open;
    room->Visible = changed.Visible;
}

void RoomClient::Handle(const notice::ProcedureCalled& call) {
    const RoomMember* caller = FindPlayer(call.Caller);
    // The span points into the notice, so a listener who needs the bytes later has to copy them.
    if (caller) Tell(&RoomCallbacks::OnRpc, RoomMember(*caller), call.Name, std::span<const uint8_t>(call.Arguments));
}

void RoomClient::Handle(const notice::MatchOffered& offered) {
    offer = offered.Offer;
    Tell(&RoomCallbacks::OnMatchOffered, offered.Offer);
}

void RoomClient::Handle(const notice::MatchEntered& entered) { Tell(&RoomCallbacks::OnMatchEntered, entered.Place); }

void RoomClient::Handle(const notice::MatchRefused& refused) {
    offer.reset();
    Tell(&RoomCallbacks::OnMatchRefused, refused.Reason);
}

}  // namespace vorlan
