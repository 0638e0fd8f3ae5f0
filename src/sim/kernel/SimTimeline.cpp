/*
 * Moves a match on by copying the frame before and simulating the copy. Verify advances the
 * verified frame and holds it against the oldest prediction, Predict adds one at the far end.
 * After a mismatch no predictions are left, and the caller has to predict again. Frames no longer
 * needed wait in a spare list for the next tick.
 */
#include "sim/kernel/SimTimeline.h"

#include <algorithm>
#include <utility>

namespace vorlan::sim {

SimTimeline::SimTimeline(FrameMaker maker, TickHandler handler)
    : newFrame(std::move(maker)), onSimulated(std::move(handler)), verified(newFrame()), beforeVerified(newFrame()) {
    beforeVerified->CopyFrom(*verified);
}

void SimTimeline::Start() {
    verified->Start();
    beforeVerified->CopyFrom(*verified);
    onSimulated(*verified);
}

bool SimTimeline::Restore(std::span<const uint8_t> bytes, int tick) {
    // Read into a frame of its own, so that refused bytes leave the timeline as it was.
    Frame restored = newFrame();
    if (!restored->Deserialize(bytes)) return false;
    restored->Number = tick;
    restored->IsVerified = true;
    DropPredictions();
    beforeVerified->CopyFrom(*restored);
    verified = std::move(restored);
    return true;
}

void SimTimeline::Verify(const SimTickInput& input) {
    // Recycled first, so that Next can take this very frame instead of making one.
    Recycle(std::exchange(beforeVerified, nullptr));
    Frame next = Next(*verified, input, true);
    beforeVerified = std::exchange(verified, std::move(next));
    if (predictions.empty()) return;
    if (verified->HasSameState(*predictions.front())) {
        Recycle(std::move(predictions.front()));
        predictions.pop_front();
    } else {
        ++rollbackCount;
        // Counted before they are dropped: with four predictions and the first one wrong, the
        // rollback is 4 long.
        longestRollback = std::max(longestRollback, PredictedTicks());
        DropPredictions();
    }
}

void SimTimeline::Predict(const SimTickInput& input) { predictions.push_back(Next(Predicted(), input, false)); }

SimFrameBase& SimTimeline::BeforePredicted() const {
    if (predictions.empty()) return *beforeVerified;
    return predictions.size() == 1 ? *verified : *predictions[predictions.size() - 2];
}

SimTimeline::Frame SimTimeline::Next(const SimFrameBase& from, const SimTickInput& input, bool isVerified) {
    Frame frame;
    if (spare.empty()) {
        frame = newFrame();
    } else {
        frame = std::move(spare.back());
        spare.pop_back();
    }
    frame->Reset();
    frame->CopyFrom(from);
    frame->Simulate(input, isVerified);
    // The frame isn't in its place yet, so Verified() still gives the one before it.
    onSimulated(*frame);
    return frame;
}

void SimTimeline::Recycle(Frame frame) { spare.push_back(std::move(frame)); }

void SimTimeline::DropPredictions() {
    for (Frame& frame : predictions) Recycle(std::move(frame));
    predictions.clear();
}

}  // namespace vorlan::sim
