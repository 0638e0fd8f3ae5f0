#pragma once

#include "engine/objects/Routine.h"
#include "services/rooms/Room.h"

#include <set>

namespace vorlan {

class MatchManager;

// The next match with the same players: in the same room when one plays alone, else in a new one.
class Rematch {
public:
    explicit Rematch(MatchManager& match) : match(match) {}

    void Ask();  // the local player wants it
    Routine CRMoveToRoom();
    bool IsMoving() const { return !roomName.empty(); }  // from the old room to the new one
    void Forget() { roomName.clear(); }
    void OnPlayerLeft(const RoomMember& player);

private:
    Routine CRWaitForOthers();
    Routine CREnterRoom(const Room& old);
    bool IsThere() const;

    MatchManager& match;
    std::string roomName;  // where it is played, while players move there
    std::set<int> gone;    // those of the old room who don't
};

}  // namespace vorlan
