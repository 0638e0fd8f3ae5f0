#include "services/rooms/MatchReplay.h"

#include <utility>

namespace vorlan {
namespace {

constexpr double SecondsOfFrame = 1;  // so long it counts as the newest

}  // namespace

MatchReplay::MatchReplay(std::shared_ptr<RoomMatch> itsMatch, Referee* referee, const MatchOffer& offer)
    : match(std::move(itsMatch)),
      referee(referee),
      isFollowed(false),
      played(referee ? referee->Open(offer, false) : nullptr),
      playedTick(match->Relay.ClosedTicks().Last()),
      forgottenTick(playedTick) {
    match->Relay.AwaitJudge(played != nullptr);
}

MatchReplay::MatchReplay(std::shared_ptr<RoomMatch> itsMatch, Referee& referee, std::shared_ptr<Referee::Case> followed)
    : match(std::move(itsMatch)),
      referee(&referee),
      isFollowed(true),
      played(std::move(followed)),
      playedTick(match->Relay.ClosedTicks().Last()),
      forgottenTick(playedTick) {
    match->Relay.AwaitJudge(true);
}

std::shared_future<PackedFrame> MatchReplay::Frame(double now) {
    if (!played) return {};
    if (frame.valid() && (!HasAnswer(frame) || now < frameTime + SecondsOfFrame)) return frame;
    if (!isFollowed) PlayAllBut(0);
    frameTime = now;
    return frame = referee->Frame(played);
}

void MatchReplay::Update() {
    if (played && !isFollowed) SayWhoIsRight();
    ForgetOldTicks();
}

// From where it stood last, so whoever lies all the time makes him follow the match and no more.
void MatchReplay::SayWhoIsRight() {
    if (HasAnswer(judgement)) {
        const sim::SimTickChecksum checksum = judgement.get().Checksum;
        if (played->IsLost()) return GiveUp();
        const std::lock_guard lock(match->Mutex);
        match->Relay.Judge(checksum);
    }
    std::unique_lock lock(match->Mutex);
    if (judgement.valid() || !match->Relay.IsDisputed()) return;
    lock.unlock();
    PlayAllBut(0);
    judgement = referee->PlayOn(played, std::vector<sim::SimTickInput>());
}

std::optional<bool> MatchReplay::CheckEnd() {
    if (ConfirmsEnd()) return true;
    if (!lastWord.valid()) {
        PlayAllBut(0);
        lastWord = referee->PlayOn(played, std::vector<sim::SimTickInput>());
    }
    if (!HasAnswer(lastWord)) return std::nullopt;
    hasEnded = lastWord.get().End.has_value();
    if (played->IsLost()) GiveUp();
    return ConfirmsEnd();
}

void MatchReplay::GiveUp() {
    played.reset();
    const std::lock_guard lock(match->Mutex);
    match->Relay.AwaitJudge(false);
}

// From the first tick, or from where it stood last.
void MatchReplay::PlayAllBut(int32_t newestTicks) {
    std::unique_lock lock(match->Mutex);
    const sim::SimTickStore& closed = match->Relay.ClosedTicks();
    const int32_t last = closed.Last() - newestTicks;
    sim::SimTickRange ticks = closed.Range(std::exchange(playedTick, last), last);
    lock.unlock();
    referee->PlayOn(played, std::move(ticks));
}

// Friends may fight without an end, and strangers stay after it: they would fill the memory.
void MatchReplay::ForgetOldTicks() {
    constexpr int32_t TicksKept = 10 * 60 * 60, TicksAtOnce = 300;
    std::unique_lock lock(match->Mutex);
    const int32_t old = match->Relay.ClosedTicks().Last() - TicksKept;
    lock.unlock();
    if (old < forgottenTick + TicksAtOnce) return;
    const bool isBehind = played && !isFollowed && playedTick < old;
    const bool isTooLong = isBehind && old > playedTick + TicksKept;  // for a referee who can't keep up with it
    if (isTooLong) GiveUp();
    else if (isBehind && played->IsBusy()) return;  // until he has time the match keeps them
    else if (isBehind) PlayAllBut(TicksKept);
    lock.lock();
    match->Relay.ForgetTicks(forgottenTick = old);
}

}  // namespace vorlan
