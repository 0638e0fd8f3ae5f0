/*
 * Tests the relay in two ways. Some tests drive a bare SimRelay: they enter members, hand it
 * serialized messages and pass the time to Receive and Update as a number, so that an hour costs
 * nothing. The others let whole games play in a TestRoom over lines with delay, jitter, loss or
 * cuts, and look at what the clients show and what the relay has closed. Their match is a Ledger,
 * whose sum depends on every first input byte, flag and record and on their order, so that two
 * clients who simulated different ticks are all but certain to differ.
 */
#include "sim/kernel/SimRelay.h"

#include "sim/kernel/Serialize.h"
#include "sim/kernel/TestRoom.h"

#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

// A match that remembers who pressed what and whose records came, in which order.
struct Ledger : SimFrameBase {
    int64_t sum = 0;
    int32_t records = 0;
    // One for each seat of the rooms that RoomFor opens. CopyFrom, Serialize and the checksum
    // leave it out, so it tells only of the tick that this very frame has simulated last.
    std::array<int, 4> lastPresses{};  // for the eye only

    // Not 0, because ticks in which nobody presses would leave that as it is. From 1 the sum goes
    // to 31, then 961, seat after seat, so that a missing tick shows too.
    void Start() override { sum = 1; }
    void Simulate(const SimTickInput& input, bool verified) override {
        Number = input.Tick;
        IsVerified = verified;
        for (size_t i = 0; i < input.Seats.size(); ++i)
            lastPresses[i] = input.Seats[i].Input.empty() ? 0 : input.Seats[i].Input[0];
        for (const SimSeatInput& seat : input.Seats) {
            // Multiplying before each addition makes the order count: from 1, the inputs 1 and 2
            // without flags give 32 and then 994, but 2 and 1 give 33 and then 1024. Only the
            // first byte of an input goes in; the rest of it can differ without a trace.
            sum = (sum * 31 + (seat.Input.empty() ? 0 : seat.Input[0]) + int(seat.Flags) * 7) % 1'000'003;
            for (uint8_t byte : seat.Payload) sum = (sum * 31 + byte) % 1'000'003;
            // Adds one for each seat that brought a record in this tick, so a record that went
            // into two ticks would count twice.
            records += !seat.Payload.empty();
        }
    }
    void CopyFrom(const SimFrameBase& other) override {
        Number = other.Number;
        IsVerified = other.IsVerified;
        sum = static_cast<const Ledger&>(other).sum;
        records = static_cast<const Ledger&>(other).records;
    }
    bool HasSameState(const SimFrameBase& other) const override { return sum == static_cast<const Ledger&>(other).sum; }
    // The sum stays below 1,000,003 and so fits into the lower half, with the records above it. A
    // plain 7 therefore reads back as a sum of 7 and no records.
    std::vector<uint8_t> Serialize() const override { return ToBytes(sum + (int64_t(records) << 32)); }
    bool Deserialize(std::span<const uint8_t> bytes) override {
        int64_t both = 0;
        if (!FromBytes(bytes, both)) return false;
        sum = both & 0xffffffff;
        records = int32_t(both >> 32);
        return true;
    }
    uint64_t CalculateChecksum() const override { return uint64_t(sum); }
    std::string DumpFrame() const override { return "Ledger\n  sum: " + std::to_string(sum) + "\n"; }
};

// Presses something else about three times a second.
SimSeatInput PressByTick(SimGame& game) {
    int seat = game.LocalPlayers()[0];
    // Seat 0 changes every 17 ticks and seat 3 every 20, so the seats mostly change at different
    // times. Whoever predicts that the others go on as before is wrong at each change, which is
    // what brings about rollbacks.
    return {SimInputFlags::Repeatable, {uint8_t(game.Current().Number / (17 + seat))}, {}};
}

SimSessionConfig Session(int seats) {
    SimSessionConfig session;
    session.PlayerCount = seats;
    // With a checksum for every tick a difference shows at the tick where it begins, and the tests
    // can count how many were compared.
    session.ChecksumInterval = 1;
    return session;
}

SimTickInput LastTick(const SimRelay& relay) {
    const int32_t last = relay.ClosedTicks().Last();
    // Read leaves out its first bound and includes its second, so this is one tick. If nothing
    // came back, at() throws instead of reading past the end.
    return relay.ClosedTicks().Read(last - 1, last).at(0);
}

SimClientMessage ARecord() {
    SimClientMessage message;
    message.PayloadNumber = 1;
    // Two bytes of his own, and behind them the room that the relay fills with the origin. The
    // number stays 1, so sending it again is a repetition and not a second record.
    message.Payload.Payload.resize(SimRecordOrigin::ByteCount + 2, 1);
    return message;
}

TestRoom RoomFor(int clients, int seats = 4) {
    return TestRoom(Session(seats), [] { return std::make_unique<Ledger>(); }, clients);
}

// The tests hold on to the returned reference while others enter and leave, so the room mustn't
// move its clients about.
TestRoom::Client& EnterWithRecord(TestRoom& room, const std::string& id, LineQuality line) {
    TestRoom::Client& client = room.Enter(id, line, PressByTick);
    client.Game->SendPlayerData(0, std::vector<uint8_t>(SimRecordOrigin::ByteCount + 2, 9));
    return client;
}

struct LineCase {
    const char* Name;
    LineQuality Line;
    // Whether more than 50 rollbacks are expected in half a minute, not whether there may be one
    // at all.
    bool HasRollbacks;
};

class OnAnyLine : public testing::TestWithParam<LineCase> {};

TEST_P(OnAnyLine, ClientsAgreeOnEveryTickAndKeepUp) {
    TestRoom room = RoomFor(4);
    std::vector<TestRoom::Client*> clients;
    for (const char* id : {"a", "b", "c", "d"}) clients.push_back(&EnterWithRecord(room, id, GetParam().Line));
    room.Advance(30);
    EXPECT_EQ(room.FirstDifference(), 0);
    // Finding no difference would mean little if hardly anything had been compared. This asks for
    // 5,040: three times the 60 ticks of 28 seconds, which leaves two of the 30 for the start and
    // for what is still under way.
    EXPECT_GT(room.ComparedChecksums(), 3 * 28 * 60);
    for (TestRoom::Client* client : clients) {
        const SimTimeline& timeline = client->Game->Timeline();
        EXPECT_EQ(timeline.RollbackCount() > 50, GetParam().HasRollbacks) << timeline.RollbackCount();
        // Each of the four records has to arrive in spite of loss, and only once although messages
        // repeat it.
        EXPECT_EQ(static_cast<Ledger&>(client->Game->Verified()).records, 4);
        // The delay is in seconds and for one way, the ping in milliseconds and for both: 0.05
        // becomes 100. Jitter widens what is allowed in the same manner, 0.03 by 60 on top of the
        // 20.
        EXPECT_NEAR(client->Game->Ping(), 2000 * GetParam().Line.Delay, 20 + 2000 * GetParam().Line.Jitter);
    }
}

