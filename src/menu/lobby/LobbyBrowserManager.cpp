#include "menu/lobby/LobbyBrowserManager.h"
#include "app/OptionalParts.h"

#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "menu/lobby/LobbyManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "ui/MenuManager.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

VORLAN_COMPONENT(LobbyBrowserManager, Component,
    (servers, totalPlayersConnected, noLobbiesFound, roomTemplate, emptyRoomFiller, roomList, serverSelectKeyPrefix,
        serverSelectWrapper, serverSelectButton),
    (OnCreateRoom))

LobbyBrowserManager* LobbyBrowserManager::Instance() { return MenuManager::Get<LobbyBrowserManager>(); }

void LobbyBrowserManager::OnCreate() { news = Realtime().Add(*this); }

void LobbyBrowserManager::OnEnable() {
    erroredRooms.clear();
    hasNews = true;
    VorlanManager::onlineMode = true;
    LobbyManager::Instance()->InitialiseAndConnect(CloudRegionCode::none,
        [self = Ref(*this)] {
            if (self) self->Search();
        },
        {});
}

// Also when somebody has come back here from a room.
void LobbyBrowserManager::OnConnectedToMaster() {
    hasNews = true;
    if (Object().IsActiveInHierarchy()) Search();
}

void LobbyBrowserManager::Search() {
    if (regions.empty()) ShowRegions();
    const auto current = regions.find(Realtime().CurrentRegion());
    if (current != regions.end() && current->second) current->second->Mark();
    if (!Realtime().InsideLobby()) Realtime().JoinLobby();
}

void LobbyBrowserManager::ShowRegions() {
    if (!serverSelectButton || !serverSelectWrapper) return;
    for (const ServerConfig& server : servers) {
        if (!server.enabled) continue;
        ServerSelectButton& button = Instantiate(*serverSelectButton, &serverSelectWrapper->Object());
        button.Initialise(server.region, *serverSelectWrapper, serverSelectKeyPrefix);
        button.Object().SetActive(true);
        regions[server.region] = button;
    }
}

void LobbyBrowserManager::OnFrame() {
    if (totalPlayersConnected) totalPlayersConnected->text = std::to_string(std::max(0, Realtime().PlayersOnline()));
    if (std::exchange(hasNews, false)) ShowRooms();
}

// Rooms that one can play in stand first.
void LobbyBrowserManager::ShowRooms() {
    std::vector<const RoomInfo*> rooms;
    for (const RoomInfo& room : Realtime().RoomList()) {
        const bool isShown = GetRoomType(&room) == RoomTypes::CustomRoom && CanJoin(room);
        if (isShown && !erroredRooms.contains(room.Name)) rooms.push_back(&room);
    }
    std::ranges::sort(
        rooms, {}, [](const RoomInfo* room) { return std::pair(!CanPlayInRoom(*room), std::string_view(room->Name)); });
    std::erase_if(activeRooms, [&](const auto& entry) {
        auto isSame = [&](const RoomInfo* room) { return room->Name == entry.first; };
        if (std::ranges::any_of(rooms, isSame)) return false;
        if (entry.second) Destroy(&entry.second->Object());
        return true;
    });
    for (size_t i = 0; i < rooms.size(); ++i) Show(*rooms[i], int(i));
    SetShown(noLobbiesFound, activeRooms.empty());
    SetShown(emptyRoomFiller, activeRooms.size() == 1);
}

void LobbyBrowserManager::Show(const RoomInfo& room, int position) {
    Ref<UIRoomTemplate>& entry = activeRooms[room.Name];
    if (!entry) entry = Instantiate(*roomTemplate, roomList.Get());
    try {
        entry->Refresh(room);
        entry->Object().SetActive(true);
        entry->Object().SetSiblingIndex(position);
    } catch (const std::exception& error) {
        LogWarning("Error occurred while displaying room in Lobby Browser: {0}", error.what());
        Destroy(&entry->Object());
        activeRooms.erase(room.Name);
        erroredRooms.insert(room.Name);
    }
}

void LobbyBrowserManager::OnCreateRoom() { LobbyManager::Instance()->CreateRoom({}); }

void LobbyBrowserManager::JoinRoom(const std::string& name, bool asSpectator) {
    if (!asSpectator) return LobbyManager::Instance()->JoinRoom(name, {}, {});
    SetSpectator(Realtime().LocalPlayer(), true, true);
    LobbyManager::Instance()->JoinRoom(name, {}, [] { ClearSpectator(Realtime().LocalPlayer(), true); });
}

void LobbyBrowserManager::OnSwitchRegion(CloudRegionCode region) {
    if (region == Realtime().CurrentRegion()) return;
    erroredRooms.clear();
    LobbyManager::Instance()->SwitchToRegion(region, [self = Ref(*this)] {
        if (self) self->Search();
    });
}

}  // namespace vorlan
