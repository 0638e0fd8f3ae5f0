#include "menu/lobby/LobbyBrowserManager.h"
#include "app/OptionalParts.h"

#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/objects/AuthoredType.h"
#include "menu/lobby/LobbyManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RegionConnection.h"
#include "ui/MenuManager.h"

#include <algorithm>

namespace vorlan {

using namespace PhotonExtensionMethods;

VORLAN_COMPONENT(LobbyBrowserManager, Component,
    (totalPlayersConnected, noLobbiesFound, roomTemplate, emptyRoomFiller, roomList, serverSelectKeyPrefix,
        serverSelectWrapper, serverSelectButton),
    (OnCreateRoom))

LobbyBrowserManager* LobbyBrowserManager::Instance() { return MenuManager::Get<LobbyBrowserManager>(); }

void LobbyBrowserManager::OnCreate() { news = Realtime().Add(*this); }

void LobbyBrowserManager::OnEnable() {
    erroredRooms.clear();
    for (const auto& [name, row] : std::exchange(activeRooms, {}))
        if (row) Destroy(&row->Object());
    ShowRegions();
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
    const auto current = regions.find(Realtime().CurrentRegion());
    if (current != regions.end() && current->second) current->second->Mark();
    if (!Realtime().InsideLobby()) Realtime().JoinLobby();
}

void LobbyBrowserManager::ShowRegions() {
    for (const auto& [region, button] : std::exchange(regions, {}))
        if (button) Destroy(&button->Object());
    for (const CloudRegionCode region : OfferedRegions()) {
        ServerSelectButton& button = Instantiate(*serverSelectButton, &serverSelectWrapper->Object());
        button.Initialise(region, *serverSelectWrapper, serverSelectKeyPrefix);
        button.Object().SetActive(true);
        regions[region] = button;
    }
}

void LobbyBrowserManager::OnFrame() {
    if (totalPlayersConnected) totalPlayersConnected->text = std::to_string(std::max(0, Realtime().PlayersOnline()));
    if (std::exchange(hasNews, false)) ShowRooms();
}

// Rooms that one can play in stand first.
void LobbyBrowserManager::ShowRooms() {
    constexpr int MostNewRows = 10;
    rowsToCreate = MostNewRows;
    std::set<std::string_view> shown;
    for (const RoomInfo& room : Realtime().RoomList()) {
        const bool isShown = GetRoomType(&room) == RoomTypes::CustomRoom && CanJoin(room);
        if (isShown && !erroredRooms.contains(room.Name) && Show(room)) shown.insert(room.Name);
    }
    std::erase_if(activeRooms, [&](const auto& entry) {
        if (shown.contains(entry.first)) return false;
        Destroy(&entry.second->Object());
        return true;
    });
    std::vector<UIRoomTemplate*> rows;
    for (const auto& [name, row] : activeRooms) rows.push_back(row.Get());
    std::ranges::sort(rows, {}, [](const UIRoomTemplate* row) {
        return std::pair(!row->IsPlayable(), std::string_view(row->LinkedRoom().Name));
    });
    for (size_t i = 0; i < rows.size(); ++i)
        if (rows[i]->Object().SiblingIndex() != int(i)) rows[i]->Object().SetSiblingIndex(int(i));
    SetShown(noLobbiesFound, rows.empty());
    SetShown(emptyRoomFiller, rows.size() == 1);
}

bool LobbyBrowserManager::Show(const RoomInfo& room) try {
    Ref<UIRoomTemplate>& row = activeRooms[room.Name];
    if (!row) {
        if (rowsToCreate == 0) {
            activeRooms.erase(room.Name);
            hasNews = true;
            return false;
        }
        --rowsToCreate;
        row = Instantiate(*roomTemplate, roomList.Get());
    }
    row->Refresh(room);
    row->Object().SetActive(true);
    return true;
} catch (const std::exception& error) {
    LogWarning("Error occurred while displaying room in Lobby Browser: {0}", error.what());
    erroredRooms.insert(room.Name);
    return false;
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
