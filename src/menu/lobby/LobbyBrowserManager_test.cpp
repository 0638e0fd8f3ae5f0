#include "menu/lobby/LobbyBrowserManager.h"

#include "app/ServiceWatch.h"
#include "engine/objects/SceneFile.h"
#include "match/flow/MatchManager.h"
#include "menu/lobby/LobbyManager.h"
#include "player/account/GameFixture.h"
#include "player/rooms/RealtimeServices.h"
#include "services/accounts/AccountsFixture.h"

#include <deque>

namespace vorlan {
namespace {

struct LobbyBrowserTest : accounts::AccountsFixture {
    accounts::LossyLine line{.service = accounts};
    GameFixture game{line, folder};
    std::deque<RoomClient> hosts;
    SceneObject* menu = nullptr;

    LobbyBrowserTest() {
        NewObject("Matches").AddComponent<MatchManager>();
        game.WaitUntilQuiet();
        menu = &game.engine.Adopt(ReadObjectTree(ParseJson("menu", R"({"name": "Menu", "components": [
            {"type": "Rectangle"}, {"type": "Canvas"}, {"type": "MenuManager", "managers": ["Lobby", "Rooms"]}
        ], "children": [{"template": "rooms/Lobby"}, {"template": "rooms/Rooms"}]})")),
            nullptr);
    }

