/*
 * Plays ranked matches between two room clients and an embedded room service, with a referee whose
 * matches and books are fakes that the tests steer. Time is simulated: Step moves clients and
 * service on in small rounds, while the referee works on real threads, so LetRefereeFinish and
 * WaitForOne bring the two together. A typical test calls Begin, lets somebody leave or the match
 * end, waits for the booking and looks at the winner and at who was present. Two tests drive a
 * referee of their own to check the order in which matches get their turns.
 */
#include "services/rooms/Referee.h"

#include "base/Log.h"
#include "services/rooms/RoomClient.h"
#include "services/rooms/RoomKeys.h"
#include "services/rooms/RoomService.h"
#include "services/rooms/SnapshotChunk.h"
#include "sim/kernel/Serialize.h"

#include <gtest/gtest.h>

#include <atomic>
#include <mutex>
#include <thread>

using namespace vorlan;

namespace {

// Keeps what was booked last. The counters go up after the other fields are written, so a test
// that sees the count on its own thread can read the rest.
struct Books : accounts::RankedMatches {
    std::atomic<bool> areAway = false;
    std::vector<accounts::RankedPlayer> players;
    std::vector<std::string> present;
    std::optional<int32_t> winner;
    std::atomic<int> begins = 0, ends = 0;
    std::atomic<bool> isAskedForEnd = false;
    std::mutex busy;  // while somebody else has it, no end is booked

    void Begin(const std::string&, const std::vector<accounts::RankedPlayer>& fighters) override {
        // Thrown before anything is counted, so a failed attempt doesn't show in begins.
        if (areAway) throw std::runtime_error("The database is away.");
        players = fighters;
        ++begins;
    }
    void End(
        const std::string& match, const std::vector<std::string>& stayed, std::optional<int32_t> winningTeam) override {
        if (match.empty()) return;
        // Set before the lock, so a test that holds busy can tell that the booking has arrived and
        // is stuck.
        isAskedForEnd = true;
        const std::lock_guard lock(busy);
        present = stayed;
        winner = winningTeam;
        ++ends;
    }
};

// "a" and "b" fight for their ratings.
struct RefereeTest : testing::Test {
    static constexpr int Nobody = -1;

    std::atomic<int> winner = Nobody, endTick = 0;  // of the match
    std::atomic<int> lastTick = 0;                  // that was judged
    std::mutex busy;                                // while somebody else has it, no frame is told