// The names become part of the names of the tests, for which GoogleTest takes only letters, digits
// and underscores.
INSTANTIATE_TEST_SUITE_P(Relay, OnAnyLine,
    testing::Values(LineCase{"nearby", {}, false}, LineCase{"steady", {.Delay = 0.05}, true},
        LineCase{"jitter", {.Delay = 0.01, .Jitter = 0.06}, true}, LineCase{"loss", {.Delay = 0.02, .Loss = 0.2}, true},
        LineCase{"everything", {.Delay = 0.05, .Jitter = 0.03, .Loss = 0.05}, true},
        LineCase{"far", {.Delay = 0.125, .Jitter = 0.02, .Loss = 0.02}, true}),
    [](const auto& info) { return info.param.Name; });

TEST(Relay, NeverCorrectsWhoPlaysAloneOnAGoodLine) {
    TestRoom room = RoomFor(1);
    TestRoom::Client& client = EnterWithRecord(room, "a", {.Delay = 0.05, .Jitter = 0.01});
    room.Advance(5);
    // What is corrected while the clock still settles doesn't count. After that nobody else
    // presses anything that could be predicted wrongly, so a rollback could only come from an own
    // input that the relay closed its tick without.
    int before = client.Game->Timeline().RollbackCount();
    room.Advance(20);
    EXPECT_EQ(client.Game->Timeline().RollbackCount(), before);
}

// Own presses show two ticks after they were made, however long the way is.
TEST(Relay, ShowsOwnPressesAtOnce) {
    TestRoom room = RoomFor(2);
    EnterWithRecord(room, "a", {.Delay = 0.05});
    bool isPressed = false, isPolled = false, isShown = false;
    TestRoom::Client& client = room.Enter("b", {.Delay = 0.12, .Jitter = 0.03, .Loss = 0.05}, [&](SimGame&) {
        // The press begins to count when the game asks for it, not when the flag is set, because
        // the time between the two depends on where the frame stands.
        isPolled |= isPressed;
        return SimSeatInput{SimInputFlags::Repeatable, {uint8_t(isPressed ? 200 : 0)}, {}};
    });
    client.Game->SendPlayerData(0, std::vector<uint8_t>(SimRecordOrigin::ByteCount + 1, 1));
    room.Advance(10);
    int framesBefore = 0;
    client.Game->AddViewUpdate([&](SimGame& game) {
        // Current() is the predicted frame. The verified one would show the press only after it
        // had gone to the relay and back.
        isShown |= static_cast<Ledger&>(game.Current()).lastPresses[size_t(client.Seat)] == 200;
        // Counts the frames after the poll in which the press can't be seen yet.
        framesBefore += isPolled && !isShown;
    });
    isPressed = true;
    // Shorter than the way there and back, which takes 0.24 seconds even without jitter. So the
    // press can only be seen if the client predicts it himself.
    room.Advance(0.2);
    EXPECT_TRUE(isShown);
    EXPECT_GE(framesBefore, 1);
    EXPECT_LE(framesBefore, 3);  // ticks and frames don't begin together
}

TEST(Relay, BearsClientsThatFreezeLeaveAndReturn) {
    TestRoom room = RoomFor(3);
    const LineQuality line{.Delay = 0.05, .Jitter = 0.03, .Loss = 0.05};
    EnterWithRecord(room, "a", line);
    TestRoom::Client& second = EnterWithRecord(room, "b", line);
    TestRoom::Client& third = EnterWithRecord(room, "c", line);
    room.Advance(5);
    // One game stands still while its line is fine, the other plays on without a line. Both have
    // to find their way back by themselves, without a snapshot.
    second.IsFrozen = true;
    third.Line.IsCut = true;
    room.Advance(3);
    second.IsFrozen = false;
    third.Line.IsCut = false;
    room.Advance(2);
    const int present = room.Relay().ClosedTicks().Last();
    // Twelve ticks are a fifth of a second. The clients run ahead of the relay, so their numbers
    // aren't expected to be equal.
    EXPECT_NEAR(second.Game->Current().Number, present, 12);
    EXPECT_NEAR(third.Game->Current().Number, present, 12);

    int seat = second.Seat;
    room.Leave(second);
    const SimFrameBase& frame = third.Game->Verified();
    // Serialized now, so that it stays as it is while the third client plays on for a minute.
    SimSnapshot snapshot{frame.Number, frame.Serialize()};
    room.Advance(60);
    EXPECT_TRUE(HasFlag(LastTick(room.Relay()).Seats[size_t(seat)].Flags, SimInputFlags::PlayerNotPresent));
    // He begins some 3,600 ticks behind and has two seconds to simulate all of them. The relay
    // must still have each tick after the snapshot.
    TestRoom::Client& again = room.Enter("b", line, PressByTick, snapshot);
    // The same id gets its old seat back, since his record and his fighter belong to that one.
    EXPECT_EQ(again.Seat, seat);
    room.Advance(2);
    EXPECT_NEAR(again.Game->Current().Number, room.Relay().ClosedTicks().Last(), 12);
    EXPECT_FALSE(HasFlag(LastTick(room.Relay()).Seats[size_t(seat)].Flags, SimInputFlags::PlayerNotPresent));
    EXPECT_EQ(room.FirstDifference(), 0);
}

