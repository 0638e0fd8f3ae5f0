#pragma once

#include "engine/objects/Routine.h"
#include "services/rooms/Room.h"

namespace vorlan {

class MatchManager;

// Watches from the menu whether there is a match to come back to.
class Rejoin {
public:
    explicit Rejoin(MatchManager& match) : match(match) {}

    bool RoomFound() const { return isOffered; }
    bool MayBeDue() const;      // there is one, or nobody knows yet
    void OnLeft(bool hasLine);  // a match in which his place is kept
    Routine CRCheckRoomRejoinable();
    void Forget();                                        // there is none after all
    static std::string HowItEnded(const RoomInfo* room);  // without him; no room when it is gone already

private:
    Routine CRAskForPlace(CloudRegionCode region);
    void HearOfPlace(const std::vector<RoomInfo>& rooms);

    MatchManager& match;
    bool isOffered = false;
    bool isListed = false;   // the service has named the match. Once it doesn't any more, that is over
    int misses = 0;          // how often in a row it has known of none
    bool isSettled = false;  // whether there is one
    int newLines = 2;  // that may free the seat of a game which crashed. The first can come before anybody has noticed
};

}  // namespace vorlan
