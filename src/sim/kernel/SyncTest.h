#pragma once

#include "sim/kernel/SimTimeline.h"

#include <string>

namespace vorlan::sim {

struct SyncTestSetup {
    SimTimeline::FrameMaker NewFrame;
    std::function<SimTickInput(int tick)> Input;
    std::function<SimTickInput(int tick)> WrongInput;  // what is predicted at first
    std::function<void(SimFrameBase&)> Mislead;        // may change what was predicted, where nobody sends inputs
    int Ticks = 600;
    int PredictedTicks = 1;                           // simulated again after every tick
    int RestoreInterval = 100;                        // ticks from one restoration from bytes to the next; 0 for none
    std::function<void(const SimFrameBase&)> OnTick;  // every verified tick of the straight run
};

struct SyncTestResult {
    int Tick = 0;            // the first that differs, 0 for none
    std::string Difference;  // its first differing value, with the way there
    int Rollbacks = 0;
    int Restorations = 0;

    bool Passed() const { return Tick == 0; }
};

// The referee of the simulation: plays a match twice, once straight on and once with every tick predicted from wrong
// inputs first and every now and then continued from its own bytes. Both must agree in every tick.
SyncTestResult RunSyncTest(const SyncTestSetup& setup);

// The way to the first line in which two dumps differ, with both values.
std::string FirstDifference(const std::string& expected, const std::string& actual);

}  // namespace vorlan::sim
