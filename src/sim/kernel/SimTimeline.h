#pragma once

#include "sim/kernel/SimFrameBase.h"

#include <deque>
#include <functional>
#include <memory>
#include <span>

namespace vorlan::sim {

// The verified frame and the predicted ones ahead of it.
//
// A verified tick is always simulated as such, from the verified frame before it, and then compared with what was
// predicted for it. When both agree the later predictions stand; when not they are dropped and made anew.
class SimTimeline {
public:
    using FrameMaker = std::function<std::unique_ptr<SimFrameBase>()>;
    using TickHandler = std::function<void(SimFrameBase&)>;

    // The handler hears of every simulated tick, predicted and verified, in the order they are simulated.
    SimTimeline(FrameMaker newFrame, TickHandler onSimulated);

    void Start();  // a fresh match
    bool Restore(std::span<const uint8_t> bytes, int tick);

    void Verify(const SimTickInput& input);
    void Predict(const SimTickInput& input);

    SimFrameBase& Verified() const { return *verified; }
    SimFrameBase& Predicted() const { return predictions.empty() ? *verified : *predictions.back(); }
    SimFrameBase& BeforePredicted() const;  // the tick before Predicted, as last simulated
    int PredictedTicks() const { return int(predictions.size()); }

    int RollbackCount() const { return rollbackCount; }
    int LongestRollback() const { return longestRollback; }

private:
    using Frame = std::unique_ptr<SimFrameBase>;

    Frame Next(const SimFrameBase& from, const SimTickInput& input, bool isVerified);
    void Recycle(Frame frame);
    void DropPredictions();

    FrameMaker newFrame;
    TickHandler onSimulated;
    Frame verified;
    Frame beforeVerified;
    std::deque<Frame> predictions;
    std::vector<Frame> spare;
    int rollbackCount = 0;
    int longestRollback = 0;
};

}  // namespace vorlan::sim
