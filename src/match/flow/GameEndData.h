#pragma once

#include "player/account/PlayerTitleDataStatistics.h"
#include "services/rooms/RankedRoomScore.h"

#include <map>
#include <optional>
#include <string>

namespace vorlan {

namespace sim {
class Frame;
}
struct Room;

enum class MatchResult { Left, Won, Lost, Draw };  // a draw is only known in ranked matches

// How a match has ended for the player at this device, and what follows from it. His books, his pay and his screens go by
// this alone.
struct GameEndData {
    MatchResult result = MatchResult::Left;  // for whoever goes before the end
    int TeamId = 0;                          // of the winners
    bool isRanked = false;
    bool isLesson = false;
    bool isTutorial = false;  // one of his first steps, which have a reward of their own
    bool hasWatched = false;
    bool counts = false;  // among those that he has played
    bool pays = false;
    bool rematchEnabled = false;
    bool showRematchTimer = false;  // he may ask for one himself
    // A ranked match changes his rating a little later.
    bool isRated = false;
    int eloBeforeCalculation = 0, eloAfterCalculation = 0;

    bool HasWon() const { return result == MatchResult::Won; }
    MatchOutcome Outcome() const;  // for his statistics
    std::optional<int> RatingChange()
        const;  // none once a season has begun since the match did: there it starts from 0
};

// `results` are what the room says of the two teams of a ranked match. Before both are known the frame decides.
GameEndData JudgeEnd(const sim::Frame& frame, const Room* room, const std::map<int, RankedRoomScore>& results);

std::string WinnersOf(const sim::Frame& frame, const GameEndData& end);  // their names

}  // namespace vorlan
