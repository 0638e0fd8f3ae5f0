#include "services/rooms/Referee.h"

#include "base/Log.h"

namespace vorlan {

Referee::Referee(Judge judge, accounts::RankedMatches& results) : judge(std::move(judge)), results(results) {}

std::shared_ptr<Referee::Case> Referee::Open(MatchOffer offer) {
    return std::make_shared<Case>(Case{std::move(offer), judges[cases++ % judges.size()]});
}

template <class Result>
std::future<Result> Referee::Ask(std::shared_ptr<Case> match, std::function<Result(JudgedMatch&)> question) {
    TaskThread& thread = match->Thread;
    return thread.Do([this, match = std::move(match), question = std::move(question)]() -> Result {
        try {
            if (!match->Match) match->Match = judge(match->Offer);
            return question(*match->Match);
        } catch (const std::exception& error) { LogError("A ranked match can't be judged: {0}", error.what()); }
        return {};
    });
}

std::future<Judgement> Referee::PlayOn(std::shared_ptr<Case> match, std::vector<sim::SimTickInput> ticks) {
    return Ask<Judgement>(
        std::move(match), [ticks = std::move(ticks)](JudgedMatch& judged) { return judged.PlayOn(ticks); });
}

// Packing takes longer than a tick, and whoever waits for it here keeps up no match.
std::future<PackedFrame> Referee::Frame(std::shared_ptr<Case> match) {
    return Ask<PackedFrame>(std::move(match), [](const JudgedMatch& judged) { return ToMessages(judged.Frame()); });
}

void Referee::Begin(const std::string& matchId, const std::vector<accounts::RankedPlayer>& players) {
    Book([=, this] { results.Begin(matchId, players); });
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
