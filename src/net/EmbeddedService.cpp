/*
 * Connects clients to a service by plain calls, with no network between them. A client's message
 * reaches the service within Send, marked with the time of the last Update, while the service's
 * messages wait in a queue until the client fetches them. Each connection shares the state that
 * holds the service, which therefore lives until the last of them is gone.
 */
#include "net/EmbeddedService.h"

#include <deque>

namespace vorlan {

class EmbeddedService::Connection : public GameConnection {
public:
    Connection(std::shared_ptr<EmbeddedService::State> itsService, const std::string& userId)
        : service(std::move(itsService)) {
        // The callbacks hold the line and not the connection, so they can be called even before
        // the id is known, or after the connection has gone.
        id = service->Service->Connect(
            userId, {[line = line](GameMessage message) { line->Messages.push_back(std::move(message)); },
                        [line = line] { line->IsClosed = true; }});
    }
    ~Connection() override { service->Service->Disconnect(id); }

    State CurrentState() const override {
        return line->IsClosed && line->Messages.empty() ? State::Lost : State::Open;  // the rest is still to be read
    }

    void Send(GameMessage message) override {
        // A message that the service refuses closes the line, and later ones are dropped without a
        // word.
        if (!line->IsClosed && !service->Service->Receive(id, message, service->Time)) line->IsClosed = true;
    }

    std::optional<GameMessage> Receive() override {
        if (line->Messages.empty()) return std::nullopt;
        GameMessage message = std::move(line->Messages.front());
        line->Messages.pop_front();
        return message;
    }

private:
    struct Line {
        std::deque<GameMessage> Messages;  // to the client
        bool IsClosed = false;
    };
    std::shared_ptr<EmbeddedService::State> service;
    std::shared_ptr<Line> line = std::make_shared<Line>();
    int id = 0;
};

EmbeddedService::EmbeddedService(std::unique_ptr<GameService> service)
    : state(std::make_shared<State>(State{std::move(service)})) {}

std::unique_ptr<GameConnection> EmbeddedService::Connect(const std::string& userId) {
    return std::make_unique<Connection>(state, userId);
}

void EmbeddedService::Update(double now) {
    state->Time = now;
    state->Service->Update(now, {});
}

}  // namespace vorlan
