/*
 * Checks the game loop, the event queue and the sync test against a tiny match whose state is one
 * number. Counter folds the inputs into its sum so that their order matters too, and raises two
 * equal unsynced events and one synced event a tick. Raising a Shout appends its tick and text to
 * a shared list, which the queue test compares. TestSetup and LocalSetup switch the static leak
 * off, as it outlives a test.
 */
#include "sim/kernel/SimGame.h"
#include "sim/kernel/SyncTest.h"

#include "sim/kernel/Serialize.h"

#include <gtest/gtest.h>

#include <map>

namespace vorlan::sim {
namespace {

std::vector<std::string> news;

struct Shout : SimEventBase {
    std::string text;
    bool isSynced;

    Shout(std::string what, bool synced) : text(std::move(what)), isSynced(synced) {}
    // Covers the text alone, so both "step" events of a tick hash alike and the queue must count
    // them.
    int32_t GetHashCode() const override { return int32_t(std::hash<std::string>()(text)); }
    bool Synced() const override { return isSynced; }
    int32_t Id() const override { return 1; }
    void Raise(SimGame*) override { news.push_back(std::to_string(Tick) + text); }
    void Release() override { delete this; }
};

// A match in which every seat's input counts up one number. With a leak it also reads what no frame holds.
struct Counter : SimFrameBase {
    uint32_t sum = 0;
    // While leaking, counts simulated ticks over all frames, so a tick played twice sees two
    // values.
    static inline int leak = 0;
    static inline bool isLeaking = false;

