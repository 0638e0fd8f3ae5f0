#pragma once

#include "menu/lobby/ServerSelectButton.h"
#include "menu/lobby/UIRoomTemplate.h"
#include "services/rooms/RoomCallbacks.h"
#include "ui/MenuScreen.h"

#include <set>

namespace vorlan {

// The list of rooms that friends have opened in the region. Whoever aims at one finds it where he has seen it: while the list
// is open its rows stay, and new ones stand below, or where one is gone.
class LobbyBrowserManager : public Component, RoomCallbacks {
public:
    static LobbyBrowserManager* Instance();  // none outside the menu

    Ref<Label> totalPlayersConnected;
    Ref<SceneObject> noLobbiesFound;
    Ref<UIRoomTemplate> roomTemplate;  // copied for each room
    Ref<SceneObject> emptyRoomFiller;  // below a single room, so that the list looks like one
    Ref<SceneObject> roomList;
    std::string serverSelectKeyPrefix = "menu.region";
    Ref<ToggleGroup> serverSelectWrapper;
    Ref<ServerSelectButton> serverSelectButton;  // copied for each region

    void OnCreateRoom();
    void JoinRoom(const std::string& name, bool asSpectator);
    void OnSwitchRegion(CloudRegionCode region);

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnReceivedRoomListUpdate() override { hasNews = true; }
    void OnConnectedToMaster() override;
    void OnDisconnectedFromPhoton() override { hasNews = true; }

    void Search();
    static Routine CRComeBack();
    void ShowRegions();
    void ReadRooms();
    void ReadRoom(const RoomInfo& room, int place);
    void Order();
    void ReplaceGone();
    void ShowRows(bool haveChanged);

    Subscription news;
    std::map<std::string, ListedRoom> rooms;          // by name, as the next two
    std::map<std::string, Ref<UIRoomTemplate>> rows;  // of those in sight
    std::set<std::string> erroredRooms;               // can't be shown; forgotten with the next search
    std::vector<ListedRoom*> order;                   // from top to bottom
    int firstRow = 0;                                 // of those in sight
    std::map<CloudRegionCode, Ref<ServerSelectButton>> regions;
    bool hasNews = false;
};

}  // namespace vorlan
