#pragma once

#include "net/GameNetwork.h"
#include "services/accounts/ConnectionTokens.h"
#include "services/rooms/Regions.h"

namespace vorlan {

std::string VersionOfGame();  // as the games beside this program say it; only those of one version meet

// The way of the crowd's players to the rooms of a server whose data folder is at hand. They need no accounts, as
// long as nobody fights for his ratings.
class Entrance {
public:
    // The address is as the server prints it.
    Entrance(std::string server, const std::filesystem::path& data, int workers);

    std::string LogIn(const std::string& device) const;  // makes its account if there is none; returns its id
    GameNetwork::Pass PassOf(const std::string& player) const;
    // Numbers spread players over the server's workers.
    std::unique_ptr<GameConnection> Connect(GameNetwork& network, unsigned number, const GameNetwork::Pass& pass,
        GameServiceNumber service = GameServiceNumber::Rooms) const;

private:
    const std::string server;
    const RegionAddress place;
    const Clock clock;
    const accounts::ConnectionTokens tokens;
};

}  // namespace vorlan
