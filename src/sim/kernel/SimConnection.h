#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace vorlan::sim {

// A client's way to the relay of its match. Messages may be lost, come late or overtake each other.
class SimConnection {
public:
    virtual ~SimConnection() = default;
    virtual void Send(std::vector<uint8_t> message) = 0;
    virtual std::optional<std::vector<uint8_t>> Receive() = 0;
};

}  // namespace vorlan::sim