TEST(Relay, ForgetsALineThatHung) {
    TestRoom room = RoomFor(2);
    EnterWithRecord(room, "a", {.Delay = 0.02});
    TestRoom::Client& client = EnterWithRecord(room, "b", {.Delay = 0.02});
    room.Advance(3);
    for (int i = 0; i < 120; ++i) {  // everything sent in these two seconds arrives shortly after their end
        // The delay shrinks by 0.9 seconds for each that passes. What is sent at once arrives
        // after 2 seconds, what is sent at 1 second after 1.1 and so at 2.1. Two seconds of
        // messages thus come in order within the next 0.2.
        client.Line.Delay = 2 - 0.9 * i / 60;
        room.Advance(1.0 / 60);
    }
    client.Line.Delay = 0.02;
    room.Advance(5);
    // A clock that still believed in a way of two seconds would be far more than eight ticks
    // ahead.
    EXPECT_NEAR(client.Game->Current().Number, room.Relay().ClosedTicks().Last(), 8);
    EXPECT_EQ(room.FirstDifference(), 0);
}

// A player with one button, which is up at first, and a stick that never rests.
struct ButtonPlayer {
    TestRoom Room = RoomFor(2);
    bool IsPressed = false;
    uint8_t Stick = 0;
    TestRoom::Client* Client = nullptr;

    ButtonPlayer() {
        EnterWithRecord(Room, "a", {.Delay = 0.02});
        // The poll keeps a pointer to this player, so he has to stay where he was built. The stick
        // changes with each poll and wraps after 255; thus no input equals the one before, and the
        // button in the second byte is never the only news.
        Client = &Room.Enter("b", {.Delay = 0.02},
            [this](SimGame&) { return SimSeatInput{SimInputFlags::Repeatable, {++Stick, uint8_t(IsPressed)}, {}}; });
        Client->Game->SendPlayerData(0, std::vector<uint8_t>(SimRecordOrigin::ByteCount + 1, 1));
        Room.Advance(3);
    }

    // Presses the button and leaves it down. It counts steps of a sixtieth of a second until the
    // newest closed tick has the press, and gives up at 600, which then fails whatever limit the
    // caller sets.
    int TicksUntilPressCounts() {
        IsPressed = true;
        int ticks = 0;
        for (; ticks < 600 && LastTick(Room.Relay()).Seats[size_t(Client->Seat)].Input[1] == 0; ++ticks)
            Room.Advance(1.0 / 60);
        return ticks;
    }

    int CountPresses(int32_t after) const {
        int presses = 0;
        bool wasPressed = false;
        for (const SimTickInput& tick : Room.Relay().ClosedTicks().Read(after, Room.Relay().ClosedTicks().Last())) {
            const std::vector<uint8_t>& input = tick.Seats[size_t(Client->Seat)].Input;
            const bool isPressed = !input.empty() && input[1] != 0;  // he may be absent
            // Counts only the change from up to down, so that 0, 1, 1, 0, 1 are two presses. An
            // absent tick counts as up: a button that is down before and after an absence would be
            // counted twice.
            presses += isPressed && !std::exchange(wasPressed, isPressed);
            wasPressed = isPressed;
        }
        return presses;
    }
};

TEST(Relay, SaysSoonThatNothingArrives) {
    ButtonPlayer player;
    player.Client->Line.IsCut = true;
    player.Room.Advance(2);
    EXPECT_TRUE(player.Client->Game->IsLineTooSlow());
    // With nothing coming back no way can be measured, so the ping has to grow with the silence
    // itself: at least 1.5 of the 2 seconds must show in it.
    EXPECT_GT(player.Client->Game->Ping(), 1500);
}

// Else a player who fights on would find his keys dead for a second.
TEST(Relay, HearsPressesAtOnceAfterALineHasHung) {
    // Soon after the hang, when its traces are fresh, and later, when the client has had time to
    // settle again. The press must be quick at each of these moments.
    for (const double rest : {0.2, 1.0, 3.0}) {
        ButtonPlayer player;
        for (int i = 0; i < 120; ++i) {
            // All that is sent in these two seconds arrives between 2.0 and 2.2 seconds after
            // their beginning.
            player.Client->Line.Delay = 2 - 0.9 * i / 60;
            player.Room.Advance(1.0 / 60);
        }
        player.Client->Line.Delay = 0.02;
        player.Room.Advance(rest);
        EXPECT_LE(player.TicksUntilPressCounts(), 15) << rest << " s later";
    }
}

// A game that hangs for long loses some of its time, and its clock is behind the match.
TEST(Relay, HearsPressesAtOnceAfterTheGameHasHung) {
    // From 3 ticks to 18, so that both a clock that is just late and one that is well behind are
    // tried.
    for (const double lost : {0.05, 0.1, 0.15, 0.3}) {
        ButtonPlayer player;
        player.Client->IsFrozen = true;
        player.Room.Advance(lost);
        player.Client->IsFrozen = false;
        player.Room.Advance(0.1);
        EXPECT_LE(player.TicksUntilPressCounts(), 10) << lost << " s lost";
    }
}

// They arrive when their buttons are up again, together with what is in time.
TEST(Relay, HearsTapsWhileALineHangsAndWhatFollowsNoLater) {
    int ticksWithoutTaps = 0;
    // The run without taps has to come first, since the others are measured against it.
    for (const int taps : {0, 1, 3}) {
        ButtonPlayer player;
        const int32_t before = player.Room.Relay().ClosedTicks().Last();
        for (int frame = 0; frame < 30; ++frame) {
            // What is sent in frame 12, after 0.2 seconds, has a delay of 0.22 and what is sent at
            // once 0.42, so everything from the first 0.4 seconds arrives together.
            player.Client->Line.Delay = 0.02 + std::max(0.4 - frame / 60.0, 0.0);
            // Each tap takes eight frames, four up and four down. Three of them end with frame 23,
            // just before the line is well again at frame 24, so that all fall into the hang.
            player.IsPressed = frame < 8 * taps && frame % 8 >= 4;
            player.Room.Advance(1.0 / 60);
        }
        const int ticks = player.TicksUntilPressCounts();
        if (taps == 0) ticksWithoutTaps = ticks;
        EXPECT_EQ(ticks, ticksWithoutTaps) << taps << " taps before";
        // The one more is the press that TicksUntilPressCounts has made.
        EXPECT_EQ(player.CountPresses(before), taps + 1);
    }
}

