#pragma once

#include "net/GameService.h"

#include <memory>

namespace vorlan {

// Runs a service inside the process, for the clients in it.
class EmbeddedService {
public:
    explicit EmbeddedService(std::unique_ptr<GameService> service);
    std::unique_ptr<GameConnection> Connect(const std::string& userId);
    void Update(double now);

private:
    struct State {
        std::unique_ptr<GameService> Service;
        double Time = 0;
    };
    class Connection;
    std::shared_ptr<State> state;  // connections may outlive the rest
};

}  // namespace vorlan
