#pragma once

#include "services/rooms/Referee.h"
#include "services/rooms/RoomMatch.h"

namespace vorlan {

// A room's running match as the referee plays it along. One for ratings he follows anyway. Any other he only plays when
// somebody needs to know how it stands, and what is long ago.
class MatchReplay {
public:
    MatchReplay(Referee& referee, const MatchOffer& offer, std::shared_ptr<RoomMatch> match);
    MatchReplay(Referee& referee, std::shared_ptr<Referee::Case> followed, std::shared_ptr<RoomMatch> match);

    std::future<PackedFrame> Frame();  // the newest
    void ForgetOldTicks();             // now and then, or they would fill the memory
    bool IsTooLong() const { return isTooLong; }

private:
    void PlayAllBut(int32_t newestTicks);

    Referee& referee;
    const std::shared_ptr<Referee::Case> played;
    const std::shared_ptr<RoomMatch> match;
    const bool isFollowed;
    int32_t playedTick = 0;
    bool isTooLong = false;  // for a referee who can't keep up with it
};

}  // namespace vorlan