// Whoever isn't heard for a second counts as absent.
TEST(Relay, HearsEachPressOnceWhenAButtonIsHeldAsTheLineBeginsToHang) {
    for (const double hang : {0.4, 1.2}) {
        for (const bool pressesAgain : {false, true}) {
            ButtonPlayer player;
            const int32_t before = player.Room.Relay().ClosedTicks().Last();
            // The relay knows the button as held before the line hangs, and goes on from there
            // while it hears nothing.
            player.TicksUntilPressCounts();
            for (int frame = 0; frame < 100; ++frame) {
                player.Client->Line.Delay = 0.02 + std::max(hang - frame / 60.0, 0.0);
                // He lets go after a third of the hang: at frame 8 of 24, or at 24 of 72. If he
                // presses again, the button was up for only five frames, and all of this reaches
                // the relay late.
                player.IsPressed = frame < 20 * hang || (pressesAgain && frame > 20 * hang + 4);
                player.Room.Advance(1.0 / 60);
            }
            EXPECT_EQ(player.CountPresses(before), pressesAgain ? 2 : 1) << "while he holds it, hang of " << hang;
            player.IsPressed = false;
            player.Room.Advance(1);
            // Counted again after the release, in case something that came late has brought in one
            // more press behind it.
            EXPECT_EQ(player.CountPresses(before), pressesAgain ? 2 : 1) << "afterwards, hang of " << hang;
        }
    }
}

TEST(Relay, KeepsThePictureSteadyWhenALineHangsForAMoment) {
    ButtonPlayer player;
    const SimGame& game = *player.Client->Game;
    int largestStep = 0, shown = game.Current().Number;
    for (int frame = 0; frame < 180; ++frame) {
        player.Client->Line.Delay = 0.02 + std::max(0.3 - frame / 60.0, 0.0);
        player.Room.Advance(1.0 / 60);
        // The exchange hands back the number of the frame before and keeps the new one. The
        // absolute value makes a step backwards count as much as one forwards; without a hang a
        // step is about one tick.
        largestStep =
            std::max(largestStep, std::abs(game.Current().Number - std::exchange(shown, game.Current().Number)));
    }
    EXPECT_LE(largestStep, 2);
}

TEST(Relay, StandsStillWhileItsMachineSleeps) {
    SimRelay relay({.Session = Session(2), .ExpectedPlayers = 1});
    const SimRelayPlace place = relay.Enter({"a", {}}, [](std::vector<uint8_t>) {}).value();
    int before = 0;
    for (const double now : {0.0, 5.0, 3600.0, 3601.0}) {
        // Taken before the update, so after the loop it holds what was closed when the clock had
        // jumped by almost an hour, and the last line measures the one ordinary second after that.
        before = relay.ClosedTicks().Last();
        relay.Receive(place, ToBytes(ARecord()), now);
        relay.Update(now);
    }
    // Ten seconds of ticks at most, where catching up would have closed more than 200,000.
    EXPECT_LE(before, 10 * 60);
    EXPECT_NEAR(relay.ClosedTicks().Last() - before, 60, 1);
}

// Or whoever finds one would bring into the match whatever he likes.
TEST(Relay, TakesNoRecordThatCantBeCorrected) {
    SimRelay relay({.Session = Session(2), .ExpectedPlayers = 1});
    const SimRelayMember cheat{.ClientId = "a", .Correct = [](auto&) { throw std::out_of_range("map::at"); }};
    const SimRelayPlace place = relay.Enter(cheat, [](std::vector<uint8_t>) {}).value();
    // The exception goes through to whoever called Receive, and the record must not have been kept
    // by then.
    EXPECT_THROW(relay.Receive(place, ToBytes(ARecord()), 0), std::out_of_range);
    for (double now = 0; now < 6; now += 0.5) {
        // Empty messages are still welcome, so the member himself isn't shut out, only what he
        // brought.
        EXPECT_TRUE(relay.Receive(place, ToBytes(SimClientMessage()), now));
        relay.Update(now);
    }
    const std::vector<SimTickInput> ticks = relay.ClosedTicks().Read(0, relay.ClosedTicks().Last());
    // Else the loop below would pass without having looked at a single tick.
    EXPECT_FALSE(ticks.empty());
    for (const SimTickInput& tick : ticks) EXPECT_TRUE(tick.Seats[0].Payload.empty()) << tick.Tick;
}

TEST(Relay, StandsStillWhileNobodyIsThere) {
    TestRoom room = RoomFor(2);
    TestRoom::Client& first = EnterWithRecord(room, "a", {});
    TestRoom::Client& second = EnterWithRecord(room, "b", {});
    // More than a minute, so that the first ticks are older than what the relay keeps at hand for
    // ordinary messages.
    room.Advance(70);
    for (TestRoom::Client* client : {&first, &second}) client->Line.IsCut = true;
    room.Advance(2);
    const int stopped = room.Relay().ClosedTicks().Last();
    // Closing has to end before the two seconds of silence are over: 70 and 2 seconds would make
    // 4,320 ticks.
    EXPECT_LT(stopped, 72 * 60);
    EXPECT_TRUE(room.Relay().IsDeserted());
    EXPECT_EQ(room.Relay().ClosedTicks().Read(0, stopped).size(), size_t(stopped)) << "whoever comes back needs all";
    // That one of the two is gone for good must not wake the match, and neither must the time that
    // passes.
    room.Leave(first);
    room.Advance(50);
    EXPECT_EQ(room.Relay().ClosedTicks().Last(), stopped);
    second.Line.IsCut = false;
    room.Advance(3);
    EXPECT_NEAR(room.Relay().ClosedTicks().Last(), stopped + 3 * 60, 20);
    EXPECT_NEAR(second.Game->Current().Number, room.Relay().ClosedTicks().Last(), 12);
    EXPECT_EQ(room.FirstDifference(), 0);
}

TEST(Relay, StandsStillForWhoeverFightsAlone) {
    TestRoom room = RoomFor(1);
    TestRoom::Client& client = EnterWithRecord(room, "a", {.Delay = 0.1, .Jitter = 0.02});
    room.Advance(3);
    // The rest says nothing if he may not pause, so the test ends here in that case.
    ASSERT_TRUE(client.Game->MayPause());
    client.Game->SetPaused(true);
    // Time for the wish to reach the relay and for its answer to come back, a tenth of a second
    // each way and some jitter.
    room.Advance(0.5);
    const int stopped = client.Game->Current().Number;
    room.Advance(60);
    EXPECT_EQ(client.Game->Current().Number, stopped);
    // Counted while all stands still, to show that going on doesn't cost a correction either.
    const int corrected = client.Game->Timeline().RollbackCount();
    client.Game->SetPaused(false);
    room.Advance(2);
    EXPECT_NEAR(client.Game->Current().Number, stopped + 2 * 60, 20);  // less what both need to hear of it
    EXPECT_EQ(client.Game->Timeline().RollbackCount(), corrected);

    client.Game->SetPaused(true);
    room.Advance(1);
    TestRoom::Client& friendOfHis = EnterWithRecord(room, "b", {.Delay = 0.05});
    room.Advance(3);
    EXPECT_FALSE(client.Game->MayPause());
    // Had the pause lasted, he would be near stopped + 120. The three seconds with his friend must
    // bring him beyond 240, so the entry has to end the pause although he never took it back.
    EXPECT_GT(client.Game->Current().Number, stopped + 4 * 60);
    EXPECT_GT(friendOfHis.Game->Current().Number, stopped + 4 * 60);
    EXPECT_EQ(room.FirstDifference(), 0);
}

