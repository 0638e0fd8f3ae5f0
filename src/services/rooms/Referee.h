#pragma once

#include "base/TaskThread.h"
#include "services/accounts/RankedMatches.h"
#include "services/rooms/MatchOffer.h"
#include "sim/kernel/SimTickInput.h"

#include <atomic>
#include <functional>
#include <optional>
#include <vector>

namespace vorlan {

struct MatchEnd {
    int32_t Tick = 0;
    int32_t WinningTeam = 0;
};

// A match that is played along, as its ticks come.
class JudgedMatch {
public:
    virtual ~JudgedMatch() = default;
    // The next ticks in their order. Tells how the match has ended, once it has.
    virtual std::optional<MatchEnd> PlayOn(const std::vector<sim::SimTickInput>& ticks) = 0;
};

// Decides ranked matches by playing them along, so that nobody has to be believed. That takes time, and so do the books;
// each has threads of its own.
class Referee {
public:
    using Judge = std::function<std::unique_ptr<JudgedMatch>(const MatchOffer&)>;

    Referee(Judge judge, accounts::RankedMatches& results);

    // One match before the referee. Its ticks are judged in the order in which they are handed in.
    struct Case {
        MatchOffer Offer;
        TaskThread& Thread;
        std::unique_ptr<JudgedMatch> Match{};  // once the thread has opened it
    };
    std::shared_ptr<Case> Open(MatchOffer offer);
    std::future<std::optional<MatchEnd>> PlayOn(std::shared_ptr<Case> match, std::vector<sim::SimTickInput> ticks);

    void Begin(const std::string& matchId, const std::vector<accounts::RankedPlayer>& players);
    // Whether it could be booked.
    std::future<bool> End(
        const std::string& matchId, const std::vector<std::string>& present, std::optional<int32_t> winningTeam);

private:
    std::future<bool> Book(std::function<void()> entry);

    const Judge judge;
    accounts::RankedMatches& results;
    std::atomic<size_t> cases = 0;
    std::array<TaskThread, 4> judges;
    TaskThread books;
};

}  // namespace vorlan
