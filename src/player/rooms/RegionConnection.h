#pragma once

#include "net/GameNetwork.h"
#include "services/rooms/Regions.h"

#include <string>
#include <vector>

namespace vorlan {

// Where the service lets players meet, as it tells itself. Without an answer yet that is where the accounts are.
std::vector<CloudRegionCode> OfferedRegions();

// A line to one of a region's services. It asks the player's accounts for a pass first. Without a region it tries all of
// them, and the one that answers first is the nearest.
class RegionConnection : public GameConnection {
public:
    RegionConnection(
        GameNetwork& network, const std::string& server, GameServiceNumber service, CloudRegionCode region);

    State CurrentState() const override;
    bool IsCutOff() const override;
    void Send(GameMessage message) override;
    std::optional<GameMessage> Receive() override;

private:
    // Shared with the answer that brings the pass.
    struct Lines {
        std::vector<std::unique_ptr<GameConnection>> All;  // that are being tried
        bool IsWaiting = true;                             // for the pass
        std::string Player;                                // whose pass it is
    };
    std::shared_ptr<Lines> lines = std::make_shared<Lines>();
    std::unique_ptr<GameConnection> chosen;
    std::vector<GameMessage> unsent;
};

}  // namespace vorlan
