/*
 * Opens the lines to the room and chat services and keeps them running once a frame. Connect
 * decides where a line leads: to OpenLine if that is set, to the services inside the game if
 * Server is empty, and otherwise over the network. The room client calls it through the function
 * it gets in the constructor.
 */
#include "player/rooms/RealtimeServices.h"

#include "app/SplashScreenManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/RegionConnection.h"
#include "services/chat/ChatService.h"
#include "services/rooms/RoomService.h"

namespace vorlan {

RealtimeServices::RealtimeServices(Engine& engine)
    : rooms([this](CloudRegionCode region) { return Connect(GameServiceNumber::Rooms, region); }),
      rules(MakeRules ? MakeRules() : nullptr),
      embeddedRooms(
          std::make_unique<RoomService>(std::vector<CloudRegionCode>(), RoomAuthorities{.Rules = rules.get()})),
      embeddedChat(std::make_unique<ChatService>()) {
    update = engine.At(FrameStage::Notices).Add([this, &engine] {
        embeddedRooms.Update(engine.time.unscaledElapsed);
        embeddedChat.Update(engine.time.unscaledElapsed);
        // This is repeated in each frame while the splash screen exists, so a connection begun in
        // the meantime doesn't last either.
        if (SplashScreenManager::Instance()) rooms.Disconnect();  // only those with the same content meet
        rooms.Update(engine.time.unscaledElapsed);
    });
}

std::unique_ptr<GameConnection> RealtimeServices::ConnectInside(GameServiceNumber service, const std::string& userId) {
    return (service == GameServiceNumber::Rooms ? embeddedRooms : embeddedChat).Connect(userId);
}

std::unique_ptr<GameConnection> RealtimeServices::Connect(GameServiceNumber service, CloudRegionCode region) {
    if (OpenLine) return OpenLine(service, region);
    const PlayFabManager* backend = PlayFabManager::Instance();
    if (Server.empty()) return ConnectInside(service, backend ? backend->Account.PlayFabId : "");
    // The network is created with the first line that needs it and then shared by the later ones.
    if (!network) network = std::make_unique<GameNetwork>();
    return std::make_unique<RegionConnection>(*network, Server, service, region);
}

}  // namespace vorlan
