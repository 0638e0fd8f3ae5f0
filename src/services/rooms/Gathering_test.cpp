/*
 * Runs a RoomService in the same process with several clients and checks how it governs rooms of
 * strangers, here those made with "C0" as 2. The fixture leaves "a" and "b" together in the room
 * "quick". Each test lets them act through their clients and moves a simulated clock with Step,
 * which updates the service and then the clients. TwoPlaces fixes what the rules decide: two
 * places, 60 s until bots come and, on demand, a match that can't be made.
 */
#include "base/Log.h"
#include "services/rooms/RoomClient.h"
#include "services/rooms/RoomService.h"
#include "sim/kernel/Serialize.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <list>

using namespace vorlan;

namespace {

struct TwoPlaces : MatchRules {
    std::string unplayable;  // a room whose match can't be made

    sim::SimIdentity Identity() const override { return {7, "a"}; }
    Correction CorrectionFor(const MatchOffer&, accounts::MatchRecord, const std::string&) const override { return {}; }
    std::vector<uint8_t> StandInFor(const MatchOffer& match, const Contestant&) const override {
        // The byte that Prepare sets for the unplayable room makes this throw, as a missing key in
        // a map would.
        if (!match.RuntimeConfig.empty()) throw std::out_of_range("map::at");
        return {};
    }
    PropertyTable OpenRoom(bool) override { return {{"MaxPlayablePlayers", 2}, {"C1", "arena"}}; }
    double SecondsUntilBots(const Contestant&) override { return 60; }
    PreparedMatch Prepare(const Room& room, const std::vector<Contestant>& players) override {
        // The bool is the size of the vector: one byte for the unplayable room, none for another.
        // Bots fill up to two, so a single player gets one.
        return {.Offer = {.RuntimeConfig = std::vector<uint8_t>(room.Name == unplayable),
                    .Session = {.PlayerCount = 2},
                    .BotCount = 2 - int(players.size())}};
    }
};

struct Stranger {
    RoomClient client;
    explicit Stranger(EmbeddedService& service, const std::string& name)
        : client([&service, name](CloudRegionCode) { return service.Connect(name); }) {
        // The same identity as that of the rules. With other sources he can't make a room of
        // strangers.
        client.Identity = [] { return sim::SimIdentity{7, "a"}; };
        client.SetNickName(name);
        client.Connect(CloudRegionCode::eu, "1");
    }
    bool IsIn(const std::string& room) const { return client.InRoom() && client.CurrentRoom()->Name == room; }
    PropertyValue Told(const std::string& key) const { return client.LocalPlayer().Properties.at(key); }
    void GetReady() { client.SetLocalProperties({{"SceneLoaded", true}, {"Character", "Thor"}}); }
    // A member counts as arrived in the match with this message, not with EnterMatch alone.
    void TellFighter() {
        client.MatchConnection().Send(
            sim::ToBytes(sim::SimClientMessage{.PayloadNumber = 1, .Payload = {.Payload = std::vector<uint8_t>(20)}}));
    }
};

// "a" has a room for two, and "b" has found it.
struct GatheringTest : testing::Test {
    // Stands before the service, which is given its address, as the service stands before the
    // strangers, whose lambdas refer to it. Members are destroyed in reverse order, so none
    // outlives what it points to.
    TwoPlaces rules;
    EmbeddedService service{
        std::make_unique<RoomService>(std::vector<CloudRegionCode>(), RoomAuthorities{.Rules = &rules})};
    Stranger a{service, "a"}, b{service, "b"}, c{service, "c"};
    double now = 100;

