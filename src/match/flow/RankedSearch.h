#pragma once

#include "engine/objects/Routine.h"
#include "services/rooms/Room.h"

#include <vector>

namespace vorlan {

class MatchManager;

// How players of like rating find each other: each waits in a room of his own and looks further and further around; of two
// who find each other, one moves.
class RankedSearch {
public:
    explicit RankedSearch(MatchManager& match) : match(match) {}

    static bool ForcedBotReplacement();  // these players never meet others

    bool JoinRandomRoom();  // with one that waits already; whether it could be asked for
    void CreateRoom();
    PropertyTable RoomEntry() const;  // by which others find the player's room
    void LookAround();                // from his own room
    void Stop();

private:
    int RankedEloToUseForMatchMaking() const;
    int LowerBoundery() const;
    int UpperBoundery() const;
    int CharacterTotalAttributes() const;
    std::string RankedRoomFilter() const;
    void ShowRatingWindow() const;
    Routine CRIncreaseBounderies();
    Routine CRSearchForRankedRoom();
    bool FilterRoom(const RoomInfo& room) const;
    const RoomInfo* FindRankedMatch(const std::vector<RoomInfo>& rooms) const;

    MatchManager& match;
    int currentMargin = 0;  // how far apart two ratings may be by now
    RoutineHandle widenRoutine, searchRoutine;
};

}  // namespace vorlan
