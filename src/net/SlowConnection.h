#pragma once

#include "net/GameConnection.h"

#include <algorithm>
#include <deque>
#include <memory>
#include <random>

namespace vorlan {

// A line on which everything takes up to 300 ms, in its order. Tests put it between a client and its service, and move
// the time.
class SlowConnection : public GameConnection {
public:
    SlowConnection(std::unique_ptr<GameConnection> itsLine, const double& itsTime, std::mt19937& itsRandom)
        : line(std::move(itsLine)), time(itsTime), random(itsRandom) {}

    State CurrentState() const override { return line->CurrentState(); }
    void Send(GameMessage message) override { Put(toService, std::move(message)); }
    std::optional<GameMessage> Receive() override {
        while (auto message = Take(toService)) line->Send(std::move(*message));
        while (auto message = line->Receive()) Put(toClient, std::move(*message));
        return Take(toClient);
    }

private:
    using Messages = std::deque<std::pair<double, GameMessage>>;  // with the time of their arrival

    void Put(Messages& messages, GameMessage message) {
        const double arrival = time + std::uniform_real_distribution(0.0, 0.3)(random);
        messages.emplace_back(
            messages.empty() ? arrival : std::max(arrival, messages.back().first), std::move(message));
    }
    std::optional<GameMessage> Take(Messages& messages) const {
        if (messages.empty() || messages.front().first > time) return std::nullopt;
        GameMessage message = std::move(messages.front().second);
        messages.pop_front();
        return message;
    }

    std::unique_ptr<GameConnection> line;
    const double& time;
    std::mt19937& random;
    Messages toService, toClient;
};

}  // namespace vorlan
