#include "programs/meet/Friend.h"

#include "app/VorlanManager.h"
#include "match/flow/GameManager.h"
#include "menu/lobby/LobbyManager.h"
#include "menu/room/RoomManager.h"
#include "player/rooms/PhotonExtensionMethods.h"

#include <algorithm>

namespace vorlan {

using PhotonExtensionMethods::Realtime;

constexpr float Patience = 4;       // without a room before he opens one
constexpr float TimeToGather = 15;  // seconds

void Friend::LiveOn(float seconds) {
    time += seconds;
    hasPlayed |= GameManager::SimRunning();
    if (time < nextPress || hasPlayed || !VorlanManager::Instance()->InMenuScene()) return;
    nextPress = time + 1;
    if (hasGivenUp) LobbyManager::Instance()->OnLeaveRoom();
    else if (!Realtime().InRoom()) FindRoom();
    else if (time > TimeToGather) GetReady();
}

void Friend::FindRoom() {
    LobbyManager& lobby = *LobbyManager::Instance();
    VorlanManager::onlineMode = true;
    if (!Realtime().InsideLobby())
        return lobby.InitialiseAndConnect(CloudRegionCode::none, [] { Realtime().JoinLobby(); }, {});
    const std::vector<RoomInfo>& rooms = Realtime().RoomList();
    auto isOpen = [](const RoomInfo& room) { return room.Open && !PhotonExtensionMethods::IsStarted(&room); };
    const auto room = std::ranges::find_if(rooms, isOpen);
    if (room != rooms.end()) lobby.JoinRoom(room->Name, {}, {});
    else if (time > Patience) lobby.CreateRoom({});
}

void Friend::GetReady() const {
    RoomManager& manager = *RoomManager::Instance();
    const CustomRoom& room = manager.CurrentRoom();
    const RoomPlayer* own = room.LocalPlayer();
    if (!own || own->isReady) return;
    const std::vector<int> free = room.FreePlaces();
    if (room.MayBeReady()) manager.OnToggleReady();
    else if (Realtime().IsMasterClient() && !free.empty()) manager.OnAddBot(free.front());
}

}  // namespace vorlan
