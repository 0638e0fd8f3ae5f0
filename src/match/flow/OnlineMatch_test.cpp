/*
 * Plays one online match with three runners in a single program, over simulated bad lines, and
 * checks that all of them compute the same. Time is driven by hand: each step advances the room
 * and then the engine. Two runners begin together, the third enters later from a snapshot, and at
 * the end the checksums they recorded are compared tick by tick.
 */
#include "app/EngineDB.h"
#include "engine/objects/Engine.h"
#include "match/flow/SimCallbacks.h"
#include "match/flow/SimInputProvider.h"
#include "match/flow/SimRunner.h"
#include "sim/content/MatchRequest.h"
#include "sim/content/RandomPresses.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/TestRoom.h"

#include <gtest/gtest.h>

#include <map>

using namespace vorlan;

namespace {

constexpr sim::LineQuality Line{.Delay = 0.05, .Jitter = 0.03, .Loss = 0.05};

// The presses depend only on a fixed number, the player and the current frame's number, so a run
// doesn't hang on outside chance.
class RandomInput : public SimInputProvider {
public:
    SimRunner* runner = nullptr;

    std::pair<sim::Input, sim::SimInputFlags> PollInput(int player) override {
        return {sim::RandomPresses(3, player, runner->Game()->Current().Number), sim::SimInputFlags::Repeatable};
    }
};

// Sends the fighter of whoever begins a match, as the match flow does.
class Players : public SimCallbacks {
public:
    sim::MatchSetup setup;
    std::vector<int> snapshotTicks;

    // One object hears the starts of all runners, so the payload is chosen by the seat of the game
    // that calls.
    void OnGameStart(sim::SimGame& game) override {
        game.SendPlayerData(0, setup.PlayerPayload(game.LocalPlayers()[0]));
    }
    // Only notes the tick. Whoever enters by a snapshot gets his fighter sent by the test itself.
    void OnGameStartFromSnapshot(sim::SimGame&, int tick) override { snapshotTicks.push_back(tick); }
};

// Devices far apart, all in one program: each plays with a runner of its own.
struct OnlineMatchTest : testing::Test {
    Engine engine;
    Players* players = nullptr;
    std::unique_ptr<sim::TestRoom> room;
    std::vector<Ref<SimRunner>> runners;

    OnlineMatchTest() {
        EngineDB::Init();
        players = &NewObject("Players").AddComponent<Players>();
        players->setup = sim::PrepareMatch(
            {.Players = {"Spartacus", "Thor", "Anubis"}, .Bots = {"Cupid:hard"}, .Difficulty = "hard"});
        room = std::make_unique<sim::TestRoom>(players->setup.Session, players->setup.FrameMaker(), 3);
    }
    // The runners hold plain pointers to connections that the room owns. They are destroyed here,
    // with one more engine step, while the room and the engine still exist.
    ~OnlineMatchTest() override {
        for (const auto& runner : runners) Destroy(&runner->Object());
        engine.Step();
    }

    // Connects a new client and starts a runner on its seat; with a snapshot it enters a match
    // that is under way.
    SimRunner& Enter(const std::string& id, std::optional<sim::SimSnapshot> snapshot = {}) {
        const sim::TestRoom::Client& client = room->Connect(id, Line);
        SceneObject& object = NewObject(id);
        auto& runner = object.AddComponent<SimRunner>();
        auto& input = object.AddComponent<RandomInput>();
        input.runner = &runner;
        SimStartParameters start;
        start.RuntimeConfig = players->setup.RuntimeConfig;
        // Without this flag there would be no checksums to compare at the end.
        start.RuntimeConfig.RecordingFlags = sim::RecordingFlags::Checksums;
        start.SessionConfig = players->setup.Session;
        start.Mode = sim::SimGameMode::Multiplayer;
        start.LocalSeats = {client.Seat};
        start.Connection = client.Connection.get();
        start.InputProvider = &input;
        start.Snapshot = std::move(snapshot);
        runner.Start(std::move(start));
        return *runners.emplace_back(&runner);
    }

    // Sixty steps make a second, so Play(2) runs 120 of them, as fast as the machine can.
    void Play(float seconds) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            room->Advance(1.0 / 60);
            engine.Step();
        }
    }

    const sim::Frame& Verified(int runner) {
        return static_cast<const sim::Frame&>(runners[size_t(runner)]->Game()->Verified());
    }
};

TEST_F(OnlineMatchTest, RunnersPlayOneMatchToItsEnd) {
    Enter("a");
    Enter("b");
    Play(20);  // the third player is late
    // Taken from the first runner's verified frame, since its current one may rest on guessed
    // input.
    SimRunner& late = Enter("c", sim::SimSnapshot{Verified(0).Number, Verified(0).Serialize()});
    ASSERT_EQ(players->snapshotTicks.size(), 1u);
    late.Game()->SendPlayerData(0, players->setup.PlayerPayload(late.Game()->LocalPlayers()[0]));
    Play(2);
    // Two seconds after entering, the late runner must have caught up to within 20 ticks of the
    // last one the relay has closed.
    EXPECT_NEAR(late.Game()->Current().Number, room->Relay().ClosedTicks().Last(), 20);
    auto isOver = [this](int runner) { return bool(Verified(runner).Global().GameState.EndgameSent); };
    // Gives the match up to 600 more seconds of its own time, and stops as soon as it is over for
    // all three.
    for (int second = 0; second < 60 * 10 && !(isOver(0) && isOver(1) && isOver(2)); ++second) Play(1);

    EXPECT_TRUE(isOver(0) && isOver(1) && isOver(2));
    EXPECT_EQ(room->Relay().FirstDriftedTick(), 0);
    std::map<int, uint64_t> checksums;
    int compared = 0;
    for (const auto& runner : runners) {
        // Shows that the runners really had to guess and correct themselves; without that, equal
        // checksums would prove little.
        EXPECT_GT(runner->Game()->Timeline().RollbackCount(), 100);
        for (const sim::SimTickChecksum& checksum : runner->Game()->Recording().Checksums) {
            // The first runner to have a tick sets its checksum, and insert leaves it in place for
            // the later ones. A tick that all three recorded adds two to the comparisons.
            auto [first, isNew] = checksums.insert({checksum.Tick, checksum.Checksum});
            EXPECT_EQ(first->second, checksum.Checksum) << "tick " << checksum.Tick;
            compared += !isNew;
        }
    }
    // Keeps the test from passing when the recordings hardly share a tick.
    EXPECT_GT(compared, 40);
}

}  // namespace
