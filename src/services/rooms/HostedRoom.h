#pragma once

#include "net/Limit.h"
#include "services/rooms/ExpectedPlayer.h"
#include "services/rooms/FrameRequests.h"
#include "services/rooms/MatchReplay.h"
#include "services/rooms/MatchRules.h"
#include "services/rooms/RankedMatch.h"

#include <set>

namespace vorlan {

// Whom the room service asks about what it can't know itself. All of them outlive it.
struct RoomAuthorities {
    MatchRules* Rules = nullptr;                 // without any, masters of rooms set up all matches
    accounts::MatchRecords* Accounts = nullptr;  // without any, players are believed what they bring into a match
    // Decides ranked matches, and knows a match that all players have lost. Without one they are believed how it ended.
    Referee* Referee = nullptr;
};

// To the room where friends meet after their match.
struct WayOn {
    std::string Room;
    std::string SpareRoom;                 // if one of them fights bots in that already
    std::optional<ExpectedPlayer> Player;  // none who has only watched
};

// A room as the service keeps it: who is in it, who may come back, and the match they play. Among strangers the service
// makes that match, and no client has a say in it.
class HostedRoom {
public:
    // How to reach a member; `notice` is for the ordered channel, `match` for the fast one.
    struct Line {
        std::function<void(const RoomNotice&)> Tell;
        std::function<void(std::vector<uint8_t>)> SendMatch;
    };

    HostedRoom(const request::CreateRoom& creation, int number, const RoomAuthorities& authorities = {});

    const std::string& Name() const { return room.Name; }
    std::string SpareName() const { return room.SpareName(); }
    int Number() const { return number; }  // the lower, the older
    int PlayerCount() const { return room.PlayerCount; }
    std::string MasterId() const { return UserIdOf(room.MasterActor); }
    std::string UserIdOf(int actor) const;                    // empty without such a member
    bool HasPlaceFor(const std::string& userId) const;        // kept since he left
    void ForgetPlaceOf(const std::string& userId);            // since he has left another room
    std::vector<std::string> Present() const;                 // the ids of its members
    std::vector<std::string> Fighting() const;                // of who plays its match, once it has begun
    std::vector<std::string> Absent() const;                  // and of those whose places are kept
    bool IsFighter(int actor) const;                          // or he only watches
    bool IsOver() const;                                      // its match, as its master says
    bool IsOverForAll() const;                                // also for those who are away, since it is true
    std::optional<WayOn> FindWayOn(int actor) const;          // of a member, once that is so
    void HideWayOn() { hidesWayOn = true; }                   // it leads to others
    std::string NextName() const;                             // of the room where it leads; empty without one
    std::vector<std::string> Ways() const;                    // to all of these, and to a rematch, by their names
    void Expect(const std::vector<ExpectedPlayer>& players);  // who are on it, and come here
    bool IsOfStrangers() const { return isOfStrangers; }
    bool HasMatch() const { return offer.has_value(); }
    bool IsKept(double now) const;  // though nobody is in it: somebody may come back to its match

    // Whose room it is: he leads it whenever he is there, and nobody else puts anybody out. Strangers have no host.
    const std::string& Host() const { return host; }
    bool IsHost(int actor) const { return !host.empty() && UserIdOf(actor) == host; }
    void BelongTo(const std::string& newHost, std::set<std::string> itsFriends, double now);
    void PassOn();                                                          // since he won't come back
    const std::vector<ExpectedPlayer>& Invited() const { return invited; }  // by him

    bool IsOpenIn(const std::string& inLobby) const;  // and whoever looks for a room may see it there
    bool IsListed(const std::string& inLobby, const std::string& filter) const;
    RoomInfo Listed() const;
    bool Suits(const RoomWish& wish, const sim::SimIdentity& seeker) const;
    void StayAlone() { isAlone = true; }  // who searches doesn't find it

    // Says why somebody may not come in by name, or nothing.
    std::string ReasonToRefuse(const std::string& userId, const request::Visitor& visitor);
    int Enter(const std::string& userId, RoomMember player, Line line, bool isCreator);
    bool IsAwaited(int actor) const;  // by strangers who are on their way into a match with him
    void Leave(int actor, bool keepPlace);
    void FinishMatch();                           // the service stops
    std::unique_ptr<RankedMatch> AbandonMatch();  // once everybody has left: its result is still open. Else none

    // What a member asks for. What he has no right to is refused without a word to the others.
    void SetProperties(int writer, request::SetProperties change);
    void SetAccess(int writer, const request::SetAccess& access);
    void SetMaster(int writer, int actor);  // until he is heard again
    void Hear(int actor);
    void Call(int caller, const request::CallProcedure& call);
    void OfferMatch(int writer, const MatchOffer& newOffer);

