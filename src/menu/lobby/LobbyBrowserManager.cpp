/*
 * Keeps the custom rooms that can be joined and draws rows for the part in view. Opening the list
 * clears the old state, makes the region buttons, asks LobbyManager for a line and starts the
 * routine that renews a broken one. Search then joins the lobby and has the rooms watched. News
 * from the service sets hasNews, and the next OnFrame turns it into rooms, rooms into order, and
 * order into rows. Since order points into rooms, it must be rebuilt whenever an entry is removed.
 */
#include "menu/lobby/LobbyBrowserManager.h"

#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/canvas/Layout.h"
#include "engine/controls/ScrollView.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/MatchManager.h"
#include "menu/lobby/LobbyManager.h"
#include "player/account/PlayFabManager.h"
#include "player/rooms/PhotonExtensionMethods.h"
#include "player/rooms/RegionConnection.h"
#include "ui/MenuManager.h"

#include <algorithm>
#include <tuple>

namespace vorlan {

using namespace PhotonExtensionMethods;

VORLAN_COMPONENT(LobbyBrowserManager, Component,
    (totalPlayersConnected, noLobbiesFound, roomTemplate, emptyRoomFiller, roomList, serverSelectKeyPrefix,
        serverSelectWrapper, serverSelectButton),
    (OnCreateRoom))

LobbyBrowserManager* LobbyBrowserManager::Instance() { return MenuManager::Get<LobbyBrowserManager>(); }

// Made once and kept while the list is closed, so callbacks come then too; Search checks for that.
void LobbyBrowserManager::OnCreate() { news = Realtime().Add(*this); }

static void RemoveRows(const std::map<std::string, Ref<UIRoomTemplate>>& rows) {
    for (const auto& [name, row] : rows) {
        if (!row) continue;
        row->Object().SetActive(false);  // it takes no place any more
        Destroy(&row->Object());
    }
}

void LobbyBrowserManager::OnEnable() {
    erroredRooms.clear();
    order.clear();
    rooms.clear();
    RemoveRows(std::exchange(rows, {}));
    // Comes before connecting, as Search looks up the button of the current region to mark it.
    ShowRegions();
    hasNews = true;
    // With no action for failure, LobbyManager shows its own room error, unless the account is
    // banned.
    LobbyManager::Instance()->InitialiseAndConnect(CloudRegionCode::none, Company::People,
        [self = Ref(*this)] {
            if (self) self->Search();
        },
        {});
    StartRoutine(CRComeBack());
}

// His line may break while he looks, or the server restart. Whatever he presses meanwhile goes first.
Routine LobbyBrowserManager::CRComeBack() {
    constexpr float Pause = 2;  // before each try
    const auto mayTry = [] {
        return Realtime().IsIdle() && !LobbyManager::Instance()->IsBusy() && VorlanManager::HasInternet() &&
               PlayFabManager::Instance()->LoggedIn();
    };
    do {
        co_await Until(mayTry);
        co_await RealSeconds(Pause);
        // Asked again, since he may have started something or lost his internet during the pause.
        // Success needs no step here: OnConnectedToMaster starts the search.
        if (mayTry()) co_await CRReachRooms(Company::People, CloudRegionCode::none, LineUse::Return);
    } while (!Realtime().IsReplaced());
    MatchManager::TellWhyLineEnded();
}

void LobbyBrowserManager::OnDisable() { Realtime().WatchRooms(false); }

// Also when somebody has come back here from a room.
void LobbyBrowserManager::OnConnectedToMaster() {
    hasNews = true;
    Search();
}

void LobbyBrowserManager::Search() {
    if (!Object().IsActiveInHierarchy()) return;  // he has gone on while he was connected
    const auto current = regions.find(Realtime().CurrentRegion());
    if (current != regions.end() && current->second) current->second->Mark();
    // LobbyManager's callback and OnConnectedToMaster may both lead here for one connection, so a
    // second run must do no harm.
    if (!Realtime().InsideLobby()) Realtime().JoinLobby();
    Realtime().WatchRooms(true);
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
    if (totalPlayersConnected) totalPlayersConnected->text = InThousands(std::max(0, Realtime().PlayersOnline()));
    // Cleared before reading, because ReadRooms sets it again when rooms are left for the next
    // frame.
    const bool haveChanged = std::exchange(hasNews, false);
    if (haveChanged) ReadRooms();
    ShowRows(haveChanged);
}

static bool AreSame(const RoomInfo& a, const RoomInfo& b) {
    return a.Name == b.Name && a.PlayerCount == b.PlayerCount && a.Properties == b.Properties;
}

// Whatever changes in one of many rooms comes with the whole list. What was told before the player was in a room is old.
void LobbyBrowserManager::ReadRooms() {
    // With 45 new rooms, three frames read 20, 20 and 5. Each goes through the whole list again,
    // but unchanged rooms don't count.
    int roomsToRead = 20;  // in this frame; the others follow
    std::map<std::string, ListedRoom> before = std::exchange(rooms, {});
    const bool hasList = Realtime().KnowsRooms();
    static const std::vector<RoomInfo> none;
    for (const RoomInfo& room : hasList ? Realtime().RoomList() : none) {
        const bool isListed = GetRoomType(&room) == RoomTypes::CustomRoom && CanJoin(room);
        if (!isListed || erroredRooms.contains(room.Name)) continue;
        // Taking the entry out means that in the end before holds just the rooms no longer listed.
        // Its place is passed on even if the room is read anew.
        auto known = before.extract(room.Name);
        const bool isKnown = known && !known.mapped().GoneAt && AreSame(known.mapped().Info, room);
        const int place = known ? known.mapped().Place : INT_MAX;
        // A changed room whose turn hasn't come keeps its old state instead of dropping out for a
        // frame.
        if (known && (isKnown || roomsToRead == 0)) rooms.insert(std::move(known));
        if (isKnown) continue;
        if (roomsToRead > 0) ReadRoom(room, place);
        else hasNews = true;
        roomsToRead = std::max(roomsToRead - 1, 0);
    }
    if (!rooms.empty()) {
        // value_or keeps the time of the first miss, so further news doesn't prolong the wait. If
        // no room is listed at all, the gone ones go too and the list is empty at once.
        for (auto& [name, room] : before) room.GoneAt = room.GoneAt.value_or(Time().unscaledElapsed);
        rooms.merge(before);
    }
    Order();
    // While a connection is being made or the list is awaited, an empty list proves nothing, so
    // the notice stays hidden.
    SetShown(noLobbiesFound, order.empty() && (hasList || Realtime().IsIdle()));
    SetShown(emptyRoomFiller, order.size() == 1);
}

// Nobody aims any more at those that are gone, which would fill the list in time.
void LobbyBrowserManager::ReplaceGone() {
    // In seconds, and a minimum: a gone room stays until news is read and a room without a place
    // can take its own.
    constexpr double TimeToSee = 1;
    const auto isOver = [this](const auto& entry) {
        const ListedRoom& room = entry.second;
        return room.Place != INT_MAX && room.GoneAt && Time().unscaledElapsed > *room.GoneAt + TimeToSee;
    };
    for (auto& [name, room] : rooms) {
        if (room.Place != INT_MAX) continue;
        const auto gone = std::ranges::find_if(rooms, isOver);
        if (gone == rooms.end()) return;
        room.Place = gone->second.Place;
        // INT_MAX stands for no place yet, so this is never the entry the loop is at, and the
        // loop's iterator stays valid.
        rooms.erase(gone);
    }
}

// At first those stand above that one can play in.
void LobbyBrowserManager::Order() {
    ReplaceGone();
    order.clear();
    for (auto& [name, room] : rooms) order.push_back(&room);
    std::ranges::sort(order, {}, [](const ListedRoom* room) {
        return std::tuple(room->Place, !room->IsPlayable, std::string_view(room->Info.Name));
    });
    // While some rooms are unread, new ones keep INT_MAX, so that the next batch is still sorted
    // in among them. With B at 0 and C at 1, a new A ends up at 2.
    const bool isWhole = !hasNews;
    for (int i = 0; isWhole && i < int(order.size()); ++i) order[size_t(i)]->Place = i;
}

// If ListedRoom throws, nothing has been inserted. The name is remembered so that later updates
// skip the room, and the others are still read.
void LobbyBrowserManager::ReadRoom(const RoomInfo& room, int place) try {
    rooms.emplace(room.Name, ListedRoom(room)).first->second.Place = place;
} catch (const std::exception& error) {
    LogWarning("Error occurred while displaying room in Lobby Browser: {0}", error.what());
    erroredRooms.insert(room.Name);
}

// Those in sight, and one more at each end for keys to go on to. Space stands for all others.
void LobbyBrowserManager::ShowRows(bool haveChanged) {
    const ScrollView& view = *roomList->GetComponentInParents<ScrollView>();
    LayoutGroup& column = *roomList->GetComponent<LayoutGroup>();
    const float step = roomTemplate->Object().GetRectangle()->Size().y + column.spacing;
    const int count = int(order.size()), most = int(view.Viewport().Size().y / step) + 3;
    // With 30 rooms, a step of 50, a view 400 high and an offset of 230, most is 11 and first is
    // 3. Rows 3 to 13 exist, with padding of 150 before them and 800 after.
    const int first = std::clamp(int(view.Offset().y / step) - 1, 0, std::max(count - most, 0));
    if (!haveChanged && first == firstRow) return;
    firstRow = first;
    const int end = std::min(first + most, count);
    column.padding.w = step * float(first);
    column.padding.y = step * float(count - end);
    auto before = std::exchange(rows, {});
    for (int i = first; i < end; ++i) {
        const ListedRoom& room = *order[size_t(i)];
        // A room that stays in view keeps its row object. before[] adds an empty entry for a
        // newcomer, and the erase below takes it out, leaving only rows to remove.
        Ref<UIRoomTemplate>& row = rows[room.Info.Name] = before[room.Info.Name];
        if (!row) row = Instantiate(*roomTemplate, roomList.Get());
        before.erase(room.Info.Name);
        row->Show(room);
        row->Object().SetActive(true);
        if (row->Object().SiblingIndex() != i - first) row->Object().SetSiblingIndex(i - first);
    }
    RemoveRows(before);
}

void LobbyBrowserManager::OnCreateRoom() { LobbyManager::Instance()->CreateRoom(Company::People); }

void LobbyBrowserManager::JoinRoom(const std::string& name, bool asSpectator) {
    LobbyManager::Instance()->JoinRoom(name, {}, {}, asSpectator);
}

void LobbyBrowserManager::OnSwitchRegion(CloudRegionCode region) {
    if (region == Realtime().CurrentRegion()) return;
    erroredRooms.clear();
    // Also called when the region can't be reached and he lands in the nearest, so Search marks
    // the one he is really in.
    LobbyManager::Instance()->SwitchToRegion(region, [self = Ref(*this)] {
        if (self) self->Search();
    });
}

}  // namespace vorlan
