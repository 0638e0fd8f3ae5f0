#pragma once

#include "base/Listeners.h"
#include "base/MayBeGone.h"
#include "net/EmbeddedService.h"
#include "services/rooms/RoomCallbacks.h"
#include "services/rooms/RoomMessages.h"
#include "sim/kernel/SimConnection.h"

#include <deque>

namespace vorlan {

enum class LineUse {
    Play,
    List,    // never enters rooms; a player may have one beside his other
    Return,  // opened by the game itself, so it doesn't end what he does at another device
};

// A player's connection to the room service: lobbies, the room he is in, and its match.
//
// Calls return at once. What comes of them is told to the callbacks in a later Update, in the service's order.
class RoomClient {
public:
    // Opens a line to the service of a region, of the nearest one for `none`. No line means that there is no way.
    using Connector = std::function<std::unique_ptr<GameConnection>(CloudRegionCode region)>;
    explicit RoomClient(Connector connector);

    // Who has been added first hears first.
    [[nodiscard]] Subscription Add(RoomCallbacks& callbacks);
    void Update(double now);  // once a frame, with the time in seconds

    bool Connected() const { return state >= State::Ready; }
    bool ConnectedAndReady() const { return state == State::Ready || state == State::InRoom; }
    bool MayEnterRoom() const { return state == State::Ready; }  // he is in none, and on his way to none
    bool IsIdle() const { return state == State::Disconnected; }
    bool IsReplaced() const { return isReplaced; }  // since he went on elsewhere, until he connects here again
    bool IsCutOff() const { return isCutOff; }      // there was no way to any service, until he connects again
    bool HasOtherContent() const { return refusal == OtherContent; }  // and found no room for that
    bool IsPutOut() const { return refusal == PutOutByHost; }         // of the room that he wanted to enter last
    bool InsideLobby() const { return lobby.has_value(); }
    bool InRoom() const { return room.has_value(); }
    bool IsMasterClient() const { return room && room->MasterActor == local.ActorNumber; }
    bool OfflineMode() const { return alone != nullptr; }
    CloudRegionCode CurrentRegion() const { return region; }   // or the one that he is on his way to
    int Ping() const { return ping; }                          // to the service and back, in milliseconds
    double ServerTime() const { return time + serverOffset; }  // the same for all clients of a region
    int PlayersOnline() const { return playersOnline; }        // in the region

    MayBeGone<const Room> CurrentRoom() const { return room ? &*room : nullptr; }
    const RoomMember& LocalPlayer() const;  // with his table, which he takes from room to room
    std::vector<const RoomMember*> OtherPlayers() const;
    const std::vector<RoomInfo>& RoomList() const { return roomList; }  // as it was last told
    bool KnowsRooms() const { return knowsRooms; }                      // that list is whole, since he looks at it

    // Only clients of one version meet.
    void Connect(CloudRegionCode region, std::string version, LineUse use = LineUse::Play);
    void Disconnect();
    // A service with one player, inside this client. Switched on it is connected at once and says so during the call.
    void SetOfflineMode(bool isOffline);

    // Of this client's simulation. Only those with the same play together.
    std::function<sim::SimIdentity()> Identity = sim::SimIdentity::Own;

    // These tell whether the request could be sent.
    bool JoinLobby(std::string lobby = DefaultLobby);
    void WatchRooms(bool isOn);  // of the default lobby, until he enters one; nobody does in a room
    bool GetCustomRoomList(std::string lobby, std::string filter);
    bool CreateRoom(std::string name, RoomOptions options, std::string lobby = DefaultLobby);
    bool JoinRoom(std::string name);
    bool MoveToRoom(std::string name);  // from another, in which he stays until this one takes him in
    bool JoinRandomRoom(RoomWish wish);
    bool LeaveRoom(bool becomeInactive = false);  // an inactive player's place is kept while the match runs

