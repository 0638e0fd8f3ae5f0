/*
 * Judges matches by queueing work twice: a case keeps its tasks in order, and a desk keeps the
 * cases that wait for its thread. Open gives a case its desk for good, and PlayOn and Frame add
 * tasks to it. TakeTurn picks the waiting case with the fewest old ticks left, Work gives it about
 * five milliseconds, and it waits again if tasks remain. Answers come back as futures. Bookings
 * bypass the desks and run on a thread of their own.
 */
#include "services/rooms/Referee.h"

#include "base/Log.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace vorlan {

Referee::Referee(Judge judge, accounts::RankedMatches& results) : judge(std::move(judge)), results(results) {}

std::shared_ptr<Referee::Case> Referee::Open(MatchOffer offer, bool isRanked) {
    const size_t number = cases++;
    // Both kinds share the counter. Four ranked cases opened in a row get the four judges' desks;
    // of unranked cases 0, 1 and 2, the first and the last share a desk.
    Desk& desk = isRanked ? judges[number % judges.size()] : players[number % players.size()];
    return std::make_shared<Case>(std::move(offer), desk);
}

bool Referee::Case::IsBusy() const {
    const std::lock_guard lock(mutex);
    return !tasks.empty();
}

void Referee::Case::Do(const std::function<void(JudgedMatch&)>& what) {
    if (!match) return;
    try {
        what(*match);
    } catch (const std::exception& error) {
        LogError("A match can't be judged any more: {0}", error.what());
        // Tasks that are still queued find no match from now on, but they run and finish, so the
        // queue empties and futures get a default answer.
        match.reset();
        isLost = true;
    }
}

void Referee::Case::Open(const Judge& judge) {
    // Set before the judge is asked, so an offer that failed isn't tried again at the next turn.
    if (std::exchange(isOpened, true)) return;
    try {
        match = judge(offer);
    } catch (const std::exception& error) {
        LogError("A match can't be judged: {0}", error.what());
        isLost = true;
    }
}

void Referee::Add(const std::shared_ptr<Case>& match, Case::Task task) {
    std::unique_lock lock(match->mutex);
    match->tasks.push_back(std::move(task));
    // With more tasks the case already waits or is being worked on. If it waited twice, the second
    // turn could find no task, and Work takes the front one without looking.
    const bool isFirst = match->tasks.size() == 1;
    lock.unlock();
    if (isFirst) Wait(match);
}

void Referee::Wait(const std::shared_ptr<Case>& match) {
    Desk& desk = match->desk;
    std::unique_lock lock(desk.Mutex);
    desk.Waiting.push_back(match);
    lock.unlock();
    desk.Thread.Do([this, &desk] { TakeTurn(desk); });
}

// The one that will be done first. So nobody waits long because others have matches played that they have kept for long.
void Referee::TakeTurn(Desk& desk) {
    std::unique_lock lock(desk.Mutex);
    const auto next = std::ranges::min_element(
        desk.Waiting, {}, [](const std::shared_ptr<Case>& match) { return match->ticksLeft.load(); });
    const std::shared_ptr<Case> match = *next;
    desk.Waiting.erase(next);
    lock.unlock();
    if (Work(*match)) Wait(match);
}

// Then another one may have its turn.
bool Referee::Work(Case& match) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(5);
    match.Open(judge);
    std::unique_lock lock(match.mutex);
    do {
        // The reference holds while the lock is open: pushing at the end of a deque leaves its
        // elements in place, and tasks are popped nowhere but here.
        Case::Task& task = match.tasks.front();
        lock.unlock();
        const bool isDone = task(match);
        lock.lock();
        if (isDone) match.tasks.pop_front();
        if (match.tasks.empty()) return false;
    } while (std::chrono::steady_clock::now() < end);
    return true;
}

template <class Result>
std::future<Result> Referee::Ask(const std::shared_ptr<Case>& match, std::function<Result(JudgedMatch&)> question) {
    // Shared because a std::function has to be copyable, and a promise isn't.
    auto promise = std::make_shared<std::promise<Result>>();
    std::future<Result> answer = promise->get_future();
    Add(match, [promise, question = std::move(question)](Case& asked) {
        Result result{};
        asked.Do([&](JudgedMatch& judged) { result = question(judged); });
        promise->set_value(std::move(result));
        return true;
    });
    return answer;
}

std::future<Judgement> Referee::PlayOn(const std::shared_ptr<Case>& match, std::vector<sim::SimTickInput> ticks) {
    return Ask<Judgement>(match, [ticks = std::move(ticks)](JudgedMatch& judged) { return judged.PlayOn(ticks); });
}

void Referee::PlayOn(const std::shared_ptr<Case>& match, sim::SimTickRange ticks) {
    int32_t left = ticks.UpTo - ticks.After;
    // Counted before the case can wait, since TakeTurn goes by it.
    match->ticksLeft += left;
    Add(match, [ticks = std::move(ticks), left](Case& asked) mutable {
        const std::vector<sim::SimTickInput> next = ticks.TakeNext();
        asked.Do([&](JudgedMatch& judged) { judged.PlayOn(next); });
        const bool isDone = next.empty() || !asked.match;
        // The whole rest comes off when it is done. If a match is lost with 40 of 100 ticks left,
        // those 40 go too, or the case would stand behind others for ticks that nobody plays.
        const int32_t played = isDone ? left : int32_t(next.size());
        left -= played;
        asked.ticksLeft -= played;
        return isDone;
    });
}

// Packing takes longer than a tick, and whoever waits for it here keeps up no match.
std::future<PackedFrame> Referee::Frame(const std::shared_ptr<Case>& match) {
    return Ask<PackedFrame>(match, [](const JudgedMatch& judged) { return ToMessages(judged.Frame()); });
}

std::future<bool> Referee::Begin(const std::string& matchId, const std::vector<accounts::RankedPlayer>& players) {
    // The arguments are copied, because the entry runs later on the books' thread.
    return Book([=, this] { results.Begin(matchId, players); });
}

std::future<bool> Referee::End(
    const std::string& matchId, const std::vector<std::string>& present, std::optional<int32_t> winningTeam) {
    return Book([=, this] { results.End(matchId, present, winningTeam); });
}

std::future<bool> Referee::Book(std::function<void()> entry) {
    return books.Do([entry = std::move(entry)] {
        try {
            entry();
            return true;
        } catch (const std::exception& error) { LogError("A ranked match can't be booked: {0}", error.what()); }
        return false;
    });
}

}  // namespace vorlan
