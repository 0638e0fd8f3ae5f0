#include "services/rooms/RankedMatch.h"

#include <sodium.h>

#include <algorithm>
#include <limits>

namespace vorlan {
namespace {

constexpr int32_t TicksReadAtOnce = 300;  // the match goes on meanwhile, and can't wait for long
constexpr double LongestSilence = 6;      // at the end, of somebody who hasn't left. His opponent waits for the result

}  // namespace

static std::string NewMatchId() {
    uint8_t bytes[16];
    char text[2 * sizeof bytes + 1];
    randombytes_buf(bytes, sizeof bytes);
    return sodium_bin2hex(text, sizeof text, bytes, sizeof bytes);
}

RankedMatch::RankedMatch(Referee& referee, const MatchOffer& offer, std::vector<accounts::RankedPlayer> bots,
    std::shared_ptr<RoomMatch> match)
    : referee(referee),
      id(NewMatchId()),
      match(std::move(match)),
      judged(referee.Open(offer)),
      players(std::move(bots)) {}

void RankedMatch::Enter(const accounts::RankedPlayer& player, int seat) {
    auto known = std::ranges::find(fighters, seat, &Fighter::Seat);
    if (known != fighters.end()) known->IsInRoom = true;
    else if (!hasBegun) fighters.push_back({player, seat});
}

void RankedMatch::Leave(int seat, bool mayReturn) {
    const auto fighter = std::ranges::find(fighters, seat, &Fighter::Seat);
    if (fighter == fighters.end()) return;
    fighter->IsInRoom = false;
    const bool hasRival = std::ranges::any_of(fighters,
        [&](const Fighter& other) { return other.Seat != seat && !other.QuitTick; });  // else he has won already
    if (mayReturn || !hasRival) return;
    const std::lock_guard lock(match->Mutex);
    fighter->QuitTick = match->Relay.ClosedTicks().Last() + 1;
}

bool RankedMatch::Update(double now) {
    if (!hasBegun) Begin();
    if (!hasBegun) isSettled = isAbandoned;
    if (!hasBegun || isSettled) return false;
    // Without that its end would count for nothing.
    if (HasAnswer(beginning) && !beginning.get()) beginning = referee.Begin(id, players);
    if (isDecided) return CloseBooks();
    ReadTicks();
    AskJudge(now);
    const bool isAllJudged = unjudged.empty() && !answer.valid();
    const bool isOver =
        end && (now > endTime + LongestSilence ||
                   std::ranges::none_of(fighters, [this](const auto& each) { return IsAwaited(each); }));
    if (isOver || (isAbandoned && isAllJudged)) Decide();
    return false;
}

void RankedMatch::Begin() {
    std::lock_guard lock(match->Mutex);
    hasBegun = match->Relay.HasStarted();
    if (!hasBegun) return;
    isSettled = fighters.empty();
    for (const Fighter& fighter : fighters) players.push_back(fighter.Player);
    beginning = referee.Begin(id, players);
}

void RankedMatch::ReadTicks() {
    std::unique_lock lock(match->Mutex);
    const sim::SimTickStore& closed = match->Relay.ClosedTicks();
    std::vector<sim::SimTickInput> ticks = closed.Read(readTick, std::min(closed.Last(), readTick + TicksReadAtOnce));
    for (Fighter& fighter : fighters)
        fighter.PlayedTick = std::max(fighter.PlayedTick, match->Relay.PlayedTick(fighter.Seat));
    lock.unlock();
    for (sim::SimTickInput& tick : ticks) {
        readTick = tick.Tick;
        if (!end) unjudged.push_back(std::move(tick));
    }
}

void RankedMatch::AskJudge(double now) {
    if (HasAnswer(answer)) {
        const Judgement judgement = answer.get();
        end = judgement.End;
        const std::lock_guard lock(match->Mutex);
        if (judgement.Checksum.Tick > 0) match->Relay.Judge(judgement.Checksum);
    }
    if (end && endTime == 0) endTime = now;
    if (end) unjudged.clear();
    if (!unjudged.empty() && !answer.valid()) answer = referee.PlayOn(judged, std::exchange(unjudged, {}));
}

bool RankedMatch::IsAwaited(const Fighter& fighter) const {
    return fighter.IsInRoom && !isAbandoned && fighter.PlayedTick < end->Tick;
}

// Who gives up has lost, and so has who is away then and doesn't come back, or is away when the match ends. Nobody wins by his
// stand-in. When people have all vanished it is a draw.
void RankedMatch::Decide() {
    const Fighter* quitter = nullptr;
    for (const Fighter& fighter : fighters)
        if (fighter.QuitTick && (!end || *fighter.QuitTick <= end->Tick)) quitter = &fighter;
    const bool arePeople = fighters.size() > 1;
    const int32_t lastTick = quitter ? *quitter->QuitTick : end ? end->Tick : std::numeric_limits<int32_t>::max();
    if (end && !arePeople) winner = end->WinningTeam;
    for (const Fighter& fighter : fighters) {
        if (&fighter == quitter || fighter.PlayedTick < lastTick) continue;
        present.push_back(fighter.Player.PlayFabId);
        if (quitter || fighter.Player.Team == end->WinningTeam) winner = fighter.Player.Team;
    }
    if (arePeople && !quitter && present.empty())
        for (const Fighter& fighter : fighters) present.push_back(fighter.Player.PlayFabId);
    isDecided = true;
}

// Who is still on his way to the end would have come there.
void RankedMatch::Finish() {
    if (isSettled || (!end && !isDecided)) return;
    for (Fighter& fighter : fighters)
        if (!isDecided && IsAwaited(fighter)) fighter.PlayedTick = end->Tick;
    if (!isDecided) Decide();
    CloseBooks();
    if (booking.valid()) booking.wait();
}

// His player asks for the result as soon as he hears of it, so it is booked before.
bool RankedMatch::CloseBooks() {
    if (beginning.valid()) return false;
    if (!booking.valid()) booking = referee.End(id, present, winner);
    if (!HasAnswer(booking)) return false;
    isSettled = booking.get();  // else once more
    return isSettled;
}

}  // namespace vorlan
