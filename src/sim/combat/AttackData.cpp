/*
 * Answers what an attack's tuning data say for a given frame: which hit box is open, how long the
 * attack lasts and where a hit sends its target. The data themselves stay unchanged, as boxes are
 * handed out as copies.
 */
#include "sim/combat/AttackData.h"

#include "sim/frame/Entities.h"

#include <algorithm>

namespace vorlan::sim {

const AttackData* AttackFields::AttackData() const { return AttackData_.Asset(); }

bool ReflectorData::Reflects(ReflectorTypes type) const { return std::ranges::count(reflectTypes, type) > 0; }

AttackBoxData AttackData::GetAttackBoxData(int32_t framesAlive) const {
    for (const AttackBoxData& box : AttackBox) {
        // Where windows overlap, the box that comes first in the list wins.
        if (!box.FrameData.Execute(framesAlive)) continue;
        AttackBoxData found = box;
        found.Enabled = true;
        return found;
    }
    return {};
}

void AttackData::FindAttackBoxData(Attack& attack) const {
    const AttackBoxData& current = attack.AttackBoxData;
    // A box that is still in its window is kept, so the copy in the attack is not replaced on
    // every frame.
    if (AttackBox.empty() || !current.Enabled || !current.FrameData.Execute(attack.Fields.FramesAlive))
        attack.AttackBoxData = GetAttackBoxData(attack.Fields.FramesAlive);
}

int32_t AttackData::GetLastBoxFrame() const {
    int32_t last = 0;
    for (const AttackBoxData& box : AttackBox) last = std::max(last, int32_t(box.FrameData.EndFrame));
    return last;
}

int32_t AttackData::GetMaximumDuration() const {
    // The overwrite can only lengthen: with a last box that ends on 20, 12 gives 20 and 45 gives
    // 45.
    return std::max(GetLastBoxFrame(), General.OverwriteDurationInFrames);
}

Fixed AttackData::GetKnockbackDegree(const Attack& attack) const {
    if (Force.DynamicDegreeEnabled && !AttackBox.empty()) {
        int32_t first = AttackBox.front().FrameData.StartFrame;
        for (const AttackBoxData& box : AttackBox) first = std::min(first, int32_t(box.FrameData.StartFrame));
        const int32_t length = GetLastBoxFrame() - first;
        // A single frame has no length to divide by and takes the degree from below.
        if (length > 0)
            return Force.KnockBackDegreeDynamic.Evaluate(
                Fixed::FromFloat(float(attack.Fields.FramesAlive - first) / float(length)));
    }
    if (attack.AttackBoxData.Random.Enabled) {
        const Fixed angle = FixedVector2::Angle(attack.Fields.Velocity, {attack.Fields.faceDir, 0});
        return angle > 0 && angle < 80 ? angle + 10 : angle;  // a little above its own flight
    }
    return attack.Fields.AttackInfo.KnockBackDegree;
}

}  // namespace vorlan::sim
