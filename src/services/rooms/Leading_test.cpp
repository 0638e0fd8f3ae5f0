/*
 * Checks who leads a room and who may put others out, by letting several clients talk to one room
 * service. Time is simulated: a guest asks for something, Wait moves the clock and updates service
 * and clients, and then the test reads what a client has learnt. The guests share this service and
 * clock, so each step builds on the room that earlier steps left behind.
 */
#include "services/rooms/RoomClient.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/RoomService.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace vorlan;

namespace {

// "ada" has a room for four fighters and four who watch. Her friend is "ben", and "eve" a stranger.
struct LeadingTest : testing::Test {
    struct Guest {
        RoomClient client;
        bool isAwake = true;
        int Actor() const { return client.LocalPlayer().ActorNumber; }
        bool IsIn(const std::string& room) const { return client.InRoom() && client.CurrentRoom()->Name == room; }
        bool Leads() const { return client.IsMasterClient(); }
    };

    // Declared before the guests, whose clients connect through it: members are destroyed in
    // reverse order, so the service outlives them.
    EmbeddedService service{std::make_unique<RoomService>()};
    double now = 100;
    std::map<std::string, Guest> guests;
    // Add runs Wait, which needs the service, the clock and the map, so these stay declared after
    // all three. References into a std::map remain valid when more guests are added.
    Guest &ada = Add("ada"), &ben = Add("ben"), &eve = Add("eve");

    LeadingTest() { Open(ada, "ada's", "next"); }

