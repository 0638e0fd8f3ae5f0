/*
 * Plays the same inputs through two timelines and compares their verified frames after each tick.
 * The disturbed one also has to get over wrong predictions and restorations. The first tick that
 * differs ends the run and is reported with the place in the dump.
 */
#include "sim/kernel/SyncTest.h"

#include <sstream>

namespace vorlan::sim {

// Both timelines reset each frame right after simulating it, before any states are compared.
static void ReleaseEvents(SimFrameBase& frame) { frame.Reset(); }

SyncTestResult RunSyncTest(const SyncTestSetup& setup) {
    SyncTestResult result;
    SimTimeline straight(setup.NewFrame, ReleaseEvents), disturbed(setup.NewFrame, ReleaseEvents);
    straight.Start();
    disturbed.Start();
    for (int tick = 1; tick <= setup.Ticks; ++tick) {
        SimTickInput input = setup.Input(tick);
        straight.Verify(input);
        if (setup.OnTick) setup.OnTick(straight.Verified());

        // With three predicted ticks, tick 10 is preceded by guesses for 10, 11 and 12. If the
        // first was right, the others stand and only 13 is added next time.
        while (disturbed.PredictedTicks() < setup.PredictedTicks) {
            disturbed.Predict(setup.WrongInput(tick + disturbed.PredictedTicks()));
            if (setup.Mislead) setup.Mislead(disturbed.Predicted());
        }
        disturbed.Verify(input);
        // Restored before the comparison, so a value lost in the bytes shows in this same tick.
        if (setup.RestoreInterval > 0 && tick % setup.RestoreInterval == 0) {
            if (!disturbed.Restore(disturbed.Verified().Serialize(), tick)) {
                result.Tick = tick;
                result.Difference = "the frame refuses its own bytes";
                return result;
            }
            ++result.Restorations;
        }
        result.Rollbacks = disturbed.RollbackCount();
        if (straight.Verified().HasSameState(disturbed.Verified())) continue;
        result.Tick = tick;
        result.Difference = FirstDifference(straight.Verified().DumpFrame(), disturbed.Verified().DumpFrame());
        return result;
    }
    return result;
}

std::string FirstDifference(const std::string& expected, const std::string& actual) {
    std::istringstream expectedLines(expected), actualLines(actual);
    std::vector<std::string> path;  // the names above the line, by their depth
    std::string line, other;
    while (std::getline(expectedLines, line)) {
        bool isSame = std::getline(actualLines, other) && line == other;
        size_t indent = line.find_first_not_of(' ');
        if (indent == std::string::npos) continue;
        // Two spaces make one level. If "x 1" stands below B, which stands below A, and the other
        // dump has "x 2", the result is "A.B.x 1 <> x 2".
        path.resize(std::min(path.size(), indent / 2));
        path.push_back(line.substr(indent));
        if (isSame) continue;
        std::string way;
        for (const std::string& name : path) way += (way.empty() ? "" : ".") + name;
        return way + " <> " + other.substr(std::min(other.find_first_not_of(' '), other.size()));
    }
    return "no difference in the dumps";
}

}  // namespace vorlan::sim