TEST(Relay, WaitsForPlayersAndCallsOffWhatOneAloneWouldWin) {
    for (int bots : {0, 1}) {
        SimRelay relay({.Session = Session(3), .ExpectedPlayers = 2, .BotCount = bots});
        // Nobody is there yet, and these 20 seconds must not count as waiting. Time runs from the
        // first player: at 25 nothing has begun, at 27 the match with a bot has.
        relay.Update(20);
        // The watcher must not count as the second player who is expected.
        relay.Enter({"watcher", {}, true}, [](std::vector<uint8_t>) {});
        SimRelayPlace place = relay.Enter({"a", {}}, [](std::vector<uint8_t>) {}).value();
        relay.Receive(place, ToBytes(ARecord()), 20);
        relay.Update(21);
        relay.Update(25);
        EXPECT_EQ(relay.ClosedTicks().Last(), 0);
        relay.Receive(place, ToBytes(ARecord()), 26);
        relay.Update(26);
        relay.Update(27);
        // With a bot there is somebody to fight, so the match begins without the missing player.
        // Without one he would win alone, and the relay goes on waiting until it calls the match
        // off.
        EXPECT_EQ(relay.ClosedTicks().Last() > 0, bots == 1);
        EXPECT_FALSE(relay.IsCalledOff());  // his opponent may still load
        relay.Update(41);
        EXPECT_EQ(relay.IsCalledOff(), bots == 0);
    }
}

TEST(Relay, LetsBotsFightForWhoIsGoneBeforeTheFirstTick) {
    const std::vector<uint8_t> standIn(SimRecordOrigin::ByteCount + 3, 1);
    // The seats follow this list and not the order in which the players enter: the one who enters
    // first gets seat 2.
    SimRelay relay({.Session = Session(3),
        .ExpectedPlayers = 3,
        .Fighters = {{{"never came", {}}, standIn}, {{"left", {}}, standIn}, {{"here", {}}, standIn}}});
    SimRelayPlace here = relay.Enter({"here", {}}, [](std::vector<uint8_t>) {}).value();
    SimRelayPlace left = relay.Enter({"left", {}}, [](std::vector<uint8_t>) {}).value();
    // Despite his name he does come, but he leaves without having sent a record.
    SimRelayPlace late = relay.Enter({"never came", {}}, [](std::vector<uint8_t>) {}).value();
    relay.Leave(late);
    for (const SimRelayPlace& place : {left, here}) relay.Receive(place, ToBytes(ARecord()), 0);
    relay.Update(0);
    relay.Update(5);
    relay.Leave(left);
    relay.Receive(here, ToBytes(ARecord()), 5);
    relay.Update(5.1);
    const SimTickInput first = relay.ClosedTicks().Read(0, 1).at(0);
    EXPECT_EQ(first.Seats[0].Payload.size(), standIn.size());
    EXPECT_EQ(first.Seats[1].Payload.size(), ARecord().Payload.Payload.size());
    EXPECT_EQ(first.Seats[2].Payload.size(), ARecord().Payload.Payload.size());
    for (size_t seat : {0, 1}) EXPECT_TRUE(HasFlag(first.Seats[seat].Flags, SimInputFlags::PlayerNotPresent));
}

TEST(Relay, WaitsForNoWatcherAndTakesNothingFromHim) {
    TestRoom room = RoomFor(1);
    SimRelay relay({.Session = Session(2), .ExpectedPlayers = 1});
    SimRelayPlace watcher = relay.Enter({"w", {}, true}, [](std::vector<uint8_t>) {}).value();
    SimRelayPlace player = relay.Enter({"a", {}}, [](std::vector<uint8_t>) {}).value();
    // Both send the very same message, so that only their roles can make the difference in the
    // first tick.
    SimClientMessage message = ARecord();
    message.FirstTick = 1;
    message.Inputs.push_back({{}, {7}, {}});
    for (const SimRelayPlace& place : {watcher, player}) relay.Receive(place, ToBytes(message), 0);
    relay.Update(0);
    relay.Update(0.1);
    const SimTickInput first = relay.ClosedTicks().Read(0, 1).at(0);
    for (const bool isWatcher : {true, false}) {
        const SimSeatInput& taken = first.Seats[size_t(isWatcher ? watcher.Seat : player.Seat)];
        EXPECT_EQ(taken.Payload.empty(), isWatcher);
        EXPECT_EQ(taken.Input.empty(), isWatcher);
    }
}

// A line that breaks is given up long after its owner is back by another.
TEST(Relay, KeepsWhoIsBackWhenHisOldLineEnds) {
    SimRelay relay({.Session = Session(2), .ExpectedPlayers = 1});
    int heard = 0;
    SimRelayPlace old = relay.Enter({"a", {}}, [](std::vector<uint8_t>) {}).value();
    SimRelayPlace place = relay.Enter({"a", {}}, [&](std::vector<uint8_t>) { ++heard; }).value();
    EXPECT_EQ(place.Seat, old.Seat);
    // Both places name the same seat, so the relay has to tell the old line from the new one by
    // more than that. If it went by the seat alone, the new line would hear nothing from here on.
    relay.Leave(old);
    relay.Receive(place, ToBytes(ARecord()), 0);
    relay.Update(0);
    relay.Update(1);
    EXPECT_GT(heard, 0);
}

