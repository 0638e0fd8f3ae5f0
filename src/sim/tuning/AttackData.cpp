/*
 * Answers which box of an attack is out on a frame and how long the attack lasts, both from the
 * frame windows of its boxes.
 */
#include "sim/tuning/AttackData.h"

#include <algorithm>

namespace vorlan::sim {

bool ReflectorData::Reflects(ReflectorTypes type) const { return std::ranges::count(reflectTypes, type) > 0; }

AttackBoxData AttackData::GetAttackBoxData(int32_t framesAlive) const {
    for (const AttackBoxData& box : AttackBox) {
        if (!box.FrameData.Execute(framesAlive)) continue;
        AttackBoxData found = box;
        // Set on the copy, so the shared data stays as it was loaded.
        found.Enabled = true;
        return found;
    }
    return {};
}

int32_t AttackData::GetLastBoxFrame() const {
    int32_t last = 0;
    for (const AttackBoxData& box : AttackBox) last = std::max(last, int32_t(box.FrameData.EndFrame));
    return last;
}

int32_t AttackData::GetMaximumDuration() const {
    // The overwrite can only lengthen: with a last box frame of 12, a value of 8 gives 12 and 30
    // gives 30.
    return std::max(GetLastBoxFrame(), General.OverwriteDurationInFrames);
}

}  // namespace vorlan::sim
