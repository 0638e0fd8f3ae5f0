#pragma once

#include "services/rooms/MatchOffer.h"
#include "services/rooms/Room.h"
#include "sim/kernel/SimIdentity.h"

#include <optional>
#include <span>

// What a client and the room service tell each other on the ordered channel. The fast one belongs to the match.
namespace vorlan {

namespace request {

// The first of every connection.
struct Greet {
    CloudRegionCode Region = CloudRegionCode::none;
    std::string Version;     // only clients of one version meet
    bool OnlyLists = false;  // a second connection of a player's, which never enters a room
    bool GivesWay = false;   // to another device that he plays at
};
VORLAN_DESCRIBE(Greet, (), (Region, Version, OnlyLists, GivesWay))

struct Ping {
    double SentTime = 0;  // by the client's clock
};
VORLAN_DESCRIBE(Ping, (), (SentTime))

struct JoinLobby {
    std::string Lobby;
};
VORLAN_DESCRIBE(JoinLobby, (), (Lobby))

// Tells all rooms of the default lobby, and then their changes, as long as somebody looks at them.
struct WatchRooms {
    bool IsOn = false;
};
VORLAN_DESCRIBE(WatchRooms, (), (IsOn))

struct ListRooms {
    std::string Lobby;
    std::string Filter;
};
VORLAN_DESCRIBE(ListRooms, (), (Lobby, Filter))

// Who wants to enter a room.
struct Visitor {
    RoomMember Player;
    uint64_t ContentHash = 0;
    sim::Newer<std::string> HashOfSources;