TEST(Relay, CountsWhoSaysNothingAsAbsentUntilHeSpeaksAgain) {
    TestRoom room = RoomFor(2);
    EnterWithRecord(room, "a", {});
    TestRoom::Client& silent = EnterWithRecord(room, "b", {});
    auto isAbsent = [&] {
        return HasFlag(LastTick(room.Relay()).Seats[size_t(silent.Seat)].Flags, SimInputFlags::PlayerNotPresent);
    };
    room.Advance(2);
    silent.IsFrozen = true;
    room.Advance(0.5);
    // Half a second of silence is still forgiven, one and a half are not.
    EXPECT_FALSE(isAbsent());
    room.Advance(1);
    EXPECT_TRUE(isAbsent());
    silent.IsFrozen = false;
    room.Advance(1);
    EXPECT_FALSE(isAbsent());
}

// Presses that one client makes, ten a second or fewer, as another one sees them.
struct Presses {
    // The order matters: the watcher enters the room while the members are being set up, so the
    // room must come before him.
    TestRoom Room = RoomFor(2);
    TestRoom::Client& Watcher = EnterWithRecord(Room, "a", {.Delay = 0.02});
    TestRoom::Client* Presser = nullptr;
    int Polls = 0, Seen = 0, Last = 0;

    explicit Presses(LineQuality line, int ticksBetween) {
        Presser = &Room.Enter("b", line, [this, ticksBetween](SimGame&) {
            // Down for four polls of each ticksBetween. With 60 that is one press a second, with
            // 12 it is five.
            const bool isPressed = ++Polls % ticksBetween < 4;
            return SimSeatInput{SimInputFlags::Repeatable, {uint8_t(isPressed ? 200 : 0)}, {}};
        });
        Presser->Game->SendPlayerData(0, std::vector<uint8_t>(SimRecordOrigin::ByteCount + 1, 1));
        Room.Advance(5);
        Watcher.Game->AddViewUpdate([this](SimGame& game) {
            // The verified frame, since a predicted one could show presses that were never made or
            // miss some that were.
            const int now = static_cast<Ledger&>(game.Verified()).lastPresses[size_t(Presser->Seat)];
            // Looks once a frame and counts the beginning of a press. One that lay wholly between
            // two looks would be missed.
            Seen += now == 200 && Last != 200;
            Last = now;
        });
    }
};

// The way is so long that every input comes after its tick.
TEST(Relay, CountsPressesOfASlowLineAndSaysSo) {
    Presses presses({.Delay = 0.35}, 60);
    presses.Room.Advance(10);
    // Ten seconds with one press each; one may be cut off at either end.
    EXPECT_NEAR(presses.Seen, 10, 1);
    EXPECT_TRUE(presses.Presser->Game->IsLineTooSlow());
    EXPECT_FALSE(presses.Watcher.Game->IsLineTooSlow());
    EXPECT_EQ(presses.Room.FirstDifference(), 0);
}

// Frames and ticks don't begin together, so that single ones may show none or two: it counts how far the picture goes on.
// Where more would have to be predicted than may be, it stands still for a frame about once a second.
TEST(Relay, ShowsOneTickAfterAnotherOnSlowLines) {
    for (auto [delay, mostHops] : {std::pair(0.1, 0), {0.25, 15}, {0.35, 15}}) {
        TestRoom room = RoomFor(2);
        EnterWithRecord(room, "a", {.Delay = 0.05});
        TestRoom::Client& far = EnterWithRecord(room, "b", {.Delay = delay, .Jitter = 0.03, .Loss = 0.05});
        // The tick with the part of it that has passed, which is where the picture stands.
        const auto shown = [&] { return far.Game->Current().Number + far.Game->InterpolationFactor(); };
        room.Advance(10);
        int hops = 0;
        double last = shown();
        for (int frame = 0; frame < 600; ++frame) {
            room.Advance(1.0 / 60);
            // A frame should carry the picture on by one tick. Less than half a tick or more than
            // one and a half is a hop, also when it goes backwards.
            hops += std::abs(shown() - std::exchange(last, shown()) - 1) > 0.5;
        }
        EXPECT_LE(hops, mostHops) << delay;
    }
}

// As wireless lines do that save their power.
TEST(Relay, CountsPressesOfALineThatDeliversInBursts) {
    Presses presses({.Delay = 0.02, .Burst = 0.2}, 12);
    presses.Room.Advance(30);
    // Five presses a second for 30 seconds. They last four ticks each and the line delivers every
    // 0.2 seconds, so several changes come in one go and must still be told apart.
    EXPECT_NEAR(presses.Seen, 150, 3);
    EXPECT_FALSE(presses.Presser->Game->IsLineTooSlow());
    EXPECT_EQ(presses.Room.FirstDifference(), 0);
}

// It carries less than a message for every tick. Whatever waits in front of it comes later and later.
TEST(Relay, KeepsUpOverANarrowLine) {
    Presses presses({.Delay = 0.02, .Rate = 5000}, 12);
    presses.Room.Advance(30);
    EXPECT_NEAR(presses.Seen, 150, 3);
    EXPECT_FALSE(presses.Presser->Game->IsLineTooSlow());
    presses.Presser->Line.IsCut = true;
    presses.Room.Advance(3);
    presses.Presser->Line.IsCut = false;
    // Ten seconds to make up for the three that were lost, because the repeated ticks have to pass
    // the same narrow line as the new ones.
    presses.Room.Advance(10);
    EXPECT_NEAR(presses.Presser->Game->Current().Number, presses.Room.Relay().ClosedTicks().Last(), 30);
    EXPECT_EQ(presses.Room.FirstDifference(), 0);
}

// Somebody who comes back is given a frame that never was. In a duel nobody can say whose is true.
TEST(Relay, TellsWhoPlaysAMatchOfHisOwn) {
    for (bool isDuel : {true, false}) {
        TestRoom room = RoomFor(1);
        TestRoom::Client& first = EnterWithRecord(room, "first", {});
        room.Advance(2);
        const SimFrameBase& frame = first.Game->Verified();
        // The invented frame has the right number but a sum of 7 and no records, so that it
        // differs from the true match from its first tick on.
        const SimSnapshot real{frame.Number, frame.Serialize()}, invented{frame.Number, ToBytes(int64_t(7))};
        TestRoom::Client& misled = room.Enter("misled", {.Delay = 0.05}, PressByTick, invented);
        if (!isDuel) room.Enter("third", {.Delay = 0.05}, PressByTick, real);
        room.Advance(2);
        // With a third player two checksums stand against one, and the one is told. With two it is
        // one against one, there is no majority, and nobody is sent for a snapshot.
        EXPECT_EQ(misled.Game->NeedsSnapshot(), !isDuel);
        EXPECT_FALSE(first.Game->NeedsSnapshot());
    }
}

