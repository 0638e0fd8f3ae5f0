#include "services/rooms/MatchReplay.h"

#include <utility>

namespace vorlan {

MatchReplay::MatchReplay(Referee& referee, const MatchOffer& offer, std::shared_ptr<RoomMatch> match)
    : referee(referee), played(referee.Open(offer, false)), match(std::move(match)), isFollowed(false) {}

MatchReplay::MatchReplay(Referee& referee, std::shared_ptr<Referee::Case> followed, std::shared_ptr<RoomMatch> match)
    : referee(referee), played(std::move(followed)), match(std::move(match)), isFollowed(true) {}

std::future<PackedFrame> MatchReplay::Frame() {
    if (!isFollowed) PlayAllBut(0);
    return referee.Frame(played);
}

// From the first tick, or from where it stood last.
void MatchReplay::PlayAllBut(int32_t newestTicks) {
    std::unique_lock lock(match->Mutex);
    const sim::SimTickStore& closed = match->Relay.ClosedTicks();
    const int32_t last = closed.Last() - newestTicks;
    sim::SimTickRange ticks = closed.Range(std::exchange(playedTick, last), last);
    lock.unlock();
    referee.PlayOn(played, std::move(ticks));
}

// Friends may fight without an end, and strangers stay after it.
void MatchReplay::ForgetOldTicks() {
    constexpr int32_t TicksKept = 10 * 60 * 60, TicksAtOnce = 300;
    std::unique_lock lock(match->Mutex);
    const int32_t old = match->Relay.ClosedTicks().Last() - TicksKept;
    if (old < playedTick + TicksAtOnce) return;
    lock.unlock();
    isTooLong |= !isFollowed && old > playedTick + TicksKept;
    if (isFollowed || isTooLong) playedTick = old;
    else if (played->IsBusy()) return;  // until he has time the match keeps them
    else PlayAllBut(TicksKept);
    lock.lock();
    match->Relay.ForgetTicks(playedTick);
}

}  // namespace vorlan
