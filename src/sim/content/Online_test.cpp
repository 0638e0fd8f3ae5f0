/*
 * Plays whole matches between several clients in one simulated room, over lines with delay, jitter
 * and loss, and checks that all of them compute the same match. Prepare builds the match and its
 * room, Enter adds a client whose presses come from the press function, and Advance moves the
 * room's time on. The checks mostly read verified frames, which no longer depend on guessed input.
 * Some tests let a client freeze, leave or return, and the last one compares what was shown with
 * what was verified.
 */
#include "sim/content/RandomPresses.h"
#include "sim/content/ShippedContent.h"
#include "sim/frame/AbstractGameType.h"
#include "sim/frame/PlayerInput.h"
#include "sim/kernel/TestRoom.h"

#include <algorithm>
#include <map>

namespace vorlan::sim {
namespace {

constexpr LineQuality Ordinary{.Delay = 0.05, .Jitter = 0.03, .Loss = 0.05};
constexpr LineQuality Distant{.Delay = 0.125, .Jitter = 0.03, .Loss = 0.05};

// Four players far apart, and two bots.
class OnlineMatch : public ShippedContent {
protected:
    OnlineMatch() {
        Prepare({.Players = {"Spartacus", "Thor", "Anubis", "Cupid"}, .Bots = {"Thor:hard", "Spartacus:hard"}});
    }
    void Prepare(const MatchRequest& request) {
        // The room is built from the setup, so the setup comes first. A new room replaces the old
        // one, and clients of the old one must not be used afterwards.
        setup = PrepareMatch(request);
        setup.Session.ChecksumInterval = 20;
        room = std::make_unique<TestRoom>(setup.Session, setup.FrameMaker(), int(request.Players.size()));
    }

    TestRoom::Client& Enter(const std::string& id, LineQuality line, std::optional<SimSnapshot> snapshot = {}) {
        // The function looks press up at each call, so a test can exchange it without touching the
        // clients.
        TestRoom::Client& client = room->Enter(
            id, line,
            [this](SimGame& game) { return SimSeatInput{SimInputFlags::Repeatable, WriteInput(press(game)), {}}; },
            std::move(snapshot));
        // The record is sent only before the first tick is closed. Somebody who returns later
        // finds his fighter in the snapshot.
        if (room->Relay().ClosedTicks().Last() == 0) client.Game->SendPlayerData(0, setup.PlayerPayload(client.Seat));
        return client;
    }

    std::vector<TestRoom::Client*> EnterAll(LineQuality last = Ordinary) {
        // A braced list is evaluated from left to right, so the clients enter in the order a, b,
        // c, d.
        return {&Enter("a", Ordinary), &Enter("b", Ordinary), &Enter("c", Ordinary), &Enter("d", last)};
    }

    static const Frame& Verified(const TestRoom::Client& client) {
        // The cast holds because every frame of the room is made by the setup's FrameMaker, which
        // makes nothing but Frame.
        return static_cast<const Frame&>(client.Game->Verified());
    }

    void PlayToTheEnd(const std::vector<TestRoom::Client*>& clients) {
        auto isOver = [](const TestRoom::Client* client) -> bool {
            return Verified(*client).Global().GameState.EndgameSent;
        };
        // Gives the match at most 720 seconds of the room's time, so one that never ends fails the
        // check below instead of running on.
        for (int second = 0; second < 60 * 12 && !std::ranges::all_of(clients, isOver); ++second) room->Advance(1);
        EXPECT_TRUE(std::ranges::all_of(clients, isOver));
    }

    // Nobody is in step who doesn't fight.
    void ExpectFightInStep(const std::vector<TestRoom::Client*>& clients) {
        // No difference would also be reported if nothing had been compared, so the number of
        // comparisons is checked along with it.
        EXPECT_EQ(room->FirstDifference(), 0);
        EXPECT_GT(room->ComparedChecksums(), 0);
        int deaths = 0;
        for (const Character& character : Verified(*clients[0]).GetAllCharacters())
            deaths += character.CharacterInfo.GeneralInfo.TotalDeaths;
        EXPECT_GT(deaths, 0);
        for (const TestRoom::Client* client : clients) {
            const SimTimeline& timeline = client->Game->Timeline();
            // Without a rollback no guess was ever corrected, and staying in step would prove
            // little.
            EXPECT_GT(timeline.RollbackCount(), 0);
            // Allows a third of a second at 60 ticks a second between a client and the relay.
            EXPECT_NEAR(client->Game->Current().Number, room->Relay().ClosedTicks().Last(), 20);
            // The factor 0.06 is 60 ticks a second divided by 1000 bytes: 600000 bytes in 3600
            // ticks are 10 kB/s.
            std::printf(
                "%s: %d ticks, %d rollbacks of at most %d, %.1f kB/s up, %.1f kB/s down, worst update %.1f ms\n",
                client->Id.c_str(), Verified(*client).Number, timeline.RollbackCount(), timeline.LongestRollback(),
                client->SentBytes * 0.06 / Verified(*client).Number,
                client->ReceivedBytes * 0.06 / Verified(*client).Number, client->LongestUpdate * 1000);
        }
    }

