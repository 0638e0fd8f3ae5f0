/*
 * Joins the game's room client to the room service that runs inside the game, and keeps both going
 * each frame.
 */
#include "rooms/properties/RealtimeServices.h"

#include "services/rooms/RoomService.h"

namespace vorlan {

RealtimeServices::RealtimeServices(Engine& engine)
    : rooms([this](CloudRegionCode region) { return ConnectToRooms(region, "player"); }),
      embeddedRooms(std::make_unique<RoomService>()) {
    // The service is updated before the client. Both get unscaled time, so slowing the game
    // doesn't slow the rooms.
    update = engine.At(FrameStage::Notices).Add([this, &engine] {
        embeddedRooms.Update(engine.time.unscaledElapsed);
        rooms.Update(engine.time.unscaledElapsed);
    });
}

std::unique_ptr<GameConnection> RealtimeServices::ConnectToRooms(CloudRegionCode, const std::string& userId) {
    return embeddedRooms.Connect(userId);
}

}  // namespace vorlan
