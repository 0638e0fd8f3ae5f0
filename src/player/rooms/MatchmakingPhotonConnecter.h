#pragma once

#include "engine/objects/Component.h"
#include "services/rooms/RoomClient.h"

namespace vorlan {

// A second connection beside the game's own. It sees the lists of rooms while the player is in one himself.
class MatchmakingPhotonConnecter : public Component, RoomCallbacks {
public:
    bool Connected() const { return client && client->ConnectedAndReady(); }
    bool Disconnected() const { return !client || client->IsIdle(); }
    void Connect(CloudRegionCode region);  // and into the default lobby; another region takes a moment longer
    void Disconnect();

    const std::vector<RoomInfo>& GetRoomList() const;                             // the last one that came
    bool GetCustomRoomList(const std::string& lobby, const std::string& filter);  // whether it could be asked for
    Listeners<> RoomListUpdated;

private:
    void OnCreate() override;
    void OnFrame() override;
    void OnQuit() override { Disconnect(); }
    void OnConnectedToMaster() override { client->JoinLobby(); }
    void OnReceivedRoomListUpdate() override { RoomListUpdated.Call(); }

    std::unique_ptr<RoomClient> client;
    std::optional<CloudRegionCode> wanted;  // as long as somebody needs the lists
    std::optional<CloudRegionCode> asked;   // when it connected last
    double triedTime = -1e9, askedTime = 0;
    Subscription news;
};

}  // namespace vorlan
