#pragma once

#include "net/PacketSeal.h"

#include <memory>
#include <string>

namespace vorlan {

// A device's connections to game servers. A thread of its own keeps them alive while the game loads.
class GameNetwork {
public:
    // Everything goes out from the address, from any of this machine when it is empty.
    explicit GameNetwork(const std::string& localAddress = {});
    ~GameNetwork();

    // What proves to the server who this is: a name that is shown to it, and a key that never travels.
    struct Pass {
        std::string Name;
        ConnectionKey Key;
    };
    // `address` is "name:port", and `service` the one that is wanted there. Messages may be sent at once.
    std::unique_ptr<GameConnection> Connect(const std::string& address, uint32_t service, Pass pass);

private:
    class Link;
    struct Shared;
    std::shared_ptr<Shared> shared;
};

}  // namespace vorlan