    MatchSetup setup;
    std::unique_ptr<TestRoom> room;
    std::function<Input(const SimGame&)> press = [](const SimGame& game) {
        return RandomPresses(5, game.LocalPlayers()[0], game.Current().Number);
    };
};

TEST_F(OnlineMatch, StaysInStepOverOrdinaryLines) {
    auto clients = EnterAll();
    PlayToTheEnd(clients);
    ExpectFightInStep(clients);
}

TEST_F(OnlineMatch, StaysInStepWithSomebodyFarAwayWhoFreezes) {
    auto clients = EnterAll(Distant);
    room->Advance(20);
    // Three seconds of standstill are 180 ticks, far more than the 20 by which a client may be off
    // at the end.
    clients[1]->IsFrozen = true;
    room->Advance(3);
    clients[1]->IsFrozen = false;
    PlayToTheEnd(clients);
    ExpectFightInStep(clients);
}

TEST_F(OnlineMatch, GoesOnWithABotForWhoeverLeavesUntilHeReturns) {
    auto clients = EnterAll();
    room->Advance(10);
    int seat = clients[2]->Seat;
    room->Leave(*clients[2]);
    // Taken from a verified frame of somebody who stayed, since a predicted one could hold guesses
    // that turn out wrong.
    SimSnapshot snapshot{Verified(*clients[0]).Number, Verified(*clients[0]).Serialize()};
    room->Advance(50);
    // The snapshot is 50 seconds old by now, so the client has about 3000 ticks to catch up. Two
    // seconds later it must be within 20 ticks of the relay.
    clients[2] = &Enter("c", Ordinary, snapshot);
    // The same id has to lead back to the same seat, or he would not get his own fighter again.
    EXPECT_EQ(clients[2]->Seat, seat);
    room->Advance(2);
    EXPECT_NEAR(clients[2]->Game->Current().Number, room->Relay().ClosedTicks().Last(), 20);
    PlayToTheEnd(clients);
    ExpectFightInStep(clients);
}

TEST_F(OnlineMatch, IsWonByWhoIsLeftAloneForGood) {
    // Nobody presses anything, so no fight can decide the match before the leaving does.
    press = [](const SimGame&) { return Input{}; };
    for (const char* mode : {"lives", "time"}) {
        for (const bool mayReturn : {false, true}) {
            SCOPED_TRACE(std::string(mode) + (mayReturn ? ", he may come back" : ""));
            Prepare({.Mode = mode, .Players = {"Spartacus", "Thor"}, .Items = false});
            TestRoom::Client &goes = Enter("a", Ordinary), &stays = Enter("b", Ordinary);
            room->Advance(10);
            room->Leave(goes, mayReturn);
            // After 2 seconds the match must still run in both cases; after 6 it must be over if
            // he can't come back, and go on if he can.
            room->Advance(2);
            EXPECT_TRUE(Verified(stays).Global().GameState.IsPlaying());
            room->Advance(4);
            const GameState& state = Verified(stays).Global().GameState;
            EXPECT_EQ(state.IsPlaying(), mayReturn);
            // Without teams each fighter's team is his place, and for players that is the seat, so
            // the two can be compared.
            if (!mayReturn) EXPECT_EQ(state.GameType()->GetWinningTeam(Verified(stays)).TeamId, stays.Seat);
        }
    }
}

TEST_F(OnlineMatch, NeverCorrectsOwnFightersWhomNobodyTouches) {
    Prepare({.Players = {"Spartacus", "Thor", "Anubis", "Cupid"}, .Items = false});
    press = [](const SimGame& game) {  // runs to and fro where he appeared, and jumps
        // Each seat is 7 ticks ahead of the one before, so they don't all turn and jump at once.
        // The direction changes every 12 ticks, and jump is held for the first 8 of each 100.
        const int tick = game.Current().Number + 7 * game.LocalPlayers()[0];
        Input input{};
        input.Directional.X = tick / 12 % 2 == 0 ? 1 : -1;
        input.Jump = tick % 100 < 8;
        return input;
    };
    const LineQuality line{.Delay = 0.05, .Jitter = 0.03};
    std::vector<TestRoom::Client*> clients;
    for (const char* id : {"a", "b", "c", "d"}) clients.push_back(&Enter(id, line));
    room->Advance(10);
    auto placeOf = [](int seat, const SimFrameBase& frame) {
        // Stays at the origin if no character has this seat.
        FixedVector2 place{};
        for (const Character& character : static_cast<const Frame&>(frame).GetAllCharacters())
            if (character.Fields.Player.Seat() == seat) place = character.Transform2D.Position;
        return place;
    };
    auto isAlone = [&](int seat, const SimFrameBase& frame) {  // fighters push each other
        for (int other = 0; other < 4; ++other)
            if (other != seat && FixedVector2::Distance(placeOf(seat, frame), placeOf(other, frame)) < 3) return false;
        return true;
    };
    // Holds the place at which each client first showed its own fighter on a tick, until the
    // verified frame of that tick can be compared with it.
    std::map<std::pair<int, int>, FixedVector2> shown;  // by seat and tick
    int compared = 0, corrected = 0;
    for (int update = 0; update < 60 * 30; ++update) {
        room->Advance(1.0 / 60);
        for (const TestRoom::Client* client : clients) {
            const SimFrameBase& verified = client->Game->Verified();
            auto before = shown.find({client->Seat, verified.Number});
            // Ticks with another fighter closer than 3 units are left out: a push by somebody
            // whose input was guessed may rightly move the own fighter.
            if (before != shown.end() && isAlone(client->Seat, verified)) {
                ++compared;
                corrected += before->second != placeOf(client->Seat, verified);
            }
            const SimFrameBase& current = client->Game->Current();
            // insert leaves an existing entry alone, so a rollback can't replace the place that
            // was shown first with a corrected one.
            shown.insert({{client->Seat, current.Number}, placeOf(client->Seat, current)});
        }
    }
    // Together these two make sure that other players' input was really corrected and that enough
    // ticks were compared; otherwise 0 corrections could come from an idle test.
    EXPECT_GT(clients[0]->Game->Timeline().RollbackCount(), 100);
    EXPECT_GT(compared, 1000);
    EXPECT_EQ(corrected, 0) << "of " << compared;
}

}  // namespace
}  // namespace vorlan::sim
