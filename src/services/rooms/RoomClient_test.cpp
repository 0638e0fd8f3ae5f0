/*
 * Runs clients against a RoomService in the same process and checks what they hear and what their
 * copies then say. A Player writes callbacks down as short words, and Heard hands the list over
 * and empties it, so a test sees only what came since it last looked. Time is a number that the
 * tests move themselves: Step updates the service first and then the clients one after the other,
 * and a client outside `players` has to be updated by hand. Other tests use slow lines with a
 * seeded generator, or hand messages straight to the service and look at what it returns.
 */
#include "services/rooms/RoomClient.h"

#include "base/Log.h"
#include "net/SlowConnection.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/RoomService.h"
#include "sim/kernel/Serialize.h"
#include "sim/kernel/SimRelayMessages.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

using namespace vorlan;
using testing::ElementsAre;

namespace {

// Writes down what a client hears.
struct Player final : RoomCallbacks {
    RoomClient client;
    Subscription subscription;
    std::vector<std::string> heard;
    std::vector<uint8_t> arguments;
    // Entering a match leaves no word in `heard`; a test looks at this instead.
    MatchPlace place;

    // The name is both the account for the service and the nickname for the others, so two Players
    // with one name are one user on two lines.
    Player(EmbeddedService& service, const std::string& name)
        : client([&service, name](CloudRegionCode) { return service.Connect(name); }) {
        subscription = client.Add(*this);
        client.SetNickName(name);
    }

    void Hear(const std::string& what) { heard.push_back(what); }
    std::vector<std::string> Heard() { return std::exchange(heard, {}); }

    void OnConnectedToPhoton() override { Hear("connected"); }
    void OnConnectedToMaster() override { Hear("ready"); }
    void OnConnectionFail() override { Hear("lost"); }
    void OnDisconnectedFromPhoton() override { Hear("disconnected"); }
    void OnJoinedLobby() override { Hear("in lobby"); }
    void OnLeftLobby() override { Hear("out of lobby"); }
    void OnReceivedRoomListUpdate() override { Hear(std::to_string(client.RoomList().size()) + " rooms"); }
    void OnCreatedRoom() override { Hear("created"); }
    void OnJoinedRoom() override { Hear("joined"); }
    void OnPhotonCreateRoomFailed(const std::string&) override { Hear("not created"); }
    void OnPhotonJoinRoomFailed(const std::string&) override { Hear("not joined"); }
    void OnPhotonRandomJoinFailed(const std::string&) override { Hear("no room"); }
    void OnLeftRoom() override { Hear("left"); }
    void OnPhotonPlayerConnected(const RoomMember& player) override { Hear("+" + player.NickName); }
    void OnPhotonPlayerDisconnected(const RoomMember& player) override { Hear("-" + player.NickName); }
    void OnMasterClientSwitched(const RoomMember& player) override { Hear(player.NickName + " leads"); }
    // Writes down just the first key, so a change of several keys gives one word.
    void OnPhotonCustomRoomPropertiesChanged(const PropertyTable& changed) override { Hear(changed.begin()->first); }
    void OnPhotonPlayerPropertiesChanged(const RoomMember& player, const PropertyTable& changed) override {
        Hear(player.NickName + "." + changed.begin()->first);
    }
    void OnRpc(const RoomMember& caller, const std::string& name, std::span<const uint8_t> bytes) override {
        Hear(caller.NickName + " calls " + name);
        arguments.assign(bytes.begin(), bytes.end());
    }
    void OnMatchOffered(const MatchOffer&) override { Hear("match offered"); }
    void OnMatchEntered(const MatchPlace& newPlace) override { place = newPlace; }
    void OnMatchRefused(const std::string&) override { Hear("match refused"); }
};

struct RoomClientTest : testing::Test {
    EmbeddedService service{std::make_unique<RoomService>()};
    std::vector<Player*> players;
    double now = 100;
    Player a{service, "a"}, b{service, "b"}, c{service, "c"};

    // Leaves each test three connected clients with nothing heard yet.
    RoomClientTest() {
        players = {&a, &b, &c};
        for (Player* player : players) player->client.Connect(CloudRegionCode::eu, "1");
        Step();
        for (Player* player : players) EXPECT_THAT(player->Heard(), ElementsAre("connected", "ready"));
    }

    // What a client sends during its own update is read by the ones before it only in the next
    // Step.
    void Step(double seconds = 0.02) {
        service.Update(now += seconds);
        for (Player* player : players) player->client.Update(now);
    }

