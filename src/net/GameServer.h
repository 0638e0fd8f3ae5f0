#pragma once

#include "net/GameService.h"
#include "net/PacketSeal.h"

#include <map>
#include <memory>

namespace vorlan {

// Lets clients all over the world talk to services. Each worker is a thread with a port of its own, since one can't bear
// thousands of players; which of them a client comes to makes no difference to the services.
class GameServer {
public:
    struct Settings {
        std::string Address;  // of this machine, all when empty
        uint16_t Port = 0;    // of the first worker; the others follow
        int Workers = 1;
        int ConnectionsOfOneAddress = 1024;  // to each worker; a whole school may sit behind one
    };
    struct Guest {
        std::string UserId;
        ConnectionKey Key;
    };
    // Who may come in with that pass; none when it is forged or too old.
    using Doorkeeper = std::function<std::optional<Guest>(std::string_view passName)>;

    // Opens its ports or throws. Services are known to clients by their numbers and must outlive the server.
    GameServer(Settings settings, std::map<uint32_t, GameService*> services, Doorkeeper doorkeeper);
    ~GameServer();

    double Delay99() const;        // seconds within which 99 % of all fast messages have left
    double CostOfMessage() const;  // seconds that its threads have computed, for each of these

private:
    class Worker;
    class Patiences;
    std::vector<int64_t> FastMessages() const;  // by how long they have waited

    std::unique_ptr<Patiences> patiences;
    std::vector<std::unique_ptr<Worker>> workers;
};

}  // namespace vorlan