    struct Match : JudgedMatch {
        RefereeTest& test;
        explicit Match(RefereeTest& itsTest) : test(itsTest) {}
        Judgement PlayOn(const std::vector<sim::SimTickInput>& ticks) override {
            for (const sim::SimTickInput& tick : ticks) {
                // Ticks have to come without a gap or a repeat, starting at 1, across calls too.
                // The count belongs to the fixture and not to the match, so BeginAnew has to set
                // it back.
                EXPECT_EQ(tick.Tick, ++test.lastTick);
                // The end may already lie behind: if endTick is 90 and the next tick is 95, the
                // match ends at 95.
                if (test.winner != Nobody && tick.Tick >= test.endTick) return {MatchEnd{tick.Tick, test.winner}, {}};
            }
            return {};
        }
        sim::SimSnapshot Frame() const override {
            const std::lock_guard lock(test.busy);
            return {test.lastTick, std::vector<uint8_t>(100'000, 7)};
        }
    };

    // The order of these members counts. The referee refers to the books, the service to the
    // referee and the clients to the service, and they are destroyed in reverse.
    Books books;
    Referee referee{[this](const MatchOffer&) { return std::make_unique<Match>(*this); }, books};
    // The service below owns it; this pointer is kept for calling FinishMatches.
    RoomService* rooms = new RoomService({}, {.Referee = &referee});
    EmbeddedService service{std::unique_ptr<RoomService>(rooms)};
    double now = 100, begun = 0;
    RoomClient a{[this](CloudRegionCode) { return service.Connect("a"); }};
    RoomClient b{[this](CloudRegionCode) { return service.Connect("b"); }};
    std::vector<RoomClient*> talking;  // to the match
    std::map<RoomClient*, int32_t> receivedTicks;
    sim::SimClientMessage record{.PayloadNumber = 1, .Payload = {.Payload = std::vector<uint8_t>(20)}};

    // Tells what he has received, too.
    void Talk(RoomClient& client) {
        int32_t& received = receivedTicks[&client];
        // Everything that has come is read before he answers, so he confirms the newest closed
        // tick.
        while (const auto message = client.MatchConnection().Receive()) {
            sim::SimRelayMessage news;
            ASSERT_TRUE(sim::FromBytes(*message, news));
            if (!news.Closed.Ticks.empty()) received = news.Closed.Ticks.back().Tick;
        }
        record.ReceivedTick = received;
        // If tick 12 was the last he received, the six inputs are for ticks 13 to 18.
        record.FirstTick = received + 1;
        record.Inputs.resize(6);  // as far ahead as they have to be
        client.MatchConnection().Send(sim::ToBytes(record));
    }

    void Step(double seconds) {
        // The end is fixed first, because the body moves the clock. In a round the players talk,
        // the service handles it, and then the clients take in what came; half a second is about
        // ten rounds.
        for (double end = now + seconds; now < end;) {
            for (RoomClient* client : talking) Talk(*client);
            service.Update(now += 0.05);
            for (RoomClient* client : {&a, &b}) client->Update(now);
        }
    }

    // Here "a" has to be first in the list: he opens the room and hands out places by member
    // number, 1 for himself and 2 for "b". So "a" is team 0 and "b" is team 1. With one player
    // BotCount becomes 1, which fills the other place.
    void Meet(const std::vector<RoomClient*>& players) {
        for (RoomClient* client : players) client->Connect(CloudRegionCode::eu, "1");
        Step(0.1);
        for (const auto& [client, name] : {std::pair(&a, "Ann"), {&b, "Bob"}})
            client->SetLocalProperties({{PlayerKeys::PlayerName, name}});
        // The host says at once that it is over.
        a.CreateRoom("ranked", {.Properties = {{"C0", 3}, {RoomKeys::RematchRoomName, "elsewhere"}}});
        Step(0.1);
        if (players.size() > 1) b.JoinRoom("ranked");
        Step(0.1);
        for (int place = 0; place < int(players.size()); ++place)
            a.SetPlayerProperties(place + 1, {{"RoomIndex", place}, {"TeamId", place}});
        a.SetRoomProperties({{RoomKeys::RematchRoomName, "elsewhere"}, {RoomKeys::Winners, "Ann"}});
        Step(0.1);
        a.OfferMatch({.Session = {.PlayerCount = 2}, .BotCount = 2 - int(players.size())});
        Step(0.1);
    }

    void Begin(std::vector<RoomClient*> players) {
        Meet(players);
        for (RoomClient* client : players) client->EnterMatch("fighter");
        Step(0.1);
        talking = players;
        // End counts from here, at 60 ticks a second.
        begun = now;
        Step(1);
    }

    // The match ends now, whenever the referee comes to see it.
    void End(int team) {
        // Set before the winner, which the judging thread reads first: if it sees a winner, it
        // sees this tick as well. Two seconds after the beginning it is about 120.
        endTick = int((now - begun) * 60);
        winner = team;
    }

    void Leave(RoomClient& client) {
        // Taken out before the line is cut, or Step would go on using his match connection.
        std::erase(talking, &client);
        client.Disconnect();
        Step(1);
    }

    // Both clients have to be gone by now. The count of begins isn't set back, so it runs on over
    // several matches.
    void BeginAnew() {
        winner = Nobody;
        books.ends = lastTick = 0;
        receivedTicks.clear();
    }

    // The referee works on threads of his own, each of which does one thing after another.
    void LetRefereeFinish() {
        // Four ranked cases opened in a row get the four judges' desks, so each of those threads
        // has to answer once. A test that still holds busy would wait here forever.
        for (int thread = 0; thread < 4; ++thread) referee.Frame(referee.Open({})).wait();
        // The books have a thread of their own, so it is waited for separately.
        referee.End("", {}, {}).wait();
    }

    // The seconds are simulated. The one after the loop is there to catch a second booking: the
    // result is true for exactly one, and false for none as for two.
    bool WaitForOne(const std::atomic<int>& count, double seconds = 500) {
        for (const double end = now + seconds; now < end && count == 0;) {
            Step(0.5);
            LetRefereeFinish();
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
    a.SetRoomProperties({{"TeamWon0", R"({"teamId":0,"hasWon":true})"}});  // he is the master of the room
    a.SetRoomProperties({{RoomKeys::RematchRoomName, "elsewhere"}});       // as if it were over
    Step(1);
    // "a" has set these three keys himself, here or in Meet, and neither client may see them
    // before the verdict.
    for (const char* key : {"TeamWon0", RoomKeys::RematchRoomName, RoomKeys::Winners})
        for (const RoomClient* client : {&a, &b}) EXPECT_FALSE(client->CurrentRoom()->Properties.contains(key)) << key;

    End(1);
    ASSERT_TRUE(WaitForOne(books.ends));
    EXPECT_EQ(books.winner, 1);
    EXPECT_EQ(books.present.size(), 2u);
    EXPECT_GT(lastTick, 60);
    for (const RoomClient* client : {&a, &b}) {
        EXPECT_EQ(client->CurrentRoom()->Properties.at("TeamWon0"), PropertyValue(R"({"teamId":0,"hasWon":false})"));
        EXPECT_EQ(client->CurrentRoom()->Properties.at("TeamWon1"), PropertyValue(R"({"teamId":1,"hasWon":true})"));
        EXPECT_EQ(client->CurrentRoom()->Properties.at(RoomKeys::RematchRoomName), PropertyValue("ranked+"));
        EXPECT_EQ(client->CurrentRoom()->Properties.at(RoomKeys::Winners), PropertyValue("Bob"));
    }
    b.LeaveRoom();
    a.LeaveRoom();
    Step(1);
    // Leaving after the verdict isn't giving up, so nothing is booked again.
    EXPECT_EQ(books.ends, 1);
}

// "b" vanishes each time, and a bot fights on for him.
TEST_F(RefereeTest, WhoVanishesHasToComeBack) {
    // He leaves the room on purpose here, whereas Leave cuts his line.
    const auto giveUp = [this](RoomClient& client) {
        std::erase(talking, &client);
        client.LeaveRoom();
        Step(1);
    };
    const auto comeBack = [this](RoomClient& client) {
        client.Connect(CloudRegionCode::eu, "1");
        Step(0.1);
        client.JoinRoom("ranked");
        Step(0.1);
        client.EnterMatch("fighter");
        Step(0.1);
        // Otherwise he would confirm ticks that he received before he vanished.
        receivedTicks.erase(&client);
        talking.push_back(&client);
        Step(1);
    };
    // No winner means that no team is booked as winning, and present names those who count as
    // having stayed. When team 1 wins while "b" is away, nobody is the winner and "a" alone is
    // present; when he is back, the same end gives him the win.
    const struct {
        const char* then;
        // Calls joined by commas run from left to right, and the order decides: after giveUp(a),
        // comeBack(b), giveUp(b) team 1 wins, because "a" gave up first.
        std::function<void()> happens;
        std::optional<int32_t> winner;
        std::vector<std::string> present;
    } cases[] = {
        {"the other one wins", [&] { End(0); }, 0, {"a"}},
        {"his stand-in wins", [&] { End(1); }, {}, {"a"}},
        {"he is back and wins", [&] { comeBack(b), End(1); }, 1, {"a", "b"}},
        {"he is back and loses", [&] { comeBack(b), End(0); }, 0, {"a", "b"}},
        {"the other one gives up", [&] { giveUp(a); }, {}, {}},
        {"the other one gives up, and he is back", [&] { giveUp(a), comeBack(b), giveUp(b); }, 1, {"b"}},
        {"he is back and gives up", [&] { comeBack(b), giveUp(b), giveUp(a); }, 0, {"a"}},
        {"the other one vanishes, too", [&] { Leave(a); }, {}, {"a", "b"}},
        {"the other one vanishes, and he is back and gives up", [&] { Leave(a), comeBack(b), giveUp(b); }, {}, {}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.then);
        Begin({&a, &b});
        Leave(b);
        each.happens();
        // Long enough for a match that is kept for a minute once both have vanished.
        ASSERT_TRUE(WaitForOne(books.ends, 70));
        EXPECT_EQ(books.winner, each.winner);
        EXPECT_EQ(books.present, each.present);
        // Whoever is still connected has to go, since Begin connects both anew.
        Leave(b);
        Leave(a);
        BeginAnew();
    }
}

// His line broke before he heard that it was over.
TEST_F(RefereeTest, WhoHasPlayedToTheEndMayGo) {
    Begin({&a, &b});
    End(1);
    // One more round is played after the end, and then "b" is gone. He still counts as present and
    // wins, unlike someone whose bot finishes the match for him.
    Step(0.05);
    Leave(b);
    ASSERT_TRUE(WaitForOne(books.ends));
    EXPECT_EQ(books.winner, 1);
    EXPECT_EQ(books.present.size(), 2u);
}

// Who comes back asks the others for the running match, and could be given a false one.
TEST_F(RefereeTest, TheFrameOfAMatchComesFromTheReferee) {
    struct Listener final : RoomCallbacks {
        sim::SimSnapshot frame;
        void OnRpc(const RoomMember& caller, const std::string& name, std::span<const uint8_t> message) override {
            const std::optional<SnapshotChunk> part = ReadSnapshotChunk(message);
            // The frame comes in the name of member 1, whom "b" has asked, although the referee
            // made it.
            ASSERT_EQ(caller.ActorNumber, 1);
            ASSERT_TRUE(name == SnapshotChunk::Call && part);
            frame.Tick = part->Tick;
            // Parts are appended, so a false one would show: the single byte that "a" sends would
            // stand among the sevens.
            frame.Data.insert(frame.Data.end(), part->Data.begin(), part->Data.end());
        }
    } listener;
    Begin({&a, &b});
    const Subscription news = b.Add(listener);
    a.Rpc(SnapshotChunk::Call, 2, ToMessage({.Tick = 9, .TotalSize = 1, .Last = true, .Data = {1}}));
    b.Rpc(SnapshotChunk::AskCall, 1, {});
    for (int tries = 0; listener.frame.Data.empty() && tries < 10; ++tries) {
        Step(0.5);
        LetRefereeFinish();
    }
    EXPECT_GT(listener.frame.Tick, 0);
    EXPECT_EQ(listener.frame.Data, std::vector<uint8_t>(100'000, 7));
}

// Each may have to be played first.
TEST_F(RefereeTest, NobodyIsToldFramesAllTheTime) {
    struct Listener final : RoomCallbacks {
        int frames = 0;
        void OnRpc(const RoomMember&, const std::string&, std::span<const uint8_t> message) override {
            // Counts last parts, so a frame that comes in several counts once.
            frames += ReadSnapshotChunk(message)->Last;
        }
    } listener;
    Begin({&a, &b});
    const Subscription news = b.Add(listener);
    // Forty questions, a quarter of a second apart, fill the ten seconds, and about four of them
    // get a frame.
    for (int question = 0; question < 40; ++question) {
        b.Rpc(SnapshotChunk::AskCall, request::Master, {});
        Step(0.25);
        LetRefereeFinish();
    }
    EXPECT_NEAR(listener.frames, 4, 1) << "in ten seconds";
}

// Of three matches at least two share a thread.
TEST_F(RefereeTest, ALongMatchHoldsUpNobodysFrame) {
    struct SlowMatch : JudgedMatch {
        Judgement PlayOn(const std::vector<sim::SimTickInput>&) override {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            return {};
        }
        sim::SimSnapshot Frame() const override { return {1, {1}}; }
    };
    // This referee counts from 0, so cases 0 and 2 share one of the two unranked desks, and case 1
    // has the other.
    Referee slow([](const MatchOffer&) { return std::make_unique<SlowMatch>(); }, books);
    sim::SimTickStore ticks;
    for (int tick = 1; tick <= 36'000; ++tick) ticks.Add({tick, {{}}});
    std::vector<std::shared_ptr<Referee::Case>> matches;
    for (int i = 0; i < 3; ++i) matches.push_back(slow.Open({}, false));
    for (int i = 0; i < 2; ++i) slow.PlayOn(matches[size_t(i)], ticks.Range(0, ticks.Last()));
    // With 100 ticks left it goes before its neighbour with 36,000 as soon as that one's turn is
    // over.
    slow.PlayOn(matches[2], ticks.Range(0, 100));
    EXPECT_EQ(slow.Frame(matches[2]).get().size(), 1u);
    // Had they been played to the end first, they would have no tasks left.
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(matches[size_t(i)]->IsBusy());
}

// Or strangers could have theirs played until his game gives up.
TEST_F(RefereeTest, WhoseMatchIsShortWaitsForNoLongOnes) {
    // The list is written without a lock: the matches that are asked for frames share one desk and
    // so one thread, and the test reads it after their futures are ready.
    struct SlowMatch : JudgedMatch {
        std::mutex& busy;
        std::vector<int32_t>& told;
        int32_t last = 0;
        SlowMatch(std::mutex& busy, std::vector<int32_t>& told) : busy(busy), told(told) {}
        Judgement PlayOn(const std::vector<sim::SimTickInput>& ticks) override {
            const std::lock_guard lock(busy);
            std::this_thread::sleep_for(std::chrono::microseconds(50));
            // A range ends with an empty piece, and the last tick has to outlast it for Frame.
            if (!ticks.empty()) last = ticks.back().Tick;
            return {};
        }
        sim::SimSnapshot Frame() const override {
            told.push_back(last);
            return {last, {1}};
        }
    };
    std::vector<int32_t> told;  // the last ticks of matches, in the order in which their frames came
    Referee slow([&](const MatchOffer&) { return std::make_unique<SlowMatch>(busy, told); }, books);
    sim::SimTickStore ticks;
    for (int tick = 1; tick <= 6'000; ++tick) ticks.Add({tick, {{}}});
    std::vector<std::future<PackedFrame>> frames;
    // Holds the thread at the first match's ticks until the three matches are queued. Otherwise
    // the first could be finished before the short one is there to compete.
    std::unique_lock lock(busy);
    for (const int32_t last : {6'000, 6'000, 600}) {
        const auto match = slow.Open({}, false);
        // The matches above get the numbers 0, 2 and 4 and these 1, 3 and 5, which keeps the
        // former at the same desk.
        slow.Open({}, false);  // for the other thread
        slow.PlayOn(match, ticks.Range(0, last));
        frames.push_back(slow.Frame(match));
    }
    lock.unlock();
    for (const auto& frame : frames) frame.wait();
    // The short match came last and is done first, since 600 ticks left are fewer than what the
    // others still have.
    EXPECT_EQ(told, (std::vector<int32_t>{600, 6'000, 6'000}));
}

TEST_F(RefereeTest, NoFrameOutlivesAMatchThatIsCalledOff) {
    struct Listener final : RoomCallbacks {
        int calls = 0;
        void OnRpc(const RoomMember&, const std::string&, std::span<const uint8_t>) override { ++calls; }
    } listener;
    Meet({&a, &b});
    const Subscription news = b.Add(listener);
    // Keeps the referee from finishing a frame until the match it belongs to is gone.
    std::unique_lock lock(busy);
    a.EnterMatch("fighter");
    Step(0.1);
    b.Rpc(SnapshotChunk::AskCall, 1, {});
    // "b" doesn't enter, so the offer lapses within this time.
    for (int second = 0; second < 25; ++second) Step(1);
    ASSERT_FALSE(a.OfferedMatch());
    // Released before LetRefereeFinish, which asks for frames itself and would hang. The late
    // frame is then ready while no match is offered.
    lock.unlock();
    LetRefereeFinish();

    a.OfferMatch({.Session = {.PlayerCount = 2}});
    Step(0.1);
    for (RoomClient* client : {&a, &b}) client->EnterMatch("fighter");
    Step(1);
    ASSERT_TRUE(b.OfferedMatch());
    // Neither the empty room nor the new match may pass on the frame of the old one.
    EXPECT_EQ(listener.calls, 0);
}

// His line may have broken for good, which nobody notices for a while, or it only takes its time.
TEST_F(RefereeTest, WhoIsSilentAtTheEndIsWaitedFor) {
    for (const bool comesBack : {true, false}) {
        SCOPED_TRACE(comesBack);
        Begin({&a, &b});
        talking = {&a};
        Step(0.3);  // the relay still repeats what he held last
        End(1);
        // Silence isn't taken for leaving yet: about four seconds after the end, with the extra
        // one in WaitForOne, nothing is booked.
        EXPECT_FALSE(WaitForOne(books.ends, 3));
        if (comesBack) talking = {&a, &b};
        ASSERT_TRUE(WaitForOne(books.ends, 10));
        // If he talks again, his team gets its win. If not, the wait runs out and the match is
        // booked without a winner.
        EXPECT_EQ(books.winner, comesBack ? std::optional(1) : std::nullopt);
        Leave(b);
        Leave(a);
        BeginAnew();
    }
}

TEST_F(RefereeTest, AServerThatStopsBooksWhatHasEnded) {
    Begin({&a, &b});
    // A match that still runs is left alone: nothing is booked, and it goes on below.
    rooms->FinishMatches();
    EXPECT_EQ(books.ends, 0);
    talking = {&a};
    Step(0.3);  // the relay still repeats what he held last
    End(1);
    for (int look = 0; look < 5; ++look) Step(0.3), LetRefereeFinish();
    ASSERT_EQ(books.ends, 0) << "who is silent is waited for";
    // Now the match has ended, and "b" is no longer waited for: he is booked as present, with the
    // win of his team. The count is read without another Step, so the booking has to be done when
    // the call returns.
    rooms->FinishMatches();
    EXPECT_EQ(books.ends, 1);
    EXPECT_EQ(books.winner, 1);
    EXPECT_EQ(books.present.size(), 2u);
}

TEST_F(RefereeTest, AServerThatStopsWaitsUntilItIsBookedWhoHasGivenUp) {
    Begin({&a, &b});
    // Holds the booking of the end halfway, on the books' thread.
    std::unique_lock lock(books.busy);
    for (RoomClient* client : {&a, &b}) {
        std::erase(talking, client);
        client->LeaveRoom();
        Step(1);
    }
    // LetRefereeFinish can't be used here, because it would wait for the books' thread, which is
    // stuck on the lock. So real time passes in sleeps and simulated time in steps.
    while (!books.isAskedForEnd) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Step(0.25);
    }
    const std::future<void> stop = std::async(std::launch::async, [&] { rooms->FinishMatches(); });
    // This must not end the test early: the future would be destroyed before the lock, and would
    // wait for a thread that the lock holds up.
    EXPECT_EQ(stop.wait_for(std::chrono::milliseconds(100)), std::future_status::timeout);
    lock.unlock();
    stop.wait();
    EXPECT_EQ(books.ends, 1);
    // "a" left a second before "b", so team 1 has won.
    EXPECT_EQ(books.winner, 1);
}

TEST_F(RefereeTest, AMatchThatBeginsWhileTheBooksAreAwayIsBookedOnceTheyAreBack) {
    const LogCapture log;
    books.areAway = true;
    Begin({&a, &b});
    // Makes sure that the attempt at booking the beginning has failed before the books are back.
    LetRefereeFinish();
    books.areAway = false;
    End(1);
    ASSERT_TRUE(WaitForOne(books.ends));
    EXPECT_EQ(books.begins, 1) << "or its end changes nothing";
}

TEST_F(RefereeTest, WhoeverGivesUpHasLostAndTheOtherOneMayGo) {
    Begin({&a, &b});
    for (RoomClient* client : {&a, &b}) {
        std::erase(talking, client);
        client->LeaveRoom();
        Step(1);
    }
    ASSERT_TRUE(WaitForOne(books.ends));
    // Giving up second doesn't cost "b" the win, and he alone counts as present.
    EXPECT_EQ(books.winner, 1);
    EXPECT_EQ(books.present, std::vector<std::string>{"b"});
}

TEST_F(RefereeTest, AMatchThatAllHaveLostIsKeptForAMinute) {
    Begin({&a, &b});
    Leave(a);
    Leave(b);
    // Lets the referee catch up with the ticks that were already closed, so that the count below
    // starts from a standstill.
    for (int look = 0; look < 3; ++look) Step(0.3), LetRefereeFinish();
    const int stopped = lastTick;
    Step(50);
    EXPECT_EQ(books.ends, 0);
    // Fifty seconds of play would be 3,000 ticks; 70 leaves room for little more than one second.
    EXPECT_NEAR(lastTick, stopped, 70) << "nobody plays on";
    a.Connect(CloudRegionCode::eu, "1");
    Step(0.1);
    // The room is still listed and can be joined, so either of them could come back.
    a.GetCustomRoomList(DefaultLobby, "C0 = 0");
    Step(0.1);
    ASSERT_EQ(a.RoomList().size(), 1u);
    a.JoinRoom("ranked");
    Step(0.1);
    ASSERT_TRUE(a.InRoom());
    // He has come into the room but not into the match, and his leaving again doesn't turn the
    // draw into a loss.
    Leave(a);
    ASSERT_TRUE(WaitForOne(books.ends, 70));
    EXPECT_EQ(books.winner, std::nullopt);
    EXPECT_EQ(books.present.size(), 2u) << "a draw";
}

// Each would keep a match for him that the referee has to play.
TEST_F(RefereeTest, NobodyLeavesManyRoomsBehind) {
    a.Connect(CloudRegionCode::eu, "1");
    Step(0.1);
    int opened = 0;
    // A turn of this loop takes about 0.4 seconds, so twenty take eight. Some rooms are refused,
    // which shows as not being in a room after creating it.
    for (int room = 0; room < 20; ++room) {
        a.CreateRoom(std::to_string(room), {});
        Step(0.05);
        opened += a.InRoom();
        a.OfferMatch({.Session = {.PlayerCount = 1}, .BotCount = 2});
        a.EnterMatch();
        Step(0.3);
        a.LeaveRoom(true);
        Step(0.05);
    }
    EXPECT_NEAR(opened, 14, 1) << "in eight seconds";
    Step(2);
    a.GetCustomRoomList(DefaultLobby, "C0 = 0");
    // The name can be used again, which shows that the old room of that name is no longer there.
    a.CreateRoom("0", {});
    Step(0.1);
    EXPECT_EQ(a.RoomList().size(), 1u) << "the last one";
    EXPECT_TRUE(a.InRoom()) << "the first one is gone";
}

TEST_F(RefereeTest, WhoLeavesBotsHasLost) {
    Begin({&a});
    // Nobody else is there to keep the match for. Unlike two players who both vanish, he isn't
    // booked as present, and there is no draw.
    Leave(a);
    ASSERT_TRUE(WaitForOne(books.ends));
    EXPECT_EQ(books.winner, std::nullopt);
    EXPECT_TRUE(books.present.empty());
}

}  // namespace
