#pragma once

#include "services/accounts/RankedMatches.h"
#include "services/rooms/MatchOffer.h"
#include "services/rooms/RoomMatch.h"
#include "sim/kernel/SimReplay.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <thread>

namespace vorlan {

// Decides ranked matches by playing them again, so that nobody has to be believed. That takes a while, so it has a thread
// of its own.
class Referee {
public:
    // The team that won; none when the match isn't over.
    using Judge = std::function<std::optional<int>(const sim::SimReplay&)>;

    struct Question {
        std::string MatchId;
        MatchOffer Offer;
        std::shared_ptr<RoomMatch> Match;
        std::vector<accounts::RankedPlayer> Players;
        std::vector<std::string> Present;  // by their ids
        bool IsAbandoned = false;          // nobody is left who could play it to its end
    };

    // The judge knows matches with this content only.
    Referee(Judge judge, uint64_t contentHash, accounts::RankedMatches& results);
    ~Referee();  // once all has been done that it was asked for

    uint64_t ContentHash() const { return contentHash; }
    void Begin(std::string matchId, std::vector<accounts::RankedPlayer> players);
    std::future<std::optional<int>> Ask(Question question);  // the team that won; none when the match isn't over

private:
    void Add(std::function<void()> task);
    void Work();
    std::optional<int> Decide(const Question& question);

    const Judge judge;
    const uint64_t contentHash;
    accounts::RankedMatches& results;
    std::mutex mutex;
    std::condition_variable hasNews;
    std::deque<std::function<void()>> tasks;
    bool isClosing = false;
    std::thread worker;
};

}  // namespace vorlan
