#pragma once

#include "base/Budget.h"
#include "net/GameService.h"
#include "services/rooms/Exclusions.h"

#include <boost/container/flat_map.hpp>
#include <set>
#include <shared_mutex>
#include <unordered_map>

namespace vorlan {

// Lobbies, rooms, and the matches in them.
class RoomService : public GameService {
public:
    // Whose players meet here. Without any it is whatever region they ask for.
    explicit RoomService(std::vector<CloudRegionCode> regions = {}, const RoomAuthorities& authorities = {})
        : regions(std::move(regions)), authorities(authorities) {}

    int Connect(const std::string& userId, Line line) override;
    void Disconnect(int client) override;
    bool Receive(int client, const GameMessage& message, double now) override;
    bool Update(double now, Share share) override;  // at least as often as matches have ticks

    void FinishMatches();  // the service stops: waits until all ranked matches that have ended are booked

    int MostRooms() const;  // at one time so far

private:
    // Rooms of one region and version; those of others don't exist for its clients.
    struct Realm {
        vorlan::Exclusions::Rooms Rooms;
        vorlan::Exclusions Exclusions;
        int Clients = 0, PlayersOnline = 0;  // the second without those who only list
        std::map<int, std::string> Changed;  // rooms by their numbers; nobody who watches them knows it yet
    };
    struct Client {
        int Id = 0;
        std::string UserId;
        Line TheLine;
        double HeardTime = 0;
        bool OnlyLists = false;
        RoomService::Realm* Realm = nullptr;         // none before it has greeted
        Budget Searches{20, 2};                      // each goes through all rooms
        std::optional<request::ListRooms> Question;  // that waits for its answer
        std::optional<RoomWish> Missing;             // a room that he has searched for, until he is in one
        bool WatchesRooms = false;
        bool KnowsRooms = false;             // since then
        std::set<int> Listed;                // by their numbers
        std::map<int, std::string> Changed;  // since it was told last
        HostedRoom* Room = nullptr;
        int Actor = 0;
        std::optional<vorlan::WayOn> WayOn;  // since he has left his last match for his friends' next room
        double WayOnDeadline = 0;
        std::future<accounts::MatchRecord> Record;  // what he may bring into matches, on its way here
        std::optional<request::EnterMatch> Entry;   // waits for it
    };

    void Forget(int client);
    void Replace(int client);  // its player goes on at another device
    CloudRegionCode RegionFor(CloudRegionCode wanted) const;
    void Tell(const Client& client, const RoomNotice& notice) const;
    void Fail(const Client& client, RoomFailure what, std::string reason) const;
    void LeaveRoom(Client& client, bool keepPlace);
    void ForgetOtherPlaces(const std::string& userId, const HostedRoom& last);
    static void LeaveOwnRooms(const Client& client, const HostedRoom& next);
    void CloseRoom(RoomService::Realm& realm, HostedRoom& room);  // that nobody is in
    void CloseEmptyRooms(double now);
    void ForgetRealms();
    using ExpectedPlayers = std::map<std::pair<const Realm*, std::string>, std::vector<ExpectedPlayer>>;  // by room
    ExpectedPlayers FindExpected() const;
    static bool MayLeadOn(const Client& client, const request::CreateRoom& request);
    static bool DoFriendsMeetBeside(const Client& client, const request::CreateRoom& next);
    void PutOut(const HostedRoom& room, int actor);
    void Enter(Client& client, HostedRoom& room, RoomMember player, bool isCreator);
    HostedRoom* FindRoom(const Client& client, const RoomWish& wish, const sim::SimIdentity& identity);
    HostedRoom* FindRoomInstead(Client& client, const HostedRoom& own, const sim::SimIdentity& identity);
    void AskAccount(Client& client);
    void HearAccounts();
    void NoteMatch(const std::string& fighter);  // so that his account pays him for it
    void EnterMatch(Client& client, const request::EnterMatch& entry);
    void FollowRooms(double now);
    bool IsLate(const Client& client) const;  // he has kept strangers waiting a moment ago
    void Isolate(const Client& client);       // since he does

