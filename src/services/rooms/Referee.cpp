#include "services/rooms/Referee.h"

#include "base/Log.h"

namespace vorlan {

Referee::Referee(Judge judge, accounts::RankedMatches& results) : judge(std::move(judge)), results(results) {}

std::shared_ptr<Referee::Case> Referee::Open(MatchOffer offer) {
    return std::make_shared<Case>(Case{std::move(offer), judges[cases++ % judges.size()]});
}

std::future<std::optional<MatchEnd>> Referee::PlayOn(
    std::shared_ptr<Case> match, std::vector<sim::SimTickInput> ticks) {
    TaskThread& thread = match->Thread;
    return thread.Do([this, match = std::move(match), ticks = std::move(ticks)]() -> std::optional<MatchEnd> {
        try {
            if (!match->Match) match->Match = judge(match->Offer);
            return match->Match->PlayOn(ticks);
        } catch (const std::exception& error) { LogError("A ranked match can't be judged: {0}", error.what()); }
        return std::nullopt;
    });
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
