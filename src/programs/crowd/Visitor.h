#pragma once

#include "services/rooms/RoomClient.h"
#include "sim/kernel/SimRelayLink.h"

#include <map>

namespace vorlan {

// Sits down at a table with others and plays a match that nobody simulates.
class Visitor final : RoomCallbacks {
public:
    struct Table {
        std::string Name;
        int Places = 4;
        bool IsForRatings = false;  // then the service makes the match, and its referee follows it
    };
    Visitor(Table table, bool isHost, RoomClient::Connector connector);

    void Update(double now);

    int Ticks() const { return ticks; }
    std::function<void(double seconds)> TickCame = [](double) {};  // after he has seen it, as it was predicted

private:
    void OnConnectedToMaster() override;
    void OnPhotonJoinRoomFailed(const std::string&) override;
    void OnCreatedRoom() override;
    void OnPhotonPlayerConnected(const RoomMember& player) override;
    void OnMatchOffered(const MatchOffer&) override { client.EnterMatch(); }
    void OnMatchEntered(const MatchPlace& place) override;

    const Table table;
    const bool isHost;
    RoomClient client;
    Subscription news;
    std::optional<sim::SimRelayLink> link;
    double updatedTime = 0;
    std::map<int, double> shownAt;  // ticks that haven't come yet
    int shownTick = 0;              // the next one
    int ticks = 0;
};

}  // namespace vorlan
