#pragma once

#include "services/rooms/Referee.h"

namespace vorlan {

// A room's match for ratings, from the first who enters it to the word on who has won.
class RankedMatch {
public:
    RankedMatch(Referee& referee, const MatchOffer& offer, std::shared_ptr<RoomMatch> match);

    void Enter(const accounts::RankedPlayer& player);
    void Leave(const std::string& playFabId);
    void AskForResult() { isAsked = true; }  // somebody says that it is over
    std::optional<int> Update(double now);   // the team that has won, told once
    void Abandon();                          // nobody is left in the room

private:
    Referee::Question QuestionNow() const;
    std::optional<int> TakeAnswer();

    Referee& referee;
    const std::string id;
    const MatchOffer offer;
    const std::shared_ptr<RoomMatch> match;
    std::vector<accounts::RankedPlayer> players;
    std::vector<std::string> present;
    std::string lastLeaver;
    bool hasBegun = false, isAsked = false, isDecided = false;
    double nextQuestionTime = 0;
    std::future<std::optional<int>> answer;
};

}  // namespace vorlan
