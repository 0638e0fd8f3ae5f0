/*
 * Four players use room clients against an embedded room service, and the tests ask who can then
 * open a room or come into it. The clock moves by Step alone; Sit takes no step, but the other
 * helpers that act on a room do. A helper that asks also acts: Opens and Comes take the player out
 * of his room and on success leave him in the new one, so the order of the checks is part of a
 * test.
 */
#include "services/rooms/Exclusions.h"

#include "services/rooms/RoomClient.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/RoomService.h"
#include "sim/kernel/Serialize.h"

#include <gtest/gtest.h>

using namespace vorlan;

namespace {

struct ExclusionsTest : testing::Test {
    // Stands before the clients, whose connections are made through it, so it is there first and
    // goes last.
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
        // What was asked before a Step is answered after it, so the helpers ask, step once and
        // look. A reserved name lasts 200 seconds or 400 steps, more than a test here takes.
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
        // An ASSERT here ends this helper alone, and the test goes on with its next line.
        ASSERT_TRUE(Comes(guest, host.CurrentRoom()->Name));
        host.CloseConnection(guest.LocalPlayer().ActorNumber);
        Step();
        ASSERT_FALSE(guest.InRoom());
    }
    static void Sit(std::vector<RoomClient*> fighters) {  // the first one is their host
        // Seats are numbered from 0 in the given order. Without a step in between they go out
        // together with the start of a match.
        for (int place = 0; const RoomClient* each : fighters)
            fighters.front()->SetPlayerProperties(each->LocalPlayer().ActorNumber, {{PlayerKeys::RoomIndex, place++}});
    }
    // Until it is taken back or ends, whoever comes in only watches.
    void Fight(RoomClient& host, std::vector<RoomClient*> fighters) {
        Sit(fighters);
        // The count stays 4 however many fight. A later test tells this match by it from one with
        // 7.
        host.OfferMatch({.Session = {.PlayerCount = 4}});
        Step();
        for (RoomClient* each : fighters) each->EnterMatch();
        Step();
    }
    bool Opens(RoomClient& maker, const std::string& room) {
        maker.LeaveRoom();
        Step();
        maker.CreateRoom(room, {});
        Step();
        return maker.InRoom();
    }
    void EndMatch(RoomClient& host) {
        // A host without a match fights one alone first, and is a friend and a rival by that.
        if (!host.OfferedMatch()) Fight(host, {&host});
        host.SetLocalProperties({{PlayerKeys::HasSeenEnd, true}});
        host.SetRoomProperties({{RoomKeys::RematchRoomName, "rematch"}});
        Step();
    }
    void Invite(RoomClient& host, const std::string& name) {
        // For eve the property reads [{"UserId": "eve"}], a list of one player.
        host.SetLocalProperties({{PlayerKeys::Invited, R"([{"UserId": ")" + name + R"("}])"}});
        Step();
    }
};

