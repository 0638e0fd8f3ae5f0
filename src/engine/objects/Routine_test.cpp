/*
 * Checks when routines go on, when they end and what they let go of, by stepping a real engine a
 * quarter of a second at a time. Routines leave their traces in `notes`, whose order shows which
 * parts ran. Where release matters, the use count of a shared pointer tells whether the frame and
 * the captures are gone.
 */
#include "base/Log.h"
#include "engine/objects/Engine.h"

#include <gmock/gmock.h>

namespace vorlan {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

int64_t Now() { return Engine::Current().time.frame; }

class RoutineTest : public testing::Test {
protected:
    void Step(int frames = 1) {
        for (int i = 0; i < frames; ++i) engine.Step(0.25f);
    }
    // Leaves one note in its first step and another a frame later, so a test can tell a routine
    // that never started from one cut short.
    Routine Note(std::string text) {
        notes.push_back(text);
        co_await NextFrame();
        notes.push_back(text + " again");
    }

    // Declared before the host, so that it exists when NewObject runs.
    Engine engine;
    Component& host = NewObject("host").AddComponent<Component>();
    std::vector<std::string> notes;
};

TEST_F(RoutineTest, WaitsAsLongAsItIsTold) {
    struct {
        const char* name;
        int64_t frames;  // that pass until the routine goes on
        std::function<Routine(int64_t& end)> run;
    } const cases[] = {
        {"next frame", 1, [](int64_t& end) -> Routine { co_await NextFrame(), end = Now(); }},
        {"no seconds", 1, [](int64_t& end) -> Routine { co_await Seconds(0), end = Now(); }},
        {"a second at half speed", 8, [](int64_t& end) -> Routine { co_await Seconds(1), end = Now(); }},
        {"a real second", 4, [](int64_t& end) -> Routine { co_await RealSeconds(1), end = Now(); }},
        {"no frames", 1, [](int64_t& end) -> Routine { co_await WaitForFrames(0), end = Now(); }},
        {"three frames", 4, [](int64_t& end) -> Routine { co_await WaitForFrames(3), end = Now(); }},
        {"a true condition", 1, [](int64_t& end) -> Routine { co_await Until([] { return true; }), end = Now(); }},
        {"this frame's end", 0, [](int64_t& end) -> Routine { co_await EndOfFrame(), end = Now(); }},
    };
    // Each frame then adds 0.125 scaled seconds but 0.25 real ones: a second takes 8 frames or 4.
    engine.time.scale = 0.5f;
    for (const auto& each : cases) {
        // An `end` left at -1 would mean that the routine never went on.
        int64_t start = 0, end = -1;
        RoutineHandle handle;
        // Starting from within a frame lets the wait for the frame's end finish in that same
        // frame, 0 frames later. The stage comes round in each of the ten steps, so the handle
        // guards against a second start.
        Subscription once = engine.At(FrameStage::ViewUpdate).Add([&] {
            if (handle) return;
            start = Now();
            handle = host.StartRoutine(each.run(end));
            EXPECT_TRUE(handle.IsRunning()) << each.name;
        });
        Step(10);
        EXPECT_TRUE(handle.IsDone()) << each.name;
        EXPECT_EQ(end - start, each.frames) << each.name;
    }
}

TEST_F(RoutineTest, GoesOnInTheFrameInWhichTheAwaitedOneEnds) {
    host.StartRoutine([this]() -> Routine {
        // The child is listed after its parent, so the parent is passed over first and goes on
        // only in the second round of the same pass.
        co_await Note("child");
        notes.push_back("parent at " + std::to_string(Now()));
        RoutineHandle done = host.StartRoutine([]() -> Routine { co_return; });
        EXPECT_TRUE(done.IsDone());
        // Awaiting a routine that has ended doesn't suspend, so the frame number stays the same.
        co_await done;
        notes.push_back("still at " + std::to_string(Now()));
    });
    Step(2);
    EXPECT_THAT(notes, ElementsAre("child", "child again", "parent at 1", "still at 1"));
}

TEST_F(RoutineTest, StepThatHidesItsOwnObjectRunsOnToTheNextWait) {
    auto lifeSign = std::make_shared<int>();
    RoutineHandle handle = host.StartRoutine([this, lifeSign]() -> Routine {
        auto local = lifeSign;
        co_await NextFrame();
        host.Object().SetActive(false);
        notes.push_back("flags cleared");
        // The call makes a frame, but its body doesn't begin until someone steps it, and a stopped
        // routine starts no child.
        co_await Note("never starts");
        notes.push_back("never");
    });
    EXPECT_GT(lifeSign.use_count(), 1);
    Step(3);
    EXPECT_TRUE(handle.IsDone());
    EXPECT_THAT(notes, ElementsAre("flags cleared"));
    // Both the local in the frame and the lambda's capture are released.
    EXPECT_EQ(lifeSign.use_count(), 1);

    host.Object().SetActive(true);
    Step(2);
    EXPECT_EQ(notes.size(), 1u);  // gone for good
}

TEST_F(RoutineTest, EndsWithItsOwnerAndWhatItWaitsFor) {
    auto openFile = std::make_shared<int>();
    // Stopping the outer routine destroys its wait, which stops the child: "inner again" is never
    // noted.
    RoutineHandle stopped = host.StartRoutine([this, openFile]() -> Routine { co_await Note("inner"); });
    host.SetEnabled(false);  // has no effect on routines
    EXPECT_TRUE(stopped.IsRunning());
    host.StopRoutine(stopped);
    EXPECT_EQ(openFile.use_count(), 1);  // at once
    RoutineHandle destroyed = host.StartRoutine([this]() -> Routine {
        // The host goes during the routine's very first step, before StartRoutine has returned.
        Destroy(&host.Object());
        co_await Seconds(100);
    });
    Step(2);
    EXPECT_THAT(notes, ElementsAre("inner"));
    EXPECT_TRUE(destroyed.IsDone());
}

TEST_F(RoutineTest, MayStopItselfAndOthersWhileItRuns) {
    auto openFile = std::make_shared<int>();
    RoutineHandle other, self;
    other = host.StartRoutine([openFile]() -> Routine {
        auto local = openFile;
        co_await Seconds(100);
    });
    self = host.StartRoutine([&, openFile]() -> Routine {
        auto local = openFile;
        co_await NextFrame();
        // Five hold the pointer before this: the test and two for each routine. The other routine
        // gives up its two at once, while this one is still running and keeps its own until the
        // next wait.
        host.StopAllRoutines();
        notes.push_back("still here with " + std::to_string(local.use_count()));
        co_await NextFrame();
        notes.push_back("never");
    });
    Step(3);
    EXPECT_TRUE(self.IsDone() && other.IsDone() && !self.HasFailed());
    EXPECT_THAT(notes, ElementsAre("still here with 3"));  // the test's, the lambda's and its own
    EXPECT_EQ(openFile.use_count(), 1);
}

class Walker : public Component {
public:
    Routine CRWalk() {
        while (true) {
            ++steps;
            co_await NextFrame();
        }
    }
    int steps = 0;
};

TEST_F(RoutineTest, EndsWithTheComponentItBelongsToWhoeverStartedIt) {
    Walker& walker = NewObject("walker").AddComponent<Walker>();
    // Hosted by another component, so only the promise's `self`, taken from the member function's
    // object, ties the routine to the walker.
    RoutineHandle handle = host.StartRoutine(walker.CRWalk());
    Step();
    // One step ran at the start and one in the frame.
    EXPECT_EQ(walker.steps, 2);
    Destroy(&walker);
    Step(2);
    EXPECT_TRUE(handle.IsDone());
}

TEST_F(RoutineTest, FailureIsLoggedAndThoseThatWaitGoOn) {
    LogCapture log;
    Ref<SceneObject> gone;
    RoutineHandle failing =
        host.StartRoutine([gone]() -> Routine { co_await Until([gone] { return gone->IsActive(); }); });
    host.StartRoutine([this, failing]() -> Routine {
        co_await failing;
        notes.push_back("goes on");
        throw std::runtime_error("in vain");
    });
    Step();
    EXPECT_TRUE(failing.HasFailed());
    EXPECT_THAT(notes, ElementsAre("goes on"));
    EXPECT_THAT(log.text, HasSubstr("A routine of host failed: in vain"));
}

TEST_F(RoutineTest, InactiveHostIsRefused) {
    LogCapture log;
    host.Object().SetActive(false);
    // Note would leave its first note before any wait, so empty notes prove that not even the
    // first step ran.
    EXPECT_TRUE(host.StartRoutine(Note("no")).IsDone());
    EXPECT_TRUE(notes.empty());
    EXPECT_THAT(log.text, HasSubstr("host is not active"));
}

}  // namespace
}  // namespace vorlan
