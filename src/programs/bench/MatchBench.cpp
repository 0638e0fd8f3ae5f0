/*
 * Times single ticks, bot matches, rollbacks and the update of one character, all in a match that
 * is well under way. Brawl plays the match up to a fixed tick once and keeps that frame as a
 * start; Restart copies it into a second frame, on which the benchmarks work. All inputs are made
 * beforehand, so making them costs no measured time.
 */
#include "sim/combat/CharacterUpdate.h"
#include "sim/content/Content.h"
#include "sim/content/MatchRequest.h"
#include "sim/content/RandomPresses.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimAssetDB.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

// What a match costs while it is on: every player's device does this 60 times a second, and anew after each rollback.
namespace vorlan::sim {
namespace {

constexpr int TicksUntilGo = 600;  // by then everybody is in the middle of it
constexpr int TicksPlayed = 1200;

const std::vector<std::string> Four = {"Spartacus", "Thor", "Anubis", "Cupid"};

// A match, ready to be played from the same tick again and again. Players press at random.
class Brawl {
public:
    explicit Brawl(MatchRequest request = {.Mode = "time", .Players = Four}) {
        // A static local, so the content is loaded once for the whole program, however many brawls
        // are made.
        static const bool isLoaded = [] {
            SimAssetDB::Init(LoadContent(VORLAN_CONTENT));
            return true;
        }();
        benchmark::DoNotOptimize(isLoaded);
        setup = PrepareMatch(request);
        auto newFrame = setup.FrameMaker();
        start = newFrame();
        frame = newFrame();
        start->Start();
        // Needs the setup, which knows the number of players. The input of tick 1 lies at index 0,
        // so there are 1800 of them, and the first 600 lead up to the start.
        for (int tick = 1; tick <= TicksUntilGo + TicksPlayed; ++tick) inputs.push_back(InputOf(tick));
        for (int tick = 0; tick < TicksUntilGo; ++tick) start->Simulate(inputs[size_t(tick)], true);
        start->Reset();
        Restart();
    }

    void Restart() {
        // Copies into the same frame object instead of making a new one, so references to the
        // frame stay good.
        frame->CopyFrom(*start);
        next = TicksUntilGo;
    }
    bool IsOver() const { return next == int(inputs.size()); }
    // Must not be called once IsOver is true, as next would then point behind the last input.
    // After a restart there are 1200 ticks to play.
    void Tick(bool isVerified) { frame->Simulate(inputs[size_t(next++)], isVerified); }
    Frame& Now() { return static_cast<Frame&>(*frame); }

private:
    SimTickInput InputOf(int tick) const {
        SimTickInput input{.Tick = tick};
        for (int seat = 0; seat < setup.Session.PlayerCount; ++seat) {
            SimSeatInput& sent = input.Seats.emplace_back();
            sent.Input = WriteInput(RandomPresses(1, seat, tick));
            // Each player's payload goes along with the first tick only.
            if (tick == 1) sent.Payload = setup.PlayerPayload(seat);
        }
        return input;
    }

    MatchSetup setup;
    std::vector<SimTickInput> inputs;
    std::unique_ptr<SimFrameBase> start, frame;
    int next = 0;
};

}  // namespace

static void CharacterUpdate(benchmark::State& state) {
    Brawl brawl;
    Character& fighter = *brawl.Now().GetAllCharacters().begin();
    int ticks = 0;
    for (auto _ : state) {
        // Updates one character while the frame itself stands still. After 60 updates the brawl is
        // put back, so that the character doesn't drift ever further from a real match.
        UpdateCharacter(brawl.Now(), fighter);
        if (++ticks % 60 != 0) continue;
        state.PauseTiming();
        brawl.Now().Reset();
        brawl.Restart();
        state.ResumeTiming();
    }
}
BENCHMARK(CharacterUpdate);

static void Tick4(benchmark::State& state) {
    Brawl brawl;
    for (auto _ : state) {
        brawl.Tick(true);
        if (!brawl.IsOver()) continue;
        state.PauseTiming();
        brawl.Restart();
        state.ResumeTiming();
    }
}
BENCHMARK(Tick4);

// Four hard bots. Their thinking comes in bursts, so the slowest tick in a thousand counts as well.
static void Tick4Bots(benchmark::State& state) {
    Brawl brawl({.Mode = "time", .Bots = Four, .Difficulty = "hard"});
    std::vector<double> microseconds;
    for (auto _ : state) {
        // Takes its own time of each tick, since the library reports only averages over many.
        const auto begin = std::chrono::steady_clock::now();
        brawl.Tick(true);
        const std::chrono::duration<double, std::micro> taken = std::chrono::steady_clock::now() - begin;
        state.PauseTiming();
        microseconds.push_back(taken.count());
        if (brawl.IsOver()) brawl.Restart();
        state.ResumeTiming();
    }
    std::ranges::sort(microseconds);
    state.counters["median_us"] = microseconds[microseconds.size() / 2];
    // Of 2000 sorted times this picks index 1998. With 1000 or fewer it is simply the slowest one.
    state.counters["one_in_1000_us"] = microseconds[microseconds.size() * 999 / 1000];
}
BENCHMARK(Tick4Bots);

static void Rollback8(benchmark::State& state) {
    Brawl brawl;
    for (auto _ : state) {
        // Belongs to the measured time, because a rollback has to restore the old frame before it
        // plays the ticks anew.
        brawl.Restart();
        for (int i = 0; i < 8; ++i) brawl.Tick(false);
    }
}
BENCHMARK(Rollback8);
}  // namespace vorlan::sim
