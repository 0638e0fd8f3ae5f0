#pragma once

#include "net/GameConnection.h"

#include <array>
#include <span>

namespace vorlan {

using ConnectionKey = std::array<uint8_t, 32>;
using Challenge = std::array<uint8_t, 32>;  // drawn anew by the server for each connection

// Keeps one connection's packets secret and genuine. Both ends derive their keys from the key of the connection and
// from the server's challenge, so that nothing recorded elsewhere or earlier is taken for new.
class PacketSeal {
public:
    enum class End { Client, Server };
    PacketSeal(const ConnectionKey& key, const Challenge& challenge, End end);

    static Challenge NewChallenge();

    std::vector<uint8_t> Close(const GameMessage& message);
    // None when the packet was changed, comes from somebody else, or was here before.
    std::optional<std::vector<uint8_t>> Open(Channel channel, std::span<const uint8_t> packet);

private:
    // Which numbers have been here: the newest, and a bit for each of those right before it.
    struct Seen {
        uint32_t Newest = 0;
        uint64_t Before = 0;
        bool Take(uint32_t number, bool inOrder);
    };

    std::array<uint8_t, 32> sendKey, receiveKey;
    std::array<uint32_t, 2> sent{};  // by channel
    std::array<Seen, 2> seen;
};

}  // namespace vorlan
