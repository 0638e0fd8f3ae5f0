#pragma once

#include "services/rooms/Referee.h"
#include "services/rooms/RoomMatch.h"

namespace vorlan {

// A room's running match as the referee plays it along. One for ratings he follows anyway. Any other he only plays when
// somebody needs its frame, when players tell different checksums, and what is long ago.
class MatchReplay {
public:
    // There may be no referee who would see the same match as the players.
    MatchReplay(std::shared_ptr<RoomMatch> match, Referee* referee, const MatchOffer& offer);
    MatchReplay(std::shared_ptr<RoomMatch> match, Referee& referee, std::shared_ptr<Referee::Case> followed);

    // The newest; of many who ask at once each is told the same. No future when he can't follow the match.
    std::shared_future<PackedFrame> Frame(double now);
    void Update();  // now and then

    // Players say when it is over. He confirms it at once where he can't follow the match, else when he has seen the end himself.
    bool ConfirmsEnd() const { return !played || isFollowed || hasEnded; }
    std::optional<bool> CheckEnd();  // to be asked until he knows

private:
    void SayWhoIsRight();
    void ForgetOldTicks();
    void PlayAllBut(int32_t newestTicks);
    void GiveUp();

    const std::shared_ptr<RoomMatch> match;
    Referee* const referee;
    const bool isFollowed;                  // without a word from here
    std::shared_ptr<Referee::Case> played;  // none when he can't follow it
    int32_t playedTick, forgottenTick;      // before the first it is where the match starts
    std::shared_future<PackedFrame> frame;
    double frameTime = 0;                        // when somebody asked for it
    std::future<Judgement> judgement, lastWord;  // on checksums, and on the end
    bool hasEnded = false;
};

}  // namespace vorlan