    GatheringTest() {
        Step(0.1);
        // These are wishes that the service overrules: the tests find index 0, no spectator, 2
        // places and no start.
        a.client.SetLocalProperties({{"RoomIndex", 5}, {"TeamId", 1}, {"Spectator", true}});
        a.client.CreateRoom("quick", {.Properties = {{"C0", 2}, {"MaxPlayablePlayers", 8}, {"Start", true}}});
        Step(0.1);
        b.client.JoinRandomRoom({.Expected = {{"C0", 2}}});
        Step(0.5);
    }
    void Step(double seconds) {
        for (const double end = now + seconds; now < end;) {
            service.Update(now += 0.05);
            for (Stranger* each : {&a, &b, &c}) each->client.Update(now);
        }
    }
};

TEST_F(GatheringTest, NobodyHasASayInTheMatchOfStrangers) {
    ASSERT_TRUE(b.IsIn("quick"));
    EXPECT_EQ(a.Told("RoomIndex"), PropertyValue(0));
    EXPECT_EQ(b.Told("TeamId"), PropertyValue(1));
    EXPECT_FALSE(a.client.LocalPlayer().Properties.contains("Spectator"));
    EXPECT_EQ(b.client.CurrentRoom()->Properties.at("Start"), PropertyValue(false));

    a.client.SetPlayerProperties(b.client.LocalPlayer().ActorNumber, {{"TeamId", 9}});
    a.client.SetPlayerProperties(b.client.LocalPlayer().ActorNumber, {{"Spectator", true}});
    a.client.SetLocalProperties({{"TeamId", 1}});
    // One key at a time, so that the refusal of one can't hide that another gets through.
    for (const char* key : {"C0", "C1", "Start", "MaxPlayablePlayers"}) a.client.SetRoomProperties({{key, 1}});
    // The InputDelay of 9 marks this offer. The one that comes later has the default, so it can't
    // be this.
    a.client.OfferMatch({.Session = {.PlayerCount = 2, .InputDelay = 9}});
    a.client.CloseConnection(b.client.LocalPlayer().ActorNumber);
    a.client.SetOpen(false);
    Step(0.5);
    ASSERT_TRUE(b.IsIn("quick"));
    EXPECT_FALSE(b.client.OfferedMatch());
    for (const Stranger* each : {&a, &b}) {
        EXPECT_EQ(each->client.CurrentRoom()->Properties.at("C0"), PropertyValue(2));
        EXPECT_EQ(each->client.CurrentRoom()->Properties.at("MaxPlayablePlayers"), PropertyValue(2));
        EXPECT_EQ(each->client.CurrentRoom()->Players.at(0).Properties.at("TeamId"), PropertyValue(0));
        EXPECT_EQ(each->client.CurrentRoom()->Players.at(1).Properties.at("TeamId"), PropertyValue(1));
    }
    a.GetReady();
    b.GetReady();
    Step(0.5);
    ASSERT_TRUE(b.client.OfferedMatch());
    EXPECT_EQ(b.client.OfferedMatch()->Session.InputDelay, sim::SimSessionConfig().InputDelay);
    a.client.CloseConnection(b.client.LocalPlayer().ActorNumber);
    Step(0.5);
    EXPECT_TRUE(b.IsIn("quick"));
}

// The service judges their matches. Older games say nothing of their sources.
TEST_F(GatheringTest, StrangersNeedItsSimulation) {
    for (const auto& [sources, isWelcome] : {std::pair{"b", false}, {"", true}}) {
        c.client.Identity = [=] { return sim::SimIdentity{7, sources}; };
        c.client.CreateRoom("others", {.Properties = {{"C0", 2}}});
        Step(0.5);
        EXPECT_EQ(c.IsIn("others"), isWelcome) << sources;
        EXPECT_EQ(c.client.HasOtherContent(), !isWelcome) << sources;
        c.client.LeaveRoom();
        Step(0.5);
    }
}

TEST_F(GatheringTest, WhomAHostHasPutOutMayMeetStrangers) {
    for (Stranger* each : {&a, &b}) each->client.LeaveRoom();
    Step(0.5);
    c.client.CreateRoom("others", {.Properties = {{"C0", 2}}});
    Step(0.1);
    // "den" names as its next room the very one that "c" holds. Having been put out of "den"
    // doesn't count against "b" there.
    a.client.CreateRoom("den", {.Properties = {{"C0", 1}, {"NextRoomName", "others"}}});
    Step(0.1);
    b.client.JoinRoom("den");
    Step(0.1);
    a.client.CloseConnection(b.client.LocalPlayer().ActorNumber);
    Step(0.1);
    b.client.JoinRandomRoom({.Expected = {{"C0", 2}}});
    Step(0.5);
    EXPECT_TRUE(b.IsIn("others"));
}

// Where friends go on to nobody makes them meet strangers.
TEST_F(GatheringTest, RoomsOfFriendsDontLeadToStrangers) {
    for (Stranger* each : {&a, &b}) each->client.LeaveRoom();
    Step(0.5);
    a.client.CreateRoom("den", {.Properties = {{"C0", 1}, {"NextRoomName", "next"}}});
    Step(0.1);
    b.client.JoinRoom("den");
    Step(0.1);
    ASSERT_TRUE(b.IsIn("den"));
    b.client.LeaveRoom();
    Step(0.1);
    // While "a" is still in "den", its NextRoomName keeps "next" from becoming a room of
    // strangers, so "b" ends up in none.
    b.client.CreateRoom("next", {.Properties = {{"C0", 2}}});
    Step(0.1);
    EXPECT_FALSE(b.client.InRoom());
}

TEST_F(GatheringTest, WhoNeverGetsReadyHoldsNobodyUp) {
    b.GetReady();
    // Only "b" is ready. "a" still has his place after 14 s but not after 16, so the limit lies
    // between.
    Step(14);
    EXPECT_TRUE(a.IsIn("quick"));
    Step(2);
    EXPECT_FALSE(a.client.InRoom());
    EXPECT_TRUE(b.IsIn("quick"));

    // He doesn't come back to them at once, but others do.
    a.client.JoinRandomRoom({.Expected = {{"C0", 2}}});
    Step(0.5);
    EXPECT_FALSE(a.client.InRoom());
    c.client.JoinRandomRoom({.Expected = {{"C0", 2}}});
    c.GetReady();
    Step(0.5);
    EXPECT_TRUE(b.client.OfferedMatch());

    // Nor does one who is ready, but never comes into the match.
    b.client.EnterMatch();
    Step(0.1);
    b.TellFighter();
    for (int second = 0; second < 22; ++second) Step(1);
    EXPECT_FALSE(b.client.OfferedMatch());
    EXPECT_TRUE(b.IsIn("quick"));
    EXPECT_FALSE(c.client.InRoom());
}

TEST_F(GatheringTest, WhoLeavesOnTheWayIntoAMatchHoldsNobodyUp) {
    a.GetReady();
    b.GetReady();
    Step(0.5);
    ASSERT_TRUE(b.client.OfferedMatch());
    a.client.LeaveRoom();
    b.client.EnterMatch();
    Step(0.5);
    EXPECT_TRUE(b.client.OfferedMatch()) << "he isn't there yet";
    // The offer outlives the leaving of "a" and ends once "b" has arrived. Then "a" is kept out,
    // while "c" takes the free place.
    b.TellFighter();
    Step(1);
    EXPECT_FALSE(b.client.OfferedMatch());
    for (Stranger* each : {&a, &c}) each->client.JoinRandomRoom({.Expected = {{"C0", 2}}});
    Step(0.5);
    EXPECT_FALSE(a.client.InRoom());
    EXPECT_TRUE(c.IsIn("quick"));
}

TEST_F(GatheringTest, WhoLosesHisLineOnTheWayIntoAMatchThatIsCalledOffHasNoPlaceToComeBackTo) {
    for (Stranger* each : {&a, &b}) each->GetReady();
    Step(0.5);
    for (Stranger* each : {&a, &b}) each->client.EnterMatch();
    Step(0.1);
    // With true he leaves as one whose line is lost, who can come back by name while the match
    // goes on.
    a.client.LeaveRoom(true);
    b.TellFighter();
    Step(1);
    ASSERT_FALSE(b.client.OfferedMatch());
    c.client.JoinRandomRoom({.Expected = {{"C0", 2}}});
    c.GetReady();
    Step(61);  // so long nobody lets him in who has kept them waiting
    // The room must still stand here, or the refusal of "a" would only show that it is gone.
    ASSERT_TRUE(c.IsIn("quick"));
    a.client.JoinRoom("quick");
    Step(0.5);
    EXPECT_FALSE(a.client.InRoom());
}

TEST_F(GatheringTest, WhoComesBackIntoAMatchAndLeavesItFindsOthers) {
    for (Stranger* each : {&a, &b}) each->GetReady();
    Step(0.5);
    for (Stranger* each : {&a, &b}) each->client.EnterMatch();
    Step(0.1);
    for (Stranger* each : {&a, &b}) each->TellFighter();
    Step(0.5);
    a.client.LeaveRoom(true);
    Step(0.1);
    a.client.JoinRoom("quick");
    Step(0.1);
    a.client.EnterMatch();
    Step(0.1);
    // This time he leaves without true, which gives up his place, so "quick" no longer keeps him
    // from "next".
    a.client.LeaveRoom();
    c.client.CreateRoom("next", {.Properties = {{"C0", 2}}});
    Step(0.5);
    a.client.JoinRandomRoom({.Expected = {{"C0", 2}}});
    Step(0.5);
    EXPECT_TRUE(a.IsIn("next"));
}

// Each says that he is ready, and stays away. One after the other they would keep "a" from ever fighting.
TEST_F(GatheringTest, BotsComeInTimeHoweverManyDontComeIntoTheMatch) {
    b.client.LeaveRoom();
    a.GetReady();
    std::list<Stranger> pests;
    int seconds = 0;
    for (; seconds < 200 && !(a.client.OfferedMatch() && a.client.OfferedMatch()->BotCount > 0); ++seconds) {
        if (a.client.CurrentRoom()->Players.size() == 1) pests.emplace_back(service, Format("pest {0}", {seconds}));
        for (Stranger& pest : pests) {
            // Step knows only "a", "b" and "c", so the pests are updated here, once a second. None
            // of them calls EnterMatch.
            pest.client.Update(now);
            if (pest.client.JoinRandomRoom({.Expected = {{"C0", 2}}})) pest.GetReady();
        }
        if (a.client.OfferedMatch()) a.client.EnterMatch();
        a.TellFighter();
        Step(1);
    }
    // Bots are due after 60 s, and 30 more are left for the pest who is there at that moment. A
    // countdown that began anew with each pest would not end in time.
    EXPECT_LT(seconds, 90);
}

TEST_F(GatheringTest, ARoomWhoseMatchCantBeMadeHoldsUpNoOther) {
    const LogCapture log;
    // "quick" has two ready players and needs no bots, but making its match throws. "zoo" has only
    // "c" and must still get its bot after 60 s.
    rules.unplayable = "quick";
    c.client.CreateRoom("zoo", {.Properties = {{"C0", 2}}});
    for (Stranger* each : {&a, &b, &c}) each->GetReady();
    Step(62);
    EXPECT_TRUE(c.client.OfferedMatch());
    EXPECT_FALSE(a.client.OfferedMatch());
    rules.unplayable.clear();
    // Nobody in "quick" does anything new, so the service itself must try again, and soon, once
    // the match can be made.
    Step(0.5);
    EXPECT_TRUE(a.client.OfferedMatch());
    EXPECT_THAT(log.errors, testing::HasSubstr("map::at"));
}

TEST_F(GatheringTest, BotsComeWhenTheCountdownIsOver) {
    b.client.LeaveRoom();
    a.GetReady();
    // Together with the 0.7 s of the fixture this stays below the 60 s of SecondsUntilBots, and 3
    // s more go past it.
    Step(58);
    EXPECT_FALSE(a.client.OfferedMatch());
    Step(3);
    ASSERT_TRUE(a.client.OfferedMatch());
    EXPECT_EQ(a.client.OfferedMatch()->BotCount, 1);
}

}  // namespace