    void Handle(Client& client, const request::Greet& greeting);
    void Handle(Client& client, const request::Ping& ping);
    void Handle(Client& client, const request::JoinLobby& request);
    void Handle(Client& client, const request::WatchRooms& request);
    void Handle(Client& client, const request::ListRooms& request);
    void Handle(Client& client, const request::CreateRoom& request);
    void Handle(Client& client, const request::JoinRoom& request);
    void Handle(Client& client, const request::JoinRandomRoom& request);
    void Handle(Client& client, const request::LeaveRoom& request);
    void Handle(Client& client, const request::SetProperties& request);
    void Handle(Client& client, const request::SetAccess& request);
    void Handle(Client& client, const request::SetMaster& request);
    void Handle(Client& client, const request::CloseConnection& request);
    void Handle(Client& client, const request::CallProcedure& request);
    void Handle(Client& client, const request::OfferMatch& request);
    void Handle(Client& client, const request::EnterMatch& request);

    // What players hear of the rooms that are there, in RoomServiceLists.cpp
    void Change(const Client& client);                                   // the room that it is in
    static bool IsListed(const Client& client, const HostedRoom& room);  // in the default lobby
    bool MayAsk(const Client& client) const;
    void Count(const Client& client, size_t listBytes);
    void CountFilter(const Client& client, const std::string& lobby, const std::string& filter);
    void TellList(const Client& client, std::vector<RoomInfo> rooms, bool isWhole);
    void Answer(Client& client);  // what it has asked for, if it may
    void TellChanges();
    void TellRooms(Client& client);
    void TellChanges(Client& client);

    void UpdateLobbies(double now);
    bool UpdateMatches(double now, Share share);                // whether there are any, on whatever thread
    void SetMatch(int room, std::shared_ptr<RoomMatch> match);  // none once it is over
    bool ReceiveMatch(int client, std::span<const uint8_t> message, double now);

    const std::vector<CloudRegionCode> regions;
    const RoomAuthorities authorities;

    struct Player {
        std::shared_ptr<RoomMatch> Match;
        sim::SimRelayPlace Place;
    };
    using Matches = boost::container::flat_map<int, std::shared_ptr<RoomMatch>>;  // by the number of their room
    std::shared_mutex matchesMutex;           // for these two; held for a moment only
    std::unordered_map<int, Player> players;  // by client
    std::shared_ptr<const Matches> matches = std::make_shared<Matches>();

    mutable std::mutex mutex;  // for all that follows
    double time = 0;
    double followedTime = 0, toldTime = 0;  // rooms, and their changes
    int lastClient = 0, lastRoom = 0;
    int roomCount = 0, mostRooms = 0;
    std::map<int, Client> clients;
    std::map<std::pair<CloudRegionCode, std::string>, Realm> realms;
    std::vector<std::unique_ptr<RankedMatch>> abandoned;  // their rooms are gone, their results aren't booked yet
    struct MissedEnd {
        RoomInfo Room;
        double Deadline = 0;
    };
    std::map<std::string, MissedEnd> missedEnds;  // of matches whose rooms are gone, by the ids of who had left
    std::map<std::string, double> late;           // by their ids: until then these players search alone
    std::map<std::string, double> listening;  // the same: so long a slow line would take for the lists they asked for
    Limit openings{10, std::chrono::seconds(2)};      // of rooms, by the ids of who makes them
    Limit matchEntries{3, std::chrono::seconds(10)};  // by the ids of who enters them
    Limit questions{3, std::chrono::seconds(5)};      // for frames of matches, by the ids of who asks
    Limit tellings{10, std::chrono::seconds(5)};      // of a room's changes to all who watch, by its number
    std::set<int> asked;                              // clients whose accounts have been asked
    std::set<int> toAskAgain;                         // since that failed
    TaskThread clerk;                                 // asks the accounts, and clears up after matches
    TaskThread writer;  // notes matches down. That may take long, and nobody waits for his own meanwhile
};

}  // namespace vorlan
