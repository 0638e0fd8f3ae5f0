#pragma once

#include "engine/objects/Engine.h"
#include "net/GameNetwork.h"
#include "services/rooms/MatchRules.h"
#include "services/rooms/Regions.h"
#include "services/rooms/RoomClient.h"

namespace vorlan {

// The game's connections to the services between players. They hear what is new at the start of each frame.
class RealtimeServices {
public:
    explicit RealtimeServices(Engine& engine);
    static RealtimeServices& Current() { return Engine::Current().Part<RealtimeServices>(); }

    // Takes the place of all others where it is set: a test's own lines, late and torn.
    static inline std::function<std::unique_ptr<GameConnection>(GameServiceNumber, CloudRegionCode)> OpenLine;
    static inline std::string Server;  // as it prints its address; without one all services run inside the game
    // For the rooms inside the game. Without them nobody there finds strangers to fight.
    static inline std::function<std::unique_ptr<MatchRules>()> MakeRules;

    // A line for the player who is logged in. `none` is the nearest region.
    std::unique_ptr<GameConnection> Connect(GameServiceNumber service, CloudRegionCode region);
    // Another player's to the services inside the game, for tests.
    std::unique_ptr<GameConnection> ConnectInside(GameServiceNumber service, const std::string& userId);

    RoomClient rooms;
    CloudRegionCode chosenRegion = CloudRegionCode::none;  // by the player; without one he fights in the nearest
    CloudRegionCode leftRegion = CloudRegionCode::none;    // for the bots; a friend may have led him there

private:
    const std::unique_ptr<MatchRules> rules;
    EmbeddedService embeddedRooms, embeddedChat;
    std::unique_ptr<GameNetwork> network;  // once it is needed
    Subscription update;
};

}  // namespace vorlan