TEST(Relay, TellsWhoIsMoreThanAMinuteBehind) {
    TestRoom room = RoomFor(2);
    EnterWithRecord(room, "a", {});
    TestRoom::Client& lost = EnterWithRecord(room, "b", {});
    room.Advance(1);
    lost.Line.IsCut = true;
    room.Advance(70);
    const SimTickStore& ticks = room.Relay().ClosedTicks();
    // The relay repeats only about the last 3,600 ticks to clients, and 70 seconds away is more
    // than that.
    EXPECT_NEAR(ticks.Last() - ticks.FirstOfLastMinute(), 3600, 60);
    // Older ticks are still in the store, though, and a read has to begin right after the tick it
    // was given wherever that lies.
    for (const int32_t after : {0, 99, 3000}) EXPECT_EQ(ticks.Read(after, after + 102).front().Tick, after + 1);
    lost.Line.IsCut = false;
    room.Advance(1);
    EXPECT_TRUE(lost.Game->NeedsSnapshot());
}

// Of a match in which all sticks move all the time.
struct RestlessRoom {
    TestRoom Room = RoomFor(4);
    std::vector<TestRoom::Client*> Clients;

    explicit RestlessRoom(LineQuality line) {
        for (const char* id : {"a", "b", "c", "d"}) {
            Clients.push_back(&Room.Enter(id, line, [](SimGame& game) {
                std::vector<uint8_t> input(MaxInputBytes);  // of both numbers of the stick half the bytes change
                // The factors go from 3 to 14, so these eight bytes change with each tick. They
                // take 9 bits each and the nine others one, together 81 bits where the whole input
                // has 136.
                for (size_t i : {0, 1, 2, 3, 8, 9, 10, 11}) input[i] = uint8_t(game.Current().Number * int(i + 3));
                return SimSeatInput{SimInputFlags::Repeatable, input, {}};
            }));
            Clients.back()->Game->SendPlayerData(0, std::vector<uint8_t>(400, 9));
        }
    }
};

