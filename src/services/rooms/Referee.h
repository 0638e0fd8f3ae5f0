#pragma once

#include "base/TaskThread.h"
#include "services/accounts/RankedMatches.h"
#include "services/rooms/MatchOffer.h"
#include "services/rooms/SnapshotChunk.h"

#include <atomic>
#include <functional>
#include <optional>
#include <vector>

namespace vorlan {

struct MatchEnd {
    int32_t Tick = 0;
    int32_t WinningTeam = 0;
};

struct Judgement {
    std::optional<MatchEnd> End;    // once the match has ended
    sim::SimTickChecksum Checksum;  // the newest of those that the clients compare; of tick 0 while there is none
};

// A match that is played along, as its ticks come.
class JudgedMatch {
public:
    virtual ~JudgedMatch() = default;
    virtual Judgement PlayOn(const std::vector<sim::SimTickInput>& ticks) = 0;  // the next ones in their order
    virtual sim::SimSnapshot Frame() const = 0;                                 // the newest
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
    std::future<Judgement> PlayOn(std::shared_ptr<Case> match, std::vector<sim::SimTickInput> ticks);
    std::future<PackedFrame> Frame(std::shared_ptr<Case> match);

    void Begin(const std::string& matchId, const std::vector<accounts::RankedPlayer>& players);
    // Whether it could be booked.
    std::future<bool> End(
        const std::string& matchId, const std::vector<std::string>& present, std::optional<int32_t> winningTeam);

private:
    template <class Result>
    std::future<Result> Ask(std::shared_ptr<Case> match, std::function<Result(JudgedMatch&)> question);
    std::future<bool> Book(std::function<void()> entry);

    const Judge judge;
    accounts::RankedMatches& results;
    std::atomic<size_t> cases = 0;
    std::array<TaskThread, 4> judges;
    TaskThread books;
};

}  // namespace vorlan
