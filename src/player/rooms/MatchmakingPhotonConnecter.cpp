/*
 * Keeps a room client connected for its room lists as long as somebody asks for them. Connect only
 * notes the wanted region; OnFrame compares it with the one asked for last and disconnects or
 * connects step by step.
 */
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

// It ends when nobody has asked for long. Lists of another region would say that a room is gone.
void MatchmakingPhotonConnecter::OnFrame() {
    constexpr double Rest = 30;
    client->Update(Time().unscaledElapsed);
    // Connect and GetCustomRoomList renew the time, GetRoomList doesn't.
    if (wanted && Time().unscaledElapsed > askedTime + Rest) Disconnect();
    if (!wanted) return;
    // A new region first ends the old connection; a later frame that finds the client idle opens
    // the next.
    if (Connected() && asked != wanted) client->Disconnect();
    constexpr double SecondsBetweenTries = 2;
    if (!Disconnected() || Time().unscaledElapsed < triedTime + SecondsBetweenTries) return;
    triedTime = Time().unscaledElapsed;
    asked = wanted;
    client->Connect(*asked, VorlanManager::Instance()->PhotonGameVersion(), LineUse::List);
}

void MatchmakingPhotonConnecter::Connect(CloudRegionCode region) {
    // Lets a change of region skip the pause between tries, while repeated calls for the same
    // region keep it.
    if (asked != region) triedTime = -1e9;
    wanted = region;
    askedTime = Time().unscaledElapsed;
}

void MatchmakingPhotonConnecter::Disconnect() {
    // Cleared first, or OnFrame would connect again.
    wanted.reset();
    if (!Disconnected()) client->Disconnect();
}

const std::vector<RoomInfo>& MatchmakingPhotonConnecter::GetRoomList() const {
    // Static because a reference to it is returned.
    static const std::vector<RoomInfo> none;
    return client ? client->RoomList() : none;
}

bool MatchmakingPhotonConnecter::GetCustomRoomList(const std::string& lobby, const std::string& filter) {
    askedTime = Time().unscaledElapsed;
    return Connected() && client->GetCustomRoomList(lobby, filter);
}

}  // namespace vorlan
