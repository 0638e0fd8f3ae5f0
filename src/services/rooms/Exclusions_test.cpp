#include "services/rooms/Exclusions.h"

#include "services/rooms/RoomClient.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/RoomService.h"

#include <gtest/gtest.h>

using namespace vorlan;

namespace {

struct ExclusionsTest : testing::Test {
    EmbeddedService service{std::make_unique<RoomService>()};
    double now = 100;
    RoomClient ada = Player("ada"), ben = Player("ben"), cid = Player("cid"), eve = Player("eve");

    ExclusionsTest() {
        for (RoomClient* client : {&ada, &ben, &cid, &eve}) client->Connect(CloudRegionCode::eu, "1");
        Step();
    }
    RoomClient Player(const std::string& name) {
        return RoomClient([this, name](CloudRegionCode) { return service.Connect(name); });
    }
    void Step() {
        service.Update(now += 0.5);
        for (RoomClient* client : {&ada, &ben, &cid, &eve}) client->Update(now);
    }
    void Open(RoomClient& host, const std::string& name, const std::string& next) {
        host.LeaveRoom();
        Step();
        host.CreateRoom(name, {.Properties = {{RoomKeys::NextRoomName, next}}});
        Step();
        EXPECT_TRUE(host.InRoom()) << name;
    }
    bool Comes(RoomClient& guest, const std::string& room) {
        guest.LeaveRoom();
        Step();
        guest.JoinRoom(room);
        Step();
        return guest.InRoom();
    }
    void PutOut(RoomClient& host, RoomClient& guest) {
        ASSERT_TRUE(Comes(guest, host.CurrentRoom()->Name));
        host.CloseConnection(guest.LocalPlayer().ActorNumber);
        Step();
        ASSERT_FALSE(guest.InRoom());
    }
    void EndMatch(RoomClient& host) {
        host.SetRoomProperties({{RoomKeys::RematchRoomName, "rematch"}});
        Step();
    }
    void Invite(RoomClient& host, const std::string& name) {
        host.SetLocalProperties({{PlayerKeys::Invited, R"([{"UserId": ")" + name + R"("}])"}});
        Step();
    }
};

TEST_F(ExclusionsTest, StrangersPutNobodyOutOfOthersRooms) {
    Open(ada, "ada's", "next");
    EXPECT_TRUE(Comes(cid, "ada's"));
    EndMatch(ada);
    for (const char* room : {"ada's", "next", "rematch"}) {
        Open(eve, "before " + std::string(room), room);
        PutOut(eve, ben);
    }
    EXPECT_TRUE(Comes(ben, "ada's"));
    Open(cid, "next", "last");
    EXPECT_TRUE(Comes(ben, "next"));
    Open(ada, "rematch", "next");
    EXPECT_TRUE(Comes(ben, "rematch"));
}

TEST_F(ExclusionsTest, StrangersMakeNoRoomWhereOthersGo) {
    const auto makes = [this](RoomClient& maker, const std::string& room) {
        maker.LeaveRoom();
        Step();
        maker.CreateRoom(room, {});
        Step();
        return maker.InRoom();
    };
    Open(ada, "ada's", "next");
    EXPECT_TRUE(Comes(cid, "ada's"));
    EndMatch(ada);
    eve.GetCustomRoomList(DefaultLobby, "");
    Step();
    ASSERT_EQ(eve.RoomList().size(), 1u);
    EXPECT_NE(eve.RoomList().at(0).Properties.at(RoomKeys::RematchRoomName), PropertyValue("rematch"));
    for (const char* room : {"rematch", "next"}) EXPECT_FALSE(makes(eve, room)) << room;
    Open(cid, "rematch", "next");
    EXPECT_TRUE(Comes(ben, "rematch"));
    ada.LeaveRoom();
    for (const char* room : {"ada's", "next"}) EXPECT_FALSE(makes(eve, room)) << room;
    EXPECT_TRUE(makes(ben, "next"));
}

TEST_F(ExclusionsTest, GuestsDecideForTheirOwnRoomAlone) {
    Open(ada, "ada's", "next");
    PutOut(ada, eve);
    EXPECT_TRUE(Comes(cid, "ada's"));
    EndMatch(ada);
    Open(cid, "rematch", "next");
    PutOut(cid, ben);
    EXPECT_FALSE(Comes(eve, "rematch"));
    Invite(cid, "eve");
    EXPECT_TRUE(Comes(eve, "rematch"));
    EXPECT_FALSE(Comes(ben, "rematch"));
    Open(ada, "next", "last");
    EXPECT_TRUE(Comes(ben, "next"));
    EXPECT_FALSE(Comes(eve, "next"));
}

TEST_F(ExclusionsTest, WhomTheirHostInvitesBackMayComeToAllRoomsOfHisFriends) {
    Open(ada, "ada's", "next");
    ada.SetLocalProperties({{PlayerKeys::Spectator, true}});
    PutOut(ada, ben);
    EXPECT_TRUE(Comes(cid, "ada's"));
    EndMatch(ada);
    Open(ada, "rematch", "next");
    Open(cid, "next", "last");
    for (const char* room : {"rematch", "next"}) EXPECT_FALSE(Comes(ben, room)) << room;
    Invite(ada, "ben");
    for (const char* room : {"rematch", "next"}) EXPECT_TRUE(Comes(ben, room)) << room;
}

}  // namespace
