#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace vorlan {

// Ordered messages arrive whole and in order; fast ones may be lost, come late or overtake each other.
enum class Channel : uint8_t { Ordered, Fast };

struct GameMessage {
    Channel channel = Channel::Ordered;
    std::vector<uint8_t> bytes;
};

// A client's line to a service between players. Destroying it hangs up.
class GameConnection {
public:
    enum class State { Connecting, Open, Lost };

    virtual ~GameConnection() = default;
    virtual State CurrentState() const = 0;
    virtual bool IsCutOff() const { return false; }  // lost, since no server answers this device at all
    virtual void Send(GameMessage message) = 0;
    virtual std::optional<GameMessage> Receive() = 0;
};

}  // namespace vorlan
