#include "services/rooms/RankedMatch.h"

#include <sodium.h>

#include <algorithm>

namespace vorlan {
namespace {

constexpr double SecondsBetweenQuestions = 5;  // playing a match again costs something, and anybody can ask

}  // namespace

static std::string NewMatchId() {
    uint8_t bytes[16];
    char text[2 * sizeof bytes + 1];
    randombytes_buf(bytes, sizeof bytes);
    return sodium_bin2hex(text, sizeof text, bytes, sizeof bytes);
}

RankedMatch::RankedMatch(Referee& referee, const MatchOffer& offer, std::shared_ptr<RoomMatch> match)
    : referee(referee), id(NewMatchId()), offer(offer), match(std::move(match)) {}

void RankedMatch::Enter(const accounts::RankedPlayer& player) {
    if (std::ranges::count(present, player.PlayFabId) == 0) present.push_back(player.PlayFabId);
    const bool isKnown = std::ranges::count(players, player.PlayFabId, &accounts::RankedPlayer::PlayFabId) > 0;
    if (!isKnown && !hasBegun) players.push_back(player);
}

void RankedMatch::Leave(const std::string& playFabId) {
    if (std::erase(present, playFabId) > 0) lastLeaver = playFabId;
}

Referee::Question RankedMatch::QuestionNow() const { return {id, offer, match, players, present}; }

std::optional<int> RankedMatch::Update(double now) {
    if (!hasBegun) {
        std::lock_guard lock(match->Mutex);
        hasBegun = match->Relay.HasStarted();
        if (hasBegun) referee.Begin(id, players);
    }
    if (answer.valid()) return TakeAnswer();
    if (!hasBegun || !isAsked || isDecided || now < nextQuestionTime) return std::nullopt;
    isAsked = false;
    nextQuestionTime = now + SecondsBetweenQuestions;
    answer = referee.Ask(QuestionNow());
    return std::nullopt;
}

std::optional<int> RankedMatch::TakeAnswer() try {
    if (answer.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return std::nullopt;
    const std::optional<int> winner = answer.get();
    isDecided = winner.has_value();
    return winner;
} catch (const std::future_error&) {  // it couldn't be booked
    isAsked = true;
    return std::nullopt;
}

// Whoever stayed longest was the last who could win.
void RankedMatch::Abandon() {
    if (!hasBegun || isDecided) return;
    Referee::Question question = QuestionNow();
    question.Present = {lastLeaver};
    question.IsAbandoned = true;
    referee.Ask(std::move(question));
}

}  // namespace vorlan
