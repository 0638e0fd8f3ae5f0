#pragma once

#include "services/rooms/RankedMatch.h"
#include "services/rooms/RoomMessages.h"

namespace vorlan {

// A room as the service keeps it: who is in it, who may come back, and the match they play.
class HostedRoom {
public:
    // How to reach a member; `notice` is for the ordered channel, `match` for the fast one.
    struct Line {
        std::function<void(const RoomNotice&)> Tell;
        std::function<void(std::vector<uint8_t>)> SendMatch;
    };

    // Without a referee the word of players counts in ranked matches.
    HostedRoom(const request::CreateRoom& creation, int number, Referee* referee = nullptr);

    const std::string& Name() const { return room.Name; }
    int Number() const { return number; }  // the lower, the older
    int PlayerCount() const { return room.PlayerCount; }
    bool IsMaster(int actor) const { return actor == room.MasterActor; }
    bool HasPlaceFor(const std::string& userId) const;  // kept since he left

    bool IsListed(const std::string& inLobby, const std::string& filter) const;
    RoomInfo Listed() const;
    bool Suits(const RoomWish& wish) const;

    // Says why somebody may not come in by name, or nothing.
    std::string ReasonToRefuse(const std::string& userId) const;
    int Enter(const std::string& userId, RoomMember player, Line line, bool isCreator);
    void Leave(int actor, bool keepPlace);

    // What a member asks for. What he has no right to is refused without a word to the others.
    void SetProperties(int writer, request::SetProperties change);
    void SetAccess(int writer, const request::SetAccess& access);
    void SetMaster(int writer, int actor);
    void Call(int caller, const request::CallProcedure& call);
    void OfferMatch(int writer, const MatchOffer& newOffer);
    std::optional<sim::SimRelayPlace> EnterMatch(int actor, const request::EnterMatch& entry);  // if he gets one
    const std::shared_ptr<RoomMatch>& Match() const { return match; }  // none before somebody has entered
    void FollowMatch(double now);                                      // now and then

private:
    struct Seat {
        std::string UserId;
        Line Line;
        std::optional<sim::SimRelayPlace> MatchPlace;
    };
    struct KeptPlace {
        std::string UserId;
        RoomMember Player;
    };

    bool IsFull() const;
    bool IsRunning() const;   // the match of the room has begun
    bool IsSearched() const;  // made for players who search for any opponent
    void TellAll(const RoomNotice& notice, int exceptActor = 0) const;
    void CallOffMatch();
    void TellWinner(int team);
    RoomMember* Find(int actor);
    bool MayWrite(int writer, const request::SetProperties& change) const;

    Room room;
    int number;
    Referee* referee;  // of a ranked room
    std::string lobby;
    std::vector<std::string> lobbyKeys;
    std::map<int, Seat> seats;  // by actor
    std::vector<KeptPlace> keptPlaces;
    int lastActor = 0;
    std::optional<MatchOffer> offer;
    std::shared_ptr<RoomMatch> match;
    std::optional<RankedMatch> rankedMatch;  // the same, if a referee decides it
};

}  // namespace vorlan
