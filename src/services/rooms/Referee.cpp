#include "services/rooms/Referee.h"

#include "base/Log.h"

#include <algorithm>

namespace vorlan {
namespace {

constexpr int32_t TicksReadAtOnce = 300;  // the match goes on meanwhile, and can't wait for long

}  // namespace

static sim::SimReplay ReplayOf(const Referee::Question& question) {
    sim::SimReplay replay{.Session = question.Offer.Session, .RuntimeConfig = question.Offer.RuntimeConfig};
    while (true) {
        std::lock_guard lock(question.Match->Mutex);
        const sim::SimTickStore& closed = question.Match->Relay.ClosedTicks();
        const int32_t last = int32_t(replay.Ticks.size());
        if (last == closed.Last()) return replay;
        std::ranges::move(
            closed.Read(last, std::min(closed.Last(), last + TicksReadAtOnce)), std::back_inserter(replay.Ticks));
    }
}

Referee::Referee(Judge judge, uint64_t contentHash, accounts::RankedMatches& results)
    : judge(std::move(judge)), contentHash(contentHash), results(results), worker([this] { Work(); }) {}

Referee::~Referee() {
    {
        std::lock_guard lock(mutex);
        isClosing = true;
    }
    hasNews.notify_one();
    worker.join();
}

void Referee::Begin(std::string matchId, std::vector<accounts::RankedPlayer> players) {
    Add([this, matchId = std::move(matchId), players = std::move(players)] { results.Begin(matchId, players); });
}

std::future<std::optional<int>> Referee::Ask(Question question) {
    const auto answer = std::make_shared<std::promise<std::optional<int>>>();
    Add([this, answer, question = std::move(question)] { answer->set_value(Decide(question)); });
    return answer->get_future();
}

void Referee::Add(std::function<void()> task) {
    {
        std::lock_guard lock(mutex);
        tasks.push_back(std::move(task));
    }
    hasNews.notify_one();
}

void Referee::Work() {
    std::unique_lock lock(mutex);
    while (true) {
        hasNews.wait(lock, [this] { return isClosing || !tasks.empty(); });
        if (tasks.empty()) return;
        const std::function<void()> task = std::move(tasks.front());
        tasks.pop_front();
        lock.unlock();
        try {
            task();
        } catch (const std::exception& error) { LogError("A ranked match can't be booked: {0}", error.what()); }
        lock.lock();
    }
}

// Who has left and isn't back by the end has lost, and his opponent can't lose any more.
std::optional<int> Referee::Decide(const Question& question) {
    const auto& [id, offer, match, players, present, isAbandoned] = question;
    const auto isPresent = [&](const accounts::RankedPlayer& player) {
        return std::ranges::count(present, player.PlayFabId) > 0;
    };
    const auto hasLeft = [&](const accounts::RankedPlayer& player) {
        return std::ranges::none_of(
            players, [&](const auto& other) { return other.Team == player.Team && isPresent(other); });
    };
    std::optional<int> winner = judge(ReplayOf(question));
    if (!winner && !isAbandoned) return std::nullopt;
    const auto stayed = std::ranges::find_if(players, isPresent);
    if (stayed != players.end() && std::ranges::any_of(players, hasLeft)) winner = stayed->Team;
    // Without a winner he has left a match against bots.
    results.End(id, winner ? present : std::vector<std::string>(), winner);
    return winner;
}

}  // namespace vorlan
