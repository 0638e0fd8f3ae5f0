#pragma once

#include "engine/objects/Engine.h"
#include "services/rooms/RoomClient.h"

namespace vorlan {

// The game's connections to the services between players. They hear what is new at the start of each frame.
class RealtimeServices {
public:
    explicit RealtimeServices(Engine& engine);
    static RealtimeServices& Current() { return Engine::Current().Part<RealtimeServices>(); }

    // Opens a line to the room service; without an address the one inside the game answers.
    std::unique_ptr<GameConnection> ConnectToRooms(CloudRegionCode region, const std::string& userId);

    RoomClient rooms;

private:
    EmbeddedService embeddedRooms;
    Subscription update;
};

}  // namespace vorlan
