/*
 * Evaluates a cubic Hermite curve between the two keys around a time.
 */
#include "engine/objects/Curve.h"

namespace vorlan {

float Curve::Evaluate(float time) const {
    if (keys.empty()) return 0;
    if (time <= keys.front().time) return keys.front().value;
    for (size_t i = 1; i < keys.size(); ++i) {
        const CurveKey &a = keys[i - 1], &b = keys[i];
        // Sorted keys make span positive below this line: a pair that shares one time is passed
        // over.
        if (time >= b.time) continue;
        const float span = b.time - a.time, t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.outTangent + (3 * t2 - 2 * t3) * b.value +
               (t3 - t2) * span * b.inTangent;
    }
    return keys.back().value;
}

}  // namespace vorlan