    // a makes the room, so he leads it and has number 1, and b has 2; tests use these numbers.
    // What both heard on the way is thrown away.
    void MeetInDen(RoomOptions options = {}) {
        a.client.CreateRoom("den", std::move(options));
        b.client.JoinRoom("den");
        Step();
        a.Heard();
        b.Heard();
    }
};

// `UserId` comes from the service. b tries to take another's name before he enters and again
// inside, and then a, who leads, tries it for him.
TEST_F(RoomClientTest, NobodyIsSomebodyElse) {
    b.client.SetLocalProperties({{"UserId", "a"}});
    MeetInDen();
    const auto whoIsB = [this] { return a.client.OtherPlayers().at(0)->Properties.at("UserId"); };
    EXPECT_EQ(whoIsB(), PropertyValue("b"));
    b.client.SetLocalProperties({{"UserId", "a"}});
    Step();
    a.client.SetPlayerProperties(b.client.LocalPlayer().ActorNumber, {{"UserId", "a"}});
    Step();
    EXPECT_EQ(whoIsB(), PropertyValue("b"));
    // b changed his own copy at once, so this holds only if the service has sent him the true
    // value back.
    EXPECT_EQ(b.client.LocalPlayer().Properties.at("UserId"), PropertyValue("b"));
}

TEST_F(RoomClientTest, FriendsAreExpectedInTheNextRoomUntilTheyTurnToSomethingElse) {
    MeetInDen({.Properties = {{RoomKeys::NextRoomName, "next"}}});
    c.client.JoinRoom("den");
    Step();
    // Walks over a copy of the list, since each write changes a table in the real one. a gets
    // place 0, b 1 and c 2.
    for (int place = 0; const RoomMember& player : std::vector(a.client.CurrentRoom()->Players))
        a.client.SetPlayerProperties(player.ActorNumber, {{PlayerKeys::RoomIndex, place++}});
    a.client.OfferMatch({.Session = {.PlayerCount = 3}});
    Step();
    for (Player* player : players) player->client.EnterMatch();
    Step();
    // Picks out of the room's text the names of the three whose `UserId` stands in it, so `bc`
    // means b and c and not a.
    const auto expected = [this] {
        std::string names;
        const auto* text = FindProperty<std::string>(a.client.CurrentRoom()->Properties, RoomKeys::Expected);
        for (const char* name : {"a", "b", "c"})
            if (text && text->find(Format("\"UserId\":\"{0}\"", {name})) != text->npos) names += name;
        return names;
    };
    a.client.LeaveRoom();  // in the middle of the match, so it isn't known who follows
    Step();
    a.client.CreateRoom("next", {});
    Step(1);
    EXPECT_EQ(expected(), "");
    // b leads since a left. Naming the room for the rematch ends the match, and from then on both
    // who stayed in it are expected.
    b.client.SetRoomProperties({{RoomKeys::RematchRoomName, "den+"}});
    Step();
    Step(1);
    EXPECT_EQ(expected(), "bc");
    // b is now between rooms and may still come, while c has closed his line and is struck off.
    b.client.LeaveRoom();
    c.client.Disconnect();
    Step();
    Step(1);
    EXPECT_EQ(expected(), "b") << "who is on his way";
    // The rematch has the same next room, so b is still on his way there; a room that names none,
    // as `another` below, takes him off the list.
    b.client.CreateRoom(
        "den+", {.Properties = {{RoomKeys::NextRoomName, "next"}, {RoomKeys::RematchRoomName, "den++"}}});
    Step();
    EXPECT_TRUE(b.client.InRoom());
    b.client.SetLocalProperties({{PlayerKeys::RoomIndex, 0}});
    Step(1);
    EXPECT_EQ(expected(), "b") << "after a rematch";
    b.client.LeaveRoom();
    Step();
    b.client.CreateRoom("another", {});
    Step();
    Step(1);
    EXPECT_EQ(expected(), "");
}

// A room may name a's as its next one. That alone must not put b on a's list, neither when his
// room is made with the name nor when he writes it later.
TEST_F(RoomClientTest, NobodyIsExpectedByThoseWhomHeHasNotFoughtWith) {
    a.client.CreateRoom("a's", {});
    Step();
    const auto fightAlone = [this](const std::string& next) {
        b.client.CreateRoom(
            "b's", {.Properties = {{RoomKeys::NextRoomName, next}, {RoomKeys::RematchRoomName, "b's+"}}});
        Step();
        b.client.SetLocalProperties({{PlayerKeys::RoomIndex, 0}});
        Step(1);
    };
    const auto isExpected = [this] { return a.client.CurrentRoom()->Properties.contains(RoomKeys::Expected); };
    fightAlone("a's");
    EXPECT_FALSE(isExpected());
    b.client.LeaveRoom();
    Step();
    fightAlone("nowhere");
    b.client.SetRoomProperties({{RoomKeys::NextRoomName, "a's"}});
    Step(1);
    EXPECT_FALSE(isExpected());
}

TEST_F(RoomClientTest, FriendsMeetInARoomFromTheList) {
    b.client.JoinLobby();
    b.client.WatchRooms(true);
    Step();
    EXPECT_THAT(b.Heard(), ElementsAre("in lobby", "0 rooms"));
    // `LobbyKeys` lets only `C5` into the list. `Secret` shows when b is inside.
    a.client.CreateRoom("den", {.MaxPlayers = 2, .LobbyKeys = {"C5"}, .Properties = {{"C5", "Den"}, {"Secret", 7}}});
    Step();
    EXPECT_THAT(a.Heard(), ElementsAre("created", "joined"));
    Step(1);
    EXPECT_THAT(b.Heard(), ElementsAre("1 rooms"));
    EXPECT_EQ(b.client.RoomList()[0].Properties, (PropertyTable{{"C5", "Den"}}));

    b.client.SetLocalProperties({{"TeamId", 1}});
    b.client.JoinRoom("den");
    // The request has gone with `TeamId` 1, so the client keeps 2 back and writes it on entering.
    // That is why b hears his own change right after he has joined.
    b.client.SetLocalProperties({{"TeamId", 2}});  // still on the way in
    Step();
    EXPECT_THAT(b.Heard(), ElementsAre("out of lobby", "joined", "b.TeamId"));
    EXPECT_EQ(b.client.CurrentRoom()->Properties.at("Secret"), PropertyValue(7));
    // a was updated before b sent that write, so he reads it in this step.
    Step();
    EXPECT_THAT(a.Heard(), ElementsAre("+b", "b.TeamId"));
    EXPECT_EQ(a.client.OtherPlayers().at(0)->Properties, (PropertyTable{{"TeamId", 2}}));
    c.client.JoinRoom("den");
    Step();
    EXPECT_THAT(c.Heard(), ElementsAre("not joined"));

    a.client.LeaveRoom();
    Step();
    EXPECT_THAT(a.Heard(), ElementsAre("left", "ready"));
    EXPECT_THAT(b.Heard(), ElementsAre("-a", "b leads", "HostPlayerId"));
    b.client.SetRoomProperties({{"C5", "Mine"}});
    EXPECT_EQ(b.client.CurrentRoom()->Properties.at("C5"), PropertyValue("Mine"));
    b.client.Disconnect();
    Step();
    EXPECT_THAT(b.Heard(), ElementsAre("left", "disconnected"));
    EXPECT_EQ(b.client.LocalPlayer().Properties, (PropertyTable{{"TeamId", 2}}));
}

TEST_F(RoomClientTest, WhatWasWrittenOnTheWayIntoARoomEndsWithTheLine) {
    b.client.CreateRoom("den", {});
    b.client.SetLocalProperties({{PlayerKeys::Spectator, true}});
    // b hasn't read yet that he is in the room, so `Spectator` still waits to be written. If it
    // outlived the line, it would come back in `another` after he has deleted it.
    b.client.Disconnect();
    Step();
    b.client.SetLocalProperties({{PlayerKeys::Spectator, {}}});
    b.client.Connect(CloudRegionCode::eu, "1");
    Step();
    b.client.CreateRoom("another", {});
    Step();
    EXPECT_FALSE(b.client.LocalPlayer().Properties.contains(PlayerKeys::Spectator));
}

TEST_F(RoomClientTest, OnlyTheMasterWritesWhatConcernsAll) {
    MeetInDen({.Properties = {{"C0", 1}, {"Seed", 5}}});
    // b's copies take this at once. The comparison after the step shows that the service has put
    // them right, and a hears nothing of the attempt.
    b.client.SetRoomProperties({{"Seed", 6}, {"Start", true}});
    b.client.SetPlayerProperties(a.client.LocalPlayer().ActorNumber, {{"Ready", true}});
    EXPECT_FALSE(b.client.SetMasterClient(2));
    Step();
    EXPECT_EQ(b.client.CurrentRoom()->Properties, a.client.CurrentRoom()->Properties);
    EXPECT_TRUE(a.client.LocalPlayer().Properties.empty());
    EXPECT_TRUE(b.client.OtherPlayers().at(0)->Properties.empty());
    EXPECT_TRUE(a.Heard().empty());

    a.client.SetPlayerProperties(2, {{"RoomIndex", 3}});
    a.client.SetMasterClient(2);
    Step();
    EXPECT_EQ(b.client.LocalPlayer().Properties.at("RoomIndex"), PropertyValue(3));
    b.client.CloseConnection(1);  // whose room it still is
    Step();
    EXPECT_THAT(a.Heard(), ElementsAre("b.RoomIndex", "b leads"));
    // Leading isn't what counts here: a no longer leads, yet he puts b out, and b couldn't put him
    // out although he leads.
    a.client.CloseConnection(2);
    Step();
    EXPECT_FALSE(b.client.InRoom());
    EXPECT_TRUE(b.client.ConnectedAndReady());
}

// Nor does he wait for them where they meet after their match.
TEST_F(RoomClientTest, WhoeverIsPutOutStaysOutUntilHisHostInvitesHim) {
    MeetInDen({.Properties = {{"C0", 1}, {RoomKeys::NextRoomName, "next"}}});
    const auto comes = [this](Player& player, const char* room) {
        player.client.JoinRoom(room);
        Step();
        return player.client.InRoom();
    };
    a.client.CloseConnection(b.client.LocalPlayer().ActorNumber);
    Step();
    EXPECT_FALSE(b.client.InRoom());
    // `den` is open and visible, but the lobby doesn't show it to b, and a search for any room
    // doesn't lead him there either.
    b.client.JoinLobby();
    Step();
    EXPECT_TRUE(b.client.RoomList().empty());
    EXPECT_FALSE(comes(b, "den"));
    b.client.JoinRandomRoom({});
    Step();
    EXPECT_FALSE(b.client.InRoom());
    // `next` is where those of `den` go on, so he can't get in there first by making it himself.
    b.client.CreateRoom("next", {});
    Step();
    EXPECT_FALSE(b.client.InRoom());
    EXPECT_TRUE(comes(c, "den"));
    c.client.SetLocalProperties({{PlayerKeys::Invited, R"([{"UserId": "b"}])"}});  // isn't his to say
    Step();
    EXPECT_FALSE(comes(b, "den"));

    // c and then a leave, so `den` is empty before a makes the next room, and that one keeps b out
    // as well.
    for (RoomClient* client : {&c.client, &a.client}) {
        client->LeaveRoom();
        Step();
    }
    a.client.CreateRoom("next", {.Properties = {{"C0", 1}, {RoomKeys::NextRoomName, "last"}}});
    Step();
    EXPECT_FALSE(comes(b, "next"));
    a.client.SetLocalProperties({{PlayerKeys::Invited, R"([{"UserId": "b"}])"}});
    Step();
    EXPECT_TRUE(comes(b, "next"));
}

TEST_F(RoomClientTest, EachWriteIsToldToAllAndTheNewestStays) {
    MeetInDen();
    a.client.SetRoomProperties({{"Message", "kick"}});
    a.client.SetRoomProperties({{"Message", {}}});
    a.client.SetRoomProperties({{"Message", {}}});
    EXPECT_FALSE(a.client.CurrentRoom()->Properties.contains("Message"));
    // b reads alone here, so the three echoes for a are still unread when he writes `again`.
    service.Update(now);
    b.client.Update(now);
    EXPECT_THAT(b.Heard(), ElementsAre("Message", "Message", "Message"));
    a.client.SetRoomProperties({{"Message", "again"}});
    // The count for `Message` is 4 here. The echoes of `kick` and of the two deletions bring it to
    // 1 without touching the copy, and the fourth sets `again`.
    a.client.Update(now);  // hears of all four
    EXPECT_EQ(a.client.CurrentRoom()->Properties.at("Message"), PropertyValue("again"));
}

// Each sets out to make a room, and the first one does.
TEST_F(RoomClientTest, WhoSearchInTheSameMomentMeet) {
    // `MaxPlayers` lets in eight, but `MaxPlayablePlayers` is 2, so the room is full for a third
    // who wants to play.
    const RoomOptions quick{.MaxPlayers = 8, .Properties = {{"C0", 2}, {"MaxPlayablePlayers", 2}}};
    for (Player* player : players) player->client.JoinRandomRoom({.Expected = {{"C0", 2}}, .Filter = "C0 = 2"});
    Step();
    for (Player* player : players) {
        EXPECT_THAT(player->Heard(), ElementsAre("no room"));
        // b asks for a room of his own and is put into a's, which is what he searched for; so he
        // hears `joined` without `created`. c finds two there and gets his own.
        player->client.CreateRoom("made by " + player->client.LocalPlayer().NickName, quick);
        Step();
    }
    EXPECT_THAT(a.Heard(), ElementsAre("created", "joined", "+b"));
    EXPECT_THAT(b.Heard(), ElementsAre("joined"));
    EXPECT_THAT(c.Heard(), ElementsAre("created", "joined")) << "the first one is full";
}

// As players of other ratings do.
TEST_F(RoomClientTest, WhoSearchInTheSameMomentMayLikeARoomThatOthersWanted) {
    // The filters are a 30 to 50, b 35 to 55 and c 10 to 30. a's room has 40, which suits b but
    // not c.
    const auto search = [](Player& player, int rating) {
        player.client.JoinRandomRoom({.Filter = Format("C2 >= {0} AND C2 <= {1}", {rating - 10, rating + 10})});
    };
    const auto makeRoom = [](Player& player, int rating) {
        player.client.CreateRoom(std::to_string(rating), {.Properties = {{"C2", rating}}});
    };
    search(a, 40);
    search(b, 45);
    search(c, 20);
    Step();
    makeRoom(a, 40);
    makeRoom(b, 45);
    makeRoom(c, 20);
    Step();
    EXPECT_EQ(b.client.CurrentRoom()->Name, "40");
    EXPECT_EQ(c.client.CurrentRoom()->Name, "20");
}

// b searched for `C0` 2 and then makes a room with 1, so he isn't put into `quick`.
TEST_F(RoomClientTest, WhoeverTurnsToSomethingElseGetsTheRoomThatHeMakes) {
    for (Player* player : {&a, &b}) player->client.JoinRandomRoom({.Expected = {{"C0", 2}}});
    Step();
    a.client.CreateRoom("quick", {.Properties = {{"C0", 2}}});
    b.client.CreateRoom("friends", {.Properties = {{"C0", 1}}});
    Step();
    EXPECT_EQ(b.client.CurrentRoom()->Name, "friends");
    b.client.LeaveRoom();
    Step();
    b.client.CreateRoom("another", {.Properties = {{"C0", 2}}});
    Step();
    EXPECT_EQ(b.client.CurrentRoom()->Name, "another") << "his search is over";
}

// Takes any room for four, or makes one.
struct Searcher final : RoomCallbacks {
    RoomClient client;
    Subscription subscription = client.Add(*this);