    // Own copies change at once; the callbacks hear of it when the service has told everybody. No value deletes a key.
    void SetRoomProperties(const PropertyTable& changed);
    void SetPlayerProperties(int actorNumber, const PropertyTable& changed);  // of others for the master only
    void SetLocalProperties(const PropertyTable& changed);                    // outside rooms too
    bool IsSettled(const std::string& key) const { return !ownWrites.contains({0, key}); }  // what he wrote of the room
    void SetNickName(std::string name) { local.NickName = std::move(name); }                // for the next room
    void SetOpen(bool open);
    bool IsClosed() const;  // for sure: whoever came in before that is known here
    void SetVisible(bool visible);
    bool SetMasterClient(int actorNumber);
    void CloseConnection(int actorNumber);  // puts somebody out of the local player's own room
    // `target` is a member, `request::Master` or `request::AllOthers`.
    void Rpc(std::string name, int target, std::vector<uint8_t> arguments);

    // The master offers a match, or among strangers the service does. All hear of it, and each enters it when he is ready.
    // Then the connection carries it.
    void OfferMatch(const MatchOffer& offer);
    const MatchOffer* OfferedMatch() const { return offer ? &*offer : nullptr; }
    void EnterMatch(std::string characterId = {});  // the fighter's, as the account has it
    sim::SimConnection& MatchConnection() { return matchConnection; }

private:
    enum class State { Disconnected, Connecting, Disconnecting, Ready, Joining, InRoom, Moving, Leaving };

    class MatchLine : public sim::SimConnection {
    public:
        explicit MatchLine(RoomClient& itsClient) : client(itsClient) {}
        void Send(std::vector<uint8_t> message) override;
        std::optional<std::vector<uint8_t>> Receive() override;
        std::deque<std::vector<uint8_t>> Messages;

    private:
        RoomClient& client;
    };

    template <class Method, class... Arguments>
    void Tell(Method method, const Arguments&... arguments);
    void Send(const RoomRequest& request);
    bool Ask(const RoomRequest& request, State next);
    request::Visitor Visitor() const;
    void Open(std::unique_ptr<GameConnection> line, const request::Greet& greeting);
    void ReceiveAll();
    void CheckLine();
    void EndConnection();
    void ForgetRoom();
    RoomMember* FindPlayer(int actorNumber);
    void Change(int actorNumber, const PropertyTable& changed);
    void EndOwnWrite(const std::pair<int, std::string>& key);

    void Handle(const notice::Welcome& welcome);
    void Handle(const notice::Pong& pong);
    void Handle(const notice::LobbyJoined& joined);
    void Handle(notice::RoomList& list);
    void Handle(notice::RoomEntered& entered);
    void Handle(const notice::Failed& failure);
    void Handle(const notice::RoomLeft& left);
    void Handle(const notice::PlayerEntered& entered);
    void Handle(const notice::PlayerLeft& left);
    void Handle(const notice::MasterChanged& changed);
    void Handle(const notice::PropertiesChanged& changed);
    void Handle(const notice::AccessChanged& changed);
    void Handle(const notice::ProcedureCalled& call);
    void Handle(const notice::MatchOffered& offered);
    void Handle(const notice::MatchEntered& entered);
    void Handle(const notice::MatchRefused& refused);
    void Handle(const notice::LineReplaced&) { isReplaced = true; }

    Connector connector;
    Listeners<const std::function<void(RoomCallbacks&)>&> callbacks;
    std::unique_ptr<GameConnection> connection;
    std::unique_ptr<EmbeddedService> alone;  // in offline mode
    State state = State::Disconnected;
    bool isReplaced = false, isCutOff = false;
    std::string refusal;  // why there was no way into a room, until there is one
    CloudRegionCode region = CloudRegionCode::none;
    double time = 0, serverOffset = 0, pingTime = 0;
    double shortestWay = 0;  // to the service and back, in seconds
    int ping = 0, playersOnline = 0;

    std::optional<std::string> lobby;
    std::vector<RoomInfo> roomList;
    bool watchesRooms = false, knowsRooms = false;
    std::optional<Room> room;
    RoomMember local;  // in a room his table is the one in the list of players
    PropertyTable writtenWhileJoining;
    std::map<std::pair<int, std::string>, int> ownWrites;  // of a key, on their way to the service and back
    int accessWrites = 0;                                  // the same of who may come in
    std::optional<MatchOffer> offer;
    MatchLine matchConnection{*this};
};

}  // namespace vorlan
