/*
 * Rolls the contacts of one collision step over into the old ones, and manages two fixed-size
 * lists of recorded actions. Both lists are searched by type through FindEntry and filled through
 * Append. Air actions are cleared all together, cooldowns are removed one by one.
 */
#include "sim/records/CollisionInfo.h"

#include <algorithm>

namespace vorlan::sim {

// The result points into the array itself, so after a removal it may show a different entry. Const
// entries give a const pointer, which lets both overloads share this.
template <class Entries, class Type>
static auto* FindEntry(Entries& entries, int32_t count, Type type) {
    auto used = Used(entries, count);
    auto found = std::ranges::find(used, type, [](const auto& entry) { return entry.ExecutionType; });
    return found == used.end() ? nullptr : &*found;
}

void CollisionInfo::Reset() {
    // Must come before the contacts are cleared, or the last step's values would be lost. The
    // timer, both directions, moveAmountOld and the two lists are left alone.
    belowOld = below;
    ascendingSlopeOld = ascendingSlope;
    descendingSlopeOld = descendingSlope;
    slopeAngleOld = slopeAngle;

    above = below = left = right = false;
    back = ascendingSlope = descendingSlope = false;
    normal = FixedVector2::Zero();
    slopeAngle = 0;
    verticalLayer = horizontalLayer = 0;
}

AirStateExecution* CollisionInfo::GetAirStateExecution(AirStateExecutionType type) {
    return FindEntry(AirStateExecutions, AirStateExecutionsCount, type);
}

const AirStateExecution* CollisionInfo::GetAirStateExecution(AirStateExecutionType type) const {
    return FindEntry(AirStateExecutions, AirStateExecutionsCount, type);
}

bool CollisionInfo::AddAirStateExecution(const AirStateExecution& execution) {
    return Append(AirStateExecutions, AirStateExecutionsCount, execution);
}

void CollisionInfo::ClearAllAirStateExecution() {
    AirStateExecutions = {};
    AirStateExecutionsCount = 0;
}

CooldownExecution* CollisionInfo::GetCooldownExecution(CooldownExecutionType type) {
    return FindEntry(CooldownExecutions, CooldownExecutionsCount, type);
}

const CooldownExecution* CollisionInfo::GetCooldownExecution(CooldownExecutionType type) const {
    return FindEntry(CooldownExecutions, CooldownExecutionsCount, type);
}

bool CollisionInfo::AddCooldownExecution(const CooldownExecution& execution) {
    return Append(CooldownExecutions, CooldownExecutionsCount, execution);
}

void CollisionInfo::RemoveCooldownExecution(CooldownExecutionType type) {
    CooldownExecution* removed = GetCooldownExecution(type);
    if (!removed) return;
    // Copying forward is correct for this overlap, because the target starts before the source.
    std::copy(removed + 1, CooldownExecutions.data() + CooldownExecutionsCount, removed);
    // The shift leaves the last entry twice. Removing the first of three moves entries 1 and 2 to
    // 0 and 1, then clears slot 2.
    CooldownExecutions[size_t(--CooldownExecutionsCount)] = {};
}

}  // namespace vorlan::sim