    void Start() override { sum = 100; }
    void Simulate(const SimTickInput& input, bool verified) override {
        Number = input.Tick;
        IsVerified = verified;
        // From 100, an input of 1 gives 301. As 3 is odd, sums that differ stay different under
        // equal inputs, even after wrapping round.
        for (const SimSeatInput& seat : input.Seats) sum = sum * 3 + (seat.Input.empty() ? 0 : seat.Input[0]);
        // The first 50 simulated ticks add nothing; replayed ones use them up too, so the drift
        // shows before tick 50.
        if (isLeaking) sum += ++leak > 50 ? 1 : 0;
        AddEvent(new Shout("step", false));
        AddEvent(new Shout("step", false));
        AddEvent(new Shout("done", true));
    }
    void CopyFrom(const SimFrameBase& other) override {
        Number = other.Number;
        IsVerified = other.IsVerified;
        sum = static_cast<const Counter&>(other).sum;
    }
    bool HasSameState(const SimFrameBase& other) const override {
        return sum == static_cast<const Counter&>(other).sum;
    }
    std::vector<uint8_t> Serialize() const override { return ToBytes(sum); }
    bool Deserialize(std::span<const uint8_t> bytes) override { return FromBytes(bytes, sum); }
    uint64_t CalculateChecksum() const override { return uint64_t(sum); }
    std::string DumpFrame() const override { return "Counter\n  sum: " + std::to_string(sum) + "\n"; }
    // The base class does not release events on destruction, so those that nobody took go here.
    ~Counter() override { Reset(); }
};

SimTickInput Press(int tick, int value) {
    SimTickInput input{tick, {}};
    input.Seats.push_back({SimInputFlags::None, {uint8_t(value)}, {}});
    return input;
}

SyncTestSetup TestSetup() {
    Counter::isLeaking = false;
    Counter::leak = 0;
    SyncTestSetup setup;
    setup.NewFrame = [] { return std::make_unique<Counter>(); };
    setup.Input = [](int tick) { return Press(tick, tick / 10); };
    // Guesses right at tick 12, where both give 1, and wrong at tick 14, where this gives 2, so
    // both cases come up.
    setup.WrongInput = [](int tick) { return Press(tick, tick / 7); };
    setup.Ticks = 250;
    setup.PredictedTicks = 4;
    return setup;
}

TEST(SyncTest, PassesWhatDependsOnTheFrameAlone) {
    SyncTestResult result = RunSyncTest(TestSetup());
    EXPECT_TRUE(result.Passed()) << result.Tick << ": " << result.Difference;
    EXPECT_GT(result.Rollbacks, 50);
    EXPECT_EQ(result.Restorations, 2);
}

TEST(SyncTest, NamesTheFirstTickAndFieldThatDiffer) {
    SyncTestSetup setup = TestSetup();
    Counter::isLeaking = true;
    SyncTestResult result = RunSyncTest(setup);
    EXPECT_GT(result.Tick, 5);
    EXPECT_LT(result.Tick, 50);
    EXPECT_EQ(result.Difference.find("Counter.sum: "), 0u) << result.Difference;
}

TEST(SimEventQueue, TellsPredictedNewsOnceAndSyncedNewsWhenVerified) {
    news.clear();
    Counter::isLeaking = false;
    SimEventQueue queue;
    SimTimeline timeline(
        [] { return std::make_unique<Counter>(); }, [&](SimFrameBase& frame) { queue.TakeFrom(frame); });
    timeline.Start();
    timeline.Predict(Press(1, 1));
    timeline.Predict(Press(2, 1));
    queue.Deliver(nullptr);
    // Ticks 1 and 2 are only predicted, so their synced "done" events were released unheard.
    EXPECT_EQ(news, (std::vector<std::string>{"1step", "1step", "2step", "2step"}));

    timeline.Verify(Press(1, 9));  // a wrong guess: tick 2 is played again
    timeline.Predict(Press(2, 1));
    queue.Deliver(nullptr);
    // The repeated "step" events were told before, so only "1done" comes on top of the four.
    EXPECT_EQ(news.size(), 5u);
    EXPECT_EQ(news.back(), "1done");
    timeline.Verify(Press(2, 1));
    queue.Deliver(nullptr);
    EXPECT_EQ(news.size(), 6u);
}

SimGameSetup LocalSetup() {
    Counter::isLeaking = false;
    SimGameSetup setup;
    setup.RecordsInputs = setup.RecordsChecksums = true;
    setup.NewFrame = [] { return std::make_unique<Counter>(); };
    setup.PollInput = [](int) { return SimSeatInput{SimInputFlags::Repeatable, {5}, {}}; };
    return setup;
}

TEST(SimGame, StepsByElapsedTimeAndSlowsDownAfterAPause) {
    SimGame game(LocalSetup());
    // At 60 ticks a second this is 1.5 ticks: one is played and half of one is left.
    game.Update(0.025);
    EXPECT_EQ(game.Verified().Number, 1);
    EXPECT_NEAR(game.InterpolationFactor(), 0.5, 0.01);
    game.Update(0.01);
    EXPECT_EQ(game.Verified().Number, 2);
    EXPECT_EQ(game.PredictedPrevious().Number, 1);
    // Capped at five ticks, hence 7 and not 602.
    game.Update(10);
    EXPECT_EQ(game.Verified().Number, 7);
}

TEST(SimGame, SendsWaitingPayloadsOneATick) {
    SimGame game(LocalSetup());
    game.SendPlayerData(0, {1, 2, 3});
    // An empty command still takes a tick of its own, as its flag must arrive.
    game.SendCommand(0, {});
    for (int i = 0; i < 3; ++i) game.Update(1.0 / 60);
    const auto& ticks = game.Recording().Ticks;
    ASSERT_EQ(ticks.size(), 3u);
    EXPECT_EQ(ticks[0].Seats[0].Payload.size(), 3u);
    EXPECT_FALSE(HasFlag(ticks[0].Seats[0].Flags, SimInputFlags::Command));
    EXPECT_TRUE(HasFlag(ticks[1].Seats[0].Flags, SimInputFlags::Command));
    EXPECT_FALSE(HasFlag(ticks[2].Seats[0].Flags, SimInputFlags::Command));
}

// Also of whoever came into the match later, and has seen none of its first ticks.
TEST(SimGame, PlaysARecordingToTheSameEnd) {
    std::optional<SimSnapshot> start;
    // The first round starts fresh and saves its state at tick 30; the second starts from that and
    // plays ticks 31 to 70.
    for (int begin : {0, 30}) {
        SimGameSetup played = LocalSetup();
        played.Snapshot = start;
        SimGame game(std::move(played));
        for (int i = begin; i < 70; ++i) {
            if (i == 30) start = {30, game.Verified().Serialize()};
            game.Update(1.0 / 60);
        }
        SimReplay recording;
        ASSERT_TRUE(FromBytes(ToBytes(game.Recording()), recording));
        EXPECT_EQ(recording.Ticks.size(), size_t(70 - begin));

        SimGameSetup setup = LocalSetup();
        setup.Mode = SimGameMode::Replay;
        setup.Replay = &recording;
        setup.PollInput = nullptr;
        SimGame replay(std::move(setup));
        while (!replay.HasEnded()) replay.Update(0.05);
        EXPECT_EQ(replay.Verified().Number, game.Verified().Number);
        EXPECT_TRUE(replay.Verified().HasSameState(game.Verified()));
        // Both ranges, 1 to 70 and 31 to 70, hold a single checksum tick.
        ASSERT_EQ(replay.Recording().Checksums.size(), 1u);
        EXPECT_EQ(replay.Recording().Checksums[0].Checksum, game.Recording().Checksums[0].Checksum);
    }
}

TEST(SimGame, ViewHandlersMayLeaveWhileTheyAreCalled) {
    SimGame game(LocalSetup());
    // second is captured by reference, as its handle exists only after the first handler is added.
    int calls = 0, second = 0;
    int first = game.AddViewUpdate([&](SimGame& running) {
        ++calls;
        running.RemoveViewUpdate(second);
    });
    second = game.AddViewUpdate([&](SimGame&) { ++calls; });
    // No tick is due, yet handlers are called; they run in order of their handles, so the first
    // removes the second before its turn.
    game.Update(0);
    EXPECT_EQ(calls, 1);
    game.RemoveViewUpdate(first);
    game.Update(0);
    EXPECT_EQ(calls, 1);
}

}  // namespace
}  // namespace vorlan::sim