    void Wait() {
        for (int frame = 0; frame < 60; ++frame) {
            game.Step();
            for (RoomClient& host : hosts) host.Update(game.engine.time.unscaledElapsed);
        }
    }
    RoomClient& OpenRoom(const std::string& name) {
        RoomClient& host = hosts.emplace_back([name](CloudRegionCode) {
            return RealtimeServices::Current().ConnectInside(GameServiceNumber::Rooms, name);
        });
        host.Connect(CloudRegionCode::none, VorlanManager::Instance()->PhotonGameVersion());
        Wait();
        host.CreateRoom(name,
            {.LobbyKeys = {"C0", "C6"}, .Properties = {{"C0", 1}, {"C6", int(VorlanManager::Instance()->Platform())}}});
        Wait();
        return host;
    }
    // From top to bottom; rooms that are gone in brackets.
    std::string Listed() {
        std::string names;
        for (SceneObject* row : menu->Find("Rooms/List/Content")->Children()) {
            if (!row->IsActive() || !row->GetComponent<UIRoomTemplate>()) continue;
            const std::string name = row->Find("Name")->GetComponent<Label>()->text;
            names += CanvasGroup::IsInteractable(*row) ? name + " " : "(" + name + ") ";
        }
        return names;
    }
};

TEST_F(LobbyBrowserTest, RoomsStayWhereTheyWereSeenWhileTheListIsOpen) {
    RoomClient& b = OpenRoom("b");
    OpenRoom("c");
    menu->Find("Rooms")->SetActive(true);
    Wait();
    ASSERT_EQ(Listed(), "B C ");
    OpenRoom("a");
    EXPECT_EQ(Listed(), "B C A ");
    b.SetOpen(false);  // while it counts down
    Wait();
    EXPECT_EQ(Listed(), "(B) C A ");
    b.SetOpen(true);
    Wait();
    EXPECT_EQ(Listed(), "B C A ");
    b.LeaveRoom();
    Wait();
    Wait();
    OpenRoom("d");
    EXPECT_EQ(Listed(), "D C A ");
    menu->Find("Rooms")->SetActive(false);
    menu->Find("Rooms")->SetActive(true);
    Wait();
    EXPECT_EQ(Listed(), "A C D ");
}

TEST_F(LobbyBrowserTest, TheListIsThereAgainAfterARoomAndAfterABrokenLine) {
    OpenRoom("a");
    SceneObject& list = *menu->Find("Rooms");
    RoomClient& own = RealtimeServices::Current().rooms;
    list.SetActive(true);
    Wait();
    LobbyManager::Instance()->CreateRoom(Company::People);
    Wait();
    ASSERT_TRUE(own.InRoom());
    list.SetActive(false);
    list.SetActive(true);  // the way back leads there before he has left the room
    LobbyManager::Instance()->LeaveRoomAnd({}, true);
    Wait();
    EXPECT_EQ(Listed(), "A ");
    own.Disconnect();
    for (int i = 0; i < 4; ++i) Wait();
    EXPECT_EQ(Listed(), "A ");
}

TEST_F(LobbyBrowserTest, ThePlayerMeetsOthersInTheRegionOfHisChoiceOrWhereAFriendIs) {
    LobbyManager& lobby = *LobbyManager::Instance();
    const RoomClient& own = RealtimeServices::Current().rooms;
    lobby.SwitchToRegion(CloudRegionCode::us, {});
    Wait();
    lobby.CreateRoom(Company::Bots);
    Wait();
    lobby.OnLeaveRoom();
    Wait();
    lobby.CreateRoom(Company::People);
    Wait();
    EXPECT_EQ(own.CurrentRegion(), CloudRegionCode::us);
    MatchManager::Instance()->JoinRoom("asia|CustomRoom|his", "", {}, {});
    Wait();
    lobby.CreateRoom(Company::People);
    Wait();
    EXPECT_TRUE(own.InRoom());
    EXPECT_EQ(own.CurrentRegion(), CloudRegionCode::asia);
    lobby.OnLeaveRoom();
    Wait();
    lobby.CreateRoom(Company::Bots);
    Wait();
    lobby.OnLeaveRoom();
    Wait();
    lobby.CreateRoom(Company::People);
    Wait();
    EXPECT_EQ(own.CurrentRegion(), CloudRegionCode::asia);
    lobby.OnLeaveRoom();
    Wait();
    lobby.CreateRoom(Company::Bots);
    Wait();
    lobby.OnLeaveRoom();
    ServiceWatch::Current().Follow("http://127.0.0.1:1");  // nobody answers there
    Wait();
    ASSERT_FALSE(VorlanManager::HasInternet());
    lobby.SwitchToRegion(CloudRegionCode::us, {});
    Wait();
    ServiceWatch::Current().Follow("");
    lobby.CreateRoom(Company::People);
    Wait();
    EXPECT_EQ(own.CurrentRegion(), CloudRegionCode::us);
}

TEST_F(LobbyBrowserTest, TheWayFromAMatchToFriendsLeavesThePlayerAloneAtHisOtherDevice) {
    RoomClient& computer = OpenRoom(PlayFabAccount::Instance().PlayFabId);
    LobbyManager::Instance()->MeetAgain({{.Name = "last", .Properties = {{"NextRoomName", "next"}}}});
    for (int i = 0; i < 7; ++i) Wait();
    EXPECT_TRUE(computer.InRoom());
    computer.Disconnect();
    LobbyManager::Instance()->MeetAgain({{.Name = "last", .Properties = {{"NextRoomName", "next"}}}});
    Wait();
    EXPECT_TRUE(RealtimeServices::Current().rooms.InRoom());
}

// The room's page may be open already, and would have none.
TEST_F(LobbyBrowserTest, WhoeverGetsNoRoomAmongOthersHasOneOfHisOwn) {
    RoomClient& own = RealtimeServices::Current().rooms;
    LobbyManager::Instance()->InitialiseAndConnect(CloudRegionCode::none, Company::People, {}, {});
    Wait();
    while (own.ConnectedAndReady()) {  // until he has opened too many
        own.CreateRoom("a", {});
        while (!own.ConnectedAndReady()) game.Step();
        if (!own.LeaveRoom()) break;
        while (!own.ConnectedAndReady()) game.Step();
    }
    LobbyManager::Instance()->OpenOwnRoom();
    Wait();
    EXPECT_TRUE(own.InRoom());
    EXPECT_TRUE(LobbyManager::Instance()->AwaitsLine());
}

// Also when he hears of it while he looks at the list, or comes out of a match.
TEST_F(LobbyBrowserTest, ABannedPlayerEntersNoRoom) {
    OpenRoom("a");
    LobbyManager& lobby = *LobbyManager::Instance();
    const auto isLetIn = [&](const std::function<void()>& way) {
        way();
        Wait();
        return RealtimeServices::Current().rooms.InRoom();
    };
    PlayFabAccount::Instance().isBanned = true;
    EXPECT_FALSE(isLetIn([&] { lobby.CreateRoom(Company::People); }));
    EXPECT_FALSE(isLetIn([&] { lobby.MeetAgain({{.Name = "last", .Properties = {{"NextRoomName", "a"}}}}); }));
    EXPECT_FALSE(isLetIn([&] { lobby.JoinRoom("a", {}, {}); }));
    PlayFabAccount::Instance().isBanned = false;
    EXPECT_TRUE(isLetIn([&] { lobby.JoinRoom("a", {}, {}); }));
}

}  // namespace
}  // namespace vorlan
