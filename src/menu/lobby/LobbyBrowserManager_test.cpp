/*
 * Opens the room list in a running menu, lets other clients open, close and leave rooms, and
 * compares the rows with what is expected. The tests cover the order of rows, the return after a
 * room or a broken line, and whether the waiting panel shows.
 */
#include "menu/lobby/LobbyBrowserManager.h"

#include "menu/lobby/LobbyFixture.h"

namespace vorlan {
namespace {

struct LobbyBrowserTest : LobbyFixture {
    // From top to bottom; rooms that are gone in brackets.
    std::string Listed() {
        std::string names;
        for (SceneObject* row : menu->Find("Rooms/List/Content")->Children()) {
            // RemoveRows switches rows off before destroying them, so inactive ones don't count.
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
    // B has been gone for more than a second, so D takes its place at the top instead of going
    // below A.
    OpenRoom("d");
    EXPECT_EQ(Listed(), "D C A ");
    // Closing and opening forgets all places, so the rooms are sorted by name again.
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
    // CRComeBack pauses for two seconds before it tries, so one second wouldn't do.
    Wait(4);
    EXPECT_EQ(Listed(), "A ");
}

TEST_F(LobbyBrowserTest, NobodyWaitsForALineThatHeHas) {
    SceneObject& list = *menu->Find("Rooms");
    // The order matters: the first round makes the line that the second finds.
    for (const bool isConnected : {false, true}) {
        if (!isConnected) RealtimeServices::Current().rooms.SetOfflineMode(true);  // for bots, who need none
        coveredFrames = 0;
        list.SetActive(true);
        // Wait counts only after each step, so the moment of opening is added here.
        coveredFrames += LobbyManager::Instance()->connectingPanel->IsActive();
        Wait();
        EXPECT_EQ(coveredFrames == 0, isConnected);
        list.SetActive(false);
    }
}

}  // namespace
}  // namespace vorlan