TEST(Relay, TellsWhoeverIsAwayLittleAndThenAllAtOnce) {
    RestlessRoom match({.Delay = 0.15, .Jitter = 0.03, .Loss = 0.05});
    TestRoom::Client& client = *match.Clients[0];
    match.Room.Advance(60);
    EXPECT_LT(client.ReceivedBytes, 40'000 * 60) << "the relay would send more";
    client.Line.IsCut = true;
    // The relay needs a moment to notice that nothing is confirmed any more. What it sends until
    // then isn't counted below.
    match.Room.Advance(2);
    const uint64_t before = client.ReceivedBytes;
    // Fifty seconds away in all, just within the minute that can be made up for without a
    // snapshot.
    match.Room.Advance(48);
    EXPECT_LT(client.ReceivedBytes - before, 48 * 6'000);
    client.Line.IsCut = false;
    match.Room.Advance(3);
    // Some 3,000 ticks have to arrive and be simulated within three seconds.
    EXPECT_NEAR(client.Game->Current().Number, match.Room.Relay().ClosedTicks().Last(), 60);
}

// He says that nothing of the newest 2,000 ticks has arrived, and the relay would repeat them for ever.
TEST(Relay, TellsNobodyMoreThanAGameNeeds) {
    SimRelay relay({.Session = Session(MaxSeats), .ExpectedPlayers = 1});
    std::vector<SimRelayPlace> places;
    size_t heard = 0;
    // All seats add to the same number, which is why the last check divides it by the seats.
    for (int seat = 0; seat < MaxSeats; ++seat)
        places.push_back(
            relay.Enter({std::to_string(seat), {}}, [&](const auto& message) { heard += message.size(); }).value());
    constexpr int Seconds = 60;
    for (int step = 0; step < 60 * Seconds; ++step) {
        SimClientMessage message = ARecord();
        message.ReceivedTick = std::max(relay.ClosedTicks().Last() - 2000, 0);
        // The inputs themselves are in time, so the relay has no other reason to refuse him.
        message.FirstTick = relay.ClosedTicks().Last() + 1;
        for (int i = 0; i < 3; ++i)
            message.Inputs.push_back({{}, std::vector<uint8_t>(MaxInputBytes, uint8_t(step + i)), {}});
        for (const SimRelayPlace& place : places) ASSERT_TRUE(relay.Receive(place, ToBytes(message), step / 60.0));
        const size_t before = heard;
        relay.Update(step / 60.0);
        // For a single update and all seats together: a relay that answered everybody at full
        // length at once would hold up whatever runs beside it.
        ASSERT_LT(heard - before, 300'000) << "other matches wait meanwhile";
    }
    // Per client half a million bytes to begin with and 52,000 for each second, 3,620,000 in this
    // minute.
    EXPECT_LT(heard / MaxSeats, 500'000 + 52'000 * Seconds);
}

struct Misdeed {
    const char* Name;
    std::function<void(SimClientMessage&)> Do;
};

class Misbehaving : public testing::TestWithParam<Misdeed> {};

TEST_P(Misbehaving, ClientsAreRefusedAndTheOthersPlayOn) {
    SimRelay relay({.Session = Session(2), .ExpectedPlayers = 1});
    int heard = 0;
    SimRelayPlace good = relay.Enter({"good", {}}, [&](std::vector<uint8_t>) { ++heard; }).value();
    SimRelayPlace place = relay.Enter({"bad", {}}, [](std::vector<uint8_t>) {}).value();
    SimClientMessage message = ARecord();
    EXPECT_TRUE(relay.Receive(good, ToBytes(message), 0));
    // The same message is accepted before the misdeed changes it, so that a refusal can only come
    // from that change.
    EXPECT_TRUE(relay.Receive(place, ToBytes(message), 0));
    relay.Update(0);
    GetParam().Do(message);
    EXPECT_FALSE(relay.Receive(place, ToBytes(message), 0.1));
    // One misdeed is enough: a plain message is refused afterwards as well, and so is entering
    // anew under the same id.
    EXPECT_FALSE(relay.Receive(place, ToBytes(SimClientMessage()), 0.2));
    EXPECT_FALSE(relay.Enter({"bad", {}}, [](std::vector<uint8_t>) {}));
    relay.Update(1);
    // Exactly the ticks of one second, so the refusal has cost the others no time.
    EXPECT_EQ(relay.ClosedTicks().Last(), 60);
    EXPECT_GT(heard, 0);
}

// Each case breaks one rule: inputs for a tick far ahead, a tick confirmed before any was closed,
// one byte too many in a payload or an input, a payload number that skips from 1 to 9, and a first
// tick to which the count of inputs can't be added without overflow.
INSTANTIATE_TEST_SUITE_P(Relay, Misbehaving,
    testing::Values(Misdeed{"future", [](auto& message) { message.FirstTick = 1000; }},
        Misdeed{"unsent", [](auto& message) { message.ReceivedTick = 1; }},
        Misdeed{"payload", [](auto& message) { message.Payload.Payload.resize(MaxPayloadBytes + 1); }},
        Misdeed{"number", [](auto& message) { message.PayloadNumber = 9; }},
        Misdeed{"input",
            [](auto& message) { message.Inputs.push_back({{}, std::vector<uint8_t>(MaxInputBytes + 1), {}}); }},
        Misdeed{"overflow", [](auto& message) { message.FirstTick = INT32_MAX, message.Inputs.resize(3); }}),
    [](const auto& info) { return info.param.Name; });

TEST(Relay, SaysItselfWhoSentARecord) {
    SimRelay relay({.Session = Session(2), .ExpectedPlayers = 1});
    SimRelayPlace place =
        relay.Enter({"a", {.IndexInRoom = 3, .TeamId = 2, .ActorNumber = 77}}, [](std::vector<uint8_t>) {}).value();
    SimClientMessage message;
    message.PayloadNumber = 1;
    message.Payload.Payload = {5, 6};
    message.Payload.Payload.resize(2 + SimRecordOrigin::ByteCount, 9);  // his own idea of place and team
    relay.Receive(place, ToBytes(message), 0);
    relay.Update(0);
    relay.Update(0.1);
    // His two own bytes stay, and the twelve nines behind them give way to 3, 2 and 77, each in
    // four bytes with the lowest first.
    EXPECT_EQ(relay.ClosedTicks().Read(0, 1)[0].Seats[0].Payload,
        (std::vector<uint8_t>{5, 6, 3, 0, 0, 0, 2, 0, 0, 0, 77, 0, 0, 0}));
}

// Whatever goes into a tick is kept for the whole match and sent to everybody.
TEST(Relay, RefusesWhoFillsTheMatchWithData) {
    SimRelay relay({.Session = Session(2), .ExpectedPlayers = 1});
    SimRelayPlace place = relay.Enter({"a", {}}, [](std::vector<uint8_t>) {}).value();
    SimClientMessage message;
    message.Payload.Payload.resize(MaxPayloadBytes);
    bool isWelcome = true;
    for (int step = 0; isWelcome && step < 400; ++step) {
        // Five steps are 1.25 seconds, so that each payload has the time to go into a tick and the
        // next isn't refused for coming too early. The 400 steps would bring 80 of them, 163,840
        // bytes.
        message.PayloadNumber = 1 + step / 5;  // the next one has to wait for a second
        isWelcome = relay.Receive(place, ToBytes(message), step * 0.25);
        relay.Update(step * 0.25);
    }
    EXPECT_FALSE(isWelcome);
    // The limit must not be so tight that it hits somebody who sends a few records in a match.
    EXPECT_GT(message.PayloadNumber, 20);
}

TEST(Relay, TellsClientsThatDriftApartToWriteDownTheSameTick) {
    SimRelay relay({.Session = Session(2), .ExpectedPlayers = 2});
    std::vector<int> dumps(2);
    std::vector<SimRelayPlace> places;
    for (int seat : {0, 1}) {
        // ASSERT_TRUE returns without a value, which it can do here because the lambda returns
        // nothing. The seat is copied, as the loop variable is gone when the relay calls this.
        auto send = [&dumps, seat](std::vector<uint8_t> bytes) {
            SimRelayMessage message;
            ASSERT_TRUE(FromBytes(bytes, message));
            dumps[size_t(seat)] = message.DumpTick;
        };
        places.push_back(relay.Enter({std::string(1, char('a' + seat)), {}}, send).value());
        relay.Receive(places.back(), ToBytes(ARecord()), 0);
    }
    relay.Update(0);
    relay.Update(1);
    for (int seat : {0, 1}) {
        SimClientMessage message;
        // Both speak of tick 60, which the update at 1 second has closed, and differ only in the
        // checksum.
        message.Checksum = {60, uint64_t(seat)};
        relay.Receive(places[size_t(seat)], ToBytes(message), 1);
    }
    relay.Update(1.1);
    EXPECT_EQ(relay.FirstDriftedTick(), 60);
    // The frames can only be compared if both write down the same tick, and it lies after the one
    // where they were found to differ.
    EXPECT_GT(dumps[0], 60);
    EXPECT_EQ(dumps[0], dumps[1]);
}

TEST(Relay, WhoeverHasWatchedLeavesHisSeatToTheNext) {
    SimRelay relay({.Session = Session(2), .ExpectedPlayers = 1});
    const auto enter = [&](const std::string& id, bool watches) {
        return relay.Enter({.ClientId = id, .IsWatcher = watches}, [](std::vector<uint8_t>) {});
    };
    const SimRelayPlace fighter = enter("a", false).value();
    SimRelayPlace watcher = enter("first", true).value();
    // There are two seats, one for the fighter and one for a watcher, so a second watcher finds
    // none.
    EXPECT_FALSE(enter("second", true));
    for (int i = 0; i < 20; ++i) {
        // By turns he leaves, or sends an empty message and is refused. Either has to free the
        // seat for the next one.
        if (i % 2 == 0) relay.Leave(watcher);
        else EXPECT_FALSE(relay.Receive(watcher, {}, 0)) << "he is refused";
        const SimRelayPlace last = watcher;
        const auto next = enter("watcher " + std::to_string(i), true);
        ASSERT_TRUE(next) << i;
        watcher = *next;
        // For every other watcher this is the second time that he leaves. It must not free the
        // seat, which belongs to the next one by now.
        relay.Leave(last);  // his line ends now
        EXPECT_FALSE(enter("another", true)) << "the seat isn't free";
    }
    // Unlike a watcher's, a fighter's seat stays his after he has left, so a stranger can't have
    // it.
    relay.Leave(fighter);
    EXPECT_FALSE(enter("b", true)) << "a fighter may come back";
}

}  // namespace
}  // namespace vorlan::sim
