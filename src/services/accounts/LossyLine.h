#pragma once

#include "services/accounts/Accounts.h"

#include <algorithm>
#include <memory>
#include <random>
#include <vector>

namespace vorlan::accounts {

// The way to the service on a bad day, for tests: answers are late, overtake each other or never come. Who owns the
// service may put another one in its place meanwhile.
struct LossyLine {
    struct Answer {
        int64_t due;
        AnswerMessage message;
    };
    std::unique_ptr<Accounts>& service;
    std::mt19937 random;
    int64_t frame = 0;  // counted by the test
    int64_t lastUse = 0;
    int longestDelay = 0;  // frames
    int lossPercent = 0;
    bool losesAnswers = false;  // all of them, though what was asked is done
    std::vector<Answer> answers;

    bool Happens(int percent) { return int(random() % 100) < percent; }
    void Send(const CallMessage& call) {
        lastUse = frame;
        if (Happens(lossPercent)) return;
        AnswerMessage answer = service->Handle(call);
        if (losesAnswers || Happens(lossPercent)) return;
        answers.push_back({frame + int64_t(random() % uint32_t(longestDelay + 1)), std::move(answer)});
    }
    std::optional<AnswerMessage> Receive() {
        const auto due = std::ranges::find_if(answers, [&](const Answer& answer) { return answer.due <= frame; });
        if (due == answers.end()) return std::nullopt;
        lastUse = frame;
        AnswerMessage message = std::move(due->message);
        answers.erase(due);
        return message;
    }

    struct Transport : AccountsTransport {
        explicit Transport(LossyLine& line) : line(line) {}
        void Send(CallMessage call) override { line.Send(call); }
        std::optional<AnswerMessage> Receive() override { return line.Receive(); }
        LossyLine& line;
    };
};

}  // namespace vorlan::accounts
