#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/content/RandomPresses.h"
#include "sim/frame/Frame.h"
#include "sim/frame/PlayerInput.h"
#include "sim/kernel/SimAssetDB.h"
#include "sim/kernel/TestRoom.h"

#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

constexpr LineQuality Ordinary{.Delay = 0.05, .Jitter = 0.03, .Loss = 0.05};
constexpr LineQuality Distant{.Delay = 0.125, .Jitter = 0.03, .Loss = 0.05};

// Four players far apart, and two bots.
class OnlineMatch : public testing::Test {
protected:
    static void SetUpTestSuite() {
        RegisterSimulationAssets();
        SimAssetDB::Init(LoadContent(VORLAN_CONTENT));
    }
    static void TearDownTestSuite() { SimAssetDB::Dispose(); }

    OnlineMatch() {
        MatchRequest request;
        request.Players = {"Spartacus", "Thor", "Anubis", "Cupid"};
        request.Bots = {"Thor:hard", "Spartacus:hard"};
        setup = PrepareMatch(request);
        setup.Session.ChecksumInterval = 20;
        room = std::make_unique<TestRoom>(setup.Session, setup.FrameMaker(), 4);
    }

    TestRoom::Client& Enter(const std::string& id, LineQuality line, std::optional<SimSnapshot> snapshot = {}) {
        TestRoom::Client& client = room->Enter(
            id, line,
            [](SimGame& game) {
                Input presses = RandomPresses(5, game.LocalPlayers()[0], game.Current().Number);
                return SimSeatInput{SimInputFlags::Repeatable, WriteInput(presses), {}};
            },
            std::move(snapshot));
        if (room->Relay().ClosedTicks().empty()) client.Game->SendPlayerData(0, setup.PlayerPayload(client.Seat));
        return client;
    }

    std::vector<TestRoom::Client*> EnterAll(LineQuality last = Ordinary) {
        return {&Enter("a", Ordinary), &Enter("b", Ordinary), &Enter("c", Ordinary), &Enter("d", last)};
    }

    static const Frame& Verified(const TestRoom::Client& client) {
        return static_cast<const Frame&>(client.Game->Verified());
    }

    // Nobody is in step who doesn't fight.
    void ExpectFightInStep(const std::vector<TestRoom::Client*>& clients) {
        EXPECT_EQ(room->FirstDifference(), 0);
        EXPECT_GT(room->ComparedChecksums(), 0);
        int deaths = 0;
        for (const Character& character : Verified(*clients[0]).GetAllCharacters())
            deaths += character.CharacterInfo.GeneralInfo.TotalDeaths;
        EXPECT_GT(deaths, 0);
        for (const TestRoom::Client* client : clients) {
            const SimTimeline& timeline = client->Game->Timeline();
            EXPECT_GT(timeline.RollbackCount(), 0);
            EXPECT_NEAR(client->Game->Current().Number, int(room->Relay().ClosedTicks().size()), 20);
            std::printf(
                "%s: %d ticks, %d rollbacks of at most %d, %.1f kB/s up, %.1f kB/s down, worst update %.1f ms\n",
                client->Id.c_str(), Verified(*client).Number, timeline.RollbackCount(), timeline.LongestRollback(),
                client->SentBytes * 0.06 / Verified(*client).Number,
                client->ReceivedBytes * 0.06 / Verified(*client).Number, client->LongestUpdate * 1000);
        }
    }

    MatchSetup setup;
    std::unique_ptr<TestRoom> room;
};

TEST_F(OnlineMatch, StaysInStepOverOrdinaryLines) {
    auto clients = EnterAll();
    room->Advance(60);
    ExpectFightInStep(clients);
}

TEST_F(OnlineMatch, StaysInStepWithSomebodyFarAwayWhoFreezes) {
    auto clients = EnterAll(Distant);
    room->Advance(20);
    clients[1]->IsFrozen = true;
    room->Advance(3);
    clients[1]->IsFrozen = false;
    room->Advance(20);
    ExpectFightInStep(clients);
}

TEST_F(OnlineMatch, GoesOnWithABotForWhoeverLeavesUntilHeReturns) {
    auto clients = EnterAll();
    room->Advance(10);
    int seat = clients[2]->Seat;
    room->Leave(*clients[2]);
    SimSnapshot snapshot{Verified(*clients[0]).Number, Verified(*clients[0]).Serialize()};
    room->Advance(30);
    clients[2] = &Enter("c", Ordinary, snapshot);
    EXPECT_EQ(clients[2]->Seat, seat);
    room->Advance(1.5);
    EXPECT_NEAR(clients[2]->Game->Current().Number, int(room->Relay().ClosedTicks().size()), 20);
    room->Advance(15);
    ExpectFightInStep(clients);
}

}  // namespace
}  // namespace vorlan::sim