TEST_F(ExclusionsTest, StrangersPutNobodyOutOfOthersRooms) {
    Open(ada, "ada's", "next");
    EXPECT_TRUE(Comes(cid, "ada's"));
    // cid is present at the end, so he becomes a friend and may open "next" below, but not the
    // rematch, which ada opens since she has fought.
    EndMatch(ada);
    for (const char* room : {"ada's", "next", "rematch"}) {
        // All three names are reserved by ada's room already, so a room of eve's that leads there
        // leaves ada's decisions on them in place, and ben is out of eve's room alone.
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
    Open(ada, "ada's", "next");
    EXPECT_TRUE(Comes(cid, "ada's"));
    // Without its plus signs "next++" is "next", which is reserved, so both names count as a
    // rematch that is still to come.
    for (const char* room : {"next+", "next++"}) EXPECT_FALSE(Opens(eve, room)) << "before anybody fights in the next";
    Fight(ada, {&ada, &cid});
    EndMatch(ada);
    EXPECT_FALSE(Opens(eve, "ada's+")) << "where they meet if nobody has named the room of their rematch";
    eve.GetCustomRoomList(DefaultLobby, "");
    Step();
    ASSERT_EQ(eve.RoomList().size(), 1u);
    EXPECT_NE(eve.RoomList().at(0).Properties.at(RoomKeys::RematchRoomName), PropertyValue("rematch"));
    for (const char* room : {"rematch", "next"}) EXPECT_FALSE(Opens(eve, room)) << room;
    Open(cid, "rematch", "next");
    EXPECT_TRUE(Comes(ben, "rematch"));
    ada.LeaveRoom();
    for (const char* room : {"ada's", "next"}) EXPECT_FALSE(Opens(eve, room)) << room;
    EXPECT_FALSE(Opens(ben, "next")) << "he has never fought with them";
    EXPECT_TRUE(Opens(cid, "next"));
}

TEST_F(ExclusionsTest, WhoeverHasOnlyLookedInOpensNoRoomWhereFriendsGo) {
    Open(ada, "ada's", "next");
    EXPECT_TRUE(Comes(ben, "ada's"));
    Fight(ada, {&ada, &ben});
    EXPECT_TRUE(Comes(eve, "ada's"));
    eve.EnterMatch();
    Step();
    EXPECT_FALSE(Opens(eve, "next")) << "she could put them out there";
    EXPECT_TRUE(Comes(cid, "ada's"));
    // Exclusions::EndMatch ignores a teller who is no friend himself. Once ben tells it, who has
    // fought, cid becomes a friend by being present, while eve has left already.
    cid.SetLocalProperties({{PlayerKeys::HasSeenEnd, true}});
    Step();
    EXPECT_FALSE(Opens(cid, "next")) << "that is what he says";
    EXPECT_TRUE(Comes(cid, "ada's"));
    ben.SetLocalProperties({{PlayerKeys::HasSeenEnd, true}});  // the host may be lost just now
    Step();
    cid.LeaveRoom();
    EndMatch(ada);
    for (const char* room : {"rematch", "next"}) EXPECT_FALSE(Opens(eve, room)) << room;
    EXPECT_TRUE(Opens(cid, "next")) << "he has seen the end";
}

TEST_F(ExclusionsTest, FriendsWhoHaveFoughtMeetAgainThoughTheirLinesBrokeAtTheEnd) {
    Open(ada, "ada's", "next");
    EXPECT_TRUE(Comes(ben, "ada's"));
    Fight(ada, {&ada, &ben});
    ben.Disconnect();
    Step();
    EndMatch(ada);
    ada.LeaveRoom();
    Step();
    // Since it leads to the same "next", the rematch shares its friends with the first room: ada
    // and ben come from there, cid from here, and each of them may open "next".
    Open(ada, "rematch", "next");
    EXPECT_TRUE(Comes(cid, "rematch"));
    Fight(ada, {&ada, &cid});
    for (RoomClient* each : {&ada, &cid}) each->Disconnect();
    Step();
    for (RoomClient* each : {&ada, &ben, &cid}) {
        each->Connect(CloudRegionCode::eu, "1");
        Step();
        EXPECT_TRUE(Opens(*each, "next"));
        each->LeaveRoom();
        Step();
    }
}

// Whoever is alone leaves his room when his device sleeps.
TEST_F(ExclusionsTest, FriendsFindTheirRematchAlsoFromARoomThatWasMadeAnew) {
    Open(ada, "ada's", "next");
    // Nobody has fought in the first "ada's", so what it may have reserved for a rematch has no
    // rivals, and Exclusions::Open drops that. If it stayed, ben would be refused at the end.
    Open(ada, "ada's", "another");
    for (RoomClient* guest : {&eve, &ben}) EXPECT_TRUE(Comes(*guest, "ada's"));
    eve.LeaveRoom();
    Fight(ada, {&ada, &ben});
    ben.SetLocalProperties({{PlayerKeys::HasSeenEnd, true}});
    for (RoomClient* each : {&ada, &ben}) each->Disconnect();
    Step();
    // By now "ada's+" has ada and ben as rivals, so its reservation outlasts eve's new room, and
    // ben can still use it.
    EXPECT_TRUE(Opens(eve, "ada's")) << "she has been there";
    EXPECT_FALSE(Opens(eve, "ada's+"));
    ben.Connect(CloudRegionCode::eu, "1");
    Step();
    EXPECT_TRUE(Opens(ben, "ada's+"));
}

// While the arena loads nobody has entered yet.
TEST_F(ExclusionsTest, WhoeverHasASeatOnceTheMatchHasBegunIsAFriend) {
    Open(ada, "ada's", "next");
    for (RoomClient* guest : {&ben, &eve}) EXPECT_TRUE(Comes(*guest, "ada's"));
    Sit({&ada, &ben});
    eve.SetRoomProperties({{RoomKeys::Start, true}});
    Step();
    EXPECT_FALSE(Opens(ben, "next")) << "that is what a guest says";
    // His attempt has taken him out of the room, so he needs to come back and take a seat again.
    EXPECT_TRUE(Comes(ben, "ada's"));
    Sit({&ada, &ben});
    ada.SetRoomProperties({{RoomKeys::Start, true}});
    Step();
    EXPECT_FALSE(Opens(eve, "next"));
    EXPECT_TRUE(Opens(ben, "next"));
}

// She could make one that nobody else gets into. In a room of her own she becomes no rival of theirs.
TEST_F(ExclusionsTest, OnlyWhoeverHasFoughtOpensTheRoomOfTheRematch) {
    Open(ada, "ada's", "next");
    for (RoomClient* guest : {&ben, &eve}) EXPECT_TRUE(Comes(*guest, "ada's"));
    Fight(ada, {&ada, &ben});
    // eve sees this end and is a friend by it, which would do for "next". The rematch asks for its
    // rivals instead, and those are ada and ben.
    EndMatch(ada);
    for (const char* room : {"rematch", "ada's+"}) EXPECT_FALSE(Opens(eve, room)) << room;
    for (const char* next : {"next", "rematch"}) {
        // Where her room leads to "next" it shares its friends with ada's, but its set of fighters
        // is its own, so her match adds no rival to ada's.
        Open(eve, "eve's", next);
        Fight(eve, {&eve});
        for (const char* room : {"rematch", "ada's+"}) EXPECT_FALSE(Opens(eve, room)) << room << " after " << next;
    }
    EXPECT_TRUE(Opens(ben, "rematch"));
}

// The others read how their match has ended meanwhile.
TEST_F(ExclusionsTest, FriendsMeetThoughOneOfThemFightsBotsInTheirNextRoom) {
    const auto hostOf = [](const RoomClient& player) {
        return player.CurrentRoom()->Properties.at(RoomKeys::HostPlayerId);
    };
    // In both rounds ada opens the first room and puts eve out. What changes is who hurries ahead;
    // the host is the one who stays behind. The rooms' names differ, so the second round doesn't
    // meet those reserved in the first.
    for (const auto& [hasty, other, host] : {std::tuple(&ada, &ben, "ben"), std::tuple(&ben, &ada, "ada")}) {
        const std::string last = std::string(host) + "'s";
        Open(ada, last, last + " next");
        PutOut(ada, eve);
        for (RoomClient* guest : {&ben, &cid}) EXPECT_TRUE(Comes(*guest, last));
        Fight(ada, {&ada, &ben, &cid});
        EndMatch(ada);
        Open(*hasty, last + " next", last + " after next");
        hasty->SetOpen(false);
        hasty->SetRoomProperties({{RoomKeys::Start, true}});
        Step();
        EXPECT_FALSE(Comes(*other, last + " next"));
        Open(*other, last + "+", last + " third");
        EXPECT_TRUE(other->CurrentRoom()->Properties.contains(RoomKeys::Expected)) << "cid still comes";
        EXPECT_TRUE(Comes(cid, last + "+"));
        EXPECT_FALSE(Comes(eve, last + "+"));
        EXPECT_TRUE(other->IsMasterClient());
        EXPECT_EQ(hostOf(cid), PropertyValue(host));
        Fight(*other, {other, &cid});
        EXPECT_FALSE(Opens(eve, last + "++"));
        EXPECT_FALSE(Opens(*hasty, last + "++")) << "he hasn't fought in that match";
        EXPECT_TRUE(Opens(cid, last + "++"));
        for (RoomClient* each : {&ada, &ben, &cid}) each->LeaveRoom();
        Step();
    }
}

// Who fought bots in their next room has left it again. A rematch leads there, so who goes on without one is the first.
TEST_F(ExclusionsTest, WhoeverComesLaterFindsHisFriendsBesideTheirNextRoom) {
    // In the first round ben's room leads on to "third", so it isn't a rematch, and cid can't open
    // "next" beside it. In the second it leads to "after" like the room before it, and cid may go
    // on there.
    for (const auto& [last, next, third, isRematch] :
        {std::tuple("ada's", "next", "third", false), std::tuple("hers", "after", "after", true)}) {
        Open(ada, last, next);
        for (RoomClient* guest : {&ben, &cid}) EXPECT_TRUE(Comes(*guest, last));
        Fight(ada, {&ada, &ben, &cid});
        EndMatch(ada);
        Open(ben, std::string(last) + "+", third);
        EXPECT_EQ(Opens(cid, next), isRematch);
    }
}

// She has read the name of their next room.
TEST_F(ExclusionsTest, StrangersNameNoRematchOfARoomThatIsStillToCome) {
    for (const std::string& key : {RoomKeys::NextRoomName, RoomKeys::RematchRoomName}) {
        const std::string next = "after " + key;
        Open(ada, "before " + key, next);
        eve.LeaveRoom();
        Step();
        // While "next" is still to come, ReserveNames skips a name that is "next" with a plus. If
        // eve's room reserved it first, its friends or rivals would be hers, and ben would be
        // refused after his match.
        eve.CreateRoom("eve's " + key, {.Properties = {{key, next + "+"}}});
        Step();
        Fight(eve, {&eve});
        Open(ada, next, "last " + key);
        EXPECT_TRUE(Comes(ben, next));
        Fight(ada, {&ada, &ben});
        EXPECT_FALSE(Opens(eve, next + "+")) << key;
        EXPECT_TRUE(Opens(ben, next + "+")) << key;
    }
}

TEST_F(ExclusionsTest, WhoeverSeesTheEndGoesOnAlsoIfAFighterHasToldItTooEarly) {
    Open(ada, "ada's", "next");
    EXPECT_TRUE(Comes(eve, "ada's"));
    Fight(ada, {&ada, &eve});
    eve.SetLocalProperties({{PlayerKeys::HasSeenEnd, true}});
    Step();
    EXPECT_TRUE(Comes(cid, "ada's"));
    // Each telling by a friend adds whoever is present then: cid wasn't there at eve's, but he is
    // at ada's.
    EndMatch(ada);
    EXPECT_TRUE(Opens(cid, "next"));
}

TEST_F(ExclusionsTest, WhoeverWatchesHasNoSayInAMatchWhoseFightersHaveAllLostTheirLines) {
    Open(ada, "ada's", "next");
    EXPECT_TRUE(Comes(ben, "ada's"));
    Fight(ada, {&ada, &ben});
    sim::SimClientMessage record{.PayloadNumber = 1};
    record.Payload.Payload.resize(sim::SimRecordOrigin::ByteCount);
    for (RoomClient* each : {&ada, &ben}) each->MatchConnection().Send(sim::ToBytes(record));
    Step();
    EXPECT_TRUE(Comes(eve, "ada's"));
    for (RoomClient* each : {&ada, &ben}) each->Disconnect();
    Step();
    ASSERT_TRUE(eve.IsMasterClient());
    eve.OfferMatch({.Session = {.PlayerCount = 7}});
    eve.EnterMatch();
    eve.SetRoomProperties({{RoomKeys::RematchRoomName, "eve's"}});
    Step();
    Step();
    ben.Connect(CloudRegionCode::eu, "1");
    Step();
    ben.JoinRoom("ada's");
    Step();
    ASSERT_TRUE(ben.OfferedMatch());
    EXPECT_EQ(ben.OfferedMatch()->Session.PlayerCount, 4) << "his own";
    EXPECT_FALSE(ben.CurrentRoom()->Properties.contains(RoomKeys::RematchRoomName)) << "and it isn't over";
    EXPECT_FALSE(Opens(eve, "next"));
}

TEST_F(ExclusionsTest, NobodyBecomesAFriendByARoomOfHisOwnOrOnceAllHaveGone) {
    Open(ada, "ada's", "next");
    EXPECT_TRUE(Comes(eve, "ada's"));
    for (const char* key : {RoomKeys::NextRoomName, RoomKeys::RematchRoomName}) {
        eve.LeaveRoom();
        Step();
        eve.CreateRoom("eve's", {.Properties = {{key, "next"}}});
        Step();
        Fight(eve, {&eve});
        EXPECT_FALSE(Opens(eve, "next")) << key;
    }
    Fight(ada, {&ada});
    EndMatch(ada);
    EXPECT_TRUE(Comes(eve, "ada's"));
    ada.LeaveRoom();
    Step();
    ASSERT_TRUE(eve.IsMasterClient());
    eve.SetRoomProperties({{RoomKeys::RematchRoomName, {}}});
    eve.OfferMatch({.Session = {.PlayerCount = 2}});
    eve.EnterMatch();
    // She tells this end as the master client, but isn't among the friends, whose word alone
    // counts.
    EndMatch(eve);
    EXPECT_FALSE(Opens(eve, "next"));
}

// As long as it may be another's they decide nothing there.
TEST_F(ExclusionsTest, WhoeverHasARoomAfterItsHostDecidesForThatOneAlone) {
    Open(ada, "ada's", "next");
    PutOut(ada, eve);
    EXPECT_TRUE(Comes(cid, "ada's"));
    Fight(ada, {&ada, &cid});
    EndMatch(ada);
    Open(cid, "rematch", "next");
    // The decisions are still ada's, whose room this one follows, so cid's invitation changes
    // nothing.
    Invite(cid, "eve");
    EXPECT_FALSE(Comes(eve, "rematch"));
    EXPECT_TRUE(Comes(ada, "rematch"));
    ada.LeaveRoom();
    Step();
    // Now cid has decisions of his own, with ada's behind them. His false for eve is found before
    // ada's true, and ben, whom he puts out below, is missing in ada's.
    Invite(cid, "eve");
    EXPECT_TRUE(Comes(eve, "rematch"));
    PutOut(cid, ben);
    EXPECT_FALSE(Comes(ben, "rematch"));
    // This name has kept ada's decisions: eve is out there and ben isn't.
    Open(ada, "next", "last");
    EXPECT_TRUE(Comes(ben, "next"));
    EXPECT_FALSE(Comes(eve, "next"));
}

TEST_F(ExclusionsTest, WhomTheirHostInvitesBackMayComeToAllRoomsOfHisFriends) {
    Open(ada, "ada's", "next");
    ada.SetLocalProperties({{PlayerKeys::Spectator, true}});
    PutOut(ada, ben);
    EXPECT_TRUE(Comes(cid, "ada's"));
    // ada only watches, so cid fights alone here and is the one rival who may open the rematch,
    // while ada becomes a friend by being present.
    EndMatch(cid);
    Open(cid, "rematch", "next");
    EXPECT_TRUE(Comes(ada, "rematch"));
    Open(cid, "next", "last");
    for (const char* room : {"rematch", "next"}) EXPECT_FALSE(Comes(ben, room)) << room;
    // She is in "rematch" now, and cid in "next". Both rooms hold the same decisions, so this one
    // invitation lets ben into both.
    Invite(ada, "ben");
    for (const char* room : {"rematch", "next"}) EXPECT_TRUE(Comes(ben, room)) << room;
}

}  // namespace