    // For a known name emplace keeps the old guest, who is then connected again and returned.
    Guest& Add(const std::string& name) {
        Guest& guest =
            guests.emplace(name, Guest{RoomClient([=, this](CloudRegionCode) { return service.Connect(name); })})
                .first->second;
        guest.client.Connect(CloudRegionCode::eu, "1");
        Wait(0.5);
        return guest;
    }
    // Goes in steps of 0.25 seconds, the service before the clients, so 0.5 gives two rounds: from
    // 100 at 100.25 and 100.5.
    void Wait(double seconds) {
        for (const double end = now + seconds; now < end;) {
            service.Update(now += 0.25);
            for (auto& [name, guest] : guests)
                if (guest.isAwake) guest.client.Update(now);
        }
    }
    // The maker must be connected already, since unlike Comes this doesn't see to it. A failed
    // ASSERT ends only this function, not the test that called it.
    void Open(Guest& maker, const std::string& room, const std::string& next) {
        maker.client.LeaveRoom();
        Wait(0.5);
        maker.client.CreateRoom(room, {.MaxPlayers = 8,
                                          .Properties = {{RoomKeys::Type, 1}, {RoomKeys::MaxPlayablePlayers, 4},
                                              {RoomKeys::NextRoomName, next}}});
        Wait(0.5);
        ASSERT_TRUE(maker.IsIn(room));
    }
    // Connects again whoever has lost the line, so a test may call it right after Disconnect.
    // False means that the guest didn't get in.
    bool Comes(Guest& guest, const std::string& room = "ada's", bool watches = false) {
        guest.client.LeaveRoom();
        Wait(0.5);
        if (!guest.client.ConnectedAndReady()) guest.client.Connect(CloudRegionCode::eu, "1");
        Wait(0.5);
        // No value deletes the key, so who watched on an earlier visit now comes to fight.
        guest.client.SetLocalProperties({{PlayerKeys::Spectator, watches ? PropertyValue(true) : PropertyValue()}});
        guest.client.JoinRoom(room);
        Wait(0.5);
        return guest.IsIn(room);
    }
    bool Watches(Guest& guest, const std::string& room = "ada's") { return Comes(guest, room, true); }
    void Invite(Guest& host, const std::string& name) {
        host.client.SetLocalProperties({{PlayerKeys::Invited, R"([{"UserId": ")" + name + R"("}])"}});
        Wait(0.5);
    }
    // As a phone does while its player reads a message: it asks the first of the others to lead, and says no more.
    void LookElsewhere(Guest& guest) {
        // Somebody else must be in the room, as front() of an empty list is undefined. The request
        // comes before the sleep, because Wait doesn't update a sleeping client.
        guest.client.SetMasterClient(guest.client.OtherPlayers().front()->ActorNumber);
        guest.isAwake = false;
        Wait(2);
    }
    void Return(Guest& guest) {
        guest.isAwake = true;
        Wait(2);
    }
    bool PutsOut(Guest& master, Guest& guest) {
        // Kept from before, as a guest who is out may have no current room to ask.
        const std::string room = guest.client.CurrentRoom()->Name;
        master.client.CloseConnection(guest.Actor());
        Wait(0.5);
        return !guest.IsIn(room);
    }
    // Places follow the order of the list: {&ada, &ben, &eve} get 0, 1 and 2.
    void Fight(Guest& master, const std::vector<Guest*>& fighters) {
        for (int place = 0; const Guest* each : fighters)
            master.client.SetPlayerProperties(each->Actor(), {{PlayerKeys::RoomIndex, place++}});
        master.client.OfferMatch({.Session = {.PlayerCount = 8}});
        Wait(0.5);
        for (Guest* each : fighters) each->client.EnterMatch();
        Wait(0.5);
    }
    void EndMatch(Guest& master) {
        master.client.SetLocalProperties({{PlayerKeys::HasSeenEnd, true}});
        master.client.SetRoomProperties({{RoomKeys::RematchRoomName, "rematch"}});
        Wait(0.5);
    }
};

TEST_F(LeadingTest, WhoeverWatchesLeadsNobodyWhoFights) {
    ASSERT_TRUE(Watches(eve));
    LookElsewhere(ada);
    EXPECT_FALSE(eve.Leads()) << "the host keeps her room while only watchers are there";
    Return(ada);
    EXPECT_TRUE(ada.Leads());
    ada.client.Disconnect();
    Wait(1);
    EXPECT_TRUE(eve.Leads()) << "there is nobody else";
    ASSERT_TRUE(Comes(ben));
    EXPECT_TRUE(ben.Leads()) << "whoever comes in later";
    ASSERT_TRUE(Comes(ada));
    EXPECT_TRUE(ada.Leads()) << "whose room it is";
}

TEST_F(LeadingTest, AHostIsLedByNobodyInHerRoomOnceSheIsBack) {
    ASSERT_TRUE(Comes(eve));
    Invite(ada, "ben");
    ASSERT_TRUE(Comes(ben));
    LookElsewhere(ada);
    EXPECT_TRUE(ben.Leads()) << "whom she has invited, though another has been there for longer";
    Return(ada);
    EXPECT_TRUE(ada.Leads());
    // Her claim must outlast a short absence and a long one, though eve stays and leads meanwhile.
    // Ada even gets into the closed room, and opens it before ben tries.
    for (const double seconds : {1.0, 60.0}) {
        ada.client.Disconnect();
        ben.client.Disconnect();
        Wait(seconds);
        EXPECT_TRUE(eve.Leads());
        eve.client.SetOpen(false);  // to keep them out
        Wait(6);
        EXPECT_TRUE(Comes(ada));
        EXPECT_TRUE(ada.Leads());
        ada.client.SetOpen(true);
        EXPECT_TRUE(Comes(ben));
        EXPECT_TRUE(ada.Leads());
    }
}

TEST_F(LeadingTest, OnlyWhoseRoomItIsPutsAnybodyOut) {
    ASSERT_TRUE(Comes(eve));
    // A broken line, unlike LeaveRoom, leaves the room hers: eve leads it now, but without a
    // host's rights over ben.
    ada.client.Disconnect();
    ASSERT_TRUE(Comes(ben));
    ASSERT_TRUE(eve.Leads());
    EXPECT_FALSE(PutsOut(eve, ben));
    eve.client.SetPlayerProperties(ben.Actor(), {{PlayerKeys::Message, R"({"LeaveRoom": true})"}});
    Wait(0.5);
    EXPECT_FALSE(ben.client.LocalPlayer().Properties.contains(PlayerKeys::Message)) << "his game would leave by itself";
    ASSERT_TRUE(Comes(ada));
    EXPECT_FALSE(PutsOut(eve, ada));
    EXPECT_TRUE(PutsOut(ada, eve));
}

TEST_F(LeadingTest, ARoomGoesToItsNextLeaderWhenItsHostLeavesIt) {
    Guest& cid = Add("cid");
    ASSERT_TRUE(Comes(ben) && Comes(cid));
    ada.client.LeaveRoom();
    Wait(1);
    ASSERT_TRUE(ben.Leads());
    EXPECT_EQ(cid.client.CurrentRoom()->Properties.at(RoomKeys::HostPlayerId), PropertyValue("ben"));
    ASSERT_TRUE(Comes(ada));
    EXPECT_TRUE(ben.Leads()) << "she is his guest now";
    EXPECT_TRUE(PutsOut(ben, cid));
    // Cid is out by now, so ada is the only one left to inherit the room.
    ben.client.Disconnect();
    Wait(300);  // nobody tries to find back for so long
    EXPECT_EQ(ada.client.CurrentRoom()->Properties.at(RoomKeys::HostPlayerId), PropertyValue("ada"));
}

TEST_F(LeadingTest, ARoomIsNoLongerHisWhoHasGoneToAnotherSinceHisLineBroke) {
    ASSERT_TRUE(Comes(ben) && Comes(eve));
    ada.client.Disconnect();
    Wait(1);
    // Being connected without entering a room doesn't give up her claim, so ben can't put eve out
    // yet. Opening another room does.
    ada.client.Connect(CloudRegionCode::eu, "1");
    Wait(1);
    ASSERT_FALSE(PutsOut(ben, eve));
    Open(ada, "another", "last");
    EXPECT_TRUE(PutsOut(ben, eve));
}

TEST_F(LeadingTest, WhoeverComesBackToReadHowAMatchHasEndedIsStillOnHisWayToHisRoom) {
    ASSERT_TRUE(Comes(ben) && Comes(eve));
    Fight(ada, {&ada, &ben, &eve});
    EndMatch(ada);
    // "next" is the NextRoomName that ada's room was opened with, so eve opens its successor.
    Open(eve, "next", "last");
    ada.client.Disconnect();
    // A visit to the old room must not count as going elsewhere: ada still leads the next one when
    // she gets there.
    ASSERT_TRUE(Comes(ada));
    ASSERT_TRUE(Comes(ben, "next"));
    EXPECT_FALSE(PutsOut(eve, ben));
    ASSERT_TRUE(Comes(ada, "next"));
    EXPECT_TRUE(ada.Leads());
}

TEST_F(LeadingTest, AfterTheMatchARoomIsStillItsHostsWhoeverOpensIt) {
    ASSERT_TRUE(Comes(ben) && Comes(eve));
    Guest& pam = Add("pam");
    Fight(ada, {&ada, &ben, &eve});
    ASSERT_TRUE(Watches(pam));
    EndMatch(ada);
    // The next room is opened once by a watcher and once by a fighter, and neither becomes its
    // host.
    for (Guest* stranger : {&pam, &eve}) {
        Open(*stranger, "next", "last");
        EXPECT_TRUE(Comes(ben, "next"));
        EXPECT_FALSE(PutsOut(*stranger, ben));
        EXPECT_TRUE(Comes(ada, "next"));
        EXPECT_TRUE(ada.Leads());
        EXPECT_FALSE(PutsOut(*stranger, ada));
        for (Guest* each : {stranger, &ada, &ben}) each->client.Disconnect();
        Wait(1);
        // Open doesn't connect anybody, so the next turn needs the lines restored here.
        for (Guest* each : {stranger, &ada, &ben}) each->client.Connect(CloudRegionCode::eu, "1");
        Wait(1);
    }
}

// As in one house, when nobody else plays.
TEST_F(LeadingTest, ARoomIsStillItsHostsThoughAllHaveLostTheirLinesAtOnce) {
    ASSERT_TRUE(Comes(ben));
    for (Guest* each : {&eve, &ada, &ben}) each->client.Disconnect();
    Wait(60);
    ben.client.Connect(CloudRegionCode::eu, "1");
    Wait(0.5);
    // Ben makes the room anew under its old name, and it must still be ada's when she comes.
    Open(ben, "ada's", "next");
    EXPECT_TRUE(Comes(ada));
    EXPECT_TRUE(ada.Leads());
}

TEST_F(LeadingTest, WhoeverLeadsAMatchDoesSoToItsEndUnlessHeIsLost) {
    ASSERT_TRUE(Comes(ben));
    Fight(ada, {&ada, &ben});
    ASSERT_TRUE(Watches(eve));
    ada.client.Disconnect();
    Wait(1);
    ASSERT_TRUE(Comes(ada));
    EXPECT_TRUE(ben.Leads()) << "he knows how it stands";
    // With both fighters lost only the watcher remains to lead, until a fighter is back.
    for (Guest* each : {&ada, &ben}) each->client.Disconnect();
    Wait(1);
    EXPECT_TRUE(eve.Leads());
    ASSERT_TRUE(Comes(ben));
    EXPECT_TRUE(ben.Leads());
}

TEST_F(LeadingTest, WatchersLeaveThePlacesOfFightersFree) {
    int watching = 0;
    for (int i = 0; i < 20; ++i) watching += Watches(Add("stranger " + std::to_string(i)));
    // Of 8 places 4 are kept for fighters, which leaves 4 for watchers: 16 of the 20 are turned
    // away.
    EXPECT_EQ(watching, 4);
    // Ada fights already, so these three fill the 4 places, and fay would be the ninth in the
    // room.
    for (const char* name : {"ben", "cid", "dan"}) EXPECT_TRUE(Comes(Add(name))) << name;
    EXPECT_FALSE(Comes(Add("fay"))) << "she could only watch";
    ada.client.LeaveRoom();
    Wait(0.5);
    Guest& first = guests.at("stranger 0");
    // Empty values ask for the keys to be deleted. Ada's place is free now, yet the watcher must
    // not take it by himself.
    first.client.SetLocalProperties({{PlayerKeys::Spectator, {}}, {PlayerKeys::Initial, {}}});  // and back again
    Wait(0.5);
    EXPECT_TRUE(first.client.LocalPlayer().Properties.contains(PlayerKeys::Spectator)) << "that is the host's to say";
}

}  // namespace
