#pragma once

#include "base/TaskThread.h"
#include "services/accounts/RankedMatches.h"
#include "services/rooms/MatchOffer.h"
#include "services/rooms/SnapshotChunk.h"
#include "sim/kernel/SimTickStore.h"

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

// Decides ranked matches by playing them along, so that nobody has to be believed. Others he plays for whoever needs their
// frame when nobody is there who could tell it. That takes time, and so do the books; each has threads of its own.
class Referee {
public:
    using Judge = std::function<std::unique_ptr<JudgedMatch>(const MatchOffer&)>;

    Referee(Judge judge, accounts::RankedMatches& results);

    struct Desk;
    // One match before the referee. He does in their order what he is asked to do with it.
    class Case {
    public:
        Case(MatchOffer itsOffer, Desk& itsDesk) : offer(std::move(itsOffer)), desk(itsDesk) {}
        bool IsBusy() const;
        bool IsLost() const { return isLost; }  // it can't be played, or not any more

    private:
        friend Referee;
        using Task = std::function<bool(Case&)>;  // does a piece of it, and says whether that was the last one
        void Open(const Judge& judge);
        void Do(const std::function<void(JudgedMatch&)>& what);  // nothing with a match that can't be played

        const MatchOffer offer;
        Desk& desk;
        std::atomic<int32_t> ticksLeft = 0;  // of what has happened long ago
        std::atomic<bool> isLost = false;
        bool isOpened = false;  // by the thread
        std::unique_ptr<JudgedMatch> match;
        mutable std::mutex mutex;  // for what follows
        std::deque<Task> tasks;
    };
    // Where matches wait for a thread.
    struct Desk {
        std::mutex Mutex;
        std::vector<std::shared_ptr<Case>> Waiting;
        TaskThread Thread;
    };
    std::shared_ptr<Case> Open(MatchOffer offer, bool isRanked = true);
    std::future<Judgement> PlayOn(const std::shared_ptr<Case>& match, std::vector<sim::SimTickInput> ticks);
    void PlayOn(const std::shared_ptr<Case>& match, sim::SimTickRange ticks);
    std::future<PackedFrame> Frame(const std::shared_ptr<Case>& match);

    // Whether it could be booked, as for its end.
    std::future<bool> Begin(const std::string& matchId, const std::vector<accounts::RankedPlayer>& players);
    std::future<bool> End(
        const std::string& matchId, const std::vector<std::string>& present, std::optional<int32_t> winningTeam);

private:
    template <class Result>
    std::future<Result> Ask(const std::shared_ptr<Case>& match, std::function<Result(JudgedMatch&)> question);
    void Add(const std::shared_ptr<Case>& match, Case::Task task);
    void Wait(const std::shared_ptr<Case>& match);
    void TakeTurn(Desk& desk);
    bool Work(Case& match);  // whether there is more to do
    std::future<bool> Book(std::function<void()> entry);

    const Judge judge;
    accounts::RankedMatches& results;
    std::atomic<size_t> cases = 0;
    std::array<Desk, 4> judges;
    std::array<Desk, 2> players;  // of unranked matches, so that no verdict waits for them
    TaskThread books;
};

}  // namespace vorlan
