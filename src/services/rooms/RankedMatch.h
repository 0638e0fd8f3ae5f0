#pragma once

#include "services/rooms/Referee.h"
#include "services/rooms/RoomMatch.h"

namespace vorlan {

// A room's match for ratings, from the first who enters it until the books say who has won.
class RankedMatch {
public:
    RankedMatch(Referee& referee, const MatchOffer& offer, std::vector<accounts::RankedPlayer> bots,
        std::shared_ptr<RoomMatch> match);

    void Enter(const accounts::RankedPlayer& player, int seat);
    void Leave(int seat, bool mayReturn);                 // the room
    void Abandon() { isAbandoned = true; }                // nobody is left in it
    bool Update(double now);                              // whether it has been booked just now
    std::optional<int> Winner() const { return winner; }  // the team; none of a draw
    void Finish();  // the server stops: waits until the match is booked, if it has ended or been given up
    bool HasEnded() const { return end.has_value(); }
    bool IsSettled() const { return isSettled; }  // there is nothing more to do
    const std::shared_ptr<Referee::Case>& Judged() const { return judged; }

private:
    struct Fighter {
        accounts::RankedPlayer Player;
        int Seat = 0;
        bool IsInRoom = true;
        int32_t PlayedTick = 0;           // the last one that he has sent an input for
        std::optional<int32_t> QuitTick;  // the first one without him, if he has given up
    };

    void Begin();
    void ReadTicks();
    void AskJudge(double now);
    bool IsAwaited(const Fighter& fighter) const;  // he may still show that he was there at the end
    void Decide();
    bool CloseBooks();

    Referee& referee;
    const std::string id;
    const std::shared_ptr<RoomMatch> match;
    const std::shared_ptr<Referee::Case> judged;
    std::vector<Fighter> fighters;
    std::vector<accounts::RankedPlayer> players;  // as the books know them, until it begins only the bots
    bool hasBegun = false, isAbandoned = false, isSettled = false;
    int32_t readTick = 0;
    std::vector<sim::SimTickInput> unjudged;
    std::future<Judgement> answer;
    std::optional<MatchEnd> end;
    double endTime = 0;

    bool isDecided = false;
    std::vector<std::string> present;  // who hasn't lost by leaving, by their ids
    std::optional<int32_t> winner;
    std::future<bool> beginning, booking;  // in the books
};

}  // namespace vorlan
