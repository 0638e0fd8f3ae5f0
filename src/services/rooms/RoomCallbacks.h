#pragma once

#include "services/rooms/MatchOffer.h"
#include "services/rooms/Room.h"

#include <span>

namespace vorlan {

// What a room client tells, on the main thread, in the order in which it happened. By then the client's own state says
// the same.
class RoomCallbacks {
public:
    virtual void OnConnectedToPhoton() {}  // reached the service; not in offline mode
    virtual void OnConnectedToMaster() {}  // ready for lobbies and rooms; also after leaving a room
    virtual void OnFailedToConnectToPhoton() {}
    virtual void OnConnectionFail() {}  // nobody asked for it; OnDisconnectedFromPhoton follows
    virtual void OnDisconnectedFromPhoton() {}

    virtual void OnJoinedLobby() {}
    virtual void OnLeftLobby() {}
    virtual void OnReceivedRoomListUpdate() {}  // of this client or of the one that only lists

    virtual void OnCreatedRoom() {}  // OnJoinedRoom follows
    virtual void OnJoinedRoom() {}
    virtual void OnPhotonCreateRoomFailed(const std::string&) {}
    virtual void OnPhotonJoinRoomFailed(const std::string&) {}
    virtual void OnPhotonRandomJoinFailed(const std::string&) {}
    virtual void OnLeftRoom() {}  // OnConnectedToMaster follows

    virtual void OnPhotonPlayerConnected(const RoomMember&) {}
    virtual void OnPhotonPlayerDisconnected(const RoomMember&) {}  // no longer in the list of players
    virtual void OnMasterClientSwitched(const RoomMember&) {}
    virtual void OnPhotonCustomRoomPropertiesChanged(const PropertyTable&) {}
    virtual void OnPhotonPlayerPropertiesChanged(const RoomMember&, const PropertyTable&) {}
    virtual void OnRpc(const RoomMember&, const std::string&, std::span<const uint8_t>) {}  // caller, name, arguments

    virtual void OnMatchOffered(const MatchOffer&) {}
    virtual void OnMatchEntered(const MatchPlace&) {}
    virtual void OnMatchRefused(const std::string&) {}

protected:
    ~RoomCallbacks() = default;
};

}  // namespace vorlan