    sim::SimIdentity Identity() const { return {ContentHash, HashOfSources}; }  // all in a room need the same
};
VORLAN_DESCRIBE(Visitor, (), (Player, ContentHash, HashOfSources))

struct CreateRoom {
    std::string Name;
    RoomOptions Options;
    std::string Lobby;
    request::Visitor Visitor;
};
VORLAN_DESCRIBE(CreateRoom, (), (Name, Options, Lobby, Visitor))

struct JoinRoom {
    std::string Name;
    request::Visitor Visitor;
};
VORLAN_DESCRIBE(JoinRoom, (), (Name, Visitor))

struct JoinRandomRoom {
    RoomWish Wish;
    request::Visitor Visitor;
};
VORLAN_DESCRIBE(JoinRandomRoom, (), (Wish, Visitor))

struct LeaveRoom {
    bool BecomeInactive = false;  // his place is kept
};
VORLAN_DESCRIBE(LeaveRoom, (), (BecomeInactive))

struct SetProperties {
    int32_t ActorNumber = 0;  // 0 for the room's own
    PropertyTable Changed;
};
VORLAN_DESCRIBE(SetProperties, (), (ActorNumber, Changed))

struct SetAccess {
    bool Open = true;
    bool Visible = true;
};
VORLAN_DESCRIBE(SetAccess, (), (Open, Visible))

struct SetMaster {
    int32_t ActorNumber = 0;
};
VORLAN_DESCRIBE(SetMaster, (), (ActorNumber))

struct CloseConnection {
    int32_t ActorNumber = 0;
};
VORLAN_DESCRIBE(CloseConnection, (), (ActorNumber))

inline constexpr int32_t AllOthers = 0, Master = -1;  // beside the actor numbers of members

struct CallProcedure {
    int32_t ActorNumber = AllOthers;
    std::string Name;
    std::vector<uint8_t> Arguments;
};
VORLAN_DESCRIBE(CallProcedure, (), (ActorNumber, Name, Arguments))

struct OfferMatch {
    MatchOffer Offer;
};
VORLAN_DESCRIBE(OfferMatch, (), (Offer))

struct EnterMatch {
    std::string CharacterId;  // of the fighter, as the player's account has it
};
VORLAN_DESCRIBE(EnterMatch, (), (CharacterId))

}  // namespace request

using RoomRequest = std::variant<request::Greet, request::Ping, request::JoinLobby, request::ListRooms,
    request::CreateRoom, request::JoinRoom, request::JoinRandomRoom, request::LeaveRoom, request::SetProperties,
    request::SetAccess, request::SetMaster, request::CloseConnection, request::CallProcedure, request::OfferMatch,
    request::EnterMatch, request::WatchRooms>;

// Reasons that trying again doesn't change.
inline constexpr const char* OtherContent = "This game has other content.";
inline constexpr const char* PutOutByHost = "The host has put him out.";

enum class RoomFailure { Create, Join, JoinRandom };
VORLAN_DESCRIBE_ENUM(RoomFailure, Create, Join, JoinRandom)

namespace notice {

struct Welcome {
    CloudRegionCode Region = CloudRegionCode::none;
    double ServerTime = 0;
};
VORLAN_DESCRIBE(Welcome, (), (Region, ServerTime))

struct Pong {
    double SentTime = 0;  // as the client sent it
    double ServerTime = 0;
    int32_t PlayersOnline = 0;  // in the region
};
VORLAN_DESCRIBE(Pong, (), (SentTime, ServerTime, PlayersOnline))

struct LobbyJoined {
    std::string Lobby;
};
VORLAN_DESCRIBE(LobbyJoined, (), (Lobby))

struct RoomList {
    std::vector<RoomInfo> Rooms;  // new or changed; one without players is gone
    bool IsWhole = false;         // all that was listed before is gone
    bool HasMore = false;         // the rest is too long for this message and follows
};
VORLAN_DESCRIBE(RoomList, (), (Rooms, IsWhole, HasMore))

struct RoomEntered {
    vorlan::Room Room;
    int32_t ActorNumber = 0;
    bool IsCreated = false;  // by this client, just now
};
VORLAN_DESCRIBE(RoomEntered, (), (Room, ActorNumber, IsCreated))

struct Failed {
    RoomFailure What = RoomFailure::Join;
    std::string Reason;
};
VORLAN_DESCRIBE(Failed, (), (What, Reason))

struct RoomLeft {};
VORLAN_DESCRIBE(RoomLeft, (), ())

struct PlayerEntered {
    RoomMember Player;
};
VORLAN_DESCRIBE(PlayerEntered, (), (Player))

struct PlayerLeft {
    int32_t ActorNumber = 0;
    int32_t MasterActor = 0;  // from now on
};
VORLAN_DESCRIBE(PlayerLeft, (), (ActorNumber, MasterActor))

struct MasterChanged {
    int32_t ActorNumber = 0;
};
VORLAN_DESCRIBE(MasterChanged, (), (ActorNumber))

struct PropertiesChanged {
    int32_t ActorNumber = 0;  // 0 for the room's own
    int32_t Writer = 0;
    PropertyTable Changed;
};
VORLAN_DESCRIBE(PropertiesChanged, (), (ActorNumber, Writer, Changed))

struct AccessChanged {
    bool Open = true;
    bool Visible = true;
};
VORLAN_DESCRIBE(AccessChanged, (), (Open, Visible))

struct ProcedureCalled {
    int32_t Caller = 0;
    std::string Name;
    std::vector<uint8_t> Arguments;
};
VORLAN_DESCRIBE(ProcedureCalled, (), (Caller, Name, Arguments))

struct MatchOffered {
    MatchOffer Offer;
};
VORLAN_DESCRIBE(MatchOffered, (), (Offer))

struct MatchEntered {
    MatchPlace Place;
};
VORLAN_DESCRIBE(MatchEntered, (), (Place))

struct MatchRefused {
    std::string Reason;
};
VORLAN_DESCRIBE(MatchRefused, (), (Reason))

// The player goes on by another line, and this one ends.
struct LineReplaced {};
VORLAN_DESCRIBE(LineReplaced, (), ())

}  // namespace notice

using RoomNotice = std::variant<notice::Welcome, notice::Pong, notice::LobbyJoined, notice::RoomList,
    notice::RoomEntered, notice::Failed, notice::RoomLeft, notice::PlayerEntered, notice::PlayerLeft,
    notice::MasterChanged, notice::PropertiesChanged, notice::AccessChanged, notice::ProcedureCalled,
    notice::MatchOffered, notice::MatchEntered, notice::MatchRefused, notice::LineReplaced>;

std::vector<uint8_t> ToMessage(const RoomRequest& request);
std::vector<uint8_t> ToMessage(const RoomNotice& notice);
// None when the bytes make no sense.
std::optional<RoomRequest> ReadRequest(std::span<const uint8_t> message);
std::optional<RoomNotice> ReadNotice(std::span<const uint8_t> message);

}  // namespace vorlan
