#pragma once

#include "engine/objects/Routine.h"
#include "services/rooms/RoomClient.h"

#include <vector>

namespace vorlan {

class MatchManager;

// How strangers who want to fight find each other: in the room of somebody who waits, or in one's own until others come.
// Players of like rating each wait in a room of their own and look further and further around; of two who find each
// other, one moves.
class OpponentSearch {
public:
    explicit OpponentSearch(MatchManager& match) : match(match) {}

    Routine CRFindRoom(LineUse use);
    void CreateRoom();  // of the kind that he looks for
    void LookAround();  // from his own ranked room
    void Stop();

private:
    void PreparePlayer();
    bool JoinRandomRoom();  // with somebody who waits already; whether it could be asked for
    Routine CRMoveToRoom(std::string name);

    // Ranked matches
    static bool ForcedBotReplacement();  // these players never meet others
    int RankedEloToUseForMatchMaking() const;
    int LowerBoundery() const;
    int UpperBoundery() const;
    int CharacterTotalAttributes() const;
    std::string RankedRoomFilter() const;
    PropertyTable RoomEntry() const;  // by which others find the player's room
    void ShowRatingWindow() const;
    Routine CRIncreaseBounderies();
    Routine CRSearchForRankedRoom();
    bool FilterRoom(const RoomInfo& room) const;
    const RoomInfo* FindRankedMatch(const std::vector<RoomInfo>& rooms) const;

    MatchManager& match;
    int currentMargin = 0;  // how far apart two ratings may be by now
    int movesLeft = 0;      // to the rooms of others, in this search
    RoutineHandle widenRoutine, searchRoutine;
};

}  // namespace vorlan
