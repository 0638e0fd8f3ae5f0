/*
 * Evaluates a curve by walking its keys from the front; without keys it gives 0.
 */
#include "sim/kernel/FixedCurve.h"

namespace vorlan::sim {

Fixed FixedCurve::Evaluate(Fixed time) const {
    if (Keys.empty()) return 0;
    if (time <= Keys.front().Time) return Keys.front().Value;
    for (size_t i = 1; i < Keys.size(); ++i) {
        const Key &from = Keys[i - 1], &to = Keys[i];
        // Here from.Time <= time < to.Time, so the divisor is above zero even when keys share a
        // time.
        if (time < to.Time) return from.Value + (to.Value - from.Value) * (time - from.Time) / (to.Time - from.Time);
    }
    return Keys.back().Value;
}

}  // namespace vorlan::sim
