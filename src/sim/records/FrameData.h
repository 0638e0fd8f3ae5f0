#pragma once

#include "sim/kernel/Described.h"

namespace vorlan::sim {

// A window of frames within a state: the start included, the end excluded, an end of 0 open.
struct FrameData {
    UInt16 StartFrame;
    UInt16 EndFrame;

    bool Execute(int32_t frame) const { return frame >= StartFrame && (EndFrame == 0 || frame < EndFrame); }
    // On the window's first frame; the first frame of a state is 1.
    bool ExecuteExact(int32_t frame) const { return frame == StartFrame || (StartFrame == 0 && frame == 1); }
};
VORLAN_DESCRIBE(FrameData, (), (StartFrame, EndFrame))

}  // namespace vorlan::sim