    explicit Searcher(RoomClient::Connector connector) : client(std::move(connector)) {
        client.Connect(CloudRegionCode::eu, "1");
    }
    // Makes the room from inside the callback. That works because the client is back in Ready
    // before it tells of the failure.
    void OnPhotonRandomJoinFailed(const std::string&) override {
        client.CreateRoom("made by " + client.LocalPlayer().NickName,
            {.MaxPlayers = 8, .Properties = {{"C0", 2}, {"MaxPlayablePlayers", 4}}});
    }
};

TEST(QuickMatch, FourWhoSearchAtOnceMeetWhateverTheirLines) {
    EmbeddedService service(std::make_unique<RoomService>());
    double now = 0;
    std::mt19937 random(1);
    for (int round = 0; round < 100; ++round) {
        std::vector<std::unique_ptr<Searcher>> players;
        const auto step = [&](double seconds) {
            // Small steps of 0.01 s let messages from lines of different speed arrive in different
            // order.
            for (const double end = now + seconds; now < end;) {
                service.Update(now += 0.01);
                for (auto& player : players) player->client.Update(now);
            }
        };
        for (const char* name : {"a", "b", "c", "d"}) {
            players.push_back(std::make_unique<Searcher>([&, name](CloudRegionCode) {
                return std::make_unique<SlowConnection>(service.Connect(name), now, random);
            }));
            players.back()->client.SetNickName(name);
        }
        step(1);
        for (auto& player : players) ASSERT_TRUE(player->client.JoinRandomRoom({.Expected = {{"C0", 2}}}));
        step(2);
        for (auto& player : players) {
            ASSERT_TRUE(player->client.InRoom()) << round;
            // There are just four, so a count of 4 puts them all in one room.
            ASSERT_EQ(player->client.CurrentRoom()->PlayerCount, 4) << round;
        }
    }
}

// Strangers who always search, and go from wherever they are let in, are nobody to wait for.
TEST(QuickMatch, NobodyWaitsForWhoeverMakesNoRoom) {
    // One stranger, then twenty. With one the four must all meet; with twenty it is enough that
    // each gets into some room.
    for (const int pests : {1, 20}) {
        EmbeddedService service(std::make_unique<RoomService>());
        double now = 0;
        std::mt19937 random(1);
        std::vector<std::unique_ptr<RoomClient>> strangers;
        std::vector<std::unique_ptr<Searcher>> players;
        const auto connectorOf = [&](const std::string& name) {
            return [&, name](CloudRegionCode) {
                return std::make_unique<SlowConnection>(service.Connect(name), now, random);
            };
        };
        const auto live = [&](double seconds) {
            for (int step = 0; step < int(seconds * 100); ++step) {
                service.Update(now += 0.01);
                for (auto& player : players) player->client.Update(now);
                for (size_t i = 0; i < strangers.size(); ++i) {
                    strangers[i]->Update(now);
                    // Refused unless he is in a room, so he asks to leave in the same step in
                    // which he learns that he is in.
                    strangers[i]->LeaveRoom();
                    // Each searches every 70 steps, which is 0.7 s, and they take turns 3 steps
                    // apart: number 2 does it at step 64, as 64 + 6 is 70.
                    if ((size_t(step) + 3 * i) % 70 == 0) strangers[i]->JoinRandomRoom({.Expected = {{"C0", 2}}});
                }
            }
        };
        for (int i = 0; i < pests; ++i) {
            strangers.push_back(std::make_unique<RoomClient>(connectorOf("pest " + std::to_string(i))));
            strangers.back()->Connect(CloudRegionCode::eu, "1");
        }
        live(5);
        for (const char* name : {"a", "b", "c", "d"}) {
            players.push_back(std::make_unique<Searcher>(connectorOf(name)));
            players.back()->client.SetNickName(name);
        }
        live(1);
        for (auto& player : players) ASSERT_TRUE(player->client.JoinRandomRoom({.Expected = {{"C0", 2}}}));
        live(3);
        for (auto& player : players) {
            ASSERT_TRUE(player->client.InRoom()) << pests << " pests";
            if (pests == 1) EXPECT_EQ(player->client.CurrentRoom()->PlayerCount, 4);
        }
    }
}

// An answer that was long underway says little about the clock.
TEST(ServerTime, IsTheSameForAllWhateverTheirLines) {
    // Service and client get the same `now`, so the difference is just the error of the estimate.
    // It is measured after 100 s, when many pings have been answered.
    EmbeddedService service(std::make_unique<RoomService>());
    double now = 0, furthest = 0;
    std::mt19937 random(1);
    RoomClient client(
        [&](CloudRegionCode) { return std::make_unique<SlowConnection>(service.Connect("a"), now, random); });
    client.Connect(CloudRegionCode::eu, "1");
    while (now < 300) {
        service.Update(now += 0.01);
        client.Update(now);
        if (now > 100) furthest = std::max(furthest, std::abs(client.ServerTime() - now));
    }
    EXPECT_LT(furthest, 0.05);
}

TEST_F(RoomClientTest, ListsAreOfAnyLengthAndFollowEachChange) {
    const std::string story(2'500, 'x');
    b.client.WatchRooms(true);
    std::vector<std::unique_ptr<Player>> hosts;
    for (int i = 0; i < 100; ++i) {
        hosts.push_back(std::make_unique<Player>(service, "host " + std::to_string(i)));
        hosts.back()->client.Connect(CloudRegionCode::eu, "1");
        // Reads the welcome, without which CreateRoom would be refused. Step doesn't do it, as the
        // hosts aren't in `players`.
        hosts.back()->client.Update(now);
        hosts.back()->client.CreateRoom(
            "room " + std::to_string(i), {.LobbyKeys = {"C5"}, .Properties = {{"C5", story}}});
    }
    Step(1);
    // 100 rooms with 2,500 letters each are 250,000, and b is still told of them once.
    EXPECT_THAT(b.Heard(), ElementsAre("0 rooms", "100 rooms"));
    hosts[7]->client.Update(now);
    hosts[7]->client.SetRoomProperties({{"C5", "short"}});
    hosts.pop_back();
    hosts[3]->client.Update(now);
    hosts[3]->client.SetVisible(false);
    Step(1);
    // The last host has gone with his line and another has hidden his room: 100 - 2. The changed
    // text replaces the old entry, so it counts once.
    EXPECT_THAT(b.Heard(), ElementsAre("98 rooms"));
    EXPECT_EQ(std::ranges::count(b.client.RoomList(), (PropertyTable{{"C5", "short"}}), &RoomInfo::Properties), 1);
    hosts[9]->client.Update(now);
    hosts[9]->client.SetRoomProperties({{"C5", story + story}});  // more than any game would tell there
    Step(1);
    // The room leaves the list while its text is 5,000 letters long, 98 - 1, and is back for c
    // below when it has 2,500 again.
    EXPECT_THAT(b.Heard(), ElementsAre("97 rooms"));
    b.client.WatchRooms(false);
    hosts[9]->client.SetRoomProperties({{"C5", story}});
    c.client.JoinLobby();
    Step(1);
    EXPECT_THAT(b.Heard(), testing::IsEmpty());
    EXPECT_THAT(c.Heard(), ElementsAre("in lobby"));
    c.client.WatchRooms(true);
    Step();
    EXPECT_THAT(c.Heard(), ElementsAre("98 rooms"));
}

TEST_F(RoomClientTest, PlaceInARunningMatchIsKept) {
    MeetInDen({.MaxPlayers = 2});
    a.client.SetOpen(false);
    a.client.SetVisible(false);
    a.client.SetPlayerProperties(2, {{"RoomIndex", 1}});
    a.client.SetRoomProperties({{"Start", true}});
    Step();
    Player back(service, "b");  // after a crash; the old line doesn't know yet
    players.push_back(&back);
    back.client.Connect(CloudRegionCode::eu, "1");
    // This is meant for a member whose old line has just been replaced. `back` must find 1 there
    // and not 9, and the old line hears nothing of 9.
    a.client.SetPlayerProperties(2, {{"RoomIndex", 9}});  // doesn't know yet that he is gone
    back.client.WatchRooms(true);
    Step();
    EXPECT_THAT(b.Heard(), ElementsAre("b.RoomIndex", "Start", "lost", "left", "disconnected"));
    EXPECT_TRUE(b.client.IsReplaced() && !back.client.IsReplaced());
    back.client.WatchRooms(true);
    Step();
    // The room is closed and hidden, but it is listed to the one whose place is kept in it.
    ASSERT_EQ(back.client.RoomList().size(), 1u);
    back.client.JoinRoom("den");
    Step();
    EXPECT_EQ(back.client.LocalPlayer().ActorNumber, 2);
    EXPECT_EQ(back.client.LocalPlayer().Properties.at("RoomIndex"), PropertyValue(1));
    EXPECT_TRUE(a.client.IsMasterClient());
    EXPECT_THAT(a.Heard(), ElementsAre("b.RoomIndex", "Start", "-b", "+b"));
    back.client.SetLocalProperties({{"Rematch", true}});
    Step();
    EXPECT_EQ(a.client.OtherPlayers().at(0)->Properties.at("Rematch"), PropertyValue(true));
    back.client.LeaveRoom(true);
    a.client.SetRoomProperties({{RoomKeys::RematchRoomName, "next"}});
    Step();
    back.client.WatchRooms(true);
    Step();
    EXPECT_TRUE(back.client.RoomList().empty()) << "its match is over";
    a.client.SetRoomProperties({{RoomKeys::Winners, "a"}});
    Step();
    // The result can be read both while a is still there and when he has left the room empty.
    for (const bool isGone : {false, true}) {
        if (isGone) a.client.LeaveRoom();
        Step();
        back.client.GetCustomRoomList(DefaultLobby, "C0 = 0");
        Step();
        ASSERT_EQ(back.client.RoomList().size(), 1u) << "who comes too late reads how it ended";
        EXPECT_EQ(back.client.RoomList()[0].Properties.at(RoomKeys::Winners), PropertyValue("a"));
    }
}

// Two fighters would stand in one place, or one would join the other's team when nobody can leave it any more.
TEST_F(RoomClientTest, NobodyTakesAPlaceByHimself) {
    const PropertyTable wish{{"RoomIndex", 0}, {"TeamId", 0}};
    b.client.SetLocalProperties(wish);  // as if it were his from the room before
    MeetInDen({.Properties = {{"MaxPlayablePlayers", 4}}});
    const auto seen = [this] { return a.client.OtherPlayers().at(0)->Properties; };
    EXPECT_EQ(seen(), PropertyTable());
    a.client.SetPlayerProperties(1, wish);
    a.client.SetPlayerProperties(2, {{"RoomIndex", 1}, {"TeamId", 1}});
    Step();
    // `RoomIndex` is a's to give, so 0 is refused and 1 stays. `TeamId` he may choose before the
    // start, so it goes from 1 to 0 and then to 2.
    b.client.SetLocalProperties(wish);
    b.client.SetLocalProperties({{"TeamId", 2}});  // he may choose that
    Step();
    const PropertyTable settled{{"RoomIndex", 1}, {"TeamId", 2}};
    EXPECT_EQ(seen(), settled);
    a.client.SetRoomProperties({{"Start", true}});
    Step();
    // After `Start` he can neither change the team nor turn spectator, and his own copy is put
    // back too.
    b.client.SetLocalProperties({{"TeamId", 0}});
    b.client.SetLocalProperties({{"Spectator", true}});
    Step();
    EXPECT_EQ(seen(), settled);
    EXPECT_EQ(b.client.LocalPlayer().Properties, settled);
    // c comes after the start: his wish is dropped, and the service makes him a spectator, which
    // he can't undo.
    c.client.SetLocalProperties(wish);
    c.client.JoinRoom("den");
    Step();
    c.client.SetLocalProperties({{"Spectator", {}}});  // came too late to fight
    Step();
    EXPECT_EQ(c.client.LocalPlayer().Properties, (PropertyTable{{"Initial", true}, {"Spectator", true}}));
}

TEST_F(RoomClientTest, ProceduresReachWhomTheyAreMeantFor) {
    MeetInDen();
    b.client.Rpc("RoomTalk", request::Master, {});
    a.client.Rpc("RoomTalk", 2, {1, 2, 3});
    a.client.Rpc("SetLoadGame", request::AllOthers, {1});
    Step();
    EXPECT_THAT(a.Heard(), ElementsAre("b calls RoomTalk"));
    EXPECT_THAT(b.Heard(), ElementsAre("a calls RoomTalk", "a calls SetLoadGame"));
    EXPECT_EQ(b.arguments, std::vector<uint8_t>{1});
}

TEST_F(RoomClientTest, NobodyMakesOthersAnswerAllTheTime) {
    MeetInDen();
    Step(1);
    // Ten of the 90 get through in this step; the rest is not told to a.
    for (int i = 0; i < 90; ++i) b.client.Rpc("RoomTalk", request::Master, {});
    Step();
    EXPECT_THAT(a.Heard(), testing::SizeIs(10));

    // Fewer than 60 of the 90 are told, but the last value must not be among the lost ones, or a
    // and b would go on with different tables.
    for (int i = 0; i < 90; ++i) b.client.SetLocalProperties({{"CharacterRequest", i}});
    Step();
    EXPECT_THAT(a.Heard(), testing::SizeIs(testing::Lt(60)));
    EXPECT_EQ(a.client.CurrentRoom()->FindPlayer(2)->Properties, b.client.LocalPlayer().Properties);

    int visits = 0;
    // JoinRoom is refused while he is still leaving, so a round that leaves can't enter as well,
    // and without a limit about 45 of 90 rounds would end inside.
    for (int i = 0; i < 90; ++i) {
        b.client.LeaveRoom();
        b.client.JoinRoom("den");
        Step(0.01);
        visits += b.client.InRoom();
    }
    EXPECT_LT(visits, 12);
}

TEST_F(RoomClientTest, MatchIsCalledOffWhenNobodyElseComes) {
    MeetInDen();
    a.client.OfferMatch({.Session = {.PlayerCount = 2}});
    Step();
    EXPECT_THAT(b.Heard(), ElementsAre("Start", "match offered"));
    // Only one of the two places is taken. After 22 steps of one second the offer is withdrawn for
    // the one who waits.
    a.client.EnterMatch();
    Step();
    for (int second = 0; second < 22; ++second) Step(1);  // as long as slow phones load
    EXPECT_THAT(a.Heard(), ElementsAre("Start", "match offered", "match refused"));
    EXPECT_FALSE(a.client.OfferedMatch());
}

TEST_F(RoomClientTest, FriendsReplaceAMatchThatNobodyIsIn) {
    MeetInDen();
    c.client.JoinRoom("den");
    // A match for a and one bot. When he has left it nobody is in it, though the offer still
    // stands.
    a.client.OfferMatch({.Session = {.PlayerCount = 1}, .BotCount = 1});
    a.client.EnterMatch();
    Step();
    EXPECT_EQ(b.client.CurrentRoom()->Properties.at("Start"), PropertyValue(true));  // it calls them
    a.client.LeaveRoom();
    Step();
    ASSERT_TRUE(b.client.OfferedMatch());  // for whoever still loads
    b.client.OfferMatch({.Session = {.PlayerCount = 2}});
    // From here on somebody is in b's match, so the offer for three is refused and the one for two
    // stays.
    c.client.EnterMatch();
    Step();
    b.client.OfferMatch({.Session = {.PlayerCount = 3}});  // too late
    Step();
    EXPECT_EQ(c.client.OfferedMatch()->Session.PlayerCount, 2);
}

// Whoever has found strangers takes bots for people, also in the rematch, and those don't wait.
TEST_F(RoomClientTest, BotsWaitOnlyAmongFriendsForWhoeverPauses) {
    // The two tables differ only in the name of the next room, and that is what makes them friends
    // here.
    const PropertyTable ofFriends{{RoomKeys::NextRoomName, "next"}}, ofStrangers;
    for (const PropertyTable& table : {ofFriends, ofStrangers}) {
        a.client.CreateRoom("den", {.Properties = table});
        Step();
        a.client.SetLocalProperties({{PlayerKeys::RoomIndex, 0}});
        a.client.OfferMatch({.Session = {.PlayerCount = 2}, .BotCount = 1});
        a.client.EnterMatch();
        Step();
        sim::SimClientMessage pause{.PayloadNumber = 1, .IsPaused = true};
        pause.Payload.Payload.resize(20);
        a.client.MatchConnection().Send(sim::ToBytes(pause));
        for (int second = 0; second < 3; ++second) Step(1);
        sim::SimRelayMessage news;
        while (const auto message = a.client.MatchConnection().Receive()) ASSERT_TRUE(sim::FromBytes(*message, news));
        EXPECT_EQ(news.IsPaused, !table.empty());
        a.client.LeaveRoom();
        Step();
    }
}

TEST_F(RoomClientTest, TwoWhoGoToEachOtherMeet) {
    a.client.CreateRoom("a's", {});
    b.client.CreateRoom("b's", {});
    Step();
    a.Heard();
    b.Heard();
    // a's request comes first. He leaves `a's` empty, so it is gone when b asks for it, and b
    // stays in his own room and sees a come in.
    a.client.MoveToRoom("b's");
    b.client.MoveToRoom("a's");
    Step();
    EXPECT_THAT(a.Heard(), ElementsAre("left", "ready", "joined"));
    EXPECT_THAT(b.Heard(), ElementsAre("+a", "not joined"));
    EXPECT_EQ(a.client.CurrentRoom()->Players.size(), 2u);
    EXPECT_TRUE(b.client.ConnectedAndReady());
    b.client.MoveToRoom("b's");
    Step();
    EXPECT_THAT(b.Heard(), ElementsAre("not joined"));
    EXPECT_EQ(b.client.CurrentRoom()->Players.size(), 2u);
}

// Their matches would drift apart.
TEST_F(RoomClientTest, NobodyWithAnotherSimulationComesIn) {
    a.client.Identity = [] { return sim::SimIdentity{7, "new"}; };
    a.client.CreateRoom("den", {.Properties = {{"C0", 2}}});
    // One differs from a in the first value only, the other in the second only; either is enough
    // to be turned away.
    for (const sim::SimIdentity& other : {sim::SimIdentity{8, "new"}, {7, "newer"}}) {
        b.client.Identity = [=] { return other; };
        b.client.JoinRoom("den");
        Step();
        EXPECT_THAT(b.Heard(), ElementsAre("not joined"));
        // Asked before the search below, since each failure puts its own reason in place of the
        // last.
        EXPECT_TRUE(b.client.HasOtherContent());
        b.client.JoinRandomRoom({.Expected = {{"C0", 2}}});
        Step();
        EXPECT_THAT(b.Heard(), ElementsAre("no room"));
    }
    b.client.Identity = [] { return sim::SimIdentity{7, ""}; };
    b.client.JoinRoom("den");
    Step();
    EXPECT_THAT(b.Heard(), ElementsAre("joined")) << "older games say nothing of their sources";
}

// Whoever leaves on the way into a ranked match gives nothing away, and nobody who searches takes his place.
TEST_F(RoomClientTest, NobodyWinsAMatchWithoutAnOpponent) {
    MeetInDen({.Properties = {{"C0", 3}}});
    a.client.OfferMatch({.Session = {.PlayerCount = 2}});
    Step();
    b.client.LeaveRoom();
    // b's place is free again, but the match has been offered, so c isn't let in to fill it.
    c.client.JoinRandomRoom({.Expected = {{"C0", 3}}});
    Step();
    EXPECT_THAT(c.Heard(), ElementsAre("no room"));
    a.client.EnterMatch();
    for (int second = 0; second < 22; ++second) Step(1);  // as long as slow phones load
    EXPECT_FALSE(a.client.OfferedMatch());
}

TEST_F(RoomClientTest, ListsByFilterBesideARoom) {
    RoomClient lists([&](CloudRegionCode) { return service.Connect("a"); });
    lists.Connect(CloudRegionCode::eu, "1", LineUse::List);
    lists.Update(now);
    a.client.CreateRoom("ranked", {.Properties = {{"C2", 250}}}, "myLobby");
    // The client itself doesn't check what its line is for and may send this; what counts is that
    // it doesn't lead into a room.
    EXPECT_FALSE(lists.CreateRoom("second", {}) && (lists.Update(now), lists.InRoom()));
    // A third line under one name, and the second for lists. None of them ends a's game, which the
    // last line of the test checks.
    RoomClient onOtherDevice([&](CloudRegionCode) { return service.Connect("a"); });
    onOtherDevice.Connect(CloudRegionCode::eu, "1", LineUse::List);
    onOtherDevice.Update(now);
    // 250 lies between 200 and 300, so the part after OR doesn't matter. The next filter wants
    // more than 250 and finds nothing.
    lists.GetCustomRoomList("myLobby", "C2 >= 200 AND (C2 <= 300 OR C5 = 'x')");
    lists.Update(now);
    EXPECT_EQ(lists.RoomList().size(), 1u);
    lists.GetCustomRoomList("myLobby", "C2 > 250");
    lists.Update(now);
    EXPECT_TRUE(lists.RoomList().empty());
    Step();
    EXPECT_TRUE(a.client.InRoom());
}

// 100 rooms make 250 kB.
TEST_F(RoomClientTest, WhoAsksForListsAllTheTimeGetsOneLater) {
    std::vector<std::unique_ptr<Player>> hosts;
    for (int i = 0; i < 100; ++i) {
        hosts.push_back(std::make_unique<Player>(service, "host " + std::to_string(i)));
        hosts.back()->client.Connect(CloudRegionCode::eu, "1");
        hosts.back()->client.Update(now);
        hosts.back()->client.CreateRoom(
            "room " + std::to_string(i), {.LobbyKeys = {"C5"}, .Properties = {{"C5", std::string(2'500, 'x')}}});
    }
    std::vector<std::unique_ptr<Player>> lines;
    // Four lines for lists under c's name, beside his own: the fourth pushes out the first, so
    // three are left to ask.
    for (int i = 0; i < 4; ++i) {
        lines.push_back(std::make_unique<Player>(service, "c"));
        lines.back()->client.Connect(CloudRegionCode::eu, "1", LineUse::List);
        lines.back()->client.Update(now);
    }
    lines[0]->client.Update(now);
    EXPECT_TRUE(lines[0]->client.IsReplaced());
    players.insert(players.end(), {lines[1].get(), lines[2].get(), lines[3].get()});

    // Each half second all three lines ask, so 60 s make 120 rounds and 360 questions. It returns
    // how many answers with the looked-for length came.
    const auto listsWithin = [&](int seconds, const std::string& filter = "") {
        for (Player* player : players) player->Heard();
        for (int i = 0; i < 2 * seconds; ++i) {
            for (int line : {1, 2, 3}) lines[size_t(line)]->client.GetCustomRoomList(DefaultLobby, filter);
            Step(0.5);
        }
        int64_t lists = 0;
        for (Player* player : players)
            lists += std::ranges::count(player->Heard(), filter.empty() ? "100 rooms" : "0 rooms");
        return lists;
    };
    EXPECT_GT(listsWithin(5), 10) << "as long as he hasn't had much";
    // Of the 360 about 48 are answered, which is 0.8 a second.
    EXPECT_NEAR(double(listsWithin(60)), 60 * 0.8, 5);
    b.client.GetCustomRoomList(DefaultLobby, "");
    Step();
    EXPECT_THAT(b.Heard(), ElementsAre("100 rooms")) << "others don't pay for him";
    // 20 s of quiet give back what he has used up: 2 rounds of 3 questions all get their answer.
    for (int second = 0; second < 20; ++second) Step(1);
    EXPECT_EQ(listsWithin(1), 6);
    for (int second = 0; second < 20; ++second) Step(1);
    // 10 s are 20 rounds and 60 questions. Empty lists cost so little that none is held back.
    EXPECT_EQ(listsWithin(10, "C0 = 0"), 60) << "as whoever may come back into a match asks";
    EXPECT_LT(listsWithin(60, "C0 = 0" + std::string(1'000, ' ')), 50) << "long questions take long to read";
    // The filter is nothing but spaces and keeps no room out, so it is the reading alone that is
    // dear. One try takes 0.2 s, half of it to get in and half to get out.
    const auto findsRooms = [this](int tries) {
        b.Heard();
        for (int i = 0; i < tries; ++i) {
            b.client.JoinRandomRoom({.Filter = std::string(1'000, ' ')});
            Step(0.1);
            b.client.LeaveRoom();
            Step(0.1);
        }
        return std::ranges::count(b.Heard(), "joined");
    };
    EXPECT_LT(findsRooms(15), 12) << "and so they do in a search";
    for (int second = 0; second < 20; ++second) Step(1);
    EXPECT_EQ(findsRooms(5), 5);
    EXPECT_TRUE(c.client.ConnectedAndReady());
}

TEST_F(RoomClientTest, WhatAGameDoesByItselfEndsNothingAtAnotherDevice) {
    MeetInDen();
    Player phone(service, "a");
    players.push_back(&phone);
    // The game's own attempt gives way: it is told that he went on elsewhere, and a keeps his
    // room.
    phone.client.Connect(CloudRegionCode::eu, "1", LineUse::Return);
    Step();
    Step();
    EXPECT_TRUE(a.client.InRoom());
    EXPECT_TRUE(phone.client.IsIdle() && phone.client.IsReplaced());
    std::erase(players, &a);  // nothing is heard of it any more
    for (int second = 0; second < 4; ++second) Step(1);
    // a has been silent for four seconds, so his line no longer stands in the way.
    phone.client.Connect(CloudRegionCode::eu, "1", LineUse::Return);
    Step();
    EXPECT_TRUE(phone.client.ConnectedAndReady());
}

TEST(RoomService, AMatchThatFailsHoldsUpNoOther) {
    const LogCapture log;
    RoomService rooms;
    const auto fight = [&](const std::string& name, const std::function<void()>& hearTick) {
        const auto hear = [=](const GameMessage& message) {
            if (message.channel == Channel::Fast) hearTick();
        };
        const int id = rooms.Connect(name, {hear, [] {}});
        for (const RoomRequest& request : std::vector<RoomRequest>{request::Greet{}, request::CreateRoom{.Name = name},
                 request::SetProperties{1, {{PlayerKeys::RoomIndex, 0}}},
                 request::OfferMatch{{.Session = {.PlayerCount = 1}, .BotCount = 1}}, request::EnterMatch{}})
            EXPECT_TRUE(rooms.Receive(id, {Channel::Ordered, ToMessage(request)}, 100));
        const sim::SimClientMessage fighter{.PayloadNumber = 1, .Payload = {.Payload = std::vector<uint8_t>(20)}};
        EXPECT_TRUE(rooms.Receive(id, {Channel::Fast, sim::ToBytes(fighter)}, 100));
    };
    int ticks = 0;
    // a's line throws at each tick. b's match has to run on beside it, and the log has to tell of
    // the fault.
    fight("a", [] { throw std::out_of_range("map::at"); });
    fight("b", [&] { ++ticks; });
    for (double now = 100; now < 101; now += 0.01) rooms.Update(now, {});
    EXPECT_GT(ticks, 10);
    EXPECT_THAT(log.errors, testing::HasSubstr("map::at"));
}

TEST(RoomService, HangsUpOnWhatNoGameSends) {
    RoomService rooms;
    const auto hears = [&](const std::vector<uint8_t>& message) {
        const int id = rooms.Connect("a", {[](const GameMessage&) {}, [] {}});
        EXPECT_TRUE(rooms.Receive(id, {Channel::Ordered, ToMessage(RoomRequest(request::Greet{}))}, 100));
        return rooms.Receive(id, {Channel::Ordered, message}, 100);
    };
    const std::vector<uint8_t> lobby = ToMessage(RoomRequest(request::JoinLobby{"square"}));
    EXPECT_TRUE(hears(lobby));
    // The first byte alone lacks the name that has to follow.
    EXPECT_FALSE(hears({lobby[0]}));
    EXPECT_FALSE(hears({}));
    EXPECT_TRUE(hears({0xff, 1})) << "newer games say more";
}

TEST(RoomService, WhomAFaultKeepsOutOfARoomOutlivesIt) {
    RoomService rooms;
    bool isFaulty = false;
    const auto greet = [&](const std::string& name, const std::function<void()>& hear) {
        const int id = rooms.Connect(name, {[=](const GameMessage&) { hear(); }, [] {}});
        EXPECT_TRUE(rooms.Receive(id, {Channel::Ordered, ToMessage(RoomRequest(request::Greet{}))}, 100));
        return id;
    };
    const auto say = [&](int id, const RoomRequest& request) {
        return rooms.Receive(id, {Channel::Ordered, ToMessage(request)}, 100);
    };
    // a is told when b comes in, and throws at that moment, so b's entry breaks off halfway.
    const int a = greet("a", [&] {
        if (isFaulty) throw std::out_of_range("map::at");
    });
    const int b = greet("b", [] {});
    say(a, request::CreateRoom{.Name = "den"});
    isFaulty = true;
    EXPECT_THROW(say(b, request::JoinRoom{.Name = "den"}), std::out_of_range);
    isFaulty = false;
    say(a, request::LeaveRoom{});  // and it is gone
    EXPECT_TRUE(say(b, request::SetMaster{1}));
    // b must be in no room now, neither in the one that is gone nor in a half entered one; so he
    // can make `den` anew.
    EXPECT_TRUE(say(b, request::CreateRoom{.Name = "den"}));
}

// Knows everybody at once, but takes long to write down who has fought.
struct SlowAccounts : accounts::MatchRecords {
    std::atomic<bool> isWriting = false;
    std::promise<void> end;
    const std::shared_future<void> hasWritten = end.get_future();
    accounts::MatchRecord RecordOf(const std::string&) override { return {}; }
    // Waits until the test sets `end`. On the thread that updates the service this would stop the
    // test for good.
    void NoteMatch(const std::string&) override {
        isWriting = true;
        hasWritten.wait();
    }
};

TEST(RoomService, PlayersEnterTheirMatchWhileThoseOfOthersAreWrittenDown) {
    SlowAccounts accounts;
    EmbeddedService service(
        std::make_unique<RoomService>(std::vector<CloudRegionCode>(), RoomAuthorities{.Accounts = &accounts}));
    Player a{service, "a"}, b{service, "b"}, c{service, "c"};
    double now = 100;
    const auto step = [&](double seconds) {
        service.Update(now += seconds);
        for (Player* player : {&a, &b, &c}) player->client.Update(now);
    };
    // Waits in real time, up to 10,000 times a millisecond before it gives up, because the work of
    // other threads doesn't follow `now`.
    const auto isTrueSoon = [&](const auto& condition) {
        for (int i = 0; i < 10'000 && !condition(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            step(0);
        }
        return condition();
    };
    const auto entersMatch = [&](Player& player) {
        player.place.Seat = -1;
        player.client.EnterMatch();
        return isTrueSoon([&] { return player.place.Seat >= 0; });
    };
    for (Player* player : {&a, &b, &c}) player->client.Connect(CloudRegionCode::eu, "1");
    step(0.1);
    a.client.CreateRoom("den", {});
    b.client.JoinRoom("den");
    c.client.CreateRoom("other", {});
    step(0.1);
    for (int place : {0, 1}) a.client.SetPlayerProperties(place + 1, {{PlayerKeys::RoomIndex, place}});
    for (Player* player : {&a, &c}) player->client.OfferMatch({.Session = {.PlayerCount = 2}});
    step(0.1);
    for (Player* player : {&a, &b}) ASSERT_TRUE(entersMatch(*player));
    const sim::SimClientMessage fighter{.PayloadNumber = 1, .Payload = {.Payload = std::vector<uint8_t>(20)}};
    // 80 times half a second are 40 s of the game's time, in which both keep sending.
    for (int i = 0; i < 80; ++i) {
        for (Player* player : {&a, &b}) player->client.MatchConnection().Send(sim::ToBytes(fighter));
        step(0.5);
    }
    EXPECT_TRUE(isTrueSoon([&] { return accounts.isWriting.load(); }));
    // NoteMatch is still waiting, so c gets in only if his entry doesn't wait for it.
    EXPECT_TRUE(entersMatch(c));
    accounts.end.set_value();
}

TEST_F(RoomClientTest, OfflineModeIsARoomOfOne) {
    Player alone(service, "alone");
    alone.client.SetOfflineMode(true);
    EXPECT_THAT(alone.Heard(), ElementsAre("ready"));
    alone.client.CreateRoom("den", {});
    alone.client.SetLocalProperties({{"Ready", true}});
    // The requests have gone, but the answers are read only by Update.
    EXPECT_TRUE(alone.Heard().empty());
    alone.client.Update(1);
    EXPECT_THAT(alone.Heard(), ElementsAre("created", "joined", "alone.Ready"));
    EXPECT_TRUE(alone.client.IsMasterClient());
    alone.client.SetOfflineMode(false);
    alone.client.Update(2);
    EXPECT_THAT(alone.Heard(), ElementsAre("left", "disconnected"));
    EXPECT_FALSE(alone.client.Connected());
}

}  // namespace