    // What his account says of a member.
    void Learn(int actor, accounts::MatchRecord record) { seats.at(actor).Record = std::move(record); }
    bool Knows(int actor) const { return !authorities.Accounts || seats.at(actor).Record; }
    // Returns his place, if he gets one.
    std::optional<sim::SimRelayPlace> EnterMatch(
        int actor, const request::EnterMatch& entry, const sim::SimRelayBudget& told = {});
    const std::shared_ptr<RoomMatch>& Match() const { return match; }  // none before somebody has entered

    // The ids of those who have fought others for a while since it was asked last, in a match that no referee follows.
    std::vector<std::string> TakeFighters();

    // Now and then. Returns who has kept strangers waiting for so long that they go on without him.
    std::vector<int> Follow(double now);

private:
    struct Seat {
        std::string UserId;
        Line Line;
        std::optional<accounts::MatchRecord> Record;
        std::optional<sim::SimRelayPlace> MatchPlace;
        std::optional<double> AwayTime;  // since then somebody else leads in his place
    };
    struct KeptPlace {
        std::string UserId;
        RoomMember Player;
    };

    int Places() const;                             // for fighters
    bool HasPlace(const RoomMember& player) const;  // to fight in, while others watch
    static bool IsSpectator(const RoomMember& player);
    int Fighters() const;
    bool HasRivals() const;  // among the players and bots of the match that is offered
    bool IsFull() const;
    bool IsFullOfWatchers() const;
    bool IsRunning() const;  // the match of the room has begun
    bool AwaitsFighters() const;
    void TakePlace(RoomMember& player) const;
    void Offer(MatchOffer newOffer);
    void LoadMoment(int writer, const MatchOffer& wanted);
    bool AreAllDevelopers() const;
    sim::SimRelayMember AsRelayMember(const RoomMember& player) const;
    void TellFrames();
    void CheckEnd();
    void Write(const PropertyTable& changed);  // what nobody else may change from then on
    void Change(const PropertyTable& changed);
    void TellAll(const RoomNotice& notice, int exceptActor = 0) const;
    void TellWinner(std::optional<int> team);
    void AskForFrame(int caller, int asked);
    std::vector<int> Witnesses() const;
    RoomMember* Find(int actor);
    bool HasFighter(const Seat& seat) const;  // in the match
    bool MayWrite(int writer, const request::SetProperties& change) const;

    // Who leads whom, in HostedRoomLeading.cpp
    int NextMaster(int preferred) const;
    void ChooseMaster(int preferred);
    void SetHost(const std::string& newHost);
    void TakeOver();
    void FollowHost();
    bool MayWriteTo(int other, int writer, const PropertyTable& changed) const;
    void TakeInvitations(const PropertyTable& told);

    // Strangers on their way into a match, in HostedRoomGathering.cpp
    std::vector<int> Gather(double now);
    void CountDown(double now);
    bool IsReady(const RoomMember& player) const;
    Contestant AsContestant(const RoomMember& player) const;
    void PrepareMatch();
    bool IsCalledOff() const;
    std::vector<int> CallOffMatch();

    Room room;
    const int number;
    const RoomAuthorities authorities;
    const bool isRanked;       // and a referee decides
    const bool isOfStrangers;  // and the service can make their matches
    const sim::SimIdentity identity;
    std::string lobby;
    std::vector<std::string> lobbyKeys;
    std::set<std::string> ownKeys;  // of the table
    std::map<int, Seat> seats;      // by actor
    std::vector<KeptPlace> keptPlaces;
    int lastActor = 0;
    std::string host;
    double hostTime = 0;            // when he was here last, or on his way
    std::set<std::string> friends;  // whom he has invited, or who have fought before they came here
    std::vector<ExpectedPlayer> invited;
    bool isAlone = false;
    bool hidesWayOn = false;
    double visitedTime = 0;  // when somebody was in it last

    // Honest games answer much of what a member does, and the server would take many answers for a flood. So this is how
    // often each may come in, speak and write.
    double time = 0;
    Limit entries{10, std::chrono::seconds(5)}, lines{10, std::chrono::seconds(1)},
        writes{50, std::chrono::milliseconds(200)}, moments{3, std::chrono::seconds(2)};

    std::optional<double> botsTime;      // when bots take the free places
    std::optional<double> countdownEnd;  // when nobody waits for more players
    std::optional<double> closedTime;    // since then all are there who will come

    std::optional<MatchOffer> offer;
    std::vector<accounts::RankedPlayer> bots;    // among whom a match of strangers has
    std::vector<sim::SimRelayFighter> fighters;  // whom it was offered to
    int32_t startTick = 0;                       // of a match that goes on from a loaded moment
    std::shared_ptr<RoomMatch> match;
    std::map<std::string, double> fought;      // for how many seconds each fighter was heard in it, by their ids
    double countedTime = 0;                    // when that was counted last
    std::unique_ptr<RankedMatch> rankedMatch;  // the same, if a referee decides it
    bool hasLostAnybody = false;               // who may come back to it, or has
    std::unique_ptr<MatchReplay> replay;       // the same, as a referee sees it
    FrameRequests frameRequests;
};

}  // namespace vorlan
