#include "player/rooms/MatchmakingPhotonConnecter.h"

#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "player/rooms/RealtimeServices.h"

namespace vorlan {

VORLAN_COMPONENT(MatchmakingPhotonConnecter, Component, (), ())

void MatchmakingPhotonConnecter::OnCreate() {
    client = std::make_unique<RoomClient>(
        [](CloudRegionCode region) { return RealtimeServices::Current().Connect(GameServiceNumber::Rooms, region); });
    news = client->Add(*this);
}

void MatchmakingPhotonConnecter::OnFrame() { client->Update(Time().unscaledElapsed); }

void MatchmakingPhotonConnecter::Connect(CloudRegionCode region) {
    // Lists of another region would say that a room is gone. The next call comes in here again.
    if (Connected() && client->CurrentRegion() != region) return client->Disconnect();
    if (Disconnected()) client->Connect(region, VorlanManager::Instance()->PhotonGameVersion(), true);
}

void MatchmakingPhotonConnecter::Disconnect() {
    if (!Disconnected()) client->Disconnect();
}

const std::vector<RoomInfo>& MatchmakingPhotonConnecter::GetRoomList() const {
    static const std::vector<RoomInfo> none;
    return client ? client->RoomList() : none;
}

bool MatchmakingPhotonConnecter::GetCustomRoomList(const std::string& lobby, const std::string& filter) {
    return Connected() && client->GetCustomRoomList(lobby, filter);
}

}  // namespace vorlan
