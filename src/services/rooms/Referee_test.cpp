#include "services/rooms/Referee.h"

#include "services/rooms/RankedRoomScore.h"
#include "services/rooms/RoomClient.h"
#include "services/rooms/RoomService.h"
#include "sim/kernel/Serialize.h"

#include <gtest/gtest.h>

#include <atomic>

using namespace vorlan;

namespace {

struct Books : accounts::RankedMatches {
    std::vector<accounts::RankedPlayer> players;
    std::vector<std::string> present;
    std::optional<int32_t> winner;
    std::atomic<int> begins = 0, ends = 0;

    void Begin(const std::string&, const std::vector<accounts::RankedPlayer>& fighters) override {
        players = fighters;
        ++begins;
    }
    void End(const std::string&, const std::vector<std::string>& stayed, std::optional<int32_t> winningTeam) override {
        present = stayed;
        winner = winningTeam;
        ++ends;
    }
};

// "a" and "b" fight for their ratings.
struct RefereeTest : testing::Test {
    static constexpr uint64_t Content = 7;
    static constexpr int Nobody = -1;

    std::atomic<int> winner = Nobody;  // of the match as it stands
    std::atomic<int> ticks = 0;        // of the last one that was judged
    Books books;
    Referee referee{[this](const sim::SimReplay& match) {
                        ticks = int(match.Ticks.size());
                        return winner == Nobody ? std::nullopt : std::optional<int>(winner);
                    },
        Content, books};
    EmbeddedService service{std::make_unique<RoomService>(std::vector<CloudRegionCode>(), &referee)};
    double now = 100;
    RoomClient a{[this](CloudRegionCode) { return service.Connect("a"); }};
    RoomClient b{[this](CloudRegionCode) { return service.Connect("b"); }};

    void Step(double seconds) {
        for (double end = now + seconds; now < end;) {
            service.Update(now += 0.05);
            for (RoomClient* client : {&a, &b}) client->Update(now);
        }
    }

    void Begin(std::vector<RoomClient*> players) {
        for (RoomClient* client : players) client->Connect(CloudRegionCode::eu, "1");
        Step(0.1);
        a.CreateRoom("ranked", {.Properties = {{"C0", 3}, {"Start", true}}});
        Step(0.1);
        if (players.size() > 1) b.JoinRoom("ranked");
        Step(0.1);
        a.OfferMatch({.Session = {.PlayerCount = 2}, .BotCount = 2 - int(players.size()), .ContentHash = Content});
        Step(0.1);
        for (RoomClient* client : players) client->EnterMatch(Content, "fighter");
        Step(0.1);
        for (RoomClient* client : players)
            client->MatchConnection().Send(sim::ToBytes(sim::SimClientMessage{.PayloadNumber = 1}));
        Step(1);
    }

    void Claim(RoomClient& client, int team) {
        client.SetRoomProperties({{RankedRoomScore::Key + std::to_string(team), R"({"teamId":0,"hasWon":true})"}});
    }

    // The referee works on a thread of his own.
    bool WaitForOne(const std::atomic<int>& count) {
        for (int i = 0; i < 1000 && count == 0; ++i) {
            Step(0.5);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        Step(1);
        return count == 1;
    }
};

TEST_F(RefereeTest, NobodyIsBelievedButTheMatchItself) {
    Begin({&a, &b});
    ASSERT_TRUE(WaitForOne(books.begins));
    ASSERT_EQ(books.players.size(), 2u);
    EXPECT_EQ(books.players[0].CharacterId, "fighter");
    Claim(a, 0);  // he is the master of the room, and it isn't over
    Step(1);
    EXPECT_FALSE(b.CurrentRoom()->Properties.contains("TeamWon0"));
    EXPECT_FALSE(a.CurrentRoom()->Properties.contains("TeamWon0"));

    winner = 1;
    Claim(a, 0);
    ASSERT_TRUE(WaitForOne(books.ends));
    EXPECT_EQ(books.winner, 1);
    EXPECT_EQ(books.present.size(), 2u);
    EXPECT_GT(ticks, 60);
    for (const RoomClient* client : {&a, &b}) {
        EXPECT_EQ(client->CurrentRoom()->Properties.at("TeamWon0"), PropertyValue(R"({"teamId":0,"hasWon":false})"));
        EXPECT_EQ(client->CurrentRoom()->Properties.at("TeamWon1"), PropertyValue(R"({"teamId":1,"hasWon":true})"));
    }
    b.LeaveRoom();
    a.LeaveRoom();
    Step(1);
    EXPECT_EQ(books.ends, 1);
}

TEST_F(RefereeTest, WhoIsntBackByTheEndHasLost) {
    Begin({&a, &b});
    b.Disconnect();
    Step(1);
    winner = 1;  // a bot won it for him
    Claim(a, 1);
    ASSERT_TRUE(WaitForOne(books.ends));
    EXPECT_EQ(books.winner, 0);
    EXPECT_EQ(books.present, std::vector<std::string>{"a"});
}

TEST_F(RefereeTest, WhoIsLeftAloneMayGo) {
    Begin({&a, &b});
    a.Disconnect();
    Step(1);
    b.Disconnect();
    ASSERT_TRUE(WaitForOne(books.ends));
    EXPECT_EQ(books.winner, 1);
    EXPECT_EQ(books.present, std::vector<std::string>{"b"});
}

TEST_F(RefereeTest, WhoLeavesBotsHasLost) {
    Begin({&a});
    a.Disconnect();
    ASSERT_TRUE(WaitForOne(books.ends));
    EXPECT_EQ(books.winner, std::nullopt);
    EXPECT_TRUE(books.present.empty());
}

}  // namespace
